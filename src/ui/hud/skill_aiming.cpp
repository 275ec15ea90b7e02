// How a skill button aims: the phases of a drag, and the markers on the ground.
#include <cmath>
#include <numbers>

#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/audio/audio_source.h"
#include "engine/ui/image.h"
#include "engine/ui/raycaster.h"
#include "game/client/control/tank_player_controller.h"
#include "ui/framework/interface_resources.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/skill_button.h"
#include "ui/hud/skill_button_view.h"
#include "ui/hud/world_raycast.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

using Engine::Image;
using Engine::PointerEvent;
using Game::Client::ControlType;
using Game::Client::TankPlayerController;
using Game::Core::SkillTargetingType;

namespace {

// Metres. A thumb aims less exactly than a finger on the map.
constexpr float thumbSnapDistance = 30, pointerSnapDistance = 5;
constexpr float stickReachWithoutRange = 35;
constexpr float smallestMarker = 2;

void MoveOnGround(SceneObject& marker, const Vector3& to) { marker.SetPosition({to.X, marker.Position().Y, to.Z}); }

/// Not after his death, nor after the match.
bool CanAim() {
    const ClientTank* tank = FindPlayerTank();
    return tank && tank->IsAlive() && ClientContext::Current().Phase <= Common::ServerMapState::InMatch;
}

std::vector<Image*> ImagesOf(const SceneObject& marker) {
    return marker.GetComponentsInChildren<Image>(Engine::Include::Inactive);
}

/// The ground under the pointer, even behind a unit; zero when there is none.
Vector3 GroundUnder(const PointerEvent& event) {
    const auto hits = RaycastWorld(event);
    for (const Engine::PointerHit& hit : hits) {
        if (hit.Object->Tag() == Game::Client::Constants::TagNames::TankPlayerController) return hit.WorldPosition;
    }
    return hits.empty() ? Vector3::Zero : hits.front().WorldPosition;
}

/// The joystick's area does not count, since the player sees the battlefield through it.
bool IsOverHud(const PointerEvent& event) {
    const Engine::PointerHit& hit = event.Hit;
    return hit.Object && hit.Raycaster && !hit.Raycaster->EventCamera() && hit.Object->Name() != "VirtualJoystick";
}

bool IsTargetableBySkills(const ClientUnit& unit, Common::Team playerTeam) {
    if (unit.Team() == playerTeam) return !unit.UntargetableByFriendlySkills();
    return !unit.UntargetableByHostileSkills() || Common::TeamExtensions::GetEnemyTeam(unit.Team()) != playerTeam;
}

}  // namespace

/// A pad points at nothing on the map, so it aims as with the joystick.
bool SkillButton::Uses(ControlType type) const {
    const bool isPad = gamePadAims_ || (gamePadButton_ && gamePadButton_->GetButtonUp());
    return type == (isPad ? ControlType::Thumb : CachedPrefs::Controls::ControlType());
}

/// A tap on the button begins an aim, and the next one on the map ends it.
bool SkillButton::IsAimedOnMap() const {
    if (!skill_ || skill_->State != Game::Client::UserTriggeredSkillState::Idle) return false;
    const SkillTargetingType type = Specification().TargetingType;
    return Uses(ControlType::Touch) && type != SkillTargetingType::Direct && type != SkillTargetingType::Passive;
}

// ---- The drag ----

void SkillButton::SetTargetModeActive(bool active) {
    // An aim with the stick outlasts taps on other buttons, but not the switch to "Point and go".
    if (!active && (targetModeActive_ || Uses(ControlType::Touch))) return StopAiming();
    active ? ShowMarkers(false) : HideMarkers();
    targetModeActive_ = active;
}

bool SkillButton::RefusesDrag() const {
    if (!skill_ || !CanAim()) return true;
    const SkillTargetingType type = Specification().TargetingType;
    return type == SkillTargetingType::Direct || type == SkillTargetingType::Passive ||
           (view_->ShowsTooltip() && !Uses(ControlType::Touch));
}

void SkillButton::OnBeginDrag(PointerEvent& event) {
    view_->ShowGesture(Game::Client::NamedColors::Red);
    if (RefusesDrag() || (Uses(ControlType::Touch) && !targetModeActive_)) return;
    isDragging_ = true;
    if (Uses(ControlType::Thumb)) view_->ShowStick();
    OnDrag(event);
}

void SkillButton::OnDrag(PointerEvent& event) {
    if (!isDragging_ || RefusesDrag()) return;
    previousEvent_ = &event;
    const Vector3 point = AimPoint(event);
    if (point == Vector3::Zero) return Uses(ControlType::Thumb) ? HideMarkers() : ShowMarkers(false);
    ShowMarkers(true);
    MoveMarkers(point);
}

/// The tank drives on and the camera follows, also while the finger rests.
void SkillButton::RefreshAim() {
    if (!isDragging_ && !targetModeActive_) return;
    if (!CanAim()) return StopAiming();
    MoveOnGround(*TankPlayerController::Current().SkillMarker, RequirePlayerTank().ShownPosition());
    if (previousEvent_) OnDrag(*previousEvent_);
}

void SkillButton::OnEndDrag(PointerEvent& event) {
    if (Uses(ControlType::Touch) ? !targetModeActive_ : !isDragging_) return;
    const bool isCancelled = RefusesDrag() || (!Uses(ControlType::Thumb) && IsOverHud(event));
    const Vector3 point = isCancelled ? Vector3::Zero : AimPoint(event);
    StopAiming();
    if (point == Vector3::Zero) return;
    if (Specification().TargetingType == SkillTargetingType::Unit) {
        TriggerSkill(GetNearestUnit(point), {});
    } else {
        TriggerSkill(nullptr, point);
    }
}

void SkillButton::ForceEndDrag() {
    if (isDragging_ && previousEvent_) OnEndDrag(*previousEvent_);
}

void SkillButton::StopAiming() {
    if (!isDragging_ && !targetModeActive_) return;
    HideMarkers();
    view_->HideStick();
    isDragging_ = targetModeActive_ = false;
    previousEvent_ = nullptr;
}

/// Zero for an aim at nothing: off the ground, or with the stick in its dead zone.
Vector3 SkillButton::AimPoint(const PointerEvent& event) {
    if (!Uses(ControlType::Thumb)) return GroundUnder(event);
    const Vector2 deflection = view_->MoveStick(event.Position);
    if (view_->IsStickInDeadzone()) return Vector3::Zero;
    // A little short of the rim, so that rounding never aims beyond the range.
    const Vector2 share = deflection.Normalized() * ((deflection.Magnitude() - 0.1f) / view_->StickRadius());
    const Vector3 offset{share.X, 0, share.Y};
    if (std::isfinite(Range())) return RequirePlayerTank().Position() + offset * Range();
    // The ears stand where the camera looks.
    const auto& audio = Engine::Require(Game::Client::AudioController::Current());
    return audio.DefaultSource->Object()->Position() + offset * stickReachWithoutRange;
}

std::shared_ptr<ClientUnit> SkillButton::GetNearestUnit(const Vector3& point) const {
    std::shared_ptr<ClientUnit> nearest;
    float nearestDistance = Uses(ControlType::Thumb) ? thumbSnapDistance : pointerSnapDistance;
    for (const auto& unit : AllUnits()) {
        if (!unit->Visible() || !unit->UnitObject() || !IsTargetableBySkills(*unit, PlayerTeam())) continue;
        // A finger on the map also picks what the skill refuses, so that the marker can say no.
        if (!Uses(ControlType::Touch) && !IsValidTarget(*unit)) continue;
        const float distance = Distance(point.Flat(), unit->Position());
        if (nearest ? distance >= nearestDistance : distance > nearestDistance) continue;
        nearest = unit;
        nearestDistance = distance;
    }
    return nearest;
}

// ---- The markers, which all buttons share ----

void SkillButton::ShowMarkers(bool showTargetMarker) {
    const TankPlayerController& markers = TankPlayerController::Current();
    const SkillTargetingType type = Specification().TargetingType;
    const bool hasRange = std::isfinite(Range());
    const float impactDiameter = 2 * Specification().GetImpactRadius(skill_->Level);
    const bool showsDirection = showTargetMarker && type == SkillTargetingType::Direction;
    const bool showsUnit = showTargetMarker && type == SkillTargetingType::Unit;
    const bool showsImpact = showTargetMarker && !showsDirection && (!showsUnit || impactDiameter > 0);

    MoveOnGround(*markers.SkillMarker, RequirePlayerTank().ShownPosition());
    markers.RangeMarker->SetActive(hasRange);
    markers.TargetDirectionMarker->SetActive(showsDirection);
    markers.TargetMarker->SetActive(showsUnit);
    markers.ImpactMarker->SetActive(showsImpact);
    if (hasRange) markers.RangeMarker->SetLocalScale({2 * Range(), 2 * Range(), 1});
    if (showsDirection) {
        markers.TargetDirectionMarker->SetLocalScale(
            {hasRange ? Range() : stickReachWithoutRange, std::max(impactDiameter, smallestMarker), 1});
    }
    if (!showsImpact) return;
    const auto& look = UserInterfaceResources::Instance()->Marker;
    const Ref<Engine::Sprite>& indicator = Specification().TargetingIndicator;
    Image& impact = *Engine::At(ImagesOf(*markers.ImpactMarker), 0);
    ShowIcon(impact, indicator ? indicator : look.DefaultImpactMarker);
    impact.SetColor(look.ValidTargetColor);
    const float shownDiameter = std::max(impactDiameter, smallestMarker);
    markers.ImpactMarker->SetLocalScale({shownDiameter, shownDiameter, 1});
}

void SkillButton::MoveMarkers(const Vector3& target) {
    const TankPlayerController& markers = TankPlayerController::Current();
    const SkillTargetingType type = Specification().TargetingType;
    if (type == SkillTargetingType::Direction) {
        const Vector3 direction = target - RequirePlayerTank().Position();
        const float degrees = std::atan2(direction.Z, direction.X) * 180 / std::numbers::pi_v<float>;
        return markers.TargetDirectionMarker->SetLocalRotation(Quaternion::Euler(0, 0, degrees));
    }
    if (type != SkillTargetingType::Unit) return MoveOnGround(*markers.ImpactMarker, target);

    const std::shared_ptr<ClientUnit> unit = GetNearestUnit(target);
    const auto& look = UserInterfaceResources::Instance()->Marker;
    for (const Ref<SceneObject>& marker : {markers.TargetMarker, markers.ImpactMarker}) {
        if (!unit) {
            marker->SetActive(false);
            continue;
        }
        MoveOnGround(*marker, unit->ShownPosition());
        const Color& color = IsValidTarget(*unit) ? look.ValidTargetColor : look.InvalidTargetColor;
        for (Image* image : ImagesOf(*marker)) image->SetColor(color);
    }
    if (unit) markers.TargetMarker->SetLocalScale(unit->IndicatorScaleValue());
}

void SkillButton::HideMarkers() {
    const TankPlayerController& markers = TankPlayerController::Current();
    for (const Ref<SceneObject>& marker :
         {markers.RangeMarker, markers.ImpactMarker, markers.TargetMarker, markers.TargetDirectionMarker}) {
        if (marker) marker->SetActive(false);
    }
}

}  // namespace Vornholt::UI
