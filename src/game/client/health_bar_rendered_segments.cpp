#include "game/client/health_bar_rendered_segments.h"

#include <array>

#include "engine/core/field_table.h"
#include "engine/math/scalar.h"
#include "engine/render/texture.h"
#include "engine/ui/image.h"

namespace Vornholt::Game::Client {

namespace {

static_assert(Engine::Registered<HealthBarRenderedSegments>);

constexpr int32_t textureWidth = 128;

}  // namespace

void HealthBarRenderedSegments::OnWake() {
    texture_ = std::make_shared<Engine::Texture>("Segments", textureWidth, 1, Engine::Texture::WrapMode::Clamp);
    SegmentsRawImage->SetTexture(texture_.get());
}

void HealthBarRenderedSegments::CalculateRenderedSegments(float maxValue, float pointsPerSegment, bool bigSegments,
                                                          int32_t smallPerBig) {
    maxValue_ = maxValue;
    UpdateRenderedSegments(maxValue, pointsPerSegment, bigSegments, smallPerBig);
}

void HealthBarRenderedSegments::UpdateRenderedSegments(float value, float pointsPerSegment, bool bigSegments,
                                                       int32_t smallPerBig) {
    if (!texture_ || value > maxValue_ || !(pointsPerSegment > 0)) return;
    std::array<Engine::Pixel, textureWidth> pixels{};
    for (int32_t mark = Engine::ToInt(value / pointsPerSegment); mark > 0; --mark) {
        const int32_t middle = Engine::ToInt(textureWidth / maxValue_ * pointsPerSegment * static_cast<float>(mark));
        const int32_t reach = bigSegments && smallPerBig > 0 && mark % smallPerBig == 0 ? 1 : 0;
        for (int32_t x = std::max(middle - reach, 0); x <= std::min(middle + reach, textureWidth - 1); ++x)
            pixels[x].A = 255;
    }
    texture_->SetPixels(pixels);
}

}  // namespace Vornholt::Game::Client
