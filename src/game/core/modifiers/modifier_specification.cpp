/*
 * Answers what a modifier does at a given level and readies what it needs in play. The level
 * queries go through AtLevel, and a null from it becomes a neutral answer: an empty text, no
 * expiry, one stack or no entries. Preloading is done in the base struct: InternPreload asks the
 * loader for the record by Id, then PreloadParts preloads the skill and pools the effects that
 * suit the quality level.
 */
#include "game/core/modifiers/modifier_specification.h"

#include <limits>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "game/core/common_statics.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/records/levels.h"
#include "game/core/records/preload_pass.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<ModifierSpecification>);

// A flag that is not listed here falls to the default and does not count, so a new enumerator that
// takes control from the carrier has to be added by hand.
bool IsCrowdControl(BoolAttributedModifierEntry flag) {
    switch (flag) {
        using enum BoolAttributedModifierEntry;
        case Unmoveable:
        case Immobilized:
        case AutoAttacksDisabled:
        case CastsDisabled:
        case MovementUserInputDisabled:
        case SkillUserInputDisabled:
        case AttackUserInputDisabled:
        case Anchored:
        case InterruptSkills:
        case AccessoriesDisabled:
        case RecallDisabled:
        case Disabled:
        case InterruptRecall:
        case InterruptAccessories:
        case InterruptAll:
            return true;
        default:
            return false;
    }
}

}  // namespace

void IModifierSpecification::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetModifierSpecification(Id);  // from now on the loader has it at hand
    // At any level but ClientFantastic, the effects marked DisableAtLowQualitySetting are left out
    // of the pool.
    PreloadParts(pass, pass.QualityLevel == CommonStatics::ClientFantastic);
}

void IModifierSpecification::PreloadParts(PreloadPass& pass, bool all) const {
    if (ModifierSkill) ModifierSkill->Preload(pass);
    const auto poolObjects = [&](const std::vector<ModifierEffect>& effects) {
        for (const ModifierEffect& effect : effects) {
            if (all || !effect.DisableAtLowQualitySetting) pass.PoolObject(effect.Effect);
        }
    };
    poolObjects(Effects);
    // Effects that depend on the stack size are pooled for all their entries at once, since the
    // stack reached in play is not known yet.
    for (const StackDependingEffectsEntry& entry : StackDependingEffects()) poolObjects(entry.Effects);
}

const NLSStaticStringResource& ModifierSpecification::GetDescription(int32_t level) const {
    // Static, because the method returns a reference that has to outlive the call.
    static const NLSStaticStringResource none;
    const NLSStaticStringResource* description = AtLevel(Descriptions, level);
    return description ? *description : none;
}

ModifierCategory ModifierSpecification::ModifierCategory() const {
    return modifierCategory == SkillModifierCategory::BuffDebuff ? Core::ModifierCategory::BuffDebuff
                                                                 : Core::ModifierCategory::Skill;
}

float ModifierSpecification::GetDurationSec(int32_t level) const {
    const float* duration = AtLevel(DurationSecLevels, level);
    return duration ? *duration : std::numeric_limits<float>::infinity();
}

bool ModifierSpecification::IsCrowdControlModifier(int32_t level) const {
    // A drive speed entry counts by its attribute alone; its amount is not read. Otherwise one
    // flag accepted by IsCrowdControl is enough.
    const auto attributes = GetFloatAttributeModifiers(level);
    return std::ranges::any_of(attributes, [](const auto& a) { return a.Attribute == AttributeType::DriveSpeed; }) ||
           std::ranges::any_of(GetBoolAttributeModifiers(level), IsCrowdControl);
}

int32_t ModifierSpecification::GetMaxStackSize(int32_t level) const {
    const int32_t* stacks = AtLevel(MaxStackSizeLevels, level);
    return stacks ? *stacks : 1;
}

std::span<const FloatAttributeModifierEntry> ModifierSpecification::GetFloatAttributeModifiers(int32_t level) const {
    const auto* list = AtLevel(FloatAttributeModifiersLevels, level);
    // The empty span lets callers loop without a check. A filled one views the vector inside this
    // record and is valid only while that vector stays unchanged.
    if (!list) return {};
    return list->Entries;
}

std::span<const BoolAttributedModifierEntry> ModifierSpecification::GetBoolAttributeModifiers(int32_t level) const {
    const auto* list = AtLevel(BoolAttributeModifiersLevels, level);
    if (!list) return {};
    return list->Entries;
}

}  // namespace Vornholt::Game::Core
