#pragma once

#include <array>

#include "engine/core/enum.h"
#include "engine/render/sprite.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rectangle.h"
#include "game/core/engine_names.h"

namespace Engine {
class Camera;
}

namespace Vornholt::UI {

/// Scales the root canvas on its object so that layouts have the same proportions on every screen: by default 1334
/// units fill the width. A screen wider than `MaxAspectRatio` is used in its middle only.
class CustomCanvasScaler final : public Component {
public:
    CLASS_ENUM(MatchMode, int32_t, MatchWidthOrHeight, Expand, Shrink);
    CLASS_ENUM(AspectRatio, int32_t, Unlimited, Ratio16To10, Ratio16To9, Ratio4To3, Ratio5To4);

    /// The one that woke last, while it lives.
    static CustomCanvasScaler* Current();

    float ScaleFactor = 1;                     // on top of the computed scale
    Vector2 ReferenceScreenSize{4.09f, 2.3f};  // inches
    Vector2 ReferenceResolution{1334, 750};
    AspectRatio MaxAspectRatio = AspectRatio::Ratio16To9;
    MatchMode ScreenMatchMode = MatchMode::MatchWidthOrHeight;
    float MatchWidthOrHeight = 0;  // 0 follows the width, 1 the height
    float FallbackScreenDPI = 96, DefaultSpriteDPI = 326;
    float ReferencePixelsPerUnit = 100;
    float DynamicPixelsPerUnit = 1;  // of a canvas in the world

    // All optional. The cameras and the content take the used area, the borders what is left beside it.
    Ref<Engine::Camera> WorldSpaceUICamera, MatchCamera;
    Ref<Engine::Rectangle> MainContent, LeftBorder, RightBorder;

    bool ShouldUseHighRes() const { return scale_ > 1.5f; }
    /// Moves a rectangle on this canvas by as much as it sticks out of the main content.
    void KeepInside(Engine::Rectangle& rectangle) const;

    void OnWake() override;
    void OnEnable() override { Handle(); }
    void OnDisable() override;
    /// A window may be resized at any time.
    void OnFrame() override { Handle(); }

    static void Fields(auto&& f) {
        using Self = CustomCanvasScaler;
        f(Member<&Self::ScaleFactor>);
        f(Member<&Self::ReferenceScreenSize>);
        f(Member<&Self::ReferenceResolution>);
        f(Member<&Self::MaxAspectRatio>);
        f(Member<&Self::ScreenMatchMode>);
        f(Member<&Self::MatchWidthOrHeight>);
        f(Member<&Self::FallbackScreenDPI>);
        f(Member<&Self::DefaultSpriteDPI>);
        f(Member<&Self::ReferencePixelsPerUnit>);
        f(Member<&Self::DynamicPixelsPerUnit>);
        f(Member<&Self::WorldSpaceUICamera>);
        f(Member<&Self::MatchCamera>);
        f(Member<&Self::MainContent>);
        f(Member<&Self::LeftBorder>);
        f(Member<&Self::RightBorder>);
    }

private:
    void Handle();
    void HandleCustomScale(Vector2 screen, float dotsPerInch);
    float SizeScale(Vector2 inches) const;
    void Apply(float scale, float referencePixelsPerUnit);

    float scale_ = 1;
    std::array<float, 3> measured_{};  // width, height and density of the screen at the last computation
};

/// Shows the sharper of two sprites on a canvas that is scaled up much.
class SpriteSwapper final : public Component {
public:
    Ref<Engine::Sprite> NormalSprite, HighResSprite;

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&SpriteSwapper::NormalSprite>);
        f(Member<&SpriteSwapper::HighResSprite>);
    }

private:
    bool usesHighRes_ = false;
};

/// A drag begins after the same distance of the finger on every screen.
class CustomEventSystem final : public Engine::EventSystem {
public:
    float DragThresholdMM = 2;

    void OnStart() override;

    static void Fields(auto&& f) { f(Member<&CustomEventSystem::DragThresholdMM>); }
};

}  // namespace Vornholt::UI
