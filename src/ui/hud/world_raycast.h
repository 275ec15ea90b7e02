#pragma once

#include <vector>

#include "engine/ui/pointer_event.h"

namespace Vornholt::UI {

/// What lies under the pointer on the battlefield, the nearest first, whatever of the HUD covers it.
std::vector<Engine::PointerHit> RaycastWorld(const Engine::PointerEvent& event);

}  // namespace Vornholt::UI
