#pragma once

#include "engine/core/scenes.h"
#include "net/common/global_statics.h"

namespace Vornholt::Game::Core {

/// By the active scene; the launcher counts as a match.
inline bool IsInLobby() {
    const Engine::Scene* scene = Engine::Scenes::Active();
    return scene && scene->Name() == Common::GlobalStatics::SceneNameLobby;
}

}  // namespace Vornholt::Game::Core
