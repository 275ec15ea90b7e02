#pragma once

#include "client/context/navigation.h"

namespace Vornholt::UI {

struct RewardRankItemViewModel final : GenericViewModel {
    std::string RanksText, BattlePointsRewardText;
    /// The player's own rank is among them.
    bool HasHighlight = false;

    static void Fields(auto&& f) {
        f(Extends<RewardRankItemViewModel, GenericViewModel>);
        f(Member<&RewardRankItemViewModel::RanksText>);
        f(Member<&RewardRankItemViewModel::BattlePointsRewardText>);
        f(Member<&RewardRankItemViewModel::HasHighlight>);
    }
};

/// Which ranks of a leaderboard earn how much at the end of the season. The leaderboard's screen fills it.
struct RewardRanksPopupViewModel final : PopUp<PopUpId::RewardRanks> {
    std::string Title;
    std::vector<std::shared_ptr<RewardRankItemViewModel>> RewardRanks;

    static void Fields(auto&& f) {
        f(Extends<RewardRanksPopupViewModel, IPopUpViewModel>);
        f(Member<&RewardRanksPopupViewModel::Title>);
        f(Member<&RewardRanksPopupViewModel::RewardRanks>);
    }
};

/// Cannot execute without a pop-up.
Command ShowRewardRanksCommand(std::shared_ptr<RewardRanksPopupViewModel> popUp);

}  // namespace Vornholt::UI
