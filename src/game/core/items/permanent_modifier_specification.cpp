/*
 * Turns the modifier lists and skills of item levels, components and modules into display text,
 * and preloads what these records refer to. Attribute entries first become pairs, then one line
 * per pair. The three DescriptionString versions combine those lines with the record's own
 * description and skill texts in different ways. The wording comes from the installed
 * IModifierTexts, which must be there before attribute lines or skill texts can be built.
 */
#include "game/core/items/permanent_modifier_specification.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "game/core/common_statics.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/records/preload_pass.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<ItemLevelSpecification>);
static_assert(Engine::Registered<ComponentSpecification>);
static_assert(Engine::Registered<ModuleSpecification>);

using Pairs = std::vector<IModifierTexts::Pair>;

// An entry with multipliers is left to AddMultipliers, so its FixValue is not also listed as a
// fixed change.
void AddAttribute(Pairs& pairs, const FloatAttributeModifierEntry& entry) {
    if (!entry.MultiplierList.empty()) return;
    pairs.push_back(
        IModifierTexts::Current().FloatAttributeModifierToPair(entry.Attribute, entry.FixValue, entry.Negative));
}

// Adds one pair per multiplier: an entry with two gives two pairs, both carrying the same
// FixValue, and an entry with none gives nothing.
void AddMultipliers(Pairs& pairs, const FloatAttributeModifierEntry& entry) {
    for (const FloatAttributedMultiplierEntry& part : entry.MultiplierList) {
        pairs.push_back(IModifierTexts::Current().FloatAttributeMultiplierToPair(
            entry.Attribute, part.MultiplierAttribute, entry.FixValue, part.Multiplier));
    }
}

// No pairs give an empty string without asking for the installed texts, so such records also work
// without a user interface.
std::string Lines(const Pairs& pairs) {
    std::string lines;
    for (const auto& pair : pairs) lines += IModifierTexts::Current().ToLocalizedString(pair) + "\n";
    return lines;
}

}  // namespace

const IModifierTexts& IModifierTexts::Current() {
    if (!Installed) throw std::logic_error("Texts of modifiers need a user interface");
    return *Installed;
}

// Unlike Current(), this does not fail without installed texts but falls back to the raw resource
// string, so names can be read there too.
std::string Localized(const NLSStaticStringResource& text) {
    return IModifierTexts::Installed ? IModifierTexts::Installed->Localize(text) : text.ResourceString;
}

std::string PermanentModifierSpecification::NameString() const { return Localized(Name); }

Pairs PermanentModifierSpecification::AttributeValuePairs() const {
    Pairs pairs;
    for (const auto& entry : FloatAttributeModifiers) AddAttribute(pairs, entry);
    return pairs;
}

Pairs PermanentModifierSpecification::MultiplierValuePairs() const {
    Pairs pairs;
    for (const auto& entry : FloatAttributeModifiers) AddMultipliers(pairs, entry);
    return pairs;
}

std::string PermanentModifierSpecification::AttributeValues() const { return Lines(AttributeValuePairs()); }
std::string PermanentModifierSpecification::MultiplierValues() const { return Lines(MultiplierValuePairs()); }

// Keeps the order of the entries, with fixed and proportional changes mixed, whereas
// AttributeValues and MultiplierValues list them in separate blocks.
std::string PermanentModifierSpecification::GeneratedDescription() const {
    Pairs pairs;
    for (const auto& entry : FloatAttributeModifiers) {
        AddAttribute(pairs, entry);
        AddMultipliers(pairs, entry);
    }
    std::string lines = Lines(pairs);
    // Drops the last line break, as callers add their own; pop_back on an empty string would be
    // undefined.
    if (!lines.empty()) lines.pop_back();
    return lines;
}

std::string PermanentModifierSpecification::SkillValues() const {
    if (!ModifierSkill) return {};
    const IModifierTexts& texts = IModifierTexts::Current();
    return texts.Fill(texts.SkillValues(*ModifierSkill), *this);
}

std::string ItemLevelSpecification::SkillValues() const {
    std::string values = PermanentModifierSpecification::SkillValues();
    if (ActivateableSkill) {
        const IModifierTexts& texts = IModifierTexts::Current();
        // Placeholders are filled from the activateable skill here, but from this record in the
        // base version, so the two texts are filled separately before they are joined.
        values +=
            texts.Fill(texts.Cooldown(*ActivateableSkill) + texts.SkillValues(*ActivateableSkill), *ActivateableSkill);
    }
    return values;
}

std::string ItemLevelSpecification::DescriptionString() const {
    const IModifierTexts& texts = IModifierTexts::Current();
    std::string lines = Description ? Localized(Description) : GeneratedDescription();
    // GeneratedDescription ends without a line break, so exactly one is added before the cooldown;
    // an empty description leaves no blank line.
    if (!lines.empty()) lines = texts.Fill(lines, *this) + "\n";
    if (ActivateableSkill) lines += texts.Fill(texts.Cooldown(*ActivateableSkill), *ActivateableSkill);
    return lines;
}

std::string ComponentSpecification::DescriptionString() const {
    // A description replaces the generated attribute lines here, while a module shows its
    // description after them.
    return Description ? IModifierTexts::Current().Fill(Localized(Description), *this) : GeneratedDescription();
}

std::string ModuleSpecification::DescriptionString() const {
    // Each attribute line already ends in a line break, so the blocks can be joined directly and
    // empty ones leave no gap.
    std::string lines = AttributeValues() + MultiplierValues() + SkillValues();
    if (Description) lines += Localized(Description) + "\n";
    return lines;
}

void ItemLevelSpecification::InternPreload(PreloadPass& pass) const {
    if (ActivateableSkill) ActivateableSkill->Preload(pass);
    PermanentModifierSpecification::InternPreload(pass);
}

void ComponentSpecification::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetComponentSpecification(Id);  // from now on the loader has it at hand
    PreloadParts(pass, true);
}

void ModuleSpecification::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetModuleSpecification(Id);
    // Components pass true at every quality level, modules only at ClientFantastic.
    PreloadParts(pass, pass.QualityLevel == CommonStatics::ClientFantastic);
}

}  // namespace Vornholt::Game::Core
