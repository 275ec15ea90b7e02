/*
 * Turns the screen's pixel size and density into one scale for the root canvas, and fits cameras,
 * content and side borders to the used part of the screen. Each frame compares the measurements
 * with the last ones and computes again only after a change. The scale is kept, so that sprite
 * swappers below the canvas can poll it. The drag threshold is converted separately, once at
 * start.
 */
#include "ui/widgets/custom_canvas_scaler.h"

#include <cmath>

#include "client/context/client_statics.h"
#include "engine/core/field_table.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace Vornholt::UI {

using Engine::Axis;
using Engine::Canvas;
using Game::Client::ClientStatics;

namespace {

static_assert(Engine::Registered<CustomCanvasScaler, SpriteSwapper, CustomEventSystem>);

Ref<CustomCanvasScaler> current;

// With a limit of 16:9, a 2400 by 1080 screen uses 1080 * 16 / 9 = 1920 pixels. Unlimited has no
// entry in the table and so gets the full width.
float UsedWidth(Vector2 screen, CustomCanvasScaler::AspectRatio limit) {
    using enum CustomCanvasScaler::AspectRatio;
    constexpr std::pair<CustomCanvasScaler::AspectRatio, float> ratios[] = {
        {Ratio16To10, 1.6f}, {Ratio16To9, 16.f / 9}, {Ratio4To3, 4.f / 3}, {Ratio5To4, 1.25f}};
    for (const auto& [name, ratio] : ratios) {
        // In hundredths, so that a screen of nearly that shape gets no borders of a pixel.
        if (name == limit && Engine::ToInt(ratio * 100) < Engine::ToInt(screen.X / screen.Y * 100)) {
            return screen.Y * ratio;
        }
    }
    return screen.X;
}

}  // namespace

CustomCanvasScaler* CustomCanvasScaler::Current() { return current.Get(); }

void CustomCanvasScaler::OnWake() {
    current = this;
    ClientStatics::CanvasReferenceWidth = ReferenceResolution.X;
}

void CustomCanvasScaler::OnDisable() {
    // Forgetting the measurements makes the next OnEnable compute again even on an unchanged
    // screen.
    measured_ = {};
    Apply(1, 100);
}

void CustomCanvasScaler::Handle() {
    const std::array measured{float(Engine::Screen::Width), float(Engine::Screen::Height), Engine::Screen::DotsPerInch};
    if (measured == measured_ || Engine::Screen::Width <= 0 || Engine::Screen::Height <= 0) return;
    const auto* canvas = Object()->GetComponent<Canvas>();
    if (!canvas || !canvas->IsRoot()) return;
    // Stored only after the checks above, so a canvas that is not yet a root is tried again in the
    // next frame.
    measured_ = measured;
    if (canvas->Mode() == Canvas::RenderMode::World) return Apply(DynamicPixelsPerUnit, ReferencePixelsPerUnit);
    HandleCustomScale({measured[0], measured[1]},
                      Engine::Screen::DotsPerInch > 0 ? Engine::Screen::DotsPerInch : FallbackScreenDPI);
}

void CustomCanvasScaler::HandleCustomScale(Vector2 screen, float dotsPerInch) {
    const Vector2 used{UsedWidth(screen, MaxAspectRatio), screen.Y};
    const float referenceDotsPerInch = ReferenceResolution.X / ReferenceScreenSize.X;
    // The density cancels out, because SizeScale takes inches. With the default settings the scale
    // is the used width / 1334, so 1920 pixels give about 1.44.
    const float scale = dotsPerInch / referenceDotsPerInch * SizeScale(used * (1 / dotsPerInch)) * ScaleFactor;
    Apply(scale, ReferencePixelsPerUnit * referenceDotsPerInch / DefaultSpriteDPI);

    // For 1920 of 2400 pixels the share is 0.8, and the viewport starts at 0.1.
    const float share = used.X / screen.X;
    for (const auto& camera : {MatchCamera, WorldSpaceUICamera}) {
        if (camera) camera->Viewport = {(1 - share) / 2, 0, share, 1};
    }
    if (MainContent) {
        // Sizes are in canvas units, hence the division by the scale: 1920 pixels become 1334
        // units again, and a border of 240 pixels about 167.
        MainContent->SetSize(Axis::Horizontal, used.X / scale);
        MainContent->SetSize(Axis::Vertical, used.Y / scale);
    }
    if (!LeftBorder || !RightBorder) return;
    for (const auto& border : {LeftBorder, RightBorder}) {
        border->SetSize(Axis::Horizontal, (screen.X - used.X) / 2 / scale);
        border->Object()->SetActive(used.X < screen.X);
    }
}

// Shrink takes the larger ratio and Expand the smaller. The blend is done on logarithms, so that
// double and half cancel out: ratios 2 and 0.5 at 0.5 give 1, where a plain mean would give 1.25.
float CustomCanvasScaler::SizeScale(Vector2 inches) const {
    const float byWidth = inches.X / ReferenceScreenSize.X, byHeight = inches.Y / ReferenceScreenSize.Y;
    if (ScreenMatchMode == MatchMode::Shrink) return std::max(byWidth, byHeight);
    if (ScreenMatchMode == MatchMode::Expand) return std::min(byWidth, byHeight);
    return std::exp2(std::lerp(std::log2(byWidth), std::log2(byHeight), std::clamp(MatchWidthOrHeight, 0.f, 1.f)));
}

void CustomCanvasScaler::Apply(float scale, float referencePixelsPerUnit) {
    scale_ = scale;
    if (auto* canvas = Object()->GetComponent<Canvas>()) {
        canvas->SetScaleFactor(scale);
        canvas->SetReferencePixelsPerUnit(referencePixelsPerUnit);
    }
}

// Only the part that sticks out counts: a left edge at -30 against -20 moves the rectangle by 10.
// Sticking out equally on both sides gives no shift. The shift is measured in canvas coordinates
// but added to the anchored position, so the parent must have the canvas's scale and rotation.
void CustomCanvasScaler::KeepInside(Engine::Rectangle& rectangle) const {
    const Engine::Rect inner = rectangle.BoundsIn(*Object());
    const Engine::Rect outer = (MainContent ? *MainContent : Engine::Rectangle::Of(*Object())).BoundsIn(*Object());
    const auto shift = [](float start, float size, float outerStart, float outerSize) {
        return std::max(outerStart - start, 0.f) - std::max(start + size - outerStart - outerSize, 0.f);
    };
    rectangle.SetAnchoredPosition(rectangle.AnchoredPosition() +
                                  Vector2{shift(inner.X, inner.Width, outer.X, outer.Width),
                                          shift(inner.Y, inner.Height, outer.Y, outer.Height)});
}

// Sets a sprite only when the choice changes. It starts as normal, so the image must already hold
// the normal sprite in the layout.
void SpriteSwapper::OnFrame() {
    const auto* scaler = Object()->GetComponentInParent<CustomCanvasScaler>();
    if (!scaler || scaler->ShouldUseHighRes() == usesHighRes_) return;
    usesHighRes_ = !usesHighRes_;
    if (auto* image = Object()->GetComponent<Engine::Image>()) {
        image->SetSprite(usesHighRes_ ? HighResSprite : NormalSprite);
    }
}

void CustomEventSystem::OnStart() {
    DragThreshold = std::trunc(ClientStatics::ConvertMillimeterToPixel(DragThresholdMM));
}

}  // namespace Vornholt::UI
