/*
 * Turns keys and pointers into orders for the motors of the arena's tank, and lets a camera glide
 * after it. OnFrame reads the input; steering sets a direction, while a tap lays a path into way_,
 * which OnFixedStep then works off leg by leg through StartLeg. Both share the movement motor, and
 * a change of steering throws the path away. The camera reads the tank's model, not its orders.
 */
#include "dev/arena/arena_driver.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/music_engine.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/render/camera.h"
#include "engine/render/debug_draw.h"
#include "engine/ui/event_system.h"
#include "game/core/common_statics.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/motors/movement_force.h"
#include "game/core/records/tank_specification.h"

namespace Dev {

using namespace Engine;
using namespace Vornholt::Game::Core;
using Vornholt::Common::MovementForceType;
using Vornholt::Common::SkeletonPointType;
using Vornholt::Common::TargetingSystem;

namespace {

const Register<ArenaDriver> registeredDriver;
const Register<ArenaCamera> registeredCamera;

/// On the ground; none while a panel lies between.
std::optional<Vector3> PointUnder(Vector2 pointer) {
    // A hit on the interface rules the point out, so a tap on a button does not also send the tank
    // off.
    const Camera* camera = Camera::Main();
    PointerEvent event;
    event.Position = pointer;
    std::vector<PointerHit> hits;
    EventSystem::RaycastAll(event, hits);
    if (!camera || !hits.empty()) return {};
    const Ray ray = camera->ScreenRay(pointer);
    const auto distance = ray.Hit(Plane());
    if (!distance) return {};
    return ray.At(*distance);
}

}  // namespace

void ArenaDriver::OnFrame() {
    for (size_t i = 0; i < Tanks.size(); ++i) {
        // Keys count from 1 and the list from 0, so key 1 takes Tanks[0].
        if (Input::WasPressed(std::to_string(i + 1))) ChangeTank(i);
    }
    if (Input::WasPressed("U")) Upgrade();
    if (Input::WasPressed("F")) Fire();
    Steer();
    for (const Input::Pointer& pointer : Input::Pointers()) {
        const auto point = PointUnder(pointer.Position);
        if (!point) continue;
        Aim(*point);
        if (pointer.WasPressed) SendTo(*point);
        if (Input::WasPressed("Space")) PushFrom(*point);
    }
    if (auto* engine = Object()->GetComponent<AudioSource>()) {
        // The engine sounds higher with speed: 0.8 at a standstill, 1.15 at a magnitude of 0.5,
        // 1.5 at 1.
        engine->Pitch = 0.8f + 0.7f * Tank().MovementMotor()->NormVelocityMagnitude();
    }
}

void ArenaDriver::ChangeTank(size_t index) {
    if (index >= Tanks.size()) return;
    Object()->GetComponent<ArenaTank>()->Become(Tanks[index]);
    // Become sets up new motors. With the old wish still stored, Steer would see no change while a
    // key is held, and the new motor would get no direction.
    wish_ = {};  // the new one gets its orders anew
}

void ArenaDriver::Upgrade() {
    if (Item) Object()->GetComponent<ArenaTank>()->Upgrade(*Item);
}

void ArenaDriver::Steer() {
    const auto keys = [](const char* more, const char* less) {
        return float(Input::IsHeld(more)) - float(Input::IsHeld(less));
    };
    // Opposite keys cancel out. Normalizing keeps diagonals and doubled input from counting more:
    // W with D gives about (0.71, 0, 0.71), and so do W and D with Up and Right.
    const Vector3 wish = Vector3{keys("D", "A") + keys("Right", "Left") + Input::Axis("Horizontal"), 0,
                                 keys("W", "S") + keys("Up", "Down") + Input::Axis("Vertical")}
                             .Normalized();
    // Only a change gives an order. Without this return, an idle frame after a tap would clear the
    // path and stop the tank.
    if (wish == wish_) return;
    wish_ = wish;
    way_.clear();
    if (wish == Vector3::Zero) {
        Tank().MovementMotor()->SetTargetNone();
    } else {
        Tank().MovementMotor()->SetTargetDirection(wish);
    }
}

void ArenaDriver::Aim(const Vector3& point) {
    UnitTargetingMotor& turret = Tank().Motor(TargetingSystem::Main);
    const auto& current = turret.CurrentCommand();
    // The turret is given a new command only when the point has moved, not once more in each frame
    // for a resting pointer.
    if (!current || !current->TargetPoint || !(*current->TargetPoint == point)) turret.SetTargetPoint(point);
}

void ArenaDriver::SendTo(const Vector3& point) {
    if (!Navigation::Path(Object()->Position(), point, NavMeshLayerMask::DefaultLayerMask, way_)) return;
    float length = 0;
    for (size_t i = 1; i < way_.size(); ++i) length += Distance(way_[i - 1], way_[i]);
    // Measured over the whole path and kept, so that all its legs share the same choice about
    // driving forward only.
    isLongWay_ = length > CommonStatics::TravelOnlyForwardPathDistance;
    for (size_t i = 1; i < way_.size(); ++i) DebugDraw::Line(way_[i - 1], way_[i], {0, 1, 1, 1}, 10);
    // Reversed so that the next corner can be taken cheaply from the back. A path here, a, b
    // becomes b, a, here; without the tank's own position b, a remains, and a is driven to first.
    std::reverse(way_.begin(), way_.end());
    way_.pop_back();  // here
    StartLeg();
}

void ArenaDriver::OnFixedStep() {
    if (Tank().MovementMotor()->Finished()) StartLeg();
}

void ArenaDriver::StartLeg() {
    if (way_.empty()) return;
    auto leg = std::make_shared<MotorCommand>();
    leg->TargetingType = Vornholt::Common::TargetingType::Point;
    leg->TargetPoint = way_.back();
    way_.pop_back();
    // Asked after the corner was taken out, so it is true for the last leg alone: with b, a left,
    // the leg to a does not demand an exact stop and the leg to b does.
    leg->Movement = MotorCommand::MovementOptions{.ExactStop = way_.empty(), .OnlyForward = isLongWay_};
    Tank().MovementMotor()->SetTarget(std::move(leg));
}

void ArenaDriver::PushFrom(const Vector3& point) {
    constexpr uint32_t ticks = 10;
    auto push = std::make_shared<MovementForce>();
    push->ForceType = MovementForceType::Direction;
    // The push begins with the coming tick: at tick 100 it starts at 101 and completes at 111.
    push->StartTick = SceneObject::FindComponent<Arena>()->Match.CurrentTick() + 1;
    push->CompletionTick = push->StartTick + ticks;
    // From the point towards the tank, so it drives the tank away from the pointer.
    push->MovementForceTarget = (Object()->Position() - point).Flat().Normalized();
    push->MovementSpeed = 25;
    push->CollidesWithTerrain = push->CollidesWithUnits = true;
    Tank().Now.MovementForce = std::move(push);
}

void ArenaDriver::Fire() {
    const SkeletonPoint* gun = Tank().FindSkeletonPoint(SkeletonPointType::GunCenterSpawnPoint);
    if (!gun || !gun->LinkedWorldObject || !Shot) return;
    constexpr float seconds = 2;
    // The shot hangs on the gun's object and is destroyed after two seconds, so shots do not pile
    // up.
    Destroy(Instantiate(*Shot, gun->LinkedWorldObject.Get()), seconds);
    MusicEngine::Current().AddIntensity(0.3f);
}

void ArenaCamera::OnLateFrame() {
    if (!Target) return;
    const SceneObject& tank = Target->Model();
    const Vector3 wanted = tank.Position() + tank.Forward() * 3;
    // The exponential makes the glide independent of the frame rate: a quarter of a second covers
    // about 63 percent of the way, in one frame or in many. The first frame jumps, since there is
    // no earlier focus to start from.
    focus_ = follows_ ? Lerp(focus_, wanted, 1 - std::exp(-4 * Time::FrameTime())) : wanted;
    follows_ = true;
    // Stepping back along its own view direction keeps the focus in the middle of the picture.
    Object()->SetPosition(focus_ - Object()->Forward() * Away);
}

}  // namespace Dev
