#pragma once

#include <string>

#include "client/context/command.h"

namespace Vornholt::Game::Client {

/// Asks the player first. The friend leaves the lists when the lobby says so.
class RemoveFriendCommand final : public UI::ICommand {
public:
    explicit RemoveFriendCommand(std::string fullUserName) : fullUserName_(std::move(fullUserName)) {}

    void Execute() override;

private:
    const std::string fullUserName_;
};

}  // namespace Vornholt::Game::Client
