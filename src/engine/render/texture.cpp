/*
 * Makes PNG files loadable as textures and keeps the pixels of textures written by code. During
 * static initialisation a loader for ".png" goes to the AssetStore; it reads the file, takes just
 * the size from its header and leaves the picture encoded. A texture made from a size holds its
 * own pixels instead, which SetPixels replaces as a whole.
 */
#include "engine/render/texture.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "engine/assets/asset_error.h"
#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/math/scalar.h"
#include "engine/render/shown_later.h"

namespace Engine {

namespace {

static_assert(Registered<Texture, ShownLater>);

/// The two numbers at the start of every such file, without which layouts could not be made on a server.
std::pair<int, int> SizeOfPng(const std::string& path, std::string_view file) {
    // A PNG opens with 8 bytes of signature and 8 of chunk length and type, so the width stands at
    // byte 16 and the height at 20.
    constexpr size_t start = 16;
    if (file.size() < start + 8 || file.substr(1, 3) != "PNG") {
        Logger::Get("Assets").Error(path + " is no PNG file");
        throw AssetError({path + ": this is no PNG file"});
    }
    const auto number = [&](size_t at) {
        uint32_t value = 0;
        // Big-endian: the bytes 0, 0, 2, 128 give 640. The cast keeps bytes from 128 on from
        // counting as negative.
        for (size_t i = 0; i < 4; ++i) value = value << 8 | uint8_t(file[at + i]);
        return int(std::min(value, 1u << 16));
    };
    return {number(start), number(start + 4)};
}

const bool texturesReadPng = [] {
    AssetStore::AddFormat<Texture>(".png", [](AssetStore& store, const std::string& path) -> std::unique_ptr<Asset> {
        std::string file = store.Read(path);
        const auto [width, height] = SizeOfPng(path, file);
        return std::make_unique<Texture>(std::filesystem::path(path).stem(), width, height, std::move(file));
    });
    return true;
}();

}  // namespace

Pixel Pixel::Of(const Color& color) {
    // Clamped before it is narrowed: a share of 2 gives 510, which would otherwise wrap to 254.
    const auto channel = [](float share) { return uint8_t(std::clamp(RoundToInt(share * 255), 0, 255)); };
    return {channel(color.R), channel(color.G), channel(color.B), channel(color.A)};
}

// Negative sizes count as 0, and the pixel count is multiplied in size_t, beyond the range of int.
Texture::Texture(std::string name, int width, int height, WrapMode wrap)
    : Name(std::move(name)),
      Wrap(wrap),
      width_(std::max(width, 0)),
      height_(std::max(height, 0)),
      pixels_(size_t(width_) * height_) {}

Texture::Texture(std::string name, int width, int height, std::string file)
    : Name(std::move(name)), Encoded(std::move(file)), width_(width), height_(height) {}

void Texture::SetPixels(std::span<const Pixel> pixels) {
    if (pixels.size() != size_t(width_) * height_) {
        throw std::invalid_argument("A texture of " + std::to_string(width_) + " x " + std::to_string(height_) +
                                    " does not take " + std::to_string(pixels.size()) + " pixels.");
    }
    pixels_.assign(pixels.begin(), pixels.end());
    ++revision_;
}

}  // namespace Engine
