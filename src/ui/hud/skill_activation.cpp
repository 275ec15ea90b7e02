// How a skill button turns a tap or a finished aim into a request. Cooldown, costs and locks are the server's to test.
#include <cmath>

#include "client/context/cached_prefs.h"
#include "game/client/control/tank_player_controller.h"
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

}  // namespace

bool SkillButton::IsValidTarget(const ClientDestructibleObject& target) const {
    return Specification().UnitTargetingFilter.IsValidTarget(RequirePlayerTank(), target);
}

void SkillButton::SingleTap() {
    OnSingleTap.Raise();
    if (!skill_) return;
    TankPlayerController& controller = TankPlayerController::Current();
    const auto type = Specification().TargetingType;
    const bool wasInTargetMode = targetModeActive_;
    controller.DeactivateSkillButtons();
    if (skill_->State != Game::Client::UserTriggeredSkillState::Idle) return TriggerSkill(nullptr, {});
    if (CachedPrefs::Controls::ControlType() == ControlType::Touch && type != Direct && type != Passive) {
        return SetTargetModeActive(!wasInTargetMode && RequirePlayerTank().IsAlive());
    }

    const std::shared_ptr<ClientDestructibleObject> selected = controller.SelectedUnit(), tank = PlayerTank();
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
        if (CachedPrefs::Controls::ControlType() == ControlType::Thumb) {
            return MessageController::Current().ShowMessage(FromServer::SystemMessage::TargetTooFar);
        }
        const Vector3 reach = offset.Normalized() * (Range() - Game::Core::CommonStatics::MoveInRangeOvershoot);
        // The server refuses any other target, and the tank would drive up to it for nothing.
        if (type == Unit && IsValidTarget(*target)) TankPlayerController::Current().FollowUnit(target, Range());
        if (type == Area) TankPlayerController::Current().MoveToPosition(origin + offset - reach, false);
        if (type == AreaRangeOnly) request.TargetPosition = origin + reach;
    }
    SendForPlayerTank(request);
    OnSkillActivated.Raise();
}

}  // namespace Vornholt::UI
