#pragma once

#include <set>
#include <string>

namespace Vornholt::Game::Core {
struct TankSpecification;
}

namespace Vornholt::UI {

/// The names of all objects at which the guided tutorials of the lobby point when they lead to this tank.
std::set<std::string> TargetsOfGuidedTutorials(const Game::Core::TankSpecification& tank);

}  // namespace Vornholt::UI
