/*
 * Helpers for skills that move objects: they find anchors and drivable places, announce the result
 * and settle what becomes of a driving order. A skill creates a `DrivingOrder` before it moves the
 * unit, and calls `CancelUnlessAlong` with the displacement afterwards.
 */
#include "game/server/skills/placement.h"

#include "game/core/common_statics.h"
#include "game/core/motors/geometry_util.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_unit.h"
#include "game/server/objects/spotting.h"
#include "protocol/match/server_to_client/movement.h"

namespace Vornholt::Game::Server {

SceneObject* AnchorOf(const ServerMapObject& object, Common::SkeletonPointType point) {
    const auto* modifiable = object.As<ServerModifiableObject>();
    return modifiable ? modifiable->GetEffectParent(point) : object.UnitObject();
}

Vector3 NearestDrivablePoint(const Vector3& point) {
    // The near search is the cheap one, and nearly always enough.
    for (const float distance : {4.f, 100.f}) {
        // If the closest drivable place is 30 away, the search within 4 fails and the one within
        // 100 finds it.
        if (const auto found = Engine::Navigation::Sample(point, distance, Core::NavMeshLayerMask::DefaultLayerMask)) {
            return {found->X, point.Y, found->Z};
        }
    }
    // With nothing in reach the point comes back unchanged, so callers cannot take the result as
    // proof that it is drivable.
    return point;
}

void AnnouncePlacement(ServerMapObject& object, bool withPosition) {
    // What the teams see dates from the start of the tick. They must not learn where a jump out of their sight ends.
    if (withPosition && object.Is<ServerUnit>()) UpdateSpottingOf(object);

    const auto message = object.NewMessage<ToClient::ChangeMapObjectPositionRotation>();
    message->ServerTick = object.MapService().CurrentTick();
    // Left unset for a mere turn, which also needs no new spotting.
    if (withPosition) message->Position = object.Position();
    message->Rotation = object.Rotation();
    object.SendTo(ServerPlayerPredicate::IsVisible, message);
}

DrivingOrder::DrivingOrder(const ServerUnit& unit) {
    if (const Core::IMovementMotor* motor = unit.MovementMotor()) command_ = motor->CurrentCommand();
}

void DrivingOrder::CancelUnlessAlong(const ServerUnit& unit, const Vector3& displacement) const {
    Core::IMovementMotor* motor = unit.MovementMotor();
    // An order given since then is a different command and must survive, as it was not the one the
    // skill disturbed.
    if (!motor || !command_ || motor->CurrentCommand() != command_) return;
    const Vector3 direction = motor->MovementTargetDirection();
    constexpr float arc = Core::CommonStatics::ContinueFollowUpTargetPositionThresholdArc;
    // A zero direction offers nothing to compare with, so the order stays. Otherwise a unit
    // driving north goes on after a push north, and stops after one south.
    if (direction != Vector3() && !Core::GeometryUtil::TestArcDeg(direction, displacement, arc)) motor->SetTargetNone();
}

}  // namespace Vornholt::Game::Server
