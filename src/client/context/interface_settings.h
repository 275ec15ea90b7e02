/*
 * Holds the look of the user interface as plain data: colours with built-in defaults, and
 * references to materials and sprites that have none. The structs do not depend on each other, and
 * no code here acts on the values. Each struct pairs its members with a `Fields` function that
 * hands them one by one to a visitor, which is how generic code gets to them. A new member
 * therefore needs two edits, the declaration and its line in `Fields`.
 */
#pragma once

#include "client/context/named_colors.h"
#include "engine/core/fields.h"
#include "engine/core/ref.h"
#include "game/core/engine_names.h"

namespace Engine {
// Declared only, because the references below do not need the full types. Code that looks inside a
// material or sprite has to include its header itself. This keeps the rendering headers out of
// everything that includes the settings.
struct Material;
class Sprite;
}  // namespace Engine

// The colours and icons that the resources of the user interface are made of.
namespace Vornholt::Game::Client {

// The general palette, the shared materials and the button backgrounds. A colour that nobody sets
// keeps the default written here.
struct InterfaceSettings {
    // Channels are fractions with 1 as full strength, not bytes: 0.616, 0.82 and 0.988 are about
    // 157, 209 and 252 of 255.
    Color Idle{0.616f, 0.82f, 0.988f}, Pushed = NamedColors::White;
    Color Disabled{0.298f, 0.518f, 0.694f}, Active{0.173f, 0.753f, 0.114f};
    // The inactive colour is written as bytes over 255, which gives about 0.976, 0.690 and 0.196.
    // The divisor must stay a float: as integers, 249 / 255 would be 0, and so would the other two
    // channels.
    Color ActiveTabColor = NamedColors::White, InactiveTabColor{249 / 255.f, 176 / 255.f, 50 / 255.f};
    Color NotEnoughCreditsColor = NamedColors::Red;
    // Green and blue are bytes dimmed to 30 percent. The product is taken from left to right, so
    // it is a float before the division: 0.3 * 235 is 70.5, and over 255 that is about 0.276; the
    // blue channel comes to about 0.005. Brackets around 235 / 255 would make it an integer
    // division, with 0 as the result.
    Color OnlineUsernameColor = NamedColors::White, SelfUsernameColor{1, 0.3f * 235 / 255, 0.3f * 4 / 255};
    Color OnlineFriendUsernameColor = NamedColors::Blue, OfflineUsernameColor = NamedColors::Gray;
    // Unlike the colours, the references have no default here; whoever fills the settings has to
    // supply them.
    Ref<Engine::Material> DefaultMaterial, GrayscaleMaterial;
    // Two sizes with the same five variants each, so ten sprites. A new variant needs a small and
    // a large sprite to keep the sets alike.
    Ref<Engine::Sprite> ButtonBackgroundSmallBlue, ButtonBackgroundSmallGreen, ButtonBackgroundSmallRed,
        ButtonBackgroundSmallSelected, ButtonBackgroundSmallDisabled, ButtonBackgroundLargeBlue,
        ButtonBackgroundLargeGreen, ButtonBackgroundLargeRed, ButtonBackgroundLargeSelected,
        ButtonBackgroundLargeDisabled;

    // Calls `f` once for each member, in the order of declaration. A misspelt member does not
    // compile, but a forgotten one does: the visitor then never sees it, and it stays at its
    // default without any message. Compare the list with the declarations after each change.
    static void Fields(auto&& f) {
        f(Member<&InterfaceSettings::Idle>);
        f(Member<&InterfaceSettings::Pushed>);
        f(Member<&InterfaceSettings::Disabled>);
        f(Member<&InterfaceSettings::Active>);
        f(Member<&InterfaceSettings::ActiveTabColor>);
        f(Member<&InterfaceSettings::InactiveTabColor>);
        f(Member<&InterfaceSettings::NotEnoughCreditsColor>);
        f(Member<&InterfaceSettings::OnlineUsernameColor>);
        f(Member<&InterfaceSettings::SelfUsernameColor>);
        f(Member<&InterfaceSettings::OnlineFriendUsernameColor>);
        f(Member<&InterfaceSettings::OfflineUsernameColor>);
        f(Member<&InterfaceSettings::DefaultMaterial>);
        f(Member<&InterfaceSettings::GrayscaleMaterial>);
        f(Member<&InterfaceSettings::ButtonBackgroundSmallBlue>);
        f(Member<&InterfaceSettings::ButtonBackgroundSmallGreen>);
        f(Member<&InterfaceSettings::ButtonBackgroundSmallRed>);
        f(Member<&InterfaceSettings::ButtonBackgroundSmallSelected>);
        f(Member<&InterfaceSettings::ButtonBackgroundSmallDisabled>);
        f(Member<&InterfaceSettings::ButtonBackgroundLargeBlue>);
        f(Member<&InterfaceSettings::ButtonBackgroundLargeGreen>);
        f(Member<&InterfaceSettings::ButtonBackgroundLargeRed>);
        f(Member<&InterfaceSettings::ButtonBackgroundLargeSelected>);
        f(Member<&InterfaceSettings::ButtonBackgroundLargeDisabled>);
    }
};

// The marker's sprite and its three tints: one for no particular target, one for a valid target
// and one for an invalid target.
struct MarkerSettings {
    Ref<Engine::Sprite> DefaultImpactMarker;
    // White, cyan and red are only defaults. All three are in the field list below, so a visitor
    // can replace them.
    Color NeutralColor = NamedColors::White, ValidTargetColor = NamedColors::Cyan;
    Color InvalidTargetColor = NamedColors::Red;

    static void Fields(auto&& f) {
        f(Member<&MarkerSettings::DefaultImpactMarker>);
        f(Member<&MarkerSettings::NeutralColor>);
        f(Member<&MarkerSettings::ValidTargetColor>);
        f(Member<&MarkerSettings::InvalidTargetColor>);
    }
};

// One sprite for each attribute that the interface can show. Which attribute takes which sprite is
// decided by the code that reads the struct, not here.
struct AttributeIconSettings {
    // Not every name ends in `Icon`: `AttacksPerSecond`, `CooldownReduction`,
    // `BasicDamageReduction` and `AbilityDamageReduction` are sprites too, not numbers. The
    // members keep their exact spelling in the field list, so a rename has to be made in both
    // places and wherever the member is read.
    Ref<Engine::Sprite> HullPointsIcon, EnergyPointsIcon, DamageIcon, ArmorIcon, ShieldIcon, RicochetIcon,
        ArmorPenetrationIcon, ShieldPentrationIcon, AttackSpeedIcon, AttackRangeIcon, AttacksPerSecond, DriveSpeedIcon,
        TurnSpeedIcon, TraverseSpeedIcon, HullRepairIcon, EnergyRechargeIcon, CriticalHitChanceIcon, CriticalDamageIcon,
        HullDrainIcon, EnergyDrainIcon, AbilityDamageMultiplierIcon, CooldownReduction, SightRadiusIcon,
        BasicDamageVulnerabilityMultiplierIcon, AbilityDamageVulnerabilityMultiplierIcon,
        PureDamageVulnerabilityMultiplierIcon, AutoAttackDamageVulnerabilityMultiplierIcon, BasicDamageReduction,
        AbilityDamageReduction;

    // Same order as the declarations, which makes a gap in these 29 entries easier to find.
    static void Fields(auto&& f) {
        f(Member<&AttributeIconSettings::HullPointsIcon>);
        f(Member<&AttributeIconSettings::EnergyPointsIcon>);
        f(Member<&AttributeIconSettings::DamageIcon>);
        f(Member<&AttributeIconSettings::ArmorIcon>);
        f(Member<&AttributeIconSettings::ShieldIcon>);
        f(Member<&AttributeIconSettings::RicochetIcon>);
        f(Member<&AttributeIconSettings::ArmorPenetrationIcon>);
        f(Member<&AttributeIconSettings::ShieldPentrationIcon>);
        f(Member<&AttributeIconSettings::AttackSpeedIcon>);
        f(Member<&AttributeIconSettings::AttackRangeIcon>);
        f(Member<&AttributeIconSettings::AttacksPerSecond>);
        f(Member<&AttributeIconSettings::DriveSpeedIcon>);
        f(Member<&AttributeIconSettings::TurnSpeedIcon>);
        f(Member<&AttributeIconSettings::TraverseSpeedIcon>);
        f(Member<&AttributeIconSettings::HullRepairIcon>);
        f(Member<&AttributeIconSettings::EnergyRechargeIcon>);
        f(Member<&AttributeIconSettings::CriticalHitChanceIcon>);
        f(Member<&AttributeIconSettings::CriticalDamageIcon>);
        f(Member<&AttributeIconSettings::HullDrainIcon>);
        f(Member<&AttributeIconSettings::EnergyDrainIcon>);
        f(Member<&AttributeIconSettings::AbilityDamageMultiplierIcon>);
        f(Member<&AttributeIconSettings::CooldownReduction>);
        f(Member<&AttributeIconSettings::SightRadiusIcon>);
        f(Member<&AttributeIconSettings::BasicDamageVulnerabilityMultiplierIcon>);
        f(Member<&AttributeIconSettings::AbilityDamageVulnerabilityMultiplierIcon>);
        f(Member<&AttributeIconSettings::PureDamageVulnerabilityMultiplierIcon>);
        f(Member<&AttributeIconSettings::AutoAttackDamageVulnerabilityMultiplierIcon>);
        f(Member<&AttributeIconSettings::BasicDamageReduction>);
        f(Member<&AttributeIconSettings::AbilityDamageReduction>);
    }
};

// One sprite for each kind of game, with three separate ones for the tutorials.
struct GameModeIconSettings {
    Ref<Engine::Sprite> Tutorial1Icon, Tutorial2Icon, Tutorial3Icon, SoloIcon, CoopIcon, RankedPvPIcon, NormalPvPIcon,
        CustomIcon, EventsIcon, SimulatedIcon;

    // A new mode needs a sprite above and a line here; nothing checks that the two lists agree.
    static void Fields(auto&& f) {
        f(Member<&GameModeIconSettings::Tutorial1Icon>);
        f(Member<&GameModeIconSettings::Tutorial2Icon>);
        f(Member<&GameModeIconSettings::Tutorial3Icon>);
        f(Member<&GameModeIconSettings::SoloIcon>);
        f(Member<&GameModeIconSettings::CoopIcon>);
        f(Member<&GameModeIconSettings::RankedPvPIcon>);
        f(Member<&GameModeIconSettings::NormalPvPIcon>);
        f(Member<&GameModeIconSettings::CustomIcon>);
        f(Member<&GameModeIconSettings::EventsIcon>);
        f(Member<&GameModeIconSettings::SimulatedIcon>);
    }
};

// One sprite for each of the four tank roles. There is no fallback sprite, so a further role needs
// a member of its own.
struct TankRoleIconSettings {
    Ref<Engine::Sprite> HighTechIcon, PredatorIcon, SupportIcon, TitanIcon;

    static void Fields(auto&& f) {
        f(Member<&TankRoleIconSettings::HighTechIcon>);
        f(Member<&TankRoleIconSettings::PredatorIcon>);
        f(Member<&TankRoleIconSettings::SupportIcon>);
        f(Member<&TankRoleIconSettings::TitanIcon>);
    }
};

// One sprite for each way in which a skill is aimed, including one for passive skills. Area skills
// have two, the second for those that show a range only.
struct SkillTargetingTypeIconSettings {
    Ref<Engine::Sprite> AreaIcon, AreaRangeOnlyIcon, DirectIcon, DirectionIcon, PassiveIcon, UnitIcon;

    static void Fields(auto&& f) {
        f(Member<&SkillTargetingTypeIconSettings::AreaIcon>);
        f(Member<&SkillTargetingTypeIconSettings::AreaRangeOnlyIcon>);
        f(Member<&SkillTargetingTypeIconSettings::DirectIcon>);
        f(Member<&SkillTargetingTypeIconSettings::DirectionIcon>);
        f(Member<&SkillTargetingTypeIconSettings::PassiveIcon>);
        f(Member<&SkillTargetingTypeIconSettings::UnitIcon>);
    }
};

// One sprite for each badge, 40 in all. Seven families come in bronze, silver and gold, while
// `TowersDestroyed` has no gold; code that picks a sprite by grade must allow for that. The
// remaining badges have a single sprite without a grade.
struct BadgeIconsSettings {
    Ref<Engine::Sprite> FirstCombat, VictoryBronze, VictorySilver, VictoryGold, PerfectMatch, FirstStrike,
        FirstTowerDestroyed, MostDamageDealt, MostDamageReceived, MostKills, MostAssists, FewestDeaths, KillsBronze,
        KillsSilver, KillsGold, KillstreakBronze, KillstreakSilver, KillstreakGold, Triple, Quad, Penta, MultiKills,
        TeamWipe, AssistsBronze, AssistsSilver, AssistsGold, RepairedAllyBronze, RepairedAllySilver, RepairedAllyGold,
        DamageTakenBronze, DamageTakenSilver, DamageTakenGold, CleansedBronze, CleansedSilver, CleansedGold,
        TowersDestroyedBronze, TowersDestroyedSilver, Revenge, Survivor, ReaperKilled;

    // The grades of a family are separate fields, so a new grade needs its own line as well.
    static void Fields(auto&& f) {
        f(Member<&BadgeIconsSettings::FirstCombat>);
        f(Member<&BadgeIconsSettings::VictoryBronze>);
        f(Member<&BadgeIconsSettings::VictorySilver>);
        f(Member<&BadgeIconsSettings::VictoryGold>);
        f(Member<&BadgeIconsSettings::PerfectMatch>);
        f(Member<&BadgeIconsSettings::FirstStrike>);
        f(Member<&BadgeIconsSettings::FirstTowerDestroyed>);
        f(Member<&BadgeIconsSettings::MostDamageDealt>);
        f(Member<&BadgeIconsSettings::MostDamageReceived>);
        f(Member<&BadgeIconsSettings::MostKills>);
        f(Member<&BadgeIconsSettings::MostAssists>);
        f(Member<&BadgeIconsSettings::FewestDeaths>);
        f(Member<&BadgeIconsSettings::KillsBronze>);
        f(Member<&BadgeIconsSettings::KillsSilver>);
        f(Member<&BadgeIconsSettings::KillsGold>);
        f(Member<&BadgeIconsSettings::KillstreakBronze>);
        f(Member<&BadgeIconsSettings::KillstreakSilver>);
        f(Member<&BadgeIconsSettings::KillstreakGold>);
        f(Member<&BadgeIconsSettings::Triple>);
        f(Member<&BadgeIconsSettings::Quad>);
        f(Member<&BadgeIconsSettings::Penta>);
        f(Member<&BadgeIconsSettings::MultiKills>);
        f(Member<&BadgeIconsSettings::TeamWipe>);
        f(Member<&BadgeIconsSettings::AssistsBronze>);
        f(Member<&BadgeIconsSettings::AssistsSilver>);
        f(Member<&BadgeIconsSettings::AssistsGold>);
        f(Member<&BadgeIconsSettings::RepairedAllyBronze>);
        f(Member<&BadgeIconsSettings::RepairedAllySilver>);
        f(Member<&BadgeIconsSettings::RepairedAllyGold>);
        f(Member<&BadgeIconsSettings::DamageTakenBronze>);
        f(Member<&BadgeIconsSettings::DamageTakenSilver>);
        f(Member<&BadgeIconsSettings::DamageTakenGold>);
        f(Member<&BadgeIconsSettings::CleansedBronze>);
        f(Member<&BadgeIconsSettings::CleansedSilver>);
        f(Member<&BadgeIconsSettings::CleansedGold>);
        f(Member<&BadgeIconsSettings::TowersDestroyedBronze>);
        f(Member<&BadgeIconsSettings::TowersDestroyedSilver>);
        f(Member<&BadgeIconsSettings::Revenge>);
        f(Member<&BadgeIconsSettings::Survivor>);
        f(Member<&BadgeIconsSettings::ReaperKilled>);
    }
};

}  // namespace Vornholt::Game::Client
