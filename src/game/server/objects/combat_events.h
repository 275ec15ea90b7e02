#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/core/enum.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/server/objects/object_kinds.h"
#include "net/common/combat.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Core {
struct IModifierSpecification;
struct SkillSpecification;
}  // namespace Vornholt::Game::Core

// What objects do to each other, and the records that their events carry. All are plain values that may be kept.
namespace Vornholt::Game::Server {

struct IServerSkillManager;

/// Where a skill's trigger touched an object.
struct CollisionData {
    std::shared_ptr<ServerMapObject> Source{};  // may be none
    std::shared_ptr<ServerMapObject> Target{};
    Common::SkeletonPointType TargetPoint = Common::SkeletonPointType::None;
    Vector3 TargetOffset{};
    Quaternion TargetRotation{};
};

/// Who changes an object's hull, energy or tokens. Every part may be absent.
struct Cause {
    std::shared_ptr<ServerMapObject> Source{};
    std::shared_ptr<IServerSkillManager> Skill{};
    /// Whether players see it as a combat text and in the death recap.
    bool Show = false;
    std::optional<CollisionData> Collision{};
};

/// Damage before armour, shield and vulnerabilities. A critical hit has been multiplied already.
struct RawDamage {
    float Amount = 0;
    Common::DamageType Type = Common::DamageType::Basic;
    bool IsAutoAttack = false;
    bool IsCritical = false;
};

struct DamageEventArgs {
    std::shared_ptr<ServerUnit> SourceUnit{};  // none when the source is no unit
    std::shared_ptr<IServerSkillManager> SourceSkill{};
    std::shared_ptr<ServerDestructibleObject> Target{};
    bool IsAutoAttack = false;
    Common::DamageType DamageType = Common::DamageType::Basic;
    /// Before all reductions in `OnBeforeDamage` and `OnDamageBlocked`; as applied in `OnDamage` and `OnHit`.
    float DamageDone = 0;
    bool Critical = false;
    bool Show = false;
    bool ProtectedTriggered = false;
    std::optional<Server::CollisionData> CollisionData{};
};

struct RepairEventArgs {
    std::shared_ptr<ServerDestructibleObject> DestructibleObject{};
    std::shared_ptr<ServerMapObject> Trigger{};
    float Value = 0;
    bool Show = false;
    std::optional<Server::CollisionData> CollisionData{};
};

/// Energy or tokens that a unit gained or lost.
struct ResourceEventArgs {
    std::shared_ptr<ServerUnit> Unit{};
    std::shared_ptr<ServerMapObject> Trigger{};
    float Value = 0;
    bool Show = false;
    std::optional<Server::CollisionData> CollisionData{};
};

/// A modifier that was refused.
struct ModifierEventArgs {
    std::shared_ptr<ServerMapObject> Source{};
    const Core::IModifierSpecification* Modifier = nullptr;
    int32_t Quantity = 0;
    int32_t Level = 0;
};

struct CrowdControlEventArgs {
    std::shared_ptr<ServerMapObject> Source{};
};

/// An enemy's skill that was prevented.
struct UnitSkillEventArgs {
    std::shared_ptr<ServerMapObject> Source{};
    const Core::SkillSpecification* Skill = nullptr;
};

ENUM(CombatInteractionType, int32_t, Support, Neutral, Hostile);

/// One thing that happened to a destructible object. Kills, assists and the death recap are worked out from these.
struct CombatHistoryEntry {
    enum class Kind { Damage, Repair, Recharge, Discharge, FriendlyModifier, HostileModifier };

    Kind What = Kind::Damage;
    uint32_t Tick = 0;
    bool ShowEntry = false;
    std::shared_ptr<ServerMapObject> SourceMapObject{};  // may be none, or destroyed meanwhile
    const Core::SkillSpecification* SourceSkill = nullptr;
    float Amount = 0;  // as applied
    // These are set for damage only.
    Common::DamageType DamageType = Common::DamageType::Basic;
    bool IsCritical = false;
    bool IsAutoAttack = false;

    CombatInteractionType InteractionType() const {
        const bool support = What == Kind::Repair || What == Kind::Recharge || What == Kind::FriendlyModifier;
        return support ? CombatInteractionType::Support : CombatInteractionType::Hostile;
    }
};

}  // namespace Vornholt::Game::Server
