/*
 * Builds up the data of a unit in layers: first what concerns modifiers, then hull points and
 * death, then movement, attack and skills. Each layer extends the one before and hands its own
 * members to the field table after naming its base, so a unit record carries the values of all
 * layers. Skills are held as ids only, and are looked up through the loader of a `PreloadPass`
 * when the unit is preloaded.
 */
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
    // These switches are all off by default, so a record has to ask for each protection by itself.
    bool PreventCrowdControl = false;
    bool PreventEnemyUnitSkills = false;
    // Hostile and friendly modifiers are switched separately; an object that is to refuse both
    // needs this flag and the next. `UnrejectableModifiers` lists the exceptions.
    bool ImmutableAgainstHostileModifier = false;
    bool ImmutableAgainstFriendlyModifier = false;
    // Beside those that no object can reject.
    std::vector<BaseModifierSpecificationLink> UnrejectableModifiers;
    bool CanHideInHideout = false;

    // `Extends` links to the fields of the base, so only the members of this layer are listed. For
    // a tank the chain runs from `TankSpecification` through `UnitSpecification` and
    // `DestructibleObjectSpecification` to here, and on to `MapObjectSpecification`. A new member
    // needs its own line to be in the table.
    static void Fields(auto&& f) {
        f(Extends<ModifiableObjectSpecification, MapObjectSpecification>);
        f(Member<&ModifiableObjectSpecification::PreventCrowdControl>);
        f(Member<&ModifiableObjectSpecification::PreventEnemyUnitSkills>);
        f(Member<&ModifiableObjectSpecification::ImmutableAgainstHostileModifier>);
        f(Member<&ModifiableObjectSpecification::ImmutableAgainstFriendlyModifier>);
        f(Member<&ModifiableObjectSpecification::UnrejectableModifiers>);
        f(Member<&ModifiableObjectSpecification::CanHideInHideout>);
    }
};

/// Has hull points and can die.
struct DestructibleObjectSpecification : ModifiableObjectSpecification, IIconSpecification {
    std::string oldName;  // for authors; players see Name
    // The key of a text, not the text itself; a tank localizes it in `NameString`.
    NLSStaticStringResource Name;
    Ref<Engine::Sprite> IconTexture;
    // Two independent values: neither is derived from the other here, so a record has to fill both
    // to match.
    float HullPoints = 0, MaxHullPoints = 0;
    float Armor = 0, Shield = 0;
    // As a fraction, not in percent: 0.25 is one in four.
    float Ricochet = 0;    // chance, 0 to 1
    // A rate over time: 5 gives 10 hull points in two seconds, before anything else changes it.
    float HullRepair = 0;  // hull points per second
    float AttackableRadius = 0;

    bool Protected = false;
    // One switch for each kind of damage. They do not imply each other, so immunity against
    // several kinds needs several flags.
    bool InvincibleAgainstBasicDamage = false;
    bool InvincibleAgainstAbilityDamage = false;
    bool InvincibleAgainstPureDamage = false;
    bool InvincibleAgainstDischarge = false;
    // Split by the source of the targeting: ruling out automatic attacks leaves skills untouched,
    // and hostile and friendly skills are again apart.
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

    // Lends a bare pointer while the record keeps the reference, so the caller does not own the
    // picture.
    Engine::Sprite* Icon() const override { return IconTexture.Get(); }

    static void Fields(auto&& f) {
        f(Extends<DestructibleObjectSpecification, ModifiableObjectSpecification>);
        f(Member<&DestructibleObjectSpecification::oldName>);
        f(Member<&DestructibleObjectSpecification::Name>);
        f(Member<&DestructibleObjectSpecification::IconTexture>);
        f(Member<&DestructibleObjectSpecification::HullPoints>);
        f(Member<&DestructibleObjectSpecification::MaxHullPoints>);
        f(Member<&DestructibleObjectSpecification::Armor>);
        f(Member<&DestructibleObjectSpecification::Shield>);
        f(Member<&DestructibleObjectSpecification::Ricochet>);
        f(Member<&DestructibleObjectSpecification::HullRepair>);
        f(Member<&DestructibleObjectSpecification::AttackableRadius>);
        f(Member<&DestructibleObjectSpecification::Protected>);
        f(Member<&DestructibleObjectSpecification::InvincibleAgainstBasicDamage>);
        f(Member<&DestructibleObjectSpecification::InvincibleAgainstAbilityDamage>);
        f(Member<&DestructibleObjectSpecification::InvincibleAgainstPureDamage>);
        f(Member<&DestructibleObjectSpecification::InvincibleAgainstDischarge>);
        f(Member<&DestructibleObjectSpecification::UntargetableByAutoAttacks>);
        f(Member<&DestructibleObjectSpecification::UntargetableByHostileSkills>);
        f(Member<&DestructibleObjectSpecification::UntargetableByFriendlySkills>);
        f(Member<&DestructibleObjectSpecification::IgnoredByNpcs>);
        f(Member<&DestructibleObjectSpecification::Unmoveable>);
        f(Member<&DestructibleObjectSpecification::ImmuneAgainstCrits>);
        f(Member<&DestructibleObjectSpecification::ExplosionObjectTemplate>);
        f(Member<&DestructibleObjectSpecification::ExplosionSkeletonParent>);
        f(Member<&DestructibleObjectSpecification::IndicatorScaleValue>);
        f(Member<&DestructibleObjectSpecification::EnableRespawn>);
        f(Member<&DestructibleObjectSpecification::DecoupleModelOnDeath>);
        f(Member<&DestructibleObjectSpecification::StaticRespawnTimeSeconds>);
        f(Member<&DestructibleObjectSpecification::HealthBarObjectTemplate>);
    }
};

/// What the killer of a creep or sentry gets.
struct UnitRewardRespawnSpecification {
    // Used for the reward and for the respawn alike, so that the two can be set independently of
    // each other.
    CLASS_ENUM(Type, int32_t, None, Player, Fix);

    // What authors mean; so far all pay, and come back, by the rules of their kind.
    Type RewardMechanic = Type::None, RespawnMechanic = Type::None;
    float RespawnFixedTime = 0;  // seconds
    float RewardCredits = 0;
    float RewardResearchPoints = 0;

    // No `Extends` here, since this is a plain part of a unit: `UnitSpecification` holds it by
    // value and lists it as the single field `RewardRespawn`.
    static void Fields(auto&& f) {
        f(Member<&UnitRewardRespawnSpecification::RewardMechanic>);
        f(Member<&UnitRewardRespawnSpecification::RespawnMechanic>);
        f(Member<&UnitRewardRespawnSpecification::RespawnFixedTime>);
        f(Member<&UnitRewardRespawnSpecification::RewardCredits>);
        f(Member<&UnitRewardRespawnSpecification::RewardResearchPoints>);
    }
};

/// Moves, attacks and uses skills.
struct UnitSpecification : DestructibleObjectSpecification {
    // Used where a record gives no value of its own. From a standstill, 15 metres per second
    // squared reach 6 metres per second in 0.4 seconds.
    static constexpr float DefaultMaxAccelerationMoS2 = 15;
    // Twice the acceleration: the same 6 metres per second are gone after 0.2 seconds.
    static constexpr float DefaultMaxDecelerationMoS2 = 30;

    /// Counts otherwise than `TankRole`.
    CLASS_ENUM(Role, int32_t, None, Predator, HighTech, Titan, Support);
    // Translates by the name of the value, since the numbers of the two enums differ and a cast
    // would pick the wrong role. A name that is unknown here becomes `None`.
    static Role TankRoleAsRole(Common::TankRole role);

    NLSStaticStringResource Description;
    Role UnitRole = Role::None, UnitSecondaryRole = Role::None;
    bool ShowResourceBar = false;
    // One number serves for both, unlike the tokens below, which have a maximum of their own.
    float EnergyPoints = 0;  // at the start, and the maximum
    bool ShowTokenResource = false;
    float Tokens = 0, MaxTokens = 0;
    Gradient TokenColor;
    Ref<Engine::Sprite> TokenIcon;
    NLSStaticStringResource TokenName;

    float Damage = 0;  // of the automatic attack
    Common::DamageType DamageType = Common::DamageType::Basic;
    float ArmorPenetration = 0, ShieldPentration = 0;
    // The time for one attack at normal speed, not a rate: a larger value means slower attacks.
    float BaseAttackTime = 0;  // seconds between two attacks at attack speed 1
    float AttackSpeed = 0;
    // Infinity means no limit: the smaller of it and any finite speed is that speed. A record that
    // wants a cap has to set one.
    float MaxAttackSpeed = std::numeric_limits<float>::infinity();
    float AttackRange = 0;
    float DriveSpeed = 0;                                             // metres per second
    // Unlike the speeds, which start at 0, the two limits have usable defaults, so a record that
    // only sets `DriveSpeed` still has values for speeding up and braking.
    float MaxAccelerationMagnitudeMoS2 = DefaultMaxAccelerationMoS2;  // metres per second squared
    float MaxDecelerationMagnitudeMoS2 = DefaultMaxDecelerationMoS2;
    // The first is for the hull, the second for the turret; at 90 a half turn takes two seconds.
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

    // Kept apart from `SkillIds`, so they take up no slot there. `InternPreload` puts them before
    // the others. An id for which the loader returns null is passed over.
    std::string AutoAttackId, RecallSkillId;
    // The position is the slot, so reordering the ids or removing one from the middle moves the
    // skills after it to other slots.
    std::vector<std::string> SkillIds;  // in the order of the slots
    UnitRewardRespawnSpecification RewardRespawn;

    // Starts from the destructible layer, which in turn brings in the ones below it.
    // `RewardRespawn` and the other compound members each count as one field at this level.
    static void Fields(auto&& f) {
        f(Extends<UnitSpecification, DestructibleObjectSpecification>);
        f(Member<&UnitSpecification::Description>);
        f(Member<&UnitSpecification::UnitRole>);
        f(Member<&UnitSpecification::UnitSecondaryRole>);
        f(Member<&UnitSpecification::ShowResourceBar>);
        f(Member<&UnitSpecification::EnergyPoints>);
        f(Member<&UnitSpecification::ShowTokenResource>);
        f(Member<&UnitSpecification::Tokens>);
        f(Member<&UnitSpecification::MaxTokens>);
        f(Member<&UnitSpecification::TokenColor>);
        f(Member<&UnitSpecification::TokenIcon>);
        f(Member<&UnitSpecification::TokenName>);
        f(Member<&UnitSpecification::Damage>);
        f(Member<&UnitSpecification::DamageType>);
        f(Member<&UnitSpecification::ArmorPenetration>);
        f(Member<&UnitSpecification::ShieldPentration>);
        f(Member<&UnitSpecification::BaseAttackTime>);
        f(Member<&UnitSpecification::AttackSpeed>);
        f(Member<&UnitSpecification::MaxAttackSpeed>);
        f(Member<&UnitSpecification::AttackRange>);
        f(Member<&UnitSpecification::DriveSpeed>);
        f(Member<&UnitSpecification::MaxAccelerationMagnitudeMoS2>);
        f(Member<&UnitSpecification::MaxDecelerationMagnitudeMoS2>);
        f(Member<&UnitSpecification::TurnSpeed>);
        f(Member<&UnitSpecification::TraverseSpeedDPS>);
        f(Member<&UnitSpecification::EnergyRecharge>);
        f(Member<&UnitSpecification::CriticalHitChance>);
        f(Member<&UnitSpecification::CriticalDamage>);
        f(Member<&UnitSpecification::HullDrain>);
        f(Member<&UnitSpecification::EnergyDrain>);
        f(Member<&UnitSpecification::AbilityDamageMultiplier>);
        f(Member<&UnitSpecification::CooldownReduction>);
        f(Member<&UnitSpecification::IgnoreUnitCollisions>);
        f(Member<&UnitSpecification::IgnoreEnemyRicochet>);
        f(Member<&UnitSpecification::PlayMoveAnimationProbability>);
        f(Member<&UnitSpecification::AutoAttackId>);
        f(Member<&UnitSpecification::RecallSkillId>);
        f(Member<&UnitSpecification::SkillIds>);
        f(Member<&UnitSpecification::RewardRespawn>);
    }

protected:
    // Extends the preloading of the base by the skills of the unit. A derived record that
    // overrides this has to call it, or its skills are left out of the pass.
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
