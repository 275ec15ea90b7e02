#include "ui/hud/skill_button_view.h"

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/tooltip_anchor.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<SkillButtonView>);
}

TooltipAnchor& SkillButtonView::Tooltip() const { return Engine::Require(Object()->GetComponent<TooltipAnchor>()); }

void SkillButtonView::ShowSkill(const SkillTooltip::SkillTooltipData& skill) {
    const auto* specification = skill.SkillSpecification;
    ShowIcon(*Icon, specification ? specification->Icon : nullptr);
    const bool costsTokens = specification && specification->CostType == Game::Core::ResourceType::Tokens;
    NoEnergyIcon->SetEnabled(!costsTokens);
    ShowIcon(*NoTokensIcon, costsTokens ? Engine::Require(skill.TankSpecification).TokenIcon : nullptr);
    Tooltip().Data = specification ? std::any(skill) : std::any();
    PassiveOverlay->SetActive(specification && specification->TargetingType == Game::Core::SkillTargetingType::Passive);
    ShowStacks({});
}

void SkillButtonView::ShowFrame(const Ref<Engine::Sprite>& frame) {
    if (frame != shownFrame_) ShowIcon(*Frame, shownFrame_ = frame);
}

void SkillButtonView::ShowCooldown(float remainingSeconds, float durationSeconds) {
    CooldownOverlay->SetActive(remainingSeconds > 0);
    if (remainingSeconds <= 0) return;
    CooldownIcon->SetFillAmount(remainingSeconds / durationSeconds);
    CooldownText->SetContent(CountdownText(remainingSeconds));
}

void SkillButtonView::ShowStacks(std::optional<float> stacks) {
    StacksBox->SetActive(stacks.has_value());
    if (stacks) StacksText->SetContent(Engine::FormatLocal("{0:0}", *stacks));
}

bool SkillButtonView::ShowsTooltip() const { return Tooltip().LongPressTriggered(); }

void SkillButtonView::ShowGesture(std::optional<Color> color) {
    if (!DebugVisualization) return;
    DebugVisualization->Object()->SetActive(color.has_value());
    if (color) DebugVisualization->SetColor(*color);
}

void SkillButtonView::ShowStick() {
    StickPositionMarker->SetAnchoredPosition({});
    StickBackground->Object()->SetParent(Object()->Parent()->Parent());
    StickBackground->Object()->SetActive(true);
}

void SkillButtonView::HideStick() {
    StickBackground->Object()->SetActive(false);
    StickBackground->Object()->SetParent(Object());
    StickBackground->SetAnchoredPosition({});
}

float SkillButtonView::StickRadius() const { return StickBackground->Size().X / 2; }

Vector2 SkillButtonView::MoveStick(Vector2 screenPoint) {
    Vector2 deflection = StickBackground->ToLocal(screenPoint, nullptr).value_or(Vector2());
    if (deflection.Magnitude() > StickRadius()) deflection = deflection.Normalized() * StickRadius();
    StickPositionMarker->SetAnchoredPosition(deflection);
    return deflection;
}

bool SkillButtonView::IsStickInDeadzone() const {
    const Vector2 deflection = StickPositionMarker->AnchoredPosition() - StickDeadzone->AnchoredPosition();
    return deflection.Magnitude() < StickDeadzone->Size().X / 2;
}

}  // namespace Vornholt::UI
