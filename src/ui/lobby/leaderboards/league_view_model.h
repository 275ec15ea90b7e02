#pragma once

#include "client/context/generic_view_model.h"
#include "client/context/lobby_messages.h"
#include "engine/math/color.h"
#include "ui/lobby/rewards/reward_item_view_model.h"

namespace Vornholt::UI {

/// A row of a league's table.
class RankItemViewModel final : public GenericViewModel {
public:
    int32_t Rank = 0;
    std::string DisplayPlayerName, FullPlayerName;
    /// Solo: the best and the average time of a match. Versus: the score and the share of victories.
    std::string Score, Average;
    /// What the rank earns at the end of the season.
    int32_t BattlePointsReward = 0;
    std::string TankId;
    /// Nobody holds the rank.
    bool IsPlaceHolder = false;

    Ref<Engine::Sprite> RankIcon() const;
    Ref<Engine::Sprite> TankIcon() const;
    bool IsLocalPlayer() const;
    Engine::Color DisplayPlayerNameColor() const;
    Command OpenProfileCommand() const;

    static void Fields(auto&& f) {
        using Self = RankItemViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Rank>);
        f(Member<&Self::DisplayPlayerName>);
        f(Member<&Self::Score>);
        f(Member<&Self::Average>);
        f(Member<&Self::BattlePointsReward>);
        f(Member<&Self::IsPlaceHolder>);
        f(Member<&Self::RankIcon>);
        f(Member<&Self::TankIcon>);
        f(Member<&Self::IsLocalPlayer>);
        f(Member<&Self::DisplayPlayerNameColor>);
        f(Member<&Self::OpenProfileCommand>);
    }
};

/// One of the season's two leagues: its first ten, and the player's own place in it.
class LeagueViewModel final : public GenericViewModel {
public:
    enum class Kind { Solo, Pvp };
    using RankList = std::vector<std::shared_ptr<RankItemViewModel>>;

    LeagueViewModel(Kind kind, const FromLobby::LeaderboardData& data);

    /// 0 for none.
    int32_t Rank = 0;
    std::string Score;
    bool IsParticipating = false;
    /// The first three, and the next seven.
    RankList TopRanks, Ranks;
    RewardItemList RewardItems;
    Command ShowRewardRanksCommand;

    bool IsRanked() const { return Rank > 0; }
    std::string RankText() const { return Rank == 0 ? "?" : std::to_string(Rank); }

    static void Fields(auto&& f) {
        using Self = LeagueViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Rank>);
        f(Member<&Self::Score>);
        f(Member<&Self::TopRanks>);
        f(Member<&Self::Ranks>);
        f(Member<&Self::RewardItems>);
        f(Member<&Self::ShowRewardRanksCommand>);
        f(Member<&Self::IsRanked>);
        f(Member<&Self::RankText>);
    }

private:
    template <class Entry>
    void ReadTable(const std::vector<Entry>& entries, const std::vector<FromLobby::RewardRank>& tiers);
};

}  // namespace Vornholt::UI
