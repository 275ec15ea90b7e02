#include "engine/ui/glyph_atlas.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/ui/font.h"

namespace Engine {

namespace {

constexpr int smallest = 1024, largest = 4096;  // texels across
constexpr int gap = 1;                          // between glyphs, else neighbours shine in

struct Key {
    const Font* Weight;
    uint32_t Index, Size;  // in quarters of 1/64 pixel, together with the pen's

    bool operator==(const Key&) const = default;
};

struct KeyHash {
    size_t operator()(const Key& key) const {
        uint64_t hash = reinterpret_cast<uintptr_t>(key.Weight) + (uint64_t{key.Index} << 32 | key.Size);
        hash *= 0x9e3779b97f4a7c15;
        return hash ^ hash >> 32;
    }
};

/// A row of glyphs of about the same height.
struct Shelf {
    int Y, Height, X = gap;
};

struct AtlasState {
    std::unique_ptr<Texture> Picture;
    /// Until `Finish`: the texts that were built before the atlas grew still point to them.
    std::vector<std::unique_ptr<Texture>> Outgrown;
    std::vector<Pixel> Pixels;
    std::vector<Shelf> Shelves;
    std::unordered_map<Key, GlyphAtlas::Glyph, KeyHash> Glyphs;
    uint64_t Generation = 0;
    bool Changed = false;
    int Texels = 0;  // that glyphs cover
    /// The glyphs of the first frame after `Begin`, in which all texts look them up again; none until its end.
    std::optional<int> TexelsInUse;

    void Begin(int size) {
        if (!Picture || Picture->Width() != size) {
            Outgrown.push_back(std::move(Picture));
            Picture = std::make_unique<Texture>("Glyphs", size, size, Texture::WrapMode::Clamp);
        }
        Pixels.assign(static_cast<size_t>(size) * static_cast<size_t>(size), {255, 255, 255, 0});
        Shelves.clear();
        Glyphs.clear();
        ++Generation;
        Changed = true;
        Texels = 0;
        TexelsInUse.reset();
    }

    /// Drops all glyphs, since most are of texts and window sizes long gone. It grows only when those in use would
    /// soon fill it again.
    void MakeRoom() {
        const int size = Picture->Width();
        const bool isCrowded = !TexelsInUse || *TexelsInUse > size * size / 4;
        Begin(isCrowded ? std::min(size * 2, largest) : size);
    }

    /// The lower left corner of free room; none when it is full.
    std::optional<std::pair<int, int>> Reserve(int width, int height) {
        const int size = Picture->Width();
        for (Shelf& shelf : Shelves) {
            if (shelf.Height < height || shelf.Height > height + height / 4 + 2 || shelf.X + width + gap > size) {
                continue;
            }
            const int x = shelf.X;
            shelf.X += width + gap;
            return std::pair(x, shelf.Y);
        }
        const int y = Shelves.empty() ? gap : Shelves.back().Y + Shelves.back().Height + gap;
        if (y + height + gap > size || width + 2 * gap > size) return {};
        Shelves.push_back({y, height, gap + width + gap});
        return std::pair(gap, y);
    }
};

AtlasState& State() {
    static auto& state = *new AtlasState;
    if (!state.Picture) state.Begin(smallest);
    return state;
}

}  // namespace

const GlyphAtlas::Glyph& GlyphAtlas::Find(const Font& font, uint32_t index, float pixels, int quarters) {
    AtlasState& state = State();
    const Key key{&font, index, static_cast<uint32_t>(std::lround(pixels * 64)) * 4 + static_cast<uint32_t>(quarters)};
    if (const auto known = state.Glyphs.find(key); known != state.Glyphs.end()) return known->second;

    const Font::Picture picture = font.Draw(index, pixels, static_cast<float>(quarters) * 0.25f);
    Glyph glyph;
    if (picture.Width > 0 && picture.Height > 0) {
        auto room = state.Reserve(picture.Width, picture.Height);
        if (!room) {
            state.MakeRoom();
            room = state.Reserve(picture.Width, picture.Height);
        }
        if (room) {
            const auto [x, y] = *room;
            const int size = state.Picture->Width();
            for (int row = 0; row < picture.Height; ++row) {
                const uint8_t* from = &picture.Coverage[static_cast<size_t>(row) * static_cast<size_t>(picture.Width)];
                Pixel* to =
                    &state.Pixels[static_cast<size_t>(y + picture.Height - 1 - row) * static_cast<size_t>(size) +
                                  static_cast<size_t>(x)];
                for (int column = 0; column < picture.Width; ++column) to[column].A = from[column];
            }
            const auto width = static_cast<float>(picture.Width), height = static_cast<float>(picture.Height);
            const float texel = 1 / static_cast<float>(size);
            glyph.Place = {static_cast<float>(picture.Left), static_cast<float>(picture.Top) - height, width, height};
            glyph.Uv = {static_cast<float>(x) * texel, static_cast<float>(y) * texel, width * texel, height * texel};
            state.Changed = true;
            state.Texels += picture.Width * picture.Height;
        }
    }
    return state.Glyphs.emplace(key, glyph).first->second;
}

Texture* GlyphAtlas::Texture() { return State().Picture.get(); }

uint64_t GlyphAtlas::Generation() { return State().Generation; }

void GlyphAtlas::Finish() {
    AtlasState& state = State();
    state.Outgrown.clear();
    if (!state.TexelsInUse) state.TexelsInUse = state.Texels;
    if (!std::exchange(state.Changed, false)) return;
    state.Picture->SetPixels(state.Pixels);
}

}  // namespace Engine
