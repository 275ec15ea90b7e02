#pragma once

#include <vector>

#include "engine/core/event.h"

namespace Vornholt::Game::Client {

class DataContext;

/// The badges that follow from what the lobby has said. Each subject has one function, which asks the data context
/// alone and runs whenever they change. So it does not matter when, or how, the lobby has said it.
class LobbyBadges {
public:
    explicit LobbyBadges(DataContext& data);

private:
    std::vector<Engine::Subscription> listening_;
};

}  // namespace Vornholt::Game::Client
