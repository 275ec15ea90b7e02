#include "dev/arena/arena_driver.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/physics/character_controller.h"

namespace Dev {

using namespace Engine;

namespace {
const Register<ArenaDriver> registeredDriver;
const Register<ArenaCamera> registeredCamera;
}  // namespace

void ArenaDriver::OnFixedStep() {
    const auto keys = [](const char* more, const char* less) {
        return float(Input::IsHeld(more)) - float(Input::IsHeld(less));
    };
    const Vector3 wish{std::clamp(keys("D", "A") + keys("Right", "Left") + Input::Axis("Horizontal"), -1.f, 1.f), 0,
                       std::clamp(keys("W", "S") + keys("Up", "Down") + Input::Axis("Vertical"), -1.f, 1.f)};
    const float step = Time::StepLength(), power = std::min(wish.Magnitude(), 1.f);
    SceneObject& tank = *Object();
    if (power > 0) {
        const Quaternion wanted = Quaternion::LookRotation(wish.Normalized());
        tank.SetRotation(RotateTowards(tank.Rotation(), wanted, Turn * step));
    }
    // It gathers way only in the direction that it looks.
    const float ahead = power > 0 ? std::max(Dot(tank.Forward(), wish.Normalized()), 0.f) * power : 0;
    speed_ += std::clamp(ahead * Speed - speed_, -14 * step, 10 * step);
    tank.GetComponent<CharacterController>()->Move(tank.Forward() * (speed_ * step) - Vector3{0, step, 0});
}

void ArenaCamera::OnLateFrame() {
    if (!Target) return;
    const Vector3 wanted = Target->Position() + Target->Forward() * 3;
    focus_ = follows_ ? Lerp(focus_, wanted, 1 - std::exp(-4 * Time::FrameTime())) : wanted;
    follows_ = true;
    Object()->SetPosition(focus_ - Object()->Forward() * Away);
}

}  // namespace Dev
