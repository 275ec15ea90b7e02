/*
 * Builds the minimap's picture once at the start by asking the navigation mesh, pixel by pixel,
 * whether a tank can stand there. The samples become coloured pixels, and the same pass finds the
 * bounds of the drivable ground, which ZoomTo then uses. Sampling goes through
 * Minimap::MapToCoords, so the picture and the icons share one coordinate system.
 */
#include <vector>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/navigation/navigation.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "net/common/global_statics.h"
#include "ui/hud/minimap.h"

namespace Vornholt::UI {

/// Draws where tanks can drive into the raw image on its object, so the minimap is true for any map. Then it
/// scales and moves the object until that ground fills its parent.
class MinimapPicture final : public Component {
public:
    Color GroundColor, EdgeColor, BlockedColor;

    void OnStart() override {
        const std::vector<bool> drivable = SampleGround();
        // Pixels outside the picture count as blocked, so the neighbour test below needs no
        // special case at the border.
        const auto isDrivable = [&](int x, int y) {
            return 0 <= x && x < size && 0 <= y && y < size && drivable[static_cast<size_t>(y * size + x)];
        };
        std::vector<Engine::Pixel> pixels;
        Vector2 low{size, size}, high;
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x) {
                const int neighbours =
                    isDrivable(x - 1, y) + isDrivable(x + 1, y) + isDrivable(x, y - 1) + isDrivable(x, y + 1);
                // Blocked pixels grow lighter or darker towards the ground: no drivable neighbour
                // gives BlockedColor, one gives the colour halfway, and two give EdgeColor.
                const Color blocked = Lerp(BlockedColor, EdgeColor, static_cast<float>(neighbours) / 2);
                pixels.push_back(Engine::Pixel::Of(isDrivable(x, y) ? GroundColor : blocked));
                if (!isDrivable(x, y)) continue;
                low = {std::min(low.X, float(x)), std::min(low.Y, float(y))};
                // The upper bound is the far side of the pixel, so a single pixel at 10 reaches
                // from 10 to 11 and has a width.
                high = {std::max(high.X, float(x + 1)), std::max(high.Y, float(y + 1))};
            }
        }
        picture_.SetPixels(pixels);
        Object()->GetComponent<Engine::RawImage>()->SetTexture(&picture_);
        // If no pixel is drivable, low.X is still at its start of 200, and the zoom is left out
        // because there is no extent to divide by.
        if (low.X < high.X) ZoomTo(low / size, high / size);
    }

    static void Fields(auto&& f) {
        f(Member<&MinimapPicture::GroundColor>);
        f(Member<&MinimapPicture::EdgeColor>);
        f(Member<&MinimapPicture::BlockedColor>);
    }
    using Requires = Engine::RawImage;

private:
    static constexpr int size = 200;  // pixels

    /// The corners are shares of the picture.
    void ZoomTo(Vector2 low, Vector2 high) {
        constexpr float margin = 1.06f;
        Engine::Rectangle& picture = Engine::Rectangle::Of(*Object());
        // The longer side decides, so the ground keeps its proportions. In a picture 200 wide,
        // ground from 0.25 to 0.75 gives 0.5 * 200 * 1.06 = 106; a parent 212 wide then means a
        // scale of 2.
        const float extent = std::max(high.X - low.X, high.Y - low.Y) * picture.Size().X * margin;
        const float scale = Engine::Rectangle::Of(*Object()->Parent()).Size().X / extent;
        Object()->SetLocalScale({scale, scale, 1});
        // Brings the middle of the ground to the middle of the parent. At width 200 and scale 2,
        // ground from 0.5 to 1 gives (1 - 1.5) * 200 = -100, a shift to the left; ground already
        // centred gives 0.
        picture.SetAnchoredPosition((Vector2{1, 1} - low - high) * (picture.Size().X * scale / 2));
    }

    /// Row by row, from the bottom up.
    static std::vector<bool> SampleGround() {
        constexpr float step = 2 * Common::MinimapSettings::MinimapHalfSize / size;
        constexpr float tolerance = 1;  // metres: the mesh keeps a tank's radius away from walls
        const int allGround = Engine::Navigation::AreaMask("default");
        std::vector<bool> drivable;
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x) {
                // Samples the middle of each pixel, not its corner. The order of the loops must
                // match the index y * size + x in OnStart.
                const Vector2 middle = Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * step;
                drivable.push_back(
                    Engine::Navigation::Sample(Minimap::MapToCoords(middle), tolerance, allGround).has_value());
            }
        }
        return drivable;
    }

    // The raw image is given the address of this texture, so it is a member and lives as long as
    // the component.
    Engine::Texture picture_{"Minimap", size, size, Engine::Texture::WrapMode::Clamp};
};

namespace {
static_assert(Engine::Registered<MinimapPicture>);
}

}  // namespace Vornholt::UI
