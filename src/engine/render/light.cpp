/*
 * Lights join the shared list when enabled, and a fading one dims with its age.
 */
#include "engine/render/light.h"

#include "engine/core/field_table.h"
#include "engine/core/time.h"

namespace Engine {

namespace {
static_assert(Registered<Light>);
}

Light* Light::Sun() {
    const auto sun = std::ranges::find(All(), 0.f, &Light::Range);
    return sun == All().end() ? nullptr : *sun;
}

float Light::Brightness() const {
    const float age = Time::GameTime() - since_;
    // Intensity 2 and Fade 4 give 1.5 at age 1, and 0 from age 4 on.
    return Fade > 0 ? Intensity * std::max(1 - age / Fade, 0.f) : Intensity;
}

void Light::OnEnable() {
    since_ = Time::GameTime();
    Add(this);
}

}  // namespace Engine
