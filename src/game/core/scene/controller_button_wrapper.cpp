/*
 * Makes a trigger answer like a button by comparing its last two readings; real buttons are passed
 * on to the input.
 */
#include "game/core/scene/controller_button_wrapper.h"

#include "engine/input/input.h"

namespace Vornholt::Game::Core {

using Engine::Input;

namespace {
constexpr float touched = 0.1f, pulled = 0.9f;
}

ControllerButtonWrapper::ControllerButtonWrapper(std::string inputName)
    : inputName_(std::move(inputName)), isAxis_(inputName_.find("Trigger") != std::string::npos) {}

void ControllerButtonWrapper::UpdateButton() {
    if (!isAxis_) return;
    // A second call in the same frame would overwrite the earlier reading and lose the change.
    lastValue_ = value_;
    value_ = Input::Axis(inputName_);
}

bool ControllerButtonWrapper::GetButtonDown() const {
    return isAxis_ ? lastValue_ < touched && value_ > touched : Input::WasPressed(inputName_);
}

bool ControllerButtonWrapper::GetButton() const { return isAxis_ ? value_ > pulled : Input::IsHeld(inputName_); }

bool ControllerButtonWrapper::GetButtonUp() const {
    return isAxis_ ? lastValue_ > touched && value_ < touched : Input::WasReleased(inputName_);
}

}  // namespace Vornholt::Game::Core
