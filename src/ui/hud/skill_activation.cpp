// How a skill button turns a tap or a finished aim into a request. Cooldown, costs and locks are the server's to test.
#include <cmath>

#include "engine/navigation/navigation.h"
#include "game/client/control/tank_player_controller.h"
#include "game/core/motors/geometry_util.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/message_controller.h"
#include "ui/hud/skill_button.h"

namespace Vornholt::UI {

using Game::Client::ControlType;
using Game::Client::TankPlayerController;
using enum Game::Core::SkillTargetingType;

namespace {

/// Just within the range, since rounding would put half of the points at exactly the range beyond it.
Vector3 PointAhead(const ClientTank& tank, float range) {
    return tank.Position() + tank.Forward() * (std::isfinite(range) ? range * 0.999f : 1);
}

/// Where the tank can drive to be about so near to the target; none when nobody can stand so near.
std::optional<Vector3> FindPlaceWithin(float distance, const Vector3& target) {
    using Engine::Navigation;
    const int areas = Game::Core::NavMeshLayerMask::DefaultLayerMask;
    constexpr float step = 0.5f;                                                      // metres
    constexpr float tolerance = Game::Core::CommonStatics::MoveInRangeOvershoot - 1;  // so much farther is in range too
    const Vector3 start = RequirePlayerTank().Position();
    std::vector<Vector3> corners;
    // Straight ahead, if there is room: the path to the target itself may lead around a whole ridge.
    const std::optional<Vector3> ahead =
        Navigation::Sample(target + (start - target).Normalized() * distance, tolerance, areas);
    if (ahead && Navigation::Path(start, *ahead, areas, corners)) return ahead;

    // Else the first such place on that path.
    const std::optional<Vector3> nearest = Navigation::Sample(target, distance, areas);
    if (!nearest || !Navigation::Path(start, *nearest, areas, corners)) return std::nullopt;
    for (size_t i = 1; i < corners.size(); ++i) {
        const Vector3 leg = corners[i] - corners[i - 1];
        for (float driven = 0; driven < leg.Magnitude(); driven += step) {
            const Vector3 place = corners[i - 1] + leg.Normalized() * driven;
            if (Distance(place, target) <= distance) return place;
        }
    }
    return nearest;
}

}  // namespace

bool SkillButton::IsValidTarget(const ClientDestructibleObject& target) const {
    return Specification().UnitTargetingFilter.IsValidTarget(RequirePlayerTank(), target);
}

void SkillButton::SingleTap() {
    OnSingleTap.Raise();
    if (!skill_) return;
    const bool wasInTargetMode = targetModeActive_;
    TankPlayerController::Current().DeactivateSkillButtons();
    if (!IsAimedOnMap()) return UseWithoutAim();
    SetTargetModeActive(!wasInTargetMode && RequirePlayerTank().IsAlive());
}

void SkillButton::UseWithoutAim() {
    if (skill_->State != Game::Client::UserTriggeredSkillState::Idle) return TriggerSkill(nullptr, {});

    const auto type = Specification().TargetingType;
    const std::shared_ptr<ClientDestructibleObject> selected = TankPlayerController::Current().SelectedUnit();
    const std::shared_ptr<ClientDestructibleObject> tank = PlayerTank();
    const auto triggerAt = [&](const std::shared_ptr<ClientDestructibleObject>& target) {
        type == Unit ? TriggerSkill(target, {}) : TriggerSkill(nullptr, target->Position());
    };
    if (selected && (type == Direct || IsValidTarget(*selected))) return triggerAt(selected);
    if ((selected || type == Unit) && IsValidTarget(*tank)) return triggerAt(tank);
    if (type == AreaRangeOnly) return TriggerSkill(nullptr, PointAhead(RequirePlayerTank(), Range()));
    TriggerSkill(type == Unit ? selected : nullptr, {});
}

void SkillButton::DoubleTap() {
    if (!skill_) return SingleTap();
    const ClientTank& tank = RequirePlayerTank();
    const auto type = Specification().TargetingType;
    // A skill that has nothing to do at the tank's own place is used as by one tap: players hammer on the buttons.
    if (type == Direct || (type == Unit && !Specification().UnitTargetingFilter.Self)) return SingleTap();
    if (type == Unit) TriggerSkill(PlayerTank(), {});
    if (type == Area || type == AreaRangeOnly) TriggerSkill(nullptr, tank.Position());
    if (type == Direction) TriggerSkill(nullptr, PointAhead(tank, Range()));
}

void SkillButton::TriggerSkill(std::shared_ptr<ClientDestructibleObject> target, std::optional<Vector3> point) {
    const auto type = Specification().TargetingType;
    if (type == Passive) return;
    ToServer::ActivateUnitSkill request;
    request.SkillId = Specification().Id;
    if (type == Direct) target = PlayerTank();
    if (!target && !point) return SendForPlayerTank(request);

    const Vector3 origin = RequirePlayerTank().Position();
    if (point && type != Direct) point = point->Flat();
    const Vector3 offset = (target ? target->Position() : *point) - origin;
    if (type == Direction) {
        request.TargetDirection = offset;
    } else {
        request.TargetPosition = point;
        if (target) request.TargetInstanceId = target->InstanceId();
    }

    if (type != Direct && type != Direction && offset.Magnitude() > Range()) {
        const auto refuse = [] { MessageController::Current().ShowMessage(FromServer::SystemMessage::TargetTooFar); };
        if (Uses(ControlType::Thumb)) return refuse();
        const float reach = Range() - Game::Core::CommonStatics::MoveInRangeOvershoot;
        // The server refuses any other target, and the tank would drive up to it for nothing.
        if (type == Unit && IsValidTarget(*target)) TankPlayerController::Current().FollowUnit(target, Range());
        if (type == AreaRangeOnly) request.TargetPosition = origin + offset.Normalized() * reach;
        if (type == Area) {
            const std::optional<Vector3> place = FindPlaceWithin(reach, *point);
            if (!place) return refuse();
            TankPlayerController::Current().MoveToPosition(*place, false);
        }
    }
    SendForPlayerTank(request);
    OnSkillActivated.Raise();
}

}  // namespace Vornholt::UI
