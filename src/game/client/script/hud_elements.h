#pragma once

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/hud_mapping.h"

namespace Vornholt::Game::Client {

/// None when the HUD has no such element.
inline SceneObject* FindHudElement(UI::HudElementType element) {
    return Engine::Require(UI::HudManager::Current().Object()->GetComponent<UI::HudMapping>()).Resolve(element);
}

}  // namespace Vornholt::Game::Client
