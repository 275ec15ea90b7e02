#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/render/active_list.h"
#include "engine/render/texture.h"

namespace Engine {

/// Has the file of a large picture unpacked ahead: else the first frame that shows it would stand still for that time.
class ShownLater final : public Component, public ActiveList<ShownLater> {
public:
    Ref<Engine::Texture> Texture;

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }

    static void Fields(auto&& f) { f(Member<&ShownLater::Texture>); }
};

}  // namespace Engine
