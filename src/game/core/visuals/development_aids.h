#pragma once

#include "engine/core/component.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

/// Stops the game's time while frames go on, so that a developer can look at one moment. Only `--developer` has it.
struct DevelopmentPause {
    static void Begin();
    static void Toggle();
};

/// Begins the development pause whenever its object moves within its parent.
class BreakOnMove final : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 lastPosition_;
};

}  // namespace Vornholt::Game::Core
