/*
 * Groups the sprites, materials and colours of the interface into plain structs, one for each
 * subject. None of them has behaviour beyond a static `Fields`, which passes every member to a
 * visitor in the order of declaration. The colours have default values in their initialisers,
 * while the sprites and materials have to be supplied from outside. Readers take a member by its
 * name, so the order of the members matters only to a visitor.
 */
#pragma once

#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "game/core/engine_names.h"

// The colours and icon sets inside the interface resources.
namespace Vornholt::UI {

// Colour components run from 0 to 1, not from 0 to 255, and the fourth is 1 in every default here.
struct InterfaceSettings {
    // In steps of 255, `Idle` is about (157, 209, 252), a light blue, and `Disabled` about (76,
    // 132, 177), a darker one. `Pushed` is plain white.
    Color Idle{0.616f, 0.82f, 0.988f, 1}, Pushed{1, 1, 1, 1}, Disabled{0.298f, 0.518f, 0.694f, 1};
    Color Active{0.173f, 0.753f, 0.114f, 1};
    // The `.f` makes these float divisions: 249 / 255.f is about 0.976, whereas 249 / 255 between
    // integers would be 0. The inactive tab is thus an orange of about (0.976, 0.69, 0.196).
    Color ActiveTabColor{1, 1, 1, 1}, InactiveTabColor{249 / 255.f, 176 / 255.f, 50 / 255.f, 1};
    Color NotEnoughCreditsColor{1, 0, 0, 1};
    // The product is worked out from the left, so `0.3f` turns the whole of it into float: 0.3 *
    // 235 / 255 is about 0.276, and 0.3 * 4 / 255 about 0.005. Brackets around 235 / 255 would
    // make that part an integer 0. The result is a strong red.
    Color OnlineUsernameColor{1, 1, 1, 1}, SelfUsernameColor{1, 0.3f * 235 / 255, 0.3f * 4 / 255, 1};
    // An online friend has a colour apart from `OnlineUsernameColor`: full blue against white.
    // Offline is a middle grey.
    Color OnlineFriendUsernameColor{0, 0, 1, 1}, OfflineUsernameColor{0.5f, 0.5f, 0.5f, 1};
    Ref<Engine::Material> DefaultMaterial, GrayscaleMaterial;
    // Five variants in two sizes make ten sprites. A further variant takes a small and a large
    // member here, and two more lines in `Fields`.
    Ref<Engine::Sprite> ButtonBackgroundSmallBlue, ButtonBackgroundSmallGreen, ButtonBackgroundSmallRed, ButtonBackgroundSmallSelected, ButtonBackgroundSmallDisabled, ButtonBackgroundLargeBlue, ButtonBackgroundLargeGreen, ButtonBackgroundLargeRed, ButtonBackgroundLargeSelected, ButtonBackgroundLargeDisabled;

    // Static, because it describes the type and needs no object: the visitor is given pointers to
    // members and can apply them to whichever instance it works on.
    static void Fields(auto&& f) {
        using Self = InterfaceSettings;
        f(Member<&Self::Idle>);
        f(Member<&Self::Pushed>);
        f(Member<&Self::Disabled>);
        f(Member<&Self::Active>);
        f(Member<&Self::ActiveTabColor>);
        f(Member<&Self::InactiveTabColor>);
        f(Member<&Self::NotEnoughCreditsColor>);
        f(Member<&Self::OnlineUsernameColor>);
        f(Member<&Self::SelfUsernameColor>);
        f(Member<&Self::OnlineFriendUsernameColor>);
        f(Member<&Self::OfflineUsernameColor>);
        f(Member<&Self::DefaultMaterial>);
        f(Member<&Self::GrayscaleMaterial>);
        f(Member<&Self::ButtonBackgroundSmallBlue>);
        f(Member<&Self::ButtonBackgroundSmallGreen>);
        f(Member<&Self::ButtonBackgroundSmallRed>);
        f(Member<&Self::ButtonBackgroundSmallSelected>);
        f(Member<&Self::ButtonBackgroundSmallDisabled>);
        f(Member<&Self::ButtonBackgroundLargeBlue>);
        f(Member<&Self::ButtonBackgroundLargeGreen>);
        f(Member<&Self::ButtonBackgroundLargeRed>);
        f(Member<&Self::ButtonBackgroundLargeSelected>);
        f(Member<&Self::ButtonBackgroundLargeDisabled>);
    }
};

/// Of aiming a skill.
struct MarkerSettings {
    Ref<Engine::Sprite> DefaultImpactMarker;
    // The defaults for a valid and an invalid target, cyan and red, have no channel in common, so
    // they stay easy to tell apart. Neutral is white.
    Color NeutralColor{1, 1, 1, 1}, ValidTargetColor{0, 1, 1, 1}, InvalidTargetColor{1, 0, 0, 1};

    static void Fields(auto&& f) {
        using Self = MarkerSettings;
        f(Member<&Self::DefaultImpactMarker>);
        f(Member<&Self::NeutralColor>);
        f(Member<&Self::ValidTargetColor>);
        f(Member<&Self::InvalidTargetColor>);
    }
};

struct AttributeIconSettings {
    // Four of these are sprites like the rest although their names lack the ending `Icon`:
    // `AttacksPerSecond`, `CooldownReduction`, `BasicDamageReduction` and
    // `AbilityDamageReduction`. Code that builds or searches names by that ending would miss them.
    Ref<Engine::Sprite> HullPointsIcon, EnergyPointsIcon, DamageIcon, ArmorIcon, ShieldIcon, RicochetIcon, ArmorPenetrationIcon, ShieldPentrationIcon, AttackSpeedIcon, AttackRangeIcon, AttacksPerSecond, DriveSpeedIcon, TurnSpeedIcon, TraverseSpeedIcon, HullRepairIcon, EnergyRechargeIcon, CriticalHitChanceIcon, CriticalDamageIcon, HullDrainIcon, EnergyDrainIcon, AbilityDamageMultiplierIcon, CooldownReduction, SightRadiusIcon, BasicDamageVulnerabilityMultiplierIcon, AbilityDamageVulnerabilityMultiplierIcon, PureDamageVulnerabilityMultiplierIcon, AutoAttackDamageVulnerabilityMultiplierIcon, BasicDamageReduction, AbilityDamageReduction;

    static void Fields(auto&& f) {
        using Self = AttributeIconSettings;
        f(Member<&Self::HullPointsIcon>);
        f(Member<&Self::EnergyPointsIcon>);
        f(Member<&Self::DamageIcon>);
        f(Member<&Self::ArmorIcon>);
        f(Member<&Self::ShieldIcon>);
        f(Member<&Self::RicochetIcon>);
        f(Member<&Self::ArmorPenetrationIcon>);
        f(Member<&Self::ShieldPentrationIcon>);
        f(Member<&Self::AttackSpeedIcon>);
        f(Member<&Self::AttackRangeIcon>);
        f(Member<&Self::AttacksPerSecond>);
        f(Member<&Self::DriveSpeedIcon>);
        f(Member<&Self::TurnSpeedIcon>);
        f(Member<&Self::TraverseSpeedIcon>);
        f(Member<&Self::HullRepairIcon>);
        f(Member<&Self::EnergyRechargeIcon>);
        f(Member<&Self::CriticalHitChanceIcon>);
        f(Member<&Self::CriticalDamageIcon>);
        f(Member<&Self::HullDrainIcon>);
        f(Member<&Self::EnergyDrainIcon>);
        f(Member<&Self::AbilityDamageMultiplierIcon>);
        f(Member<&Self::CooldownReduction>);
        f(Member<&Self::SightRadiusIcon>);
        // Vulnerability has an icon for each of four kinds of damage: basic, ability, pure and
        // auto attack. Reduction, further down, has icons for basic and ability only, so the two
        // groups cannot be paired one to one.
        f(Member<&Self::BasicDamageVulnerabilityMultiplierIcon>);
        f(Member<&Self::AbilityDamageVulnerabilityMultiplierIcon>);
        f(Member<&Self::PureDamageVulnerabilityMultiplierIcon>);
        f(Member<&Self::AutoAttackDamageVulnerabilityMultiplierIcon>);
        f(Member<&Self::BasicDamageReduction>);
        f(Member<&Self::AbilityDamageReduction>);
    }
};

struct GameModeIconSettings {
    // The three tutorials have an icon each, and ranked and normal PvP are separate too, so a mode
    // must be told apart that finely before its icon is chosen.
    Ref<Engine::Sprite> Tutorial1Icon, Tutorial2Icon, Tutorial3Icon, SoloIcon, CoopIcon, RankedPvPIcon, NormalPvPIcon, CustomIcon, EventsIcon, SimulatedIcon;

    static void Fields(auto&& f) {
        using Self = GameModeIconSettings;
        f(Member<&Self::Tutorial1Icon>);
        f(Member<&Self::Tutorial2Icon>);
        f(Member<&Self::Tutorial3Icon>);
        f(Member<&Self::SoloIcon>);
        f(Member<&Self::CoopIcon>);
        f(Member<&Self::RankedPvPIcon>);
        f(Member<&Self::NormalPvPIcon>);
        f(Member<&Self::CustomIcon>);
        f(Member<&Self::EventsIcon>);
        f(Member<&Self::SimulatedIcon>);
    }
};

// The member names carry the role, and no default sprite exists here for a role outside these
// four.
struct TankRoleIconSettings {
    Ref<Engine::Sprite> HighTechIcon, PredatorIcon, SupportIcon, TitanIcon;

    static void Fields(auto&& f) {
        using Self = TankRoleIconSettings;
        f(Member<&Self::HighTechIcon>);
        f(Member<&Self::PredatorIcon>);
        f(Member<&Self::SupportIcon>);
        f(Member<&Self::TitanIcon>);
    }
};

struct SkillTargetingTypeIconSettings {
    // `AreaIcon` and `AreaRangeOnlyIcon` are two separate sprites, and neither stands in for the
    // other when one is not set.
    Ref<Engine::Sprite> AreaIcon, AreaRangeOnlyIcon, DirectIcon, DirectionIcon, PassiveIcon, UnitIcon;

    static void Fields(auto&& f) {
        using Self = SkillTargetingTypeIconSettings;
        f(Member<&Self::AreaIcon>);
        f(Member<&Self::AreaRangeOnlyIcon>);
        f(Member<&Self::DirectIcon>);
        f(Member<&Self::DirectionIcon>);
        f(Member<&Self::PassiveIcon>);
        f(Member<&Self::UnitIcon>);
    }
};

struct BadgeIconsSettings {
    // Seven families come in bronze, silver and gold, but `TowersDestroyed` stops at silver. With
    // 17 single badges that makes 7 * 3 + 2 + 17 = 40 sprites. Code that goes from a family and a
    // grade to a member must allow for the absent gold.
    Ref<Engine::Sprite> FirstCombat, VictoryBronze, VictorySilver, VictoryGold, PerfectMatch, FirstStrike, FirstTowerDestroyed, MostDamageDealt, MostDamageReceived, MostKills, MostAssists, FewestDeaths, KillsBronze, KillsSilver, KillsGold, KillstreakBronze, KillstreakSilver, KillstreakGold, Triple, Quad, Penta, MultiKills, TeamWipe, AssistsBronze, AssistsSilver, AssistsGold, RepairedAllyBronze, RepairedAllySilver, RepairedAllyGold, DamageTakenBronze, DamageTakenSilver, DamageTakenGold, CleansedBronze, CleansedSilver, CleansedGold, TowersDestroyedBronze, TowersDestroyedSilver, Revenge, Survivor, ReaperKilled;

    static void Fields(auto&& f) {
        using Self = BadgeIconsSettings;
        f(Member<&Self::FirstCombat>);
        f(Member<&Self::VictoryBronze>);
        f(Member<&Self::VictorySilver>);
        f(Member<&Self::VictoryGold>);
        f(Member<&Self::PerfectMatch>);
        f(Member<&Self::FirstStrike>);
        f(Member<&Self::FirstTowerDestroyed>);
        f(Member<&Self::MostDamageDealt>);
        f(Member<&Self::MostDamageReceived>);
        f(Member<&Self::MostKills>);
        f(Member<&Self::MostAssists>);
        f(Member<&Self::FewestDeaths>);
        f(Member<&Self::KillsBronze>);
        f(Member<&Self::KillsSilver>);
        f(Member<&Self::KillsGold>);
        f(Member<&Self::KillstreakBronze>);
        f(Member<&Self::KillstreakSilver>);
        f(Member<&Self::KillstreakGold>);
        // Triple, quad and penta have their own sprites beside the general `MultiKills`.
        f(Member<&Self::Triple>);
        f(Member<&Self::Quad>);
        f(Member<&Self::Penta>);
        f(Member<&Self::MultiKills>);
        f(Member<&Self::TeamWipe>);
        f(Member<&Self::AssistsBronze>);
        f(Member<&Self::AssistsSilver>);
        f(Member<&Self::AssistsGold>);
        f(Member<&Self::RepairedAllyBronze>);
        f(Member<&Self::RepairedAllySilver>);
        f(Member<&Self::RepairedAllyGold>);
        f(Member<&Self::DamageTakenBronze>);
        f(Member<&Self::DamageTakenSilver>);
        f(Member<&Self::DamageTakenGold>);
        f(Member<&Self::CleansedBronze>);
        f(Member<&Self::CleansedSilver>);
        f(Member<&Self::CleansedGold>);
        f(Member<&Self::TowersDestroyedBronze>);
        f(Member<&Self::TowersDestroyedSilver>);
        f(Member<&Self::Revenge>);
        f(Member<&Self::Survivor>);
        f(Member<&Self::ReaperKilled>);
    }
};

struct LoginSprites {
    Ref<Engine::Sprite> GuestIcon, FacebookIcon, GoogleIcon, GameCenterIcon;

    static void Fields(auto&& f) {
        using Self = LoginSprites;
        f(Member<&Self::GuestIcon>);
        f(Member<&Self::FacebookIcon>);
        f(Member<&Self::GoogleIcon>);
        f(Member<&Self::GameCenterIcon>);
    }
};

}  // namespace Vornholt::UI
