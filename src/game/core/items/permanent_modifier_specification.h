#pragma once

#include <limits>
#include <string>
#include <vector>

#include "game/core/items/i_modifier_texts.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/skill/i_tooltip_provider.h"

namespace Vornholt::Game::Core {

/// Item levels, components and modules: part of a tank as long as it owns them, and the same at every level.
struct PermanentModifierSpecification : IModifierSpecification, UI::ITooltipProvider {
    NLSStaticStringResource Description;
    std::vector<FloatAttributeModifierEntry> FloatAttributeModifiers;
    std::vector<BoolAttributedModifierEntry> BoolAttributeModifiers;

    const NLSStaticStringResource& GetDescription(int32_t) const override { return Description; }
    bool ShowInInfoFrames() const override { return false; }
    bool IsAura() const override { return false; }
    bool Unrejectable() const override { return false; }
    std::span<const StackDependingEffectsEntry> StackDependingEffects() const override { return {}; }
    Core::ModifierNature ModifierNature() const override { return Core::ModifierNature::Friendly; }
    float GetDurationSec(int32_t) const override { return std::numeric_limits<float>::infinity(); }
    bool IsCrowdControlModifier(int32_t) const override { return false; }
    bool RemoveOnDeath() const override { return false; }
    int32_t GetMaxStackSize(int32_t) const override { return std::numeric_limits<int32_t>::max(); }
    std::span<const FloatAttributeModifierEntry> GetFloatAttributeModifiers(int32_t) const override {
        return FloatAttributeModifiers;
    }
    std::span<const BoolAttributedModifierEntry> GetBoolAttributeModifiers(int32_t) const override {
        return BoolAttributeModifiers;
    }

    Engine::Sprite* TooltipIcon() const override { return Icon.Get(); }
    std::string NameString() const override;

    // The changes of attributes in words: those that are fixed, and those in proportion to others.
    std::vector<IModifierTexts::Pair> AttributeValuePairs() const;
    std::vector<IModifierTexts::Pair> MultiplierValuePairs() const;
    std::string AttributeValues() const;  // each with a line break at its end
    std::string MultiplierValues() const;
    /// What its skills do.
    virtual std::string SkillValues() const;

    static void Fields(auto&& f) {
        f(Extends<PermanentModifierSpecification, IModifierSpecification>);
        f(Member<&PermanentModifierSpecification::Description>);
        f(Member<&PermanentModifierSpecification::FloatAttributeModifiers>);
        f(Member<&PermanentModifierSpecification::BoolAttributeModifiers>);
    }

protected:
    /// All changes of attributes, for records without a description of their own.
    std::string GeneratedDescription() const;
};

/// What a tank gets with one level of an item.
struct ItemLevelSpecification final : PermanentModifierSpecification {
    /// For the holder of the item to use.
    UserTriggeredSkillSpecificationLink ActivateableSkill;

    Core::ModifierCategory ModifierCategory() const override { return Core::ModifierCategory::Upgrade; }
    std::string SkillValues() const override;
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<ItemLevelSpecification, PermanentModifierSpecification>);
        f(Member<&ItemLevelSpecification::ActivateableSkill>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

ENUM(ComponentType, int32_t, None, Armor, AttackDamage, AttackSpeed, CooldownReduction, EnergyPoints, EnergyRecharge,
     HullPoints, HullRepair);

/// Players build them into the levels of their items; the next tier of a component has the same type.
struct ComponentSpecification final : PermanentModifierSpecification {
    ComponentType Type = ComponentType::None;
    int32_t Level = 0;  // its tier
    int32_t SortIndex = 0;

    Core::ModifierCategory ModifierCategory() const override { return Core::ModifierCategory::Component; }
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<ComponentSpecification, PermanentModifierSpecification>);
        f(Member<&ComponentSpecification::Type>);
        f(Member<&ComponentSpecification::Level>);
        f(Member<&ComponentSpecification::SortIndex>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

/// Sits in a slot of the tank's drone.
struct ModuleSpecification final : PermanentModifierSpecification {
    int32_t Level = 0;  // bots put it behind at least so many others
    int32_t SortIndex = 0;

    Core::ModifierCategory ModifierCategory() const override { return Core::ModifierCategory::Module; }
    int32_t GetMaxStackSize(int32_t) const override { return 3; }
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<ModuleSpecification, PermanentModifierSpecification>);
        f(Member<&ModuleSpecification::Level>);
        f(Member<&ModuleSpecification::SortIndex>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
