#pragma once

#include "client/context/command.h"
#include "client/context/server_settings.h"

namespace Vornholt::UI {

/// Stores a control type, and rearranges the HUD for it where there is one.
class SwitchControlCommand final : public ICommand {
public:
    explicit SwitchControlCommand(Game::Client::ControlType controlType) : controlType_(controlType) {}

    /// Another type is stored. `Execute` does not ask.
    bool CanExecute() override;
    void Execute() override;

private:
    const Game::Client::ControlType controlType_;
};

}  // namespace Vornholt::UI
