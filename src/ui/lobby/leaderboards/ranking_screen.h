#pragma once

#include <array>

#include "client/context/lobby_messages.h"
#include "engine/core/routine.h"
#include "engine/ui/scroll_view.h"
#include "game/core/engine_names.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/abstract_screen.h"

namespace Engine {
class Text;
}

namespace Vornholt::UI {

class ListView;
class TabController;

/// A list of ranked players with a tab for each league, from before the seasons. No scene places it at present, and
/// the lobby connection does not store the answers that it waits for.
class RankingScreen final : public AbstractScreen {
public:
    Ref<ListView> RankListView;
    // Without them, those below its object.
    Ref<TabController> leagueButtonController;
    Ref<Engine::ScrollView> leagueScrollRect;

    bool HideCurrencyBox() const override { return true; }
    void Opened() override;
    /// The next opening shows the same league.
    void Closed() override;

    static void Fields(auto&& f) {
        f(Member<&RankingScreen::RankListView>);
        f(Member<&RankingScreen::leagueButtonController>);
        f(Member<&RankingScreen::leagueScrollRect>);
    }

private:
    /// One that the screen has a tab and a page counter for. Numbers count from 1.
    bool HasLeague(int32_t league) const;
    void OnRankingMetaInfoChanged(const FromLobby::RankingMetaInfo& meta);
    void OnRankingListChanged(const std::shared_ptr<FromLobby::RankingList>& list);
    void OnScrollRectValueChanged(float height);
    void RequestRanking(int32_t league);
    Engine::Routine KeepLastRowInView();

    std::array<int32_t, 6> maxRequestedPageIndex_{};
    int32_t lastRequestedLeague_ = -1;
    int32_t reloadThreshold_ = 0;
    int32_t currentNumEntries_ = 0, lastNumEntries_ = 0;
    bool pageReloadRequested_ = false;
    Engine::Subscription metaChanged_, listChanged_, scrolled_;
};

/// A row of it.
class RankingListItem final : public AbstractListItem {
public:
    Ref<Engine::Text> Rank, Player, Rating;

    void PopulateUI(const std::any& data) override;
    void SetSelected(bool selected) override;

    static void Fields(auto&& f) {
        f(Member<&RankingListItem::Rank>);
        f(Member<&RankingListItem::Player>);
        f(Member<&RankingListItem::Rating>);
    }
};

}  // namespace Vornholt::UI
