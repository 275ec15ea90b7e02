#pragma once

#include <memory>

#include "dev/devlobby/protocols.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/rewards.h"
#include "ui/lobby/generic_selection.h"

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

}  // namespace Vornholt::Dev
