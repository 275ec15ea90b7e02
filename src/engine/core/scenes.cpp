#include "engine/core/scenes.h"

#include "engine/core/scene_object.h"

namespace Engine {

namespace {

struct SceneState {
    Ref<Scene> Active;
};

SceneState& State() {
    static auto& state = *new SceneState;
    return state;
}

}  // namespace

Scene* Scenes::Active() {
    if (!State().Active) State().Active = new Scene;
    return State().Active.Get();
}

}  // namespace Engine
