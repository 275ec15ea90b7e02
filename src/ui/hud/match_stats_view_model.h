#pragma once

#include <memory>
#include <vector>

#include "client/context/generic_view_model.h"
#include "engine/render/sprite.h"
#include "ui/hud/match_player_data.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::UI {

/// One row of the scoreboard.
class MatchStatsRowViewModel final : public GenericViewModel {
public:
    explicit MatchStatsRowViewModel(MatchPlayerData player);

    const MatchPlayerData& Player() const { return *player_; }
    std::string Name() const;
    bool ShowAddFriend() const { return !player_->Mine && !player_->IsBot && !isInvited_; }
    Command AddFriendCommand();
    Command OpenProfileCommand() const;

    static void Fields(auto&& f) {
        f(Extends<MatchStatsRowViewModel, GenericViewModel>);
        f(Member<&MatchStatsRowViewModel::Player>);
        f(Member<&MatchStatsRowViewModel::Name>);
        f(Member<&MatchStatsRowViewModel::ShowAddFriend>);
        f(Member<&MatchStatsRowViewModel::AddFriendCommand>);
        f(Member<&MatchStatsRowViewModel::OpenProfileCommand>);
    }

private:
    const std::shared_ptr<const MatchPlayerData> player_;
    bool isInvited_ = false;
};

/// The scoreboard during the match and in its summary. It shows the moment of the last `SetPlayers`.
class MatchStatsViewModel final : public GenericViewModel {
public:
    /// The player's side with himself first, and all others.
    std::vector<std::shared_ptr<MatchStatsRowViewModel>> BluePlayers, RedPlayers;
    // Set by the summary.
    Ref<Engine::Sprite> ResultSprite;
    std::string ResultTextId;
    Color ResultColor;

    void SetPlayers();
    Command ClosePopupCommand() const;
    /// Executes once.
    Command LeaveMatchButtonCommand();

    static void Fields(auto&& f) {
        f(Extends<MatchStatsViewModel, GenericViewModel>);
        f(Member<&MatchStatsViewModel::BluePlayers>);
        f(Member<&MatchStatsViewModel::RedPlayers>);
        f(Member<&MatchStatsViewModel::ResultSprite>);
        f(Member<&MatchStatsViewModel::ResultTextId>);
        f(Member<&MatchStatsViewModel::ResultColor>);
        f(Member<&MatchStatsViewModel::ClosePopupCommand>);
        f(Member<&MatchStatsViewModel::LeaveMatchButtonCommand>);
    }

private:
    bool hasLeft_ = false;
};

/// The pop-up of the scoreboard, on the object "MatchStats".
class MatchStats final : public SimplePopUp {
public:
    static MatchStats& Current();

    static void Fields(auto&& f) { f(Extends<MatchStats, SimplePopUp>); }
};

}  // namespace Vornholt::UI
