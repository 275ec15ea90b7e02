#pragma once

#include "engine/math/quaternion.h"
#include "net/common/skeleton_point_type.h"
#include "protocol/match/server_to_client/base_message.h"

// What is to be seen and heard at a map object.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

struct AddUnitEffect : BaseMessage, IInstanceMessage {
    Text EffectId;
    /// None is the object's default parent of effects; `RotationOffset` then counts in the world.
    Common::SkeletonPointType SystemId{};
    /// Added to the point's position in the world, not turned with the point.
    Engine::Vector3 PositionOffset;
    /// Applied before the point's rotation.
    Engine::Quaternion RotationOffset;
    bool FollowUnit = false;
    /// Who begins to see the effect later starts it where it has got to since.
    uint32_t CreatedTick = 0;

    static void Fields(auto&& f) {
        f(1, Member<&AddUnitEffect::InstanceId>);
        f(2, Member<&AddUnitEffect::EffectId>);
        f(3, Member<&AddUnitEffect::SystemId>);
        f(4, Member<&AddUnitEffect::PositionOffset>);
        f(5, Member<&AddUnitEffect::RotationOffset>);
        f(6, Member<&AddUnitEffect::FollowUnit>);
        f(7, Member<&AddUnitEffect::CreatedTick>);
    }
};

/// Both ends of a beam. Each is a point of an object or, without an object, a position in the world.
struct LinkedEffectSetupLink : BaseMessage, IInstanceMessage {
    std::optional<int32_t> SourceObjectId;
    Common::SkeletonPointType SourcePoint{};
    Engine::Vector3 SourcePositionOffset;
    std::optional<Engine::Vector3> SourcePosition;
    std::optional<int32_t> TargetObjectId;
    Common::SkeletonPointType TargetPoint{};
    Engine::Vector3 TargetPositionOffset;
    std::optional<Engine::Vector3> TargetPosition;

    static void Fields(auto&& f) {
        f(1, Member<&LinkedEffectSetupLink::InstanceId>);
        f(2, Member<&LinkedEffectSetupLink::SourceObjectId>);
        f(3, Member<&LinkedEffectSetupLink::SourcePoint>);
        f(4, Member<&LinkedEffectSetupLink::SourcePositionOffset>);
        f(5, Member<&LinkedEffectSetupLink::SourcePosition>);
        f(6, Member<&LinkedEffectSetupLink::TargetObjectId>);
        f(7, Member<&LinkedEffectSetupLink::TargetPoint>);
        f(8, Member<&LinkedEffectSetupLink::TargetPositionOffset>);
        f(9, Member<&LinkedEffectSetupLink::TargetPosition>);
    }
};

struct PlaySoundEffect : BaseMessage, IInstanceMessage {
    Text SoundEffectId;
    /// Seconds.
    float Delay = 0;

    static void Fields(auto&& f) {
        f(1, Member<&PlaySoundEffect::InstanceId>);
        f(2, Member<&PlaySoundEffect::SoundEffectId>);
        f(3, Member<&PlaySoundEffect::Delay>);
    }
};

ENUM(CombatMessageType, int32_t, Damage, Repair, Discharge, Recharge, Credits, Protected, Ricochet, Invincible,
     ResearchPoints);

/// A text that floats up from the object.
struct CombatInfo : BaseMessage, IInstanceMessage {
    float Value = 0;
    bool Critical = false;
    CombatMessageType MessageType{};

    CombatInfo() = default;
    CombatInfo(int32_t id, float value, CombatMessageType messageType, bool critical)
        : IInstanceMessage{id}, Value(value), Critical(critical), MessageType(messageType) {}

    static void Fields(auto&& f) {
        f(1, Member<&CombatInfo::InstanceId>);
        f(2, Member<&CombatInfo::Value>);
        f(3, Member<&CombatInfo::Critical>);
        f(4, Member<&CombatInfo::MessageType>);
    }
};

/// Where a projectile or an explosion goes: to an object, to a position or in a direction.
struct ProjectileSetTarget : BaseMessage, IInstanceMessage {
    std::optional<Engine::Vector3> TargetDirection;
    std::optional<float> DirectionDistance;
    std::optional<Engine::Vector3> TargetPoint;
    std::optional<int32_t> TargetUnit;
    std::optional<Common::SkeletonPointType> TargetSkeletonPoint;

    static void Fields(auto&& f) {
        f(1, Member<&ProjectileSetTarget::InstanceId>);
        f(2, Member<&ProjectileSetTarget::TargetDirection>);
        f(3, Member<&ProjectileSetTarget::DirectionDistance>);
        f(4, Member<&ProjectileSetTarget::TargetPoint>);
        f(5, Member<&ProjectileSetTarget::TargetUnit>);
        f(6, Member<&ProjectileSetTarget::TargetSkeletonPoint>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
