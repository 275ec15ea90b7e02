#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/render/active_list.h"

namespace Engine {

/// Shines along the forward direction of its object, everywhere.
class Light final : public Component, public ActiveList<Light> {
public:
    float Intensity = 1;
    Engine::Color Color;
    Engine::Color Ambient{0.35f, 0.38f, 0.45f, 1};  // what reaches places that no light sees

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }

    static void Fields(auto&& f) {
        f("Intensity", &Light::Intensity);
        f("Color", &Light::Color);
        f("Ambient", &Light::Ambient);
    }
};

}  // namespace Engine
