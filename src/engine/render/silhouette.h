#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/render/active_list.h"

namespace Engine {

/// Where other solids cover those below its object's root, they show through in one flat colour.
class Silhouette final : public Component, public ActiveList<Silhouette> {
public:
    Engine::Color Color;

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }

    static void Fields(auto&& f) { f(Member<&Silhouette::Color>); }
};

}  // namespace Engine
