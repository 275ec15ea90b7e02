/*
 * Ties the movement messages to their tags and turns them into one line of text. Apart from that
 * of ApplyMovementForce, the ToString methods here go through Describe, which writes the shared
 * head and takes whatever else the message shows as ready-made text.
 */
#include "protocol/match/server_to_client/movement.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

// The extern declaration in rows.h gives this const table external linkage; without that include
// it would be local to this source file and the serializer could not link to it.
constinit const Net::MessageRows movementRows = {
    Tag<UnitMovementState>(2),     Tag<MapObjectPosition>(15),
    Tag<UnitForcedMovement>(149),  Tag<UnitStopMovement>(152),
    Tag<UnitForcedRotation>(153),  Tag<UnitMoveToPosition>(155),
    Tag<UnitMoveInDirection>(156), Tag<UnitRestoreLastPathfinding>(161),
    Tag<ApplyMovementForce>(173),  Tag<ChangeMapObjectPositionRotation>(174),
};

namespace {

std::string ToText(const Engine::Vector3& v) { return Engine::Format("({0:F1}, {1:F1}, {2:F1})", v.X, v.Y, v.Z); }
std::string ToText(const Engine::Quaternion& q) {
    return Engine::Format("({0:F1}, {1:F1}, {2:F1}, {3:F1})", q.X, q.Y, q.Z, q.W);
}

/// "UnitStopMovement={ serverTick:7, InstanceId:3 }", with more behind the instance.
template <class M>
std::string Describe(const M& message, const std::string& more = "") {
    // M needs both a ServerTick and an InstanceId. Doubled braces come out as single ones. The
    // extra text goes in as an argument, so it must bring its own leading comma.
    return Engine::Format("{0}={{ serverTick:{1}, InstanceId:{2}{3} }}", Net::ShortName(Net::TypeOf<M>()),
                          message.ServerTick, message.InstanceId, more);
}

}  // namespace

std::string ChangeMapObjectPositionRotation::ToString() const { return Describe(*this); }

// This message has no ServerTick, so Describe cannot serve it and the name is spelled out.
std::string ApplyMovementForce::ToString() const {
    return Engine::Format("ApplyMovementForce={{ CompletionTick:{0}, InstanceId:{1} }}", CompletionTick, InstanceId);
}

// AngularVelocity is not part of the text.
std::string UnitMovementState::ToString() const {
    return Describe(*this, Engine::Format(", position:{0}, rotation:{1}, velocity{2}", ToText(Position),
                                          ToText(Rotation), ToText(Velocity)));
}

std::string UnitForcedMovement::ToString() const { return Describe(*this); }

std::string UnitStopMovement::ToString() const { return Describe(*this); }

std::string UnitForcedRotation::ToString() const {
    return Describe(*this, Engine::Format(", startTick:{0}, completionTick:{1}, targetRotation:{2}", StartTick,
                                          CompletionTick, ToText(TargetRotation)));
}

std::string UnitMoveToPosition::ToString() const {
    return Describe(*this, Engine::Format(", position:{0}, target threshold:{1}", ToText(Position), TargetThreshold));
}

std::string UnitMoveInDirection::ToString() const { return Describe(*this, ", direction:" + ToText(Direction)); }

std::string UnitRestoreLastPathfinding::ToString() const { return Describe(*this); }

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
