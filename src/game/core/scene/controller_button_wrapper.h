#pragma once

#include <string>

namespace Vornholt::Game::Core {

/// A button of a game pad as a skill button sees it. A trigger counts as one too: its name says that it is an axis.
class ControllerButtonWrapper {
public:
    explicit ControllerButtonWrapper(std::string inputName);

    /// Once per frame, before the questions.
    void UpdateButton();

    bool GetButtonDown() const;
    bool GetButton() const;
    bool GetButtonUp() const;

private:
    const std::string inputName_;
    const bool isAxis_;
    float lastValue_ = 0, value_ = 0;
};

}  // namespace Vornholt::Game::Core
