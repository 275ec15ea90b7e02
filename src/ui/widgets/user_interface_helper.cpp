/*
 * Turns enumeration values and attribute numbers into the texts, signs, colours and icons that
 * players read. Constant tables at the top tie each key to its strings, icon member and unit or
 * sort value, and the public methods look their key up there through `Find`. An attribute modifier
 * passes through three steps: its unit decides the scaling, its sign picks the name, and both
 * texts are joined into a pair or one line. The tables hold callable strings and member pointers
 * instead of finished texts and sprites, so texts, colours and icons are fetched anew at each
 * call. The methods keep no state between calls and can be called in any order.
 */
#include "ui/widgets/user_interface_helper.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "client/context/client_configuration.h"
#include "client/context/client_statics.h"
#include "client/context/interface_settings.h"
#include "engine/render/sprite.h"
#include "nls/static_string_resource.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

namespace {

using namespace NLS::StaticStringResource;
using Common::ItemType;
using Common::RewardTitle;
using Common::ValidationError;
using Game::Core::AttributeType;
using MatchReward::BadgeType;
using NLS::StaticString;
using Icons = Game::Client::AttributeIconSettings;
using BadgeIcons = Game::Client::BadgeIconsSettings;

/// How the value of an attribute reads. All but `Plain` carry the per cent sign.
enum class Unit {
    // The number is shown as stored; attributes without a table row are treated this way too.
    Plain,
    Share,          // times 100
    UnsignedShare,  // likewise; the name tells the sign
    // Divided by a base value from the caller, then times 100: 5 on a base of 50 reads as 10.
    ShareOfBase,
};

// One row of the attribute table. `Icon` is a pointer to a member of the icon settings, not a
// sprite, so the row can be a compile-time constant while the sprite is read from the loaded
// settings at lookup.
struct Attribute {
    AttributeType Key;
    Unit ReadsAs;
    Ref<Engine::Sprite> Icons::*Icon;
    StaticString Name;
    // Set only where a value below zero has a name of its own; an empty one falls back to `Name`.
    std::optional<StaticString> NameWhenNegative{};
};

// The unit in a row drives both the scaling and the per cent sign, so changing it alters the
// number and its suffix together. A second string at the end of a row is the name for negative
// values, as in the vulnerability rows, which turn into reductions.
constexpr Attribute attributes[] = {
    {AttributeType::HullPoints, Unit::Plain, &Icons::HullPointsIcon, AttributeModifierHullPoints},
    {AttributeType::EnergyPoints, Unit::Plain, &Icons::EnergyPointsIcon, AttributeModifierEnergyPoints},
    {AttributeType::Damage, Unit::Plain, &Icons::DamageIcon, AttributeModifierAttackDamage},
    {AttributeType::Armor, Unit::Plain, &Icons::ArmorIcon, AttributeModifierArmor},
    {AttributeType::Shield, Unit::Plain, &Icons::ShieldIcon, AttributeModifierShield},
    {AttributeType::Ricochet, Unit::Share, &Icons::RicochetIcon, AttributeModifierRicochet},
    {AttributeType::ArmorPenetration, Unit::Plain, &Icons::ArmorPenetrationIcon, AttributeModifierArmorPenetration},
    {AttributeType::ShieldPentration, Unit::Plain, &Icons::ShieldPentrationIcon, AttributeModifierShieldPenetration},
    {AttributeType::AttackSpeed, Unit::Share, &Icons::AttackSpeedIcon, AttributeModifierAttackSpeed},
    {AttributeType::AttackRange, Unit::Plain, &Icons::AttackRangeIcon, AttributeModifierAttackRange},
    {AttributeType::DriveSpeed, Unit::ShareOfBase, &Icons::DriveSpeedIcon, AttributeModifierDriveSpeed},
    {AttributeType::TurnSpeed, Unit::Share, &Icons::TurnSpeedIcon, AttributeModifierTurnSpeed},
    {AttributeType::TraverseSpeed, Unit::Share, &Icons::TraverseSpeedIcon, AttributeModifierTraverseSpeed},
    {AttributeType::HullRepair, Unit::Plain, &Icons::HullRepairIcon, AttributeModifierHullRepair},
    {AttributeType::EnergyRecharge, Unit::Plain, &Icons::EnergyRechargeIcon, AttributeModifierEnergyRecharge},
    {AttributeType::CriticalHitChance, Unit::Share, &Icons::CriticalHitChanceIcon, AttributeModifierCriticalHitChance},
    {AttributeType::CriticalDamage, Unit::Share, &Icons::CriticalDamageIcon, AttributeModifierCriticalDamage},
    {AttributeType::HullDrain, Unit::Share, &Icons::HullDrainIcon, AttributeModifierHullDrain},
    {AttributeType::EnergyDrain, Unit::Share, &Icons::EnergyDrainIcon, AttributeModifierEnergyDrain},
    {AttributeType::AbilityDamageMultiplier, Unit::UnsignedShare, &Icons::AbilityDamageMultiplierIcon,
     AttributeModifierAbilityDamageMultiplier},
    {AttributeType::CooldownReduction, Unit::Share, &Icons::CooldownReduction, AttributeModifierCooldownReduction},
    {AttributeType::SightRadius, Unit::Plain, &Icons::SightRadiusIcon, AttributeModifierSightRadius},
    {AttributeType::BasicDamageVulnerabilityMultiplier, Unit::UnsignedShare,
     &Icons::BasicDamageVulnerabilityMultiplierIcon, AttributeModifierBasicDamageVulnerability,
     AttributeModifierBasicDamageReduction},
    {AttributeType::AbilityDamageVulnerabilityMultiplier, Unit::Share, &Icons::AbilityDamageVulnerabilityMultiplierIcon,
     AttributeModifierAbilityDamageVulnerability, AttributeModifierAbilityDamageReduction},
    {AttributeType::PureDamageVulnerabilityMultiplier, Unit::UnsignedShare,
     &Icons::PureDamageVulnerabilityMultiplierIcon, AttributeModifierPureDamageVulnerability,
     AttributeModifierPureDamageReduction},
    {AttributeType::AutoAttackVulnerabilityMultiplier, Unit::UnsignedShare,
     &Icons::AutoAttackDamageVulnerabilityMultiplierIcon, AttributeModifierAutoAttackDamageVulnerability,
     AttributeModifierAutoAttackDamageReduction},
};
// Checks the `Key` column at compile time, so a table that fails it stops the build. `Find`
// compares keys and does not rely on row order. The tables below have no such check, and a row
// missing there shows only at run time.
static_assert(Engine::RowsFollowEnum(attributes, &Attribute::Key));

// One row of the badge table, with texts and icon held as in `Attribute`: strings to call and a
// member pointer to resolve at lookup.
struct Badge {
    BadgeType Key;
    StaticString Title, Description;
    Ref<Engine::Sprite> BadgeIcons::*Icon;
    // Rows use 0, 100 and 200. Many badges share a value, so it gives no order among equals.
    int32_t SortValue;
};

// Keys, strings and icon members do not always share a name: `VictoryBronze` carries the close
// defeat texts and `VictorySilver` those of a won match. Check all columns when adding a row.
// Series climb through the sort values, as with `Triple`, `Quad` and `Penta` at 0, 100 and 200,
// while single feats sit at 100 or 200.
constexpr Badge badges[] = {
    {BadgeType::VictoryBronze, BadgeCloseDefeat, BadgeCloseDefeatDescription, &BadgeIcons::VictoryBronze, 0},
    {BadgeType::VictorySilver, BadgeMatchWon, BadgeMatchWonDescription, &BadgeIcons::VictorySilver, 100},
    {BadgeType::VictoryGold, BadgeSuperiorWin, BadgeSuperiorWinDescription, &BadgeIcons::VictoryGold, 200},
    {BadgeType::PerfectMatch, BadgePerfectMatch, BadgePerfectMatchDescription, &BadgeIcons::PerfectMatch, 200},
    {BadgeType::MostDamageDealt, BadgeMostDamageDealt, BadgeMostDamageDealtDescription, &BadgeIcons::MostDamageDealt,
     200},
    {BadgeType::MostDamageReceived, BadgeMostDamageReceived, BadgeMostDamageReceivedDescription,
     &BadgeIcons::MostDamageReceived, 200},
    {BadgeType::MostKills, BadgeMostKillsOnTeam, BadgeMostKillsOnTeamDescription, &BadgeIcons::MostKills, 200},
    {BadgeType::MostAssists, BadgeMostAssistsOnTeam, BadgeMostAssistsOnTeamDescription, &BadgeIcons::MostAssists, 200},
    {BadgeType::FewestDeaths, BadgeFewestDeathsOnTeam, BadgeFewestDeathsOnTeamDescription, &BadgeIcons::FewestDeaths,
     200},
    {BadgeType::Survivor, BadgeSurvivor, BadgeSurvivorDescription, &BadgeIcons::Survivor, 200},
    {BadgeType::TeamWipe, BadgeTeamWipe, BadgeTeamWipeDescription, &BadgeIcons::TeamWipe, 200},
    {BadgeType::KillsBronze, BadgeTankKillsBronze, BadgeTankKillsBronzeDescription, &BadgeIcons::KillsBronze, 0},
    {BadgeType::KillsSilver, BadgeTankKillsSilver, BadgeTankKillsSilverDescription, &BadgeIcons::KillsSilver, 100},
    {BadgeType::KillsGold, BadgeTankKillsGold, BadgeTankKillsGoldDescription, &BadgeIcons::KillsGold, 200},
    {BadgeType::AssistsBronze, BadgeKillAssistsBronze, BadgeKillAssistsBronzeDescription, &BadgeIcons::AssistsBronze,
     0},
    {BadgeType::AssistsSilver, BadgeKillAssistsSilver, BadgeKillAssistsSilverDescription, &BadgeIcons::AssistsSilver,
     100},
    {BadgeType::AssistsGold, BadgeKillAssistsGold, BadgeKillAssistsGoldDescription, &BadgeIcons::AssistsGold, 200},
    {BadgeType::RepairedAllyBronze, BadgePlayerRepairedBronze, BadgePlayerRepairedBronzeDescription,
     &BadgeIcons::RepairedAllyBronze, 0},
    {BadgeType::RepairedAllySilver, BadgePlayerRepairedSilver, BadgePlayerRepairedSilverDescription,
     &BadgeIcons::RepairedAllySilver, 100},
    {BadgeType::RepairedAllyGold, BadgePlayerRepairedGold, BadgePlayerRepairedGoldDescription,
     &BadgeIcons::RepairedAllyGold, 200},
    {BadgeType::Triple, BadgeTripleKills, BadgeTripleKillsDescription, &BadgeIcons::Triple, 0},
    {BadgeType::Quad, BadgeQuadKills, BadgeQuadKillsDescription, &BadgeIcons::Quad, 100},
    {BadgeType::Penta, BadgePentaKills, BadgePentaKillsDescription, &BadgeIcons::Penta, 200},
    {BadgeType::MultiKills, BadgeMultiKills, BadgeMultiKillsDescription, &BadgeIcons::MultiKills, 200},
    {BadgeType::CleansedBronze, BadgePlayerCleansedBronze, BadgePlayerCleansedBronzeDescription,
     &BadgeIcons::CleansedBronze, 0},
    {BadgeType::CleansedSilver, BadgePlayerCleansedSilver, BadgePlayerCleansedSilverDescription,
     &BadgeIcons::CleansedSilver, 100},
    {BadgeType::CleansedGold, BadgePlayerCleansedGold, BadgePlayerCleansedGoldDescription, &BadgeIcons::CleansedGold,
     200},
    {BadgeType::FirstStrike, BadgeFirstStrike, BadgeFirstStrikeDescription, &BadgeIcons::FirstStrike, 100},
    {BadgeType::Revenge, BadgeRevenge, BadgeRevengeDescription, &BadgeIcons::Revenge, 100},
    {BadgeType::FirstCombat, BadgeFirstCombat, BadgeFirstCombatDescription, &BadgeIcons::FirstCombat, 200},
    {BadgeType::TowersDestroyedBronze, BadgePlayerTowersDestroyedBronze, BadgePlayerTowersDestroyedBronzeDescription,
     &BadgeIcons::TowersDestroyedBronze, 0},
    {BadgeType::TowersDestroyedSilver, BadgePlayerTowersDestroyedSilver, BadgePlayerTowersDestroyedSilverDescription,
     &BadgeIcons::TowersDestroyedSilver, 100},
    {BadgeType::FirstTowerDestroyed, BadgeFirstTowerDestroyed, BadgeFirstTowerDestroyedDescription,
     &BadgeIcons::FirstTowerDestroyed, 100},
    {BadgeType::ReaperKilled, BadgeReaperKilled, BadgeReaperKilledDescription, &BadgeIcons::ReaperKilled, 200},
    {BadgeType::DamageTakenBronze, BadgeDamageTakenBronze, BadgeDamageTakenBronzeDescription,
     &BadgeIcons::DamageTakenBronze, 0},
    {BadgeType::DamageTakenSilver, BadgeDamageTakenSilver, BadgeDamageTakenSilverDescription,
     &BadgeIcons::DamageTakenSilver, 100},
    {BadgeType::DamageTakenGold, BadgeDamageTakenGold, BadgeDamageTakenGoldDescription, &BadgeIcons::DamageTakenGold,
     200},
    {BadgeType::KillStreakBronze, BadgeKillstreakBronze, BadgeKillstreakBronzeDescription,
     &BadgeIcons::KillstreakBronze, 0},
    {BadgeType::KillStreakSilver, BadgeKillstreakSilver, BadgeKillstreakSilverDescription,
     &BadgeIcons::KillstreakSilver, 100},
    {BadgeType::KillStreakGold, BadgeKillstreakGold, BadgeKillstreakGoldDescription, &BadgeIcons::KillstreakGold, 200},
};

// A row for enumerations that need just a text. The key type is a parameter, so that one `NameIn`
// serves the rewards, item types and validation errors.
template <class Enum>
struct Named {
    Enum Key;
    StaticString Name;
};

// A title without a row here comes out as the empty text, with no error raised.
constexpr Named<RewardTitle> rewardTitles[] = {
    {RewardTitle::FirstStrike, MatchRewardFirstStrike},
    {RewardTitle::MostDamageDealt, MatchRewardMostDamageDealt},
    {RewardTitle::MostDamageReceived, MatchRewardMostDamageReceived},
    {RewardTitle::MostKillsOnTeam, MatchRewardMostKillsOnTeam},
    {RewardTitle::MostAssistsOnTeam, MatchRewardMostAssistsOnTeam},
    {RewardTitle::FewestDeathsOnTeam, MatchRewardFewestDeathsOnTeam},
    {RewardTitle::PerfectMatch, MatchRewardPerfectMatch},
    {RewardTitle::TeamWipe, MatchRewardTeamWipe},
    {RewardTitle::Survivor, MatchRewardSurvivor},
    {RewardTitle::Revenge, MatchRewardRevenge},
    {RewardTitle::TankKills, MatchRewardTankKills},
    {RewardTitle::KillAssists, MatchRewardKillAssists},
    {RewardTitle::TripleKills, MatchRewardTripleKills},
    {RewardTitle::QuadKills, MatchRewardQuadKills},
    {RewardTitle::PentaKills, MatchRewardPentaKills},
    {RewardTitle::MultiKills, MatchRewardMultiKills},
    {RewardTitle::PlayerRepairedSummedHitpoints, MatchRewardPlayerRepaired},
    {RewardTitle::PlayerCleansed, MatchRewardPlayerCleansed},
    {RewardTitle::CloseDefeat, MatchRewardCloseDefeat},
    {RewardTitle::SuperiorWin, MatchRewardSuperiorWin},
    {RewardTitle::MatchPlayed, MatchRewardMatchPlayed},
    {RewardTitle::MatchWon, MatchRewardMatchWon},
};

// Read through `NameIn`, so an item type added to the enumeration needs a row here before it shows
// a name.
constexpr Named<ItemType> itemTypes[] = {
    {ItemType::Turret, UpgradeCategoryTurret},
    {ItemType::Hull, UpgradeCategoryHull},
    {ItemType::Ammo, UpgradeCategoryAmmo},
    {ItemType::Electronics, UpgradeCategoryElectronics},
    {ItemType::Engine, UpgradeCategoryEngine},
    {ItemType::Attachment, UpgradeCategoryAttachment},
    {ItemType::Consumable, UpgradeCategoryConsumable},
};

// These rows also define which values `GetValidationErrorString` accepts: a value without a row
// makes it throw instead of returning an empty text.
constexpr Named<ValidationError> validationErrors[] = {
    {ValidationError::TooShort, ValidationErrorTooShort},
    {ValidationError::TooLong, ValidationErrorTooLong},
    {ValidationError::IllegalCharactersGeneral, ValidationErrorIllegalCharactersGeneral},
    {ValidationError::IllegalCharactersUsername, ValidationErrorIllegalCharactersUsername},
    {ValidationError::ReservedUsername, ValidationErrorReservedUsername},
};

/// Null when the table has no row for the key.
template <class Row, size_t count, class Key>
const Row* Find(const Row (&table)[count], Key key) {
    // A linear search that compares the `Key` member of each row; with duplicate keys the first
    // row would win.
    const Row* row = std::ranges::find(table, key, &Row::Key);
    // The pointer leads into the table itself. The tables have static storage, so it stays valid
    // and nobody has to free it.
    return row == std::end(table) ? nullptr : row;
}

// `Enum` is deduced from the table and from the key, so passing a key of another enumeration does
// not compile.
template <class Enum, size_t count>
std::string NameIn(const Named<Enum> (&table)[count], Enum key) {
    const auto* row = Find(table, key);
    // Calling `Name` produces the text at this moment; the table holds no text of its own.
    return row ? row->Name() : "";
}

// The `Plain` fallback keeps an unknown attribute consistent: its value stays unscaled and gets no
// per cent sign.
Unit UnitOf(AttributeType type) {
    const Attribute* attribute = Find(attributes, type);
    return attribute ? attribute->ReadsAs : Unit::Plain;
}

// The value serves only to choose between the normal and the negative name; it does not appear in
// the result. Pass it with its original sign.
std::string UpperCaseName(AttributeType type, float value) {
    return Engine::ToUpperLocal(UserInterfaceHelper::AttributeTypeToLocalizedString(type, value));
}

// Expects a value that is already scaled, since `isPercentage` adds the sign but does not
// multiply. The colour follows `isDrawback` alone, because a lower number can be good for the
// player and the sign cannot tell.
std::string ColoredValue(float value, bool isPercentage, bool isDrawback) {
    const auto& configuration = Configuration();
    const Color& color = isDrawback ? configuration.AttributeValueNegative : configuration.AttributeValueCurrentLevel;
    // Zero counts as positive here and gets the plus sign; a value below zero gets an empty text
    // in that place.
    return ValueFormat(Game::Client::ToHexString(color), value >= 0 ? PlusSign() : "", value,
                       isPercentage ? PercentageSign() : "");
}

}  // namespace

// Examples: a `Share` of 0.25 gives 25, an `UnsignedShare` of -0.2 gives 20, and a `Plain` 40
// stays 40. `baseValue` matters only for `ShareOfBase` and must not be zero there, as the division
// would yield infinity or NaN.
float UserInterfaceHelper::FloatAttributeModifierCalculatePercentage(AttributeType attributeType, float value,
                                                                     float baseValue) {
    switch (UnitOf(attributeType)) {
        case Unit::Share:
            return value * 100;
        case Unit::UnsignedShare:
            // Drops the sign, so a caller that needs it for the name must look at the original
            // value.
            return std::abs(value * 100);
        case Unit::ShareOfBase:
            return value / baseValue * 100;
        // Takes `Plain`. A new unit without a case of its own would also land here and stay
        // unscaled, yet `FloatAttributeModifierIsPercentage` would report it as a percentage.
        default:
            return value;
    }
}

// Goes by the unit alone and must agree with the scaling above. An unknown attribute gives false,
// through the fallback in `UnitOf`.
bool UserInterfaceHelper::FloatAttributeModifierIsPercentage(AttributeType attributeType) {
    return UnitOf(attributeType) != Unit::Plain;
}

std::string UserInterfaceHelper::AttributeTypeToLocalizedString(AttributeType type, float value) {
    const Attribute* attribute = Find(attributes, type);
    if (!attribute) return {};
    // Zero takes the normal name. For -0.2 the basic damage vulnerability gives its reduction
    // name, whereas armor has no second name and keeps the normal one.
    return value < 0 ? attribute->NameWhenNegative.value_or(attribute->Name)() : attribute->Name();
}

Ref<Engine::Sprite> UserInterfaceHelper::AttributeTypeToIcon(AttributeType type) {
    const Attribute* attribute = Find(attributes, type);
    // `->` binds tighter than `.*`, so the row's member pointer is read first and then applied to
    // the icon settings. The resources are touched only when a row was found.
    return attribute ? UserInterfaceResources::Instance()->AttributeIcons.*attribute->Icon : nullptr;
}

// `negative` marks the value as a drawback and affects the colour only; the name depends on the
// sign of `fixValue`.
UserInterfaceHelper::Pair UserInterfaceHelper::FloatAttributeModifierToPair(AttributeType attributeType, float fixValue,
                                                                            bool negative) {
    // With a base of 100 a `ShareOfBase` value keeps its size: 7 becomes 7 / 100 * 100, so a drive
    // speed modifier is shown as that many per cent. The other units ignore the base.
    const float value = FloatAttributeModifierCalculatePercentage(attributeType, fixValue, 100);
    // The name is taken from `fixValue`, not from the scaled value, since scaling an
    // `UnsignedShare` removes the sign that selects the negative name.
    return {UpperCaseName(attributeType, fixValue),
            ColoredValue(value, FloatAttributeModifierIsPercentage(attributeType), negative)};
}

// Describes a modifier that grows with another attribute. `modifierValue` only selects the
// modifier's name by its sign and is not shown; the number comes from `multiplierValue`.
UserInterfaceHelper::Pair UserInterfaceHelper::FloatAttributeMultiplierToPair(AttributeType modifier,
                                                                              AttributeType multiplier,
                                                                              float modifierValue,
                                                                              float multiplierValue) {
    std::string name = UpperCaseName(multiplier, multiplierValue);
    // When both are the same attribute, its name stands alone instead of being combined with
    // itself.
    if (modifier != multiplier) name = MultiplierFormat(UpperCaseName(modifier, modifierValue), name);
    // The multiplier is treated as a share whatever the unit of either attribute, so 0.5 reads as
    // 50 per cent. It is never coloured as a drawback.
    return {name, ColoredValue(multiplierValue * 100, true, false)};
}

// Relies on the order within the pair: name first, coloured value second. Both pair builders keep
// to it.
std::string UserInterfaceHelper::PairToLocalizedString(const Pair& pair) {
    return AttributeFormat(pair.first, pair.second);
}

// The single-line form of `FloatAttributeModifierToPair`, with the same meaning of the arguments.
std::string UserInterfaceHelper::FloatAttributeModifierToLocalizedString(AttributeType attributeType, float fixValue,
                                                                         bool negative) {
    return PairToLocalizedString(FloatAttributeModifierToPair(attributeType, fixValue, negative));
}

// Keep the argument order: both attributes come first, then both values, each with the modifier
// before the multiplier.
std::string UserInterfaceHelper::FloatAttributeMultiplierToLocalizedString(AttributeType modifier,
                                                                           AttributeType multiplier,
                                                                           float modifierValue, float multiplierValue) {
    return PairToLocalizedString(FloatAttributeMultiplierToPair(modifier, multiplier, modifierValue, multiplierValue));
}

std::string UserInterfaceHelper::TimeSpanToReadableString(std::chrono::milliseconds span, bool showSeconds) {
    // These are running totals, not remainders: 5,400,000 ms gives 5400 seconds, 90 minutes, 1
    // hour and 0 days. Integer division drops fractions, so 59,999 ms counts as 59 seconds.
    const int64_t seconds = span.count() / 1000, minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    std::vector<std::string> parts;
    if (days >= 1) parts.push_back(Engine::Format("{0}d", days));
    // The condition tests the total and the text shows the remainder, so zeros after a larger unit
    // are kept: exactly one day without seconds reads "1d 0h 0m".
    if (hours >= 1) parts.push_back(Engine::Format("{0}h", hours % 24));
    // Without seconds the minutes are the smallest unit and always appear, so 30 seconds gives
    // "0m" and not an empty text.
    if (minutes >= 1 || !showSeconds) parts.push_back(Engine::Format("{0}m", minutes % 60));
    if (seconds >= 1 && showSeconds) parts.push_back(Engine::Format("{0}s", seconds % 60));
    // Nothing was added only if seconds are wanted and the span is below one second, which
    // includes negative spans.
    return parts.empty() ? "0 s" : Engine::Join(" ", parts);
}

std::string UserInterfaceHelper::ItemTypeToLocalizedString(ItemType itemType) { return NameIn(itemTypes, itemType); }

std::string UserInterfaceHelper::GetValidationErrorString(ValidationError validationError) {
    // `NameIn` would turn an unknown value into an empty text, so the row is looked up first to
    // make such a value fail loudly.
    if (!Find(validationErrors, validationError)) {
        throw std::invalid_argument(Engine::Format("Validation error {0} is not supported", validationError));
    }
    return NameIn(validationErrors, validationError);
}

std::string UserInterfaceHelper::GetRewardTitle(RewardTitle titleId) { return NameIn(rewardTitles, titleId); }

std::string UserInterfaceHelper::GetBadgeTitle(BadgeType badge) {
    const Badge* row = Find(badges, badge);
    return row ? row->Title() : "";
}

std::string UserInterfaceHelper::GetBadgeDescription(BadgeType badge) {
    const Badge* row = Find(badges, badge);
    return row ? row->Description() : "";
}

// Badge icons come from `BadgeInterfaceResources`, a different source than the one for attribute
// icons.
Ref<Engine::Sprite> UserInterfaceHelper::GetBadgeIcon(BadgeType badge) {
    const Badge* row = Find(badges, badge);
    // The member pointer resolves as in `AttributeTypeToIcon`; without a row the result is null
    // and the resources are not read.
    return row ? BadgeInterfaceResources::Instance()->BadgeIcons.*row->Icon : nullptr;
}

int32_t UserInterfaceHelper::GetBadgeSortValue(BadgeType badge) {
    const Badge* row = Find(badges, badge);
    // A badge without a row gets the same value as the bronze ones, so 0 does not reveal that the
    // badge is unknown.
    return row ? row->SortValue : 0;
}

}  // namespace Vornholt::UI
