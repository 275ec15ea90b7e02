#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"

namespace Vornholt::UI {

using Engine::Rectangle;

/// Stretches a rectangle that fills its parent over the whole canvas: behind the shell's bar, and to the edges of a
/// screen that is wider than the layouts.
struct FillCanvas final : Engine::Component {
    void OnLateFrame() override {
        const Engine::Canvas* canvas = Engine::Canvas::RootOf(*Object());
        if (!canvas || !Object()->Parent()) return;
        const Engine::Rect whole = Rectangle::Of(*canvas->Object()).BoundsIn(*Object()->Parent());
        const Engine::Rect parent = Rectangle::Of(*Object()->Parent()).Rect();
        const Engine::Vector2 lowerLeft{whole.X - parent.X, whole.Y - parent.Y};
        const Engine::Vector2 upperRight =
            lowerLeft + Engine::Vector2{whole.Width - parent.Width, whole.Height - parent.Height};
        Rectangle& own = Rectangle::Of(*Object());
        if (own.LowerLeftOffset() != lowerLeft) own.SetLowerLeftOffset(lowerLeft);
        if (own.UpperRightOffset() != upperRight) own.SetUpperRightOffset(upperRight);
    }

    static void Fields(auto&&) {}
};

namespace {
static_assert(Engine::Registered<FillCanvas>);
}

}  // namespace Vornholt::UI
