/*
 * Shows the ranked players of one league and lets the list grow when it is scrolled to its end.
 * Opening subscribes to two kinds of answer and asks for the member counts; these decide the
 * league, whose list is then requested and turned into rows. Scrolling raises that league's page
 * counter and requests again, while pageReloadRequested_ and lastNumEntries_ carry the old
 * position over to the list that arrives. Closing drops the subscriptions and page counters.
 */
#include "ui/lobby/leaderboards/ranking_screen.h"

#include "engine/ui/text.h"
#include "protocol/lobby/leaderboards.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/list_view.h"
#include "ui/widgets/tab_controller.h"

namespace Vornholt::UI {

static_assert(Engine::Registered<RankingScreen, RankingListItem>);

void RankingScreen::Opened() {
    if (!leagueButtonController) leagueButtonController = Object()->GetComponentInChildren<TabController>();
    if (!leagueScrollRect) leagueScrollRect = Object()->GetComponentInChildren<Engine::ScrollView>();
    metaChanged_ = Data().RankingMetaInfo.Subscribe([this](const auto& meta) { OnRankingMetaInfoChanged(*meta); });
    listChanged_ = Data().RankingList.Subscribe([this](const auto& list) { OnRankingListChanged(list); });
    if (leagueScrollRect)
        scrolled_ =
            leagueScrollRect->Moved.Subscribe([this](float, float height) { OnScrollRectValueChanged(height); });
    // Sent after subscribing, so that the handlers are in place when the answer comes.
    SendToLobby(ToLobby::RequestRankingMetaInfo());
}

void RankingScreen::Closed() {
    metaChanged_.Reset();
    listChanged_.Reset();
    scrolled_.Reset();
    maxRequestedPageIndex_ = {};
    currentNumEntries_ = 0;
    pageReloadRequested_ = false;
}

bool RankingScreen::HasLeague(int32_t league) const {
    // The counters set the limit even without a tab controller, so a league that passes can be
    // used as an index after subtracting 1.
    return league >= 1 && league <= std::ssize(maxRequestedPageIndex_) &&
           (!leagueButtonController || league <= std::ssize(leagueButtonController->Buttons));
}

void RankingScreen::OnRankingMetaInfoChanged(const FromLobby::RankingMetaInfo& meta) {
    const auto& members = meta.leagueMemberCount;
    int32_t first = 0;
    bool isLastOneInhabited = false;
    for (int32_t league = 1; league <= std::ssize(members) && HasLeague(league); ++league) {
        const bool isInhabited = members[size_t(league - 1)] > 0;
        if (leagueButtonController) leagueButtonController->Buttons[size_t(league - 1)]->Interactable = isInhabited;
        if (isInhabited && first == 0) first = league;
        if (isInhabited && league == lastRequestedLeague_) isLastOneInhabited = true;
    }
    if (first == 0) return;
    // With member counts 0, 4 and 9 the first tab is disabled and league 2 is chosen, unless
    // league 3 was requested last, since that one has players too.
    RequestRanking(isLastOneInhabited ? lastRequestedLeague_ : first);
    // RequestRanking has just stored the league, which counts from 1, while tabs count from 0.
    if (leagueButtonController) leagueButtonController->SwitchTab(lastRequestedLeague_ - 1);
}

void RankingScreen::RequestRanking(int32_t league) {
    lastRequestedLeague_ = league;
    SendToLobby(ToLobby::RequestRanking(Data().FullUsername(), league, maxRequestedPageIndex_[size_t(league - 1)]));
}

void RankingScreen::OnRankingListChanged(const std::shared_ptr<FromLobby::RankingList>& list) {
    std::vector<ListObject> rows;
    ListObject own;
    for (const FromLobby::RankInfo& player : list->rankList) {
        // This pointer leads to one player but shares ownership of the whole list, so the rows
        // keep the list alive without copying its entries.
        rows.emplace_back(std::shared_ptr<const FromLobby::RankInfo>(list, &player));
        if (player.PlayerName == Data().FullUsername()) own = rows.back();
    }
    currentNumEntries_ = int32_t(rows.size());
    RankListView->SetObjects(std::move(rows));
    if (own.Identity) RankListView->SetSelectedItem(own);
    // The exchange stands first, so the flag is cleared even if the new list is empty.
    if (std::exchange(pageReloadRequested_, false) && currentNumEntries_ > 0) StartRoutine(KeepLastRowInView());
    reloadThreshold_ = 0;
}

Engine::Routine RankingScreen::KeepLastRowInView() {
    co_await Engine::EndOfFrame();  // the new rows have their places by then
    // When 50 rows have become 100 this is 0.5, about where the old list ended.
    leagueScrollRect->SetPositionAlong(Engine::Axis::Vertical, 1 - ShareOf(lastNumEntries_, currentNumEntries_));
}

/// A list that is pulled beyond its end for a while gets its next page.
void RankingScreen::OnScrollRectValueChanged(float height) {
    const auto& meta = Data().RankingMetaInfo;
    if (height >= 0.05f || !meta || !HasLeague(lastRequestedLeague_)) return;
    if (currentNumEntries_ >= Engine::At(meta->leagueMemberCount, lastRequestedLeague_ - 1)) return;
    // The 31st event near the bottom gets through, and the count then starts afresh.
    if (++reloadThreshold_ <= 30) return;
    reloadThreshold_ = 0;
    pageReloadRequested_ = true;
    lastNumEntries_ = currentNumEntries_;
    ++maxRequestedPageIndex_[size_t(lastRequestedLeague_ - 1)];
    RequestRanking(lastRequestedLeague_);
}

void RankingListItem::PopulateUI(const std::any& data) {
    // The cast accepts exactly the pointer type that OnRankingListChanged stores, const included.
    // For other data the row keeps its texts.
    const auto* player = std::any_cast<std::shared_ptr<const FromLobby::RankInfo>>(&data);
    if (!player) return;
    // The entry's rank counts from 0, so 0 is shown as 1.
    Rank->SetContent(std::to_string((*player)->Rank + 1));
    Player->SetContent((*player)->PlayerName.value_or(""));
    Rating->SetContent(std::to_string((*player)->Rating));
}

void RankingListItem::SetSelected(bool selected) {
    const auto& colors = UserInterfaceResources::Instance()->Interface;
    Player->SetColor(selected ? colors.Active : colors.Pushed);
}

}  // namespace Vornholt::UI
