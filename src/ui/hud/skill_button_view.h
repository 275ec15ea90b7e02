#pragma once

#include <optional>

#include "engine/core/component.h"
#include "engine/math/color.h"
#include "ui/hud/hud_names.h"
#include "ui/widgets/tooltips.h"

namespace Vornholt::UI {

class TooltipAnchor;

/// The pictures of a skill button and its aiming stick. A `TooltipAnchor` and the `SkillButton` stand beside it.
class SkillButtonView final : public Component {
public:
    Ref<Engine::Image> Icon, Frame, CooldownIcon;
    Ref<Engine::Image> NoEnergyIcon, NoTokensIcon;  // on the `NoEnergyOverlay`: what is missing
    Ref<Engine::Image> DebugVisualization;  // optional: green from a press on, red in a drag, gone after the release
    Ref<Engine::Sprite> FrameActive, FrameIdle, FramePushed, FrameDisabled;
    Ref<SceneObject> PushedState, PassiveOverlay, CooldownOverlay, NoEnergyOverlay, LockedOverlay, StacksBox;
    Ref<Engine::Text> CooldownText, StacksText;
    Ref<Engine::Rectangle> StickBackground, StickDeadzone, StickPositionMarker;

    /// Without a specification the button is empty.
    void ShowSkill(const SkillTooltip::SkillTooltipData& skill);
    void ShowFrame(const Ref<Engine::Sprite>& frame);
    /// Nothing while no time remains.
    void ShowCooldown(float remainingSeconds, float durationSeconds);
    /// Without a number the counter is hidden.
    void ShowStacks(std::optional<float> stacks);
    bool ShowsTooltip() const;
    /// Without a colour the `DebugVisualization` is hidden.
    void ShowGesture(std::optional<Color> color);

    /// Draws the stick above the other buttons.
    void ShowStick();
    void HideStick();
    float StickRadius() const;
    /// Moves the knob towards a point of the screen, and tells where it then stands from the middle.
    Vector2 MoveStick(Vector2 screenPoint);
    bool IsStickInDeadzone() const;

    static void Fields(auto&& f) {
        f(Member<&SkillButtonView::Icon>);
        f(Member<&SkillButtonView::Frame>);
        f(Member<&SkillButtonView::CooldownIcon>);
        f(Member<&SkillButtonView::NoEnergyIcon>);
        f(Member<&SkillButtonView::NoTokensIcon>);
        f(Member<&SkillButtonView::DebugVisualization>);
        f(Member<&SkillButtonView::FrameActive>);
        f(Member<&SkillButtonView::FrameIdle>);
        f(Member<&SkillButtonView::FramePushed>);
        f(Member<&SkillButtonView::FrameDisabled>);
        f(Member<&SkillButtonView::PushedState>);
        f(Member<&SkillButtonView::PassiveOverlay>);
        f(Member<&SkillButtonView::CooldownOverlay>);
        f(Member<&SkillButtonView::NoEnergyOverlay>);
        f(Member<&SkillButtonView::LockedOverlay>);
        f(Member<&SkillButtonView::StacksBox>);
        f(Member<&SkillButtonView::CooldownText>);
        f(Member<&SkillButtonView::StacksText>);
        f(Member<&SkillButtonView::StickBackground>);
        f(Member<&SkillButtonView::StickDeadzone>);
        f(Member<&SkillButtonView::StickPositionMarker>);
    }
    using Requires = TooltipAnchor;

private:
    TooltipAnchor& Tooltip() const;

    Ref<Engine::Sprite> shownFrame_;
};

}  // namespace Vornholt::UI
