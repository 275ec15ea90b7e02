#pragma once

#include <functional>
#include <string>

#include "client/context/command.h"

// Commands about another player, named by his full name. Without a lobby they send nothing.
namespace Vornholt::UI {

/// Reports his name as offensive, after a question. Guests, friends and the player himself cannot be reported, and no
/// name twice.
class ReportPlayerCommand final : public ICommand {
public:
    explicit ReportPlayerCommand(std::string playerName) : playerName_(std::move(playerName)) {}

    bool CanExecute() override;
    void Execute() override;

private:
    const std::string playerName_;
};

/// Asks him to be a friend, unless he is one.
class PostMatchInviteFriendCommmand final : public ICommand {
public:
    explicit PostMatchInviteFriendCommmand(std::string playerName, std::function<void()> afterwards = {})
        : playerName_(std::move(playerName)), afterwards_(std::move(afterwards)) {}

    bool CanExecute() override;
    void Execute() override;

private:
    const std::string playerName_;
    const std::function<void()> afterwards_;
};

}  // namespace Vornholt::UI
