// The kinds of bars that templates of health bars are put together from.
#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "ui/hud/combi_health_bar.h"

namespace Vornholt::UI {

class SimpleStatusBar final : public StatusBar {
public:
    Ref<Engine::Slider> StatusSlider;

    StatusBar& AdjustMax(int32_t maximum) override {
        StatusSlider->SetMaximum(static_cast<float>(maximum));
        return *this;
    }

    StatusBar& AdjustCurrent(int32_t points) override {
        StatusSlider->SetValue(static_cast<float>(points));
        return *this;
    }

    StatusBar& ChangeBarColor(const Color& color) override {
        Engine::Require(StatusSlider->FillRectangle()->Object()->GetComponent<Engine::Image>()).SetColor(color);
        return *this;
    }

    StatusBar& Show(bool show) override {
        StatusSlider->Object()->SetActive(show);
        return *this;
    }

    static void Fields(auto&& f) { f(Member<&SimpleStatusBar::StatusSlider>); }
};

/// Adds something to another bar, and passes all calls on to it.
class StatusBarDecorator : public StatusBar {
public:
    Ref<StatusBar> InnerBar;

    StatusBar& AdjustMax(int32_t maximum) override { return InnerBar->AdjustMax(maximum), *this; }
    StatusBar& AdjustCurrent(int32_t points) override { return InnerBar->AdjustCurrent(points), *this; }
    StatusBar& ChangeBarColor(const Color& color) override { return InnerBar->ChangeBarColor(color), *this; }
    StatusBar& Show(bool show) override { return InnerBar->Show(show), *this; }
    void Reset() override { InnerBar->Reset(); }

    static void Fields(auto&& f) { f(Member<&StatusBarDecorator::InnerBar>); }
};

/// Shows the latest damage as a chunk at the end of the bar, which shrinks to nothing.
class AnimatedHealthBar final : public StatusBarDecorator {
public:
    Ref<Engine::Image> Chunk;  // its parent is as wide as the whole bar
    float AnimationTime = 1;   // seconds
    Color DamageColor, HealingColor{0.5f, 0.5f, 0.5f};
    bool ShowHealing = false;

    StatusBar& AdjustMax(int32_t maximum) override {
        maxHealth_ = static_cast<float>(maximum);
        return StatusBarDecorator::AdjustMax(maximum);
    }

    StatusBar& AdjustCurrent(int32_t points) override {
        const auto health = static_cast<float>(points);
        const float damage = (health_ == 0 ? 0 : health_ - health) + VisibleDamage();
        damage_ = damage > 0 || ShowHealing ? damage : 0;
        health_ = health;
        startTime_ = Engine::Time::GameTime();
        Chunk->SetColor(damage_ < 0 ? HealingColor : DamageColor);
        return StatusBarDecorator::AdjustCurrent(points);
    }

    void Reset() override {
        health_ = damage_ = 0;
        StatusBarDecorator::Reset();
    }

    void OnLateFrame() override {
        const float damage = VisibleDamage();
        Chunk->SetEnabled(damage != 0 && maxHealth_ > 0);
        if (!Chunk->Enabled()) return;
        const auto share = [this](float points) { return std::clamp(points / maxHealth_, 0.f, 1.f); };
        Engine::Rectangle::Of(*Chunk->Object())
            .SetAnchors({share(health_ + std::min(damage, 0.f)), 0}, {share(health_ + std::max(damage, 0.f)), 1});
    }

    static void Fields(auto&& f) {
        f(Extends<AnimatedHealthBar, StatusBarDecorator>);
        f(Member<&AnimatedHealthBar::Chunk>);
        f(Member<&AnimatedHealthBar::AnimationTime>);
        f(Member<&AnimatedHealthBar::DamageColor>);
        f(Member<&AnimatedHealthBar::HealingColor>);
        f(Member<&AnimatedHealthBar::ShowHealing>);
    }

private:
    float VisibleDamage() const {
        const float age = Engine::Time::GameTime() - startTime_;
        return damage_ * std::clamp(1 - age / AnimationTime, 0.f, 1.f);
    }

    float maxHealth_ = 0, health_ = 0;
    float damage_ = 0;  // negative for a repair
    double startTime_ = 0;
};

/// Upright lines that cut its rectangle into equal segments. They take their texture from a sprite of the HUD's sheet,
/// so that all bars are drawn together.
class SegmentLines final : public Engine::Graphic {
public:
    Ref<Engine::Sprite> Sprite;  // plain in its middle
    float LineWidth = 1;

    /// Every `thickEvery`th line is twice as wide; 0 for none.
    void SetSegments(int32_t count, int32_t thickEvery) {
        Change(count_, count);
        Change(thickEvery_, thickEvery);
    }

    static void Fields(auto&& f) {
        f(Extends<SegmentLines, Graphic>);
        f(Member<&SegmentLines::Sprite>);
        f(Member<&SegmentLines::LineWidth>);
    }

private:
    void Build(const Engine::Canvas&, const Engine::Rect& place, Engine::GraphicMesh& mesh) override {
        mesh.Texture = Sprite->Texture.Get();
        const float step = place.Width / static_cast<float>(std::max(count_, 1));
        if (!mesh.Texture || step < 2 * LineWidth) return;  // so many lines would cover the bar
        const Engine::Rect& pixels = Sprite->Rect;
        const Engine::Rect middle{(pixels.X + pixels.Width / 2) / static_cast<float>(mesh.Texture->Width()),
                                  (pixels.Y + pixels.Height / 2) / static_cast<float>(mesh.Texture->Height()), 0, 0};
        for (int32_t i = 1; i < count_; ++i) {
            const float width = thickEvery_ > 0 && i % thickEvery_ == 0 ? 2 * LineWidth : LineWidth;
            mesh.AddQuad({place.X + static_cast<float>(i) * step, place.Y, width, place.Height}, middle,
                         Engine::Pixel::Of(Color()));
        }
    }

    int32_t count_ = 0, thickEvery_ = 0;
};

/// Shows how much hull a full bar stands for.
class SegmentedHealthBar : public StatusBarDecorator {
public:
    Ref<SegmentLines> Lines;
    int32_t HpPerSegment = 150, SmallPerBigSegments = 3;

    StatusBar& AdjustMax(int32_t maximum) override {
        Lines->SetSegments(maximum / std::max(HpPerSegment, 1), SmallPerBigSegments);
        return StatusBarDecorator::AdjustMax(maximum);
    }

    static void Fields(auto&& f) {
        f(Extends<SegmentedHealthBar, StatusBarDecorator>);
        f(Member<&SegmentedHealthBar::Lines>);
        f(Member<&SegmentedHealthBar::HpPerSegment>);
        f(Member<&SegmentedHealthBar::SmallPerBigSegments>);
    }
};

/// One segment for each token.
class SegmentedSpecialPowerBar final : public SegmentedHealthBar {
public:
    SegmentedSpecialPowerBar() { HpPerSegment = 1, SmallPerBigSegments = 0; }

    static void Fields(auto&& f) { f(Extends<SegmentedSpecialPowerBar, SegmentedHealthBar>); }
};

namespace {
static_assert(
    Engine::Registered<SimpleStatusBar, AnimatedHealthBar, SegmentLines, SegmentedHealthBar, SegmentedSpecialPowerBar>);
}

}  // namespace Vornholt::UI
