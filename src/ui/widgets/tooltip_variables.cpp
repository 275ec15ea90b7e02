// The variables of the tooltip formatter: what each kind of record offers to its description.
#include <algorithm>
#include <array>
#include <cmath>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/core/require.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/scene/in_lobby.h"
#include "game/core/skill/skill_specification.h"
#include "game/core/skill/variable_export.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "ui/widgets/i_hud.h"
#include "ui/widgets/tooltip_formatter.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

namespace {

using namespace NLS::StaticStringResource;
using namespace Game::Core;
using Variables = TooltipFormatter::Variables;

// Words that a description can use whatever its record is. The left column is the spelling in the
// descriptions, so a renamed key leaves its braces unfilled in the texts that use it. The right
// column holds functions, called each time GetBaseVariables runs; a new row needs no other change
// there.
constexpr std::pair<const char*, NLS::StaticString> words[] = {
    {"DamageTypeBasic", DamageTypeBasic},
    {"DamageTypeAbility", DamageTypeAbility},
    {"DamageTypePure", DamageTypePure},
    {"Immobilized", Immobilized},
    {"Inhibited", Inhibited},
    {"Jammed", Jammed},
    {"Anchored", Anchored},
    {"Disabled", Disabled},
    {"Stasis", Stasis},
    {"Provoked", Provoked},
    {"Cloaked", Cloaked},
    {"Invulnerable", Invulnerable},
    {"AbilityImmune", AbilityImmune},
    {"AttackImmune", AttackImmune},
    {"Detector", Detector},
    {"Uncovered", Uncovered},
    {"Detected", Detected},
    {"Hidden", Hidden},
    {"HullPoints", AttributeModifierHullPoints},
    {"EnergyPoints", AttributeModifierEnergyPoints},
    {"AttackDamage", AttributeModifierAttackDamage},
    {"Armor", AttributeModifierArmor},
    {"Shield", AttributeModifierShield},
    {"Ricochet", AttributeModifierRicochet},
    {"ArmorPenetration", AttributeModifierArmorPenetration},
    {"ShieldPenetration", AttributeModifierShieldPenetration},
    {"AttackSpeed", AttributeModifierAttackSpeed},
    {"DriveSpeed", AttributeModifierDriveSpeed},
    {"HullRepair", AttributeModifierHullRepair},
    {"EnergyRecharge", AttributeModifierEnergyRecharge},
    {"CriticalHitChance", AttributeModifierCriticalHitChance},
    {"CriticalDamage", AttributeModifierCriticalDamage},
    {"HullDrain", AttributeModifierHullDrain},
    {"EnergyDrain", AttributeModifierEnergyDrain},
    {"CooldownReduction", AttributeModifierCooldownReduction},
    {"BasicDamageVulnerability", AttributeModifierBasicDamageVulnerability},
    {"AbilityDamageVulnerability", AttributeModifierAbilityDamageVulnerability},
    {"PureDamageVulnerability", AttributeModifierPureDamageVulnerability},
    {"AttackDamageVulnerability", AttributeModifierAutoAttackDamageVulnerability},
    {"BasicDamageReduction", AttributeModifierBasicDamageReduction},
    {"AbilityDamageReduction", AttributeModifierAbilityDamageReduction},
    {"PureDamageReduction", AttributeModifierPureDamageReduction},
    {"AttackDamageReduction", AttributeModifierAutoAttackDamageReduction},
    {"DamageVulnerability", SkillValueDamageVulnerability},
    {"DamageReduction", SkillValueDamageReduction},
};

// Modifier attributes are read at the levels 0 to 3, and a LevelValues array has one value for
// each.
constexpr int32_t levelCount = 4;
using LevelValues = std::array<float, levelCount>;

std::string InValueColor(const std::string& text) {
    return Game::Client::AddColorTags(text, Configuration().AttributeValueCurrentLevel);
}

/// The value as number and as text, each with and without its sign.
void AddAttributeValue(Variables& variables, const std::string& name, const LevelValues& values, int32_t level,
                       AttributeType type) {
    // A level outside the range takes the nearest value, so 7 reads index 3 and -1 reads index 0.
    // This holds for the two numbers only: the texts below come from FloatArrayToString, which
    // returns an empty string for such a level.
    const float value = values[static_cast<size_t>(std::clamp(level, 0, levelCount - 1))];
    const auto scaled = [type](float raw) {
        return UserInterfaceHelper::FloatAttributeModifierCalculatePercentage(type, raw, 100);
    };
    // Scaling aside, -20 gives the number -20 under "Float" and 20 under "FloatAbs", and the same
    // two as coloured text under the bare name and "Abs". Formulas need the numbers, because
    // Evaluate defines no constant for a variable that holds text.
    variables.emplace(name + "Float", scaled(value));
    variables.emplace(name, TooltipFormatter::FloatArrayToString(values, level, type, true));
    variables.emplace(name + "Abs", TooltipFormatter::FloatArrayToString(values, level, type, false));
    variables.emplace(name + "FloatAbs", scaled(std::abs(value)));
}

/// The entries of all levels are parallel: the same index means the same attribute.
void AddAttributeEntry(Variables& variables, const IModifierSpecification& modifier, size_t index, int32_t level) {
    const auto atEachLevel = [&](auto&& read) {
        LevelValues values;
        for (int32_t i = 0; i < levelCount; ++i) {
            values[static_cast<size_t>(i)] = read(Engine::At(modifier.GetFloatAttributeModifiers(i), index));
        }
        return values;
    };
    // Plain indexing is enough here: the caller takes its indices from the size of this same list
    // at level 0.
    const FloatAttributeModifierEntry& first = modifier.GetFloatAttributeModifiers(0)[index];
    // The second entry of a modifier with the id Burn becomes BurnFloatAttributeModifier1, and its
    // first multiplier adds FloatAttributeMultiplier0 to that, each followed by the endings of
    // AddAttributeValue.
    const std::string name = modifier.Id + "FloatAttributeModifier" + std::to_string(index);
    AddAttributeValue(variables, name, atEachLevel([](const auto& entry) { return entry.FixValue; }), level,
                      first.Attribute);
    // Level 0 also decides how many multipliers there are; the other levels are read at the same
    // positions.
    for (size_t i = 0; i < first.MultiplierList.size(); ++i) {
        const auto multiplier = [i](const auto& entry) { return Engine::At(entry.MultiplierList, i).Multiplier; };
        // A multiplier always reads in per cent, as critical damage does.
        AddAttributeValue(variables, name + "FloatAttributeMultiplier" + std::to_string(i), atEachLevel(multiplier),
                          level, AttributeType::CriticalDamage);
    }
}

void AddExports(Variables& variables, const VariableExportSpecification& exports, int32_t level) {
    for (const auto& item : exports.SerializedFloatItems) variables.emplace(item.Id, item.Value);
    for (const auto& item : exports.SerializedFloatArrayItems) {
        // Skips the whole item if its name is taken. Otherwise emplace would keep the old text but
        // could add a "Float" number that belongs to another value.
        if (variables.contains(item.Id)) continue;
        const int32_t last = static_cast<int32_t>(item.Value.size()) - 1;
        // Levels past the end use the last value: with three values, level 5 reads index 2.
        variables.emplace(item.Id + "Float", Engine::At(item.Value, std::min(last, level)));
        variables.emplace(item.Id,
                          TooltipFormatter::FloatArrayToString(item.Value, level, AttributeType::HullPoints, false));
    }
    for (const auto& item : exports.SerializedModifierItems) {
        if (variables.contains(item.Id)) continue;
        const auto* modifier = ClientContext::Current().ResourceManager().GetModifierSpecification(item.ModifierId);
        // AddVariables sets "Stacks" for every modifier it handles, so the name shows that this
        // one is done. The test also ends the recursion when a modifier has a skill whose exports
        // lead back to the modifier.
        if (modifier && !variables.contains(modifier->Id + "Stacks"))
            TooltipFormatter::AddVariables(level, modifier, variables, 0);
    }
}

}  // namespace

Variables TooltipFormatter::GetBaseVariables() {
    // The hash sign makes the value complete for use inside a colour tag.
    Variables variables{{"PlayerTeamColor", "#" + Game::Client::ToHexString(Configuration().MyTeamColor)},
                        {"EnemyTeamColor", "#" + Game::Client::ToHexString(Configuration().OtherTeamColor)}};
    for (const auto& [name, text] : words) variables.emplace(name, text());
    const IHud* hud = IHud::Find();
    // Falls back to 0 without a HUD or a known value, so that a formula over the hull points still
    // finds a number instead of failing.
    variables.emplace("PlayerHullPoints", hud ? hud->PlayerHullPoints().value_or(0) : 0.f);
    return variables;
}

Variables TooltipFormatter::GetVariables(int32_t level, const EventTriggeredSkillSpecification* spec) {
    // The base variables go in first and emplace never overwrites, so an export with the id Armor
    // can't replace the word of that name.
    Variables variables = GetBaseVariables();
    AddVariables(level, spec, variables);
    return variables;
}

Variables TooltipFormatter::GetVariables(int32_t level, const IModifierSpecification* spec, int32_t stacks) {
    Variables variables = GetBaseVariables();
    AddVariables(level, spec, variables, stacks);
    return variables;
}

Variables TooltipFormatter::GetVariables(int32_t level, const ItemLevelSpecification* spec) {
    // An item level is handled as a modifier without stacks; the skill that it activates adds its
    // variables afterwards.
    Variables variables = GetVariables(level, spec, 0);
    if (spec) AddVariables(level, spec->ActivateableSkill.Get(), variables);
    return variables;
}

void TooltipFormatter::AddVariables(int32_t level, const EventTriggeredSkillSpecification* spec, Variables& variables) {
    // A skill without exports adds nothing at all, not even its range or cooldown.
    if (!spec || !spec->VariableExport) return;
    // The id stands for itself and also marks the skill as visited, which the modifier overload
    // tests before it descends into its skill.
    variables.emplace(spec->Id, spec->Id);
    // Range, radius, cooldown and costs exist only on skills that the user triggers. A skill with
    // the id Dash offers its cooldown as DashCooldown.
    if (const auto* skill = dynamic_cast<const UserTriggeredSkillSpecification*>(spec)) {
        variables.emplace(spec->Id + "Range", skill->GetRange(level));
        variables.emplace(spec->Id + "ImpactRadius", skill->GetImpactRadius(level));
        variables.emplace(spec->Id + "Cooldown", skill->GetCooldownSec(level));
        variables.emplace(spec->Id + "Costs", skill->GetCosts(level));
    }
    AddExports(variables, *spec->VariableExport, level);
}

void TooltipFormatter::AddVariables(int32_t level, const IModifierSpecification* spec, Variables& variables,
                                    int32_t stacks) {
    if (!spec) return;
    variables.emplace(spec->Id, spec->Id);
    variables.emplace(spec->Id + "Name", NLS::Localize(spec->Name));
    variables.emplace(spec->Id + "Duration", spec->GetDurationSec(level));
    // The localized text is itself the format into which the seconds go. Formulas take "Duration"
    // instead, which has neither unit nor colour.
    variables.emplace(spec->Id + "DurationSec",
                      InValueColor(Engine::FormatLocal(NLS::Localize("ui.seconds"), spec->GetDurationSec(level))));
    variables.emplace(spec->Id + "MaxStackSize", InValueColor(Engine::ToText(spec->GetMaxStackSize(level))));
    // Must be set before the descent into the skill below, since AddExports relies on it to stop.
    variables.emplace(spec->Id + "Stacks", stacks);
    if (spec->ModifierSkill && !variables.contains(spec->ModifierSkill->Id)) {
        AddVariables(level, spec->ModifierSkill.Get(), variables);
    }
    for (size_t i = 0; i < spec->GetFloatAttributeModifiers(0).size(); ++i)
        AddAttributeEntry(variables, *spec, i, level);
}

std::string TooltipFormatter::FloatArrayToString(std::span<const float> values, int32_t level, AttributeType type,
                                                 bool showSign) {
    // The cast turns a negative level into a huge number, so one comparison covers both ends.
    if (static_cast<size_t>(level) >= values.size()) return {};
    const float value = values[static_cast<size_t>(level)];
    // With the sign, 5 reads "+5", 0 reads "+0" and -5 keeps its own minus; without it, -5 reads
    // "5". Types that are percentages get their sign at the end.
    return InValueColor(Engine::FormatLocal(
        "{0}{1}{2}", showSign && value >= 0 ? "+" : "",
        UserInterfaceHelper::FloatAttributeModifierCalculatePercentage(type, showSign ? value : std::abs(value), 100),
        UserInterfaceHelper::FloatAttributeModifierIsPercentage(type) ? PercentageSign() : ""));
}

std::string TooltipFormatter::FloatArrayToString(std::span<const float> values, int32_t level) {
    const bool showsAllLevels = Game::Core::IsInLobby();
    std::vector<std::string> parts;
    for (size_t i = 0; i < values.size(); ++i) {
        const bool isCurrent = i == static_cast<size_t>(level), repeats = i > 0 && values[i] == values[i - 1];
        // For the values 5, 5, 7 at level 2, the lobby drops the second 5 as a repeat and shows "5
        // / 7" with the 7 in the colour of the current level. Elsewhere only the 7 is left, and a
        // level outside the list leaves no parts.
        if (showsAllLevels ? repeats : !isCurrent) continue;
        const std::string number = Engine::FormatLocal("{0}", values[i]);
        parts.push_back(isCurrent ? InValueColor(number)
                                  : Game::Client::AddColorTags(number, Configuration().AttributeValue));
    }
    return Engine::Join(" / ", parts);
}

}  // namespace Vornholt::UI
