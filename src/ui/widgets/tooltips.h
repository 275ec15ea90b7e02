#pragma once

#include <string>

#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "ui/framework/abstract_tooltip.h"

namespace Engine {
class Image;
class Rectangle;
class Sprite;
class Text;
}  // namespace Engine

namespace Vornholt::Game::Core {
enum class SkillTargetingType : int32_t;
struct TankSpecification;
struct UserTriggeredSkillSpecification;
}  // namespace Vornholt::Game::Core

// The panels that tooltip anchors open. Their templates stand in UserInterface/Tooltips.
namespace Vornholt::UI {

/// Icon, name and description of a `const ITooltipProvider*`.
class SimpleTooltip final : public AbstractTooltip {
public:
    Ref<SceneObject> IconBox;
    Ref<Engine::Image> Icon;
    Ref<Engine::Text> Name, Description;
    Ref<Engine::Rectangle> TextRect, TooltipRect;  // the panel grows with the text

    void PopulateUI(const std::any& data) override;

    static void Fields(auto&& f) {
        f(Member<&SimpleTooltip::IconBox>);
        f(Member<&SimpleTooltip::Icon>);
        f(Member<&SimpleTooltip::Name>);
        f(Member<&SimpleTooltip::Description>);
        f(Member<&SimpleTooltip::TextRect>);
        f(Member<&SimpleTooltip::TooltipRect>);
    }
};

/// All numbers of a skill at one level.
class SkillTooltip final : public AbstractTooltip {
public:
    struct SkillTooltipData {
        int32_t SkillLevel = 0;
        const Game::Core::UserTriggeredSkillSpecification* SkillSpecification = nullptr;
        const Game::Core::TankSpecification* TankSpecification = nullptr;  // may be null
    };

    Ref<Engine::Image> Icon, CostIcon;
    Ref<Engine::Text> Name, TargetingType, Level, RangeValue, RadiusValue, CostValue, CooldownValue, Description;
    Ref<Engine::Sprite> DefaultCostIcon;
    Ref<Engine::Rectangle> TextRect, TooltipRect;

    static std::string GetTargetingTypeText(Game::Core::SkillTargetingType type);
    /// What the skill costs: energy, or what its tank has beside that. The tank may be null.
    static std::string GetResourceText(const Game::Core::UserTriggeredSkillSpecification& skill,
                                       const Game::Core::TankSpecification* tank);

    /// Fails for anything but a `SkillTooltipData`.
    void PopulateUI(const std::any& data) override;

    static void Fields(auto&& f) {
        f(Member<&SkillTooltip::Icon>);
        f(Member<&SkillTooltip::CostIcon>);
        f(Member<&SkillTooltip::Name>);
        f(Member<&SkillTooltip::TargetingType>);
        f(Member<&SkillTooltip::Level>);
        f(Member<&SkillTooltip::RangeValue>);
        f(Member<&SkillTooltip::RadiusValue>);
        f(Member<&SkillTooltip::CostValue>);
        f(Member<&SkillTooltip::CooldownValue>);
        f(Member<&SkillTooltip::Description>);
        f(Member<&SkillTooltip::DefaultCostIcon>);
        f(Member<&SkillTooltip::TextRect>);
        f(Member<&SkillTooltip::TooltipRect>);
    }

private:
    std::string DescriptionOf(const SkillTooltipData& data) const;
};

/// Shows the words of its template, whatever the data.
class FixedTooltip final : public AbstractTooltip {
public:
    void PopulateUI(const std::any&) override {}

    static void Fields(auto&&) {}
};

/// Tells at which profile level items can be customized.
class ProfileLevelTooltip final : public Component {
public:
    Ref<Engine::Text> TooltipText;

    void OnStart() override;

    static void Fields(auto&& f) { f(Member<&ProfileLevelTooltip::TooltipText>); }
};

}  // namespace Vornholt::UI
