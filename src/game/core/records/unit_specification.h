#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "engine/math/curve.h"
#include "game/core/records/i_icon_specification.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/records/nls_resource.h"
#include "net/common/combat.h"
#include "net/common/skeleton_point_type.h"
#include "net/common/tank.h"

namespace Vornholt::Game::Core {

/// Can carry modifiers.
struct ModifiableObjectSpecification : MapObjectSpecification {
    bool PreventCrowdControl = false;
    bool PreventEnemyUnitSkills = false;
    bool ImmutableAgainstHostileModifier = false;
    bool ImmutableAgainstFriendlyModifier = false;
    // Beside those that no object can reject.
    std::vector<BaseModifierSpecificationLink> UnrejectableModifiers;
    bool CanHideInHideout = false;

    static void Fields(auto&& f) {
        f(Extends<ModifiableObjectSpecification, MapObjectSpecification>);
        f("PreventCrowdControl", &ModifiableObjectSpecification::PreventCrowdControl);
        f("PreventEnemyUnitSkills", &ModifiableObjectSpecification::PreventEnemyUnitSkills);
        f("ImmutableAgainstHostileModifier", &ModifiableObjectSpecification::ImmutableAgainstHostileModifier);
        f("ImmutableAgainstFriendlyModifier", &ModifiableObjectSpecification::ImmutableAgainstFriendlyModifier);
        f("UnrejectableModifiers", &ModifiableObjectSpecification::UnrejectableModifiers);
        f("CanHideInHideout", &ModifiableObjectSpecification::CanHideInHideout);
    }
};

/// Has hull points and can die.
struct DestructibleObjectSpecification : ModifiableObjectSpecification, IIconSpecification {
    std::string oldName;  // for authors; players see Name
    INLSResource Name;
    Ref<Engine::Sprite> IconTexture;
    float HullPoints = 0, MaxHullPoints = 0;
    float Armor = 0, Shield = 0;
    float Ricochet = 0;    // chance, 0 to 1
    float HullRepair = 0;  // hull points per second
    float AttackableRadius = 0;

    bool Protected = false;
    bool InvincibleAgainstBasicDamage = false;
    bool InvincibleAgainstAbilityDamage = false;
    bool InvincibleAgainstPureDamage = false;
    bool InvincibleAgainstDischarge = false;
    bool UntargetableByAutoAttacks = false;
    bool UntargetableByHostileSkills = false;
    bool UntargetableByFriendlySkills = false;
    bool IgnoredByNpcs = false;
    bool Unmoveable = false;
    bool ImmuneAgainstCrits = false;

    Ref<SceneObject> ExplosionObjectTemplate;
    // None is the object itself.
    Common::SkeletonPointType ExplosionSkeletonParent = Common::SkeletonPointType::None;
    Vector3 IndicatorScaleValue{6, 6, 1};
    bool EnableRespawn = false;
    bool DecoupleModelOnDeath = false;
    float StaticRespawnTimeSeconds = 0;
    Ref<SceneObject> HealthBarObjectTemplate;

    Engine::Sprite* Icon() const override { return IconTexture.Get(); }

    static void Fields(auto&& f) {
        f(Extends<DestructibleObjectSpecification, ModifiableObjectSpecification>);
        f("oldName", &DestructibleObjectSpecification::oldName);
        f("Name", &DestructibleObjectSpecification::Name);
        f("IconTexture", &DestructibleObjectSpecification::IconTexture);
        f("HullPoints", &DestructibleObjectSpecification::HullPoints);
        f("MaxHullPoints", &DestructibleObjectSpecification::MaxHullPoints);
        f("Armor", &DestructibleObjectSpecification::Armor);
        f("Shield", &DestructibleObjectSpecification::Shield);
        f("Ricochet", &DestructibleObjectSpecification::Ricochet);
        f("HullRepair", &DestructibleObjectSpecification::HullRepair);
        f("AttackableRadius", &DestructibleObjectSpecification::AttackableRadius);
        f("Protected", &DestructibleObjectSpecification::Protected);
        f("InvincibleAgainstBasicDamage", &DestructibleObjectSpecification::InvincibleAgainstBasicDamage);
        f("InvincibleAgainstAbilityDamage", &DestructibleObjectSpecification::InvincibleAgainstAbilityDamage);
        f("InvincibleAgainstPureDamage", &DestructibleObjectSpecification::InvincibleAgainstPureDamage);
        f("InvincibleAgainstDischarge", &DestructibleObjectSpecification::InvincibleAgainstDischarge);
        f("UntargetableByAutoAttacks", &DestructibleObjectSpecification::UntargetableByAutoAttacks);
        f("UntargetableByHostileSkills", &DestructibleObjectSpecification::UntargetableByHostileSkills);
        f("UntargetableByFriendlySkills", &DestructibleObjectSpecification::UntargetableByFriendlySkills);
        f("IgnoredByNpcs", &DestructibleObjectSpecification::IgnoredByNpcs);
        f("Unmoveable", &DestructibleObjectSpecification::Unmoveable);
        f("ImmuneAgainstCrits", &DestructibleObjectSpecification::ImmuneAgainstCrits);
        f("ExplosionObjectTemplate", &DestructibleObjectSpecification::ExplosionObjectTemplate);
        f("ExplosionSkeletonParent", &DestructibleObjectSpecification::ExplosionSkeletonParent);
        f("IndicatorScaleValue", &DestructibleObjectSpecification::IndicatorScaleValue);
        f("EnableRespawn", &DestructibleObjectSpecification::EnableRespawn);
        f("DecoupleModelOnDeath", &DestructibleObjectSpecification::DecoupleModelOnDeath);
        f("StaticRespawnTimeSeconds", &DestructibleObjectSpecification::StaticRespawnTimeSeconds);
        f("HealthBarObjectTemplate", &DestructibleObjectSpecification::HealthBarObjectTemplate);
    }
};

/// What the killer of a creep or sentry gets.
struct UnitRewardRespawnSpecification {
    CLASS_ENUM(Type, int32_t, None, Player, Fix);

    // What authors mean; so far all pay, and come back, by the rules of their kind.
    Type RewardMechanic = Type::None, RespawnMechanic = Type::None;
    float RespawnFixedTime = 0;  // seconds
    float RewardCredits = 0;
    float RewardResearchPoints = 0;

    static void Fields(auto&& f) {
        f("RewardMechanic", &UnitRewardRespawnSpecification::RewardMechanic);
        f("RespawnMechanic", &UnitRewardRespawnSpecification::RespawnMechanic);
        f("RespawnFixedTime", &UnitRewardRespawnSpecification::RespawnFixedTime);
        f("RewardCredits", &UnitRewardRespawnSpecification::RewardCredits);
        f("RewardResearchPoints", &UnitRewardRespawnSpecification::RewardResearchPoints);
    }
};

/// Moves, attacks and uses skills.
struct UnitSpecification : DestructibleObjectSpecification {
    static constexpr float DefaultMaxAccelerationMoS2 = 15;
    static constexpr float DefaultMaxDecelerationMoS2 = 30;

    /// Counts otherwise than `TankRole`.
    CLASS_ENUM(Role, int32_t, None, Predator, HighTech, Titan, Support);
    static Role TankRoleAsRole(Common::TankRole role);

    INLSResource Description;
    Role UnitRole = Role::None, UnitSecondaryRole = Role::None;
    bool ShowResourceBar = false;
    float EnergyPoints = 0;  // at the start, and the maximum
    bool ShowTokenResource = false;
    float Tokens = 0, MaxTokens = 0;
    Gradient TokenColor;
    Ref<Engine::Sprite> TokenIcon;
    INLSResource TokenName;

    float Damage = 0;  // of the automatic attack
    Common::DamageType DamageType = Common::DamageType::Basic;
    float ArmorPenetration = 0, ShieldPentration = 0;
    float BaseAttackTime = 0;  // seconds between two attacks at attack speed 1
    float AttackSpeed = 0;
    float MaxAttackSpeed = std::numeric_limits<float>::infinity();
    float AttackRange = 0;
    float DriveSpeed = 0;                                             // metres per second
    float MaxAccelerationMagnitudeMoS2 = DefaultMaxAccelerationMoS2;  // metres per second squared
    float MaxDecelerationMagnitudeMoS2 = DefaultMaxDecelerationMoS2;
    float TurnSpeed = 0, TraverseSpeedDPS = 0;  // degrees per second, hull and turret
    float EnergyRecharge = 0;                   // per second
    float CriticalHitChance = 0, CriticalDamage = 0.5f;
    float HullDrain = 0, EnergyDrain = 0;
    float AbilityDamageMultiplier = 0;
    float CooldownReduction = 0;
    bool IgnoreUnitCollisions = false;
    bool IgnoreEnemyRicochet = false;
    // In each tick of the plain move animation, to go on with one of the others.
    float PlayMoveAnimationProbability = 0;

    std::string AutoAttackId, RecallSkillId;
    std::vector<std::string> SkillIds;  // in the order of the slots
    UnitRewardRespawnSpecification RewardRespawn;

    static void Fields(auto&& f) {
        f(Extends<UnitSpecification, DestructibleObjectSpecification>);
        f("Description", &UnitSpecification::Description);
        f("UnitRole", &UnitSpecification::UnitRole);
        f("UnitSecondaryRole", &UnitSpecification::UnitSecondaryRole);
        f("ShowResourceBar", &UnitSpecification::ShowResourceBar);
        f("EnergyPoints", &UnitSpecification::EnergyPoints);
        f("ShowTokenResource", &UnitSpecification::ShowTokenResource);
        f("Tokens", &UnitSpecification::Tokens);
        f("MaxTokens", &UnitSpecification::MaxTokens);
        f("TokenColor", &UnitSpecification::TokenColor);
        f("TokenIcon", &UnitSpecification::TokenIcon);
        f("TokenName", &UnitSpecification::TokenName);
        f("Damage", &UnitSpecification::Damage);
        f("DamageType", &UnitSpecification::DamageType);
        f("ArmorPenetration", &UnitSpecification::ArmorPenetration);
        f("ShieldPentration", &UnitSpecification::ShieldPentration);
        f("BaseAttackTime", &UnitSpecification::BaseAttackTime);
        f("AttackSpeed", &UnitSpecification::AttackSpeed);
        f("MaxAttackSpeed", &UnitSpecification::MaxAttackSpeed);
        f("AttackRange", &UnitSpecification::AttackRange);
        f("DriveSpeed", &UnitSpecification::DriveSpeed);
        f("MaxAccelerationMagnitudeMoS2", &UnitSpecification::MaxAccelerationMagnitudeMoS2);
        f("MaxDecelerationMagnitudeMoS2", &UnitSpecification::MaxDecelerationMagnitudeMoS2);
        f("TurnSpeed", &UnitSpecification::TurnSpeed);
        f("TraverseSpeedDPS", &UnitSpecification::TraverseSpeedDPS);
        f("EnergyRecharge", &UnitSpecification::EnergyRecharge);
        f("CriticalHitChance", &UnitSpecification::CriticalHitChance);
        f("CriticalDamage", &UnitSpecification::CriticalDamage);
        f("HullDrain", &UnitSpecification::HullDrain);
        f("EnergyDrain", &UnitSpecification::EnergyDrain);
        f("AbilityDamageMultiplier", &UnitSpecification::AbilityDamageMultiplier);
        f("CooldownReduction", &UnitSpecification::CooldownReduction);
        f("IgnoreUnitCollisions", &UnitSpecification::IgnoreUnitCollisions);
        f("IgnoreEnemyRicochet", &UnitSpecification::IgnoreEnemyRicochet);
        f("PlayMoveAnimationProbability", &UnitSpecification::PlayMoveAnimationProbability);
        f("AutoAttackId", &UnitSpecification::AutoAttackId);
        f("RecallSkillId", &UnitSpecification::RecallSkillId);
        f("SkillIds", &UnitSpecification::SkillIds);
        f("RewardRespawn", &UnitSpecification::RewardRespawn);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
