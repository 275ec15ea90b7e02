#pragma once

#include <memory>

#include "dev/devlobby/protocols.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/rewards.h"
#include "ui/lobby/generic_selection.h"
#include "ui/lobby/shop/tank_purchase_main.h"

namespace Vornholt::Game::Client {
struct News;
}
namespace Vornholt::UI {
struct RewardRanksPopupViewModel;
}

// What some scenes show that the sample player's account does not have.
namespace Vornholt::Dev {

/// A victory, which has brought all missions forward.
std::shared_ptr<ToClient::MatchFinished> SampleMatch();
/// Half of the days are claimed, and the next one can be.
std::shared_ptr<ToClient::RewardStatus> SampleSupplyDrop();
std::shared_ptr<UI::RewardRanksPopupViewModel> SampleRewardRanks();
std::shared_ptr<Game::Client::News> SampleNews();
/// All components, in different numbers.
UI::GenericSelection SampleSelection();

/// For the older purchase panel.
struct TestUserTank final : UI::IUserTank {
    std::string TankId() const override { return "Test001"; }
    std::string TankName() const override { return "TestTank"; }
    int32_t OfferIdBattlePoints() const override { return 1; }
    int32_t PriceBattlePoints() const override { return 10; }
    int32_t OfferIdBraskPoints() const override { return 2; }
    int32_t PriceBraskPoints() const override { return 20; }
    bool IsOwned() const override { return true; }
    bool IsFreeToPlay() const override { return false; }
    bool IsPurchasable() const override { return true; }
};

}  // namespace Vornholt::Dev
