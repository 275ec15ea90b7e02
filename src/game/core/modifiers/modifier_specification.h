/*
 * Describes modifiers as catalogue records: an abstract interface with the data that all kinds
 * share, and one concrete kind whose values come from fields. Values that vary by level are kept
 * in one vector per property, and the getters pick the element for the level asked for. The static
 * Fields templates pass the members to a visitor, the base struct first, so a new field has to be
 * added there too if visitors are to see it. Getters that return references or spans hand out
 * views and not copies.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "game/core/modifiers/modifier_entries.h"
#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"
#include "game/core/records/nls_resource.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Core {

/// Everything that changes the attributes of a map object while it is there. Levels count from 0.
struct IModifierSpecification : CatalogueRecord {
    NLSStaticStringResource Name;
    Ref<Engine::Sprite> Icon;
    // These are pooled on preload together with the effects inside StackDependingEffects().
    std::vector<ModifierEffect> Effects;
    /// Runs on the carrier.
    EventTriggeredSkillSpecificationLink ModifierSkill;
    /// The unit that applied it gets the assist for a kill.
    bool ConsiderAsAssist = true;

    /// False when there is none.
    virtual const NLSStaticStringResource& GetDescription(int32_t level) const = 0;
    virtual bool ShowInInfoFrames() const = 0;
    /// Shown without a countdown.
    virtual bool IsAura() const = 0;
    /// Reaches also who is immutable against modifiers of its nature.
    virtual bool Unrejectable() const = 0;
    // A view into storage of the implementing record; callers must not keep it longer than the
    // record lives.
    virtual std::span<const StackDependingEffectsEntry> StackDependingEffects() const = 0;
    // The type needs the Core:: prefix, because inside this struct the method of the same name
    // hides it.
    virtual Core::ModifierNature ModifierNature() const = 0;
    virtual Core::ModifierCategory ModifierCategory() const = 0;
    /// Infinity does not expire.
    virtual float GetDurationSec(int32_t level) const = 0;
    /// Keeps its carrier from moving or acting as it likes.
    virtual bool IsCrowdControlModifier(int32_t level) const = 0;
    virtual bool RemoveOnDeath() const = 0;
    // At least the concrete kind below answers 1 where no size is given for the level, which means
    // it does not stack.
    virtual int32_t GetMaxStackSize(int32_t level) const = 0;
    virtual std::span<const FloatAttributeModifierEntry> GetFloatAttributeModifiers(int32_t level) const = 0;
    virtual std::span<const BoolAttributedModifierEntry> GetBoolAttributeModifiers(int32_t level) const = 0;

    // A template, so the same list of members serves any visitor that accepts these calls.
    static void Fields(auto&& f) {
        f(Extends<IModifierSpecification, CatalogueRecord>);
        f(Member<&IModifierSpecification::Name>);
        f(Member<&IModifierSpecification::Icon>);
        f(Member<&IModifierSpecification::Effects>);
        f(Member<&IModifierSpecification::ModifierSkill>);
        f(Member<&IModifierSpecification::ConsiderAsAssist>);
    }

protected:
    // Overrides the hook of the record base; it asks the loader for this record before it goes
    // through the parts.
    void InternPreload(PreloadPass& pass) const override;
    /// Its skill, and its effects: with `all` also those that low quality leaves out.
    void PreloadParts(PreloadPass& pass, bool all) const;
};

/// Comes and goes during the match: by skills, the rules of the map, power-ups.
struct ModifierSpecification final : IModifierSpecification {
    // The values a record can hold. ModifierCategory() translates them to the Core enum:
    // BuffDebuff stays BuffDebuff, everything else becomes Skill.
    CLASS_ENUM(SkillModifierCategory, int32_t, Skill, BuffDebuff);

    // The entries of a single level. The wrapper gives each level a record with its own Fields, so
    // a vector of these holds a list per level: with two elements, the first serves level 0 and
    // the second level 1.
    struct FloatAttributeModifierList {
        std::vector<FloatAttributeModifierEntry> Entries;
        static void Fields(auto&& f) { f(Member<&FloatAttributeModifierList::Entries>); }
    };
    struct BoolAttributeModifierList {
        std::vector<BoolAttributedModifierEntry> Entries;
        static void Fields(auto&& f) { f(Member<&BoolAttributeModifierList::Entries>); }
    };

    std::vector<NLSStaticStringResource> Descriptions;
    // The fields with a small first letter are those whose capitalised name is taken by a getter;
    // a field and a method cannot share one name in a struct.
    bool showInInfoFrames = true;
    bool isAura = false;
    bool unrejectable = false;
    std::vector<StackDependingEffectsEntry> stackDependingEffects;
    SkillModifierCategory modifierCategory = SkillModifierCategory::Skill;
    Core::ModifierNature modifierNature = Core::ModifierNature::Hostile;
    // Seconds by level. Where AtLevel finds none, GetDurationSec answers infinity, so leaving a
    // duration out makes the modifier permanent rather than instant.
    std::vector<float> DurationSecLevels;
    bool removeOnDeath = true;
    std::vector<int32_t> MaxStackSizeLevels;
    // Read by GetFloatAttributeModifiers and through it by IsCrowdControlModifier, so a drive
    // speed entry here also changes how the modifier is classed.
    std::vector<FloatAttributeModifierList> FloatAttributeModifiersLevels;
    std::vector<BoolAttributeModifierList> BoolAttributeModifiersLevels;

    const NLSStaticStringResource& GetDescription(int32_t level) const override;
    bool ShowInInfoFrames() const override { return showInInfoFrames; }
    bool IsAura() const override { return isAura; }
    bool Unrejectable() const override { return unrejectable; }
    std::span<const StackDependingEffectsEntry> StackDependingEffects() const override { return stackDependingEffects; }
    Core::ModifierNature ModifierNature() const override { return modifierNature; }
    Core::ModifierCategory ModifierCategory() const override;
    float GetDurationSec(int32_t level) const override;
    bool IsCrowdControlModifier(int32_t level) const override;
    bool RemoveOnDeath() const override { return removeOnDeath; }
    int32_t GetMaxStackSize(int32_t level) const override;
    std::span<const FloatAttributeModifierEntry> GetFloatAttributeModifiers(int32_t level) const override;
    std::span<const BoolAttributedModifierEntry> GetBoolAttributeModifiers(int32_t level) const override;

    static void Fields(auto&& f) {
        f(Extends<ModifierSpecification, IModifierSpecification>);
        f(Member<&ModifierSpecification::Descriptions>);
        // These fields are passed with an explicit name, the one of their getter, which differs
        // from the C++ member in its first letter. Renaming the member therefore leaves the
        // visible name as it is.
        f("ShowInInfoFrames", &ModifierSpecification::showInInfoFrames);
        f("IsAura", &ModifierSpecification::isAura);
        f("Unrejectable", &ModifierSpecification::unrejectable);
        f("StackDependingEffects", &ModifierSpecification::stackDependingEffects);
        f("ModifierCategory", &ModifierSpecification::modifierCategory);
        f("ModifierNature", &ModifierSpecification::modifierNature);
        f(Member<&ModifierSpecification::DurationSecLevels>);
        f("RemoveOnDeath", &ModifierSpecification::removeOnDeath);
        f(Member<&ModifierSpecification::MaxStackSizeLevels>);
        f(Member<&ModifierSpecification::FloatAttributeModifiersLevels>);
        f(Member<&ModifierSpecification::BoolAttributeModifiersLevels>);
    }
};

}  // namespace Vornholt::Game::Core
