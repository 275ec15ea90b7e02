#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class RawImage;
class Texture;
}  // namespace Engine

namespace Vornholt::Game::Client {

/// Draws the marks between the segments of a health bar into a texture of its own. That costs a draw call for each bar,
/// so the bars over the units use `SegmentLines`.
class HealthBarRenderedSegments final : public Component {
public:
    Ref<Engine::RawImage> SegmentsRawImage;

    /// Sets the maximum, and draws the marks of a full bar.
    void CalculateRenderedSegments(float maxValue, float pointsPerSegment, bool bigSegments, int32_t smallPerBig);
    /// Draws the marks up to the value; one above the maximum changes nothing.
    void UpdateRenderedSegments(float value, float pointsPerSegment, bool bigSegments, int32_t smallPerBig);

    void OnWake() override;

    static void Fields(auto&& f) { f(Member<&HealthBarRenderedSegments::SegmentsRawImage>); }

private:
    std::shared_ptr<Engine::Texture> texture_;
    float maxValue_ = 1;
};

}  // namespace Vornholt::Game::Client
