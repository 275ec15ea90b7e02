#include "engine/render/texture.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/math/scalar.h"

namespace Engine {

namespace {
const Register<Texture> registered;
}

Pixel Pixel::Of(const Color& color) {
    const auto channel = [](float share) { return uint8_t(std::clamp(RoundToInt(share * 255), 0, 255)); };
    return {channel(color.R), channel(color.G), channel(color.B), channel(color.A)};
}

Texture::Texture(std::string name, int width, int height, WrapMode wrap)
    : Name(std::move(name)),
      Wrap(wrap),
      width_(std::max(width, 0)),
      height_(std::max(height, 0)),
      pixels_(size_t(width_) * height_) {}

void Texture::SetPixels(std::span<const Pixel> pixels) {
    if (pixels.size() != size_t(width_) * height_) {
        throw std::invalid_argument("A texture of " + std::to_string(width_) + " x " + std::to_string(height_) +
                                    " does not take " + std::to_string(pixels.size()) + " pixels.");
    }
    pixels_.assign(pixels.begin(), pixels.end());
    ++revision_;
}

}  // namespace Engine
