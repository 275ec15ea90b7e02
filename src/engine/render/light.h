#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/render/active_list.h"

namespace Engine {

/// Shines along the forward direction of its object, everywhere; with a range, from its place into all directions.
class Light final : public Component, public ActiveList<Light> {
public:
    float Intensity = 1;
    Engine::Color Color;
    Engine::Color Ambient{0.35f, 0.38f, 0.45f, 1};  // of the sun: what reaches places that no light sees
    float Range = 0;                                // metres
    float Fade = 0;                                 // seconds from being switched on until it is dark; 0: it stays
    float Dusk = 0;                                 // of the sun: the share that the scene goes without for now

    /// The oldest one without a range, null when there is none. Only it throws shadows.
    static Light* Sun();
    /// What is left of the intensity.
    float Brightness() const;

    void OnEnable() override;
    void OnDisable() override { Remove(this); }

    static void Fields(auto&& f) {
        f(Member<&Light::Intensity>);
        f(Member<&Light::Color>);
        f(Member<&Light::Ambient>);
        f(Member<&Light::Range>);
        f(Member<&Light::Fade>);
    }

private:
    double since_ = 0;  // game time
};

}  // namespace Engine
