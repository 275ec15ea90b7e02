/*
 * Stops and resumes the game's time, on request or as soon as a watched object moves.
 */
#include "game/core/visuals/development_aids.h"

#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/services/device.h"

namespace Vornholt::Game::Core {

using Engine::Loop;

namespace {
static_assert(Engine::Registered<BreakOnMove>);
}

void DevelopmentPause::Begin() {
    // Outside the editor nothing is stopped, though Toggle can still resume a stopped time.
    if (Engine::Device::Current().RunsInEditor) Loop::SetTimeStopped(true);
}

void DevelopmentPause::Toggle() { Loop::IsTimeStopped() ? Loop::SetTimeStopped(false) : Begin(); }

// Starting from the present position keeps the first frame from counting as a move.
void BreakOnMove::OnStart() { lastPosition_ = Object()->LocalPosition(); }

void BreakOnMove::OnFrame() {
    if (std::exchange(lastPosition_, Object()->LocalPosition()) != Object()->LocalPosition()) DevelopmentPause::Begin();
}

}  // namespace Vornholt::Game::Core
