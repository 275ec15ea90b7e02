#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"

namespace Engine {

struct Pixel {
    uint8_t R = 0, G = 0, B = 0, A = 0;

    constexpr bool operator==(const Pixel&) const = default;
    static Pixel Of(const Color& color);
};

/// A picture: a file, written by code, or drawn by a camera. Files such as "Icons/flag.png" are textures, and sprites
/// too.
class Texture final : public Asset {
public:
    CLASS_ENUM(WrapMode, int32_t, Repeat, Clamp);

    Texture() = default;
    /// Transparent until it is written or drawn into.
    Texture(std::string name, int width, int height, WrapMode wrap = WrapMode::Repeat);
    /// From a file.
    Texture(std::string name, int width, int height, std::string encoded);

    std::string Name;
    WrapMode Wrap = WrapMode::Repeat;
    /// The bytes of the file that holds the picture, until the device that shows it takes them.
    std::string Encoded;

    int Width() const { return width_; }
    int Height() const { return height_; }

    /// Rows from the bottom up; empty while a file or a camera provides the picture.
    std::span<const Pixel> Pixels() const { return pixels_; }
    /// Takes width * height pixels; fails with another number.
    void SetPixels(std::span<const Pixel> pixels);
    /// Grows whenever the pixels were written: a device compares it with that of its copy.
    uint32_t Revision() const { return revision_; }

    static void Fields(auto&& f) {
        f(Member<&Texture::Name>);
        f(Member<&Texture::Wrap>);
        f(Member<&Texture::width_>);
        f(Member<&Texture::height_>);
    }

private:
    int width_ = 0, height_ = 0;
    std::vector<Pixel> pixels_;
    uint32_t revision_ = 0;
};

}  // namespace Engine
