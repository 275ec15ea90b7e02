#pragma once

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/hud_mapping.h"

namespace Vornholt::UI {

/// None when the HUD has no such element.
inline SceneObject* FindHudElement(HudElementType element) {
    return Engine::Require(HudManager::Current().Object()->GetComponent<HudMapping>()).Resolve(element);
}

}  // namespace Vornholt::UI
