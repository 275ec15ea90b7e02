#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/texture.h"

namespace Engine {

/// A picture in memory; rows from the bottom up.
struct Picture {
    int Width = 0, Height = 0;
    std::vector<Pixel> Pixels;

    const Pixel& At(int x, int y) const { return Pixels.at(size_t(y) * size_t(Width) + size_t(x)); }
};

/// From the bytes of a PNG file. Throws when they are none.
Picture ReadPicture(std::string_view bytes);
void WritePicture(const Picture& picture, const std::string& path);

}  // namespace Engine
