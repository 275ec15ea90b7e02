#pragma once

#include <string>

#include "client/context/lobby_messages.h"

// What friends have written and the player has not read. Each line is a badge at its sender, and the device remembers
// it: the lobby knows only what it has delivered.
namespace Vornholt::Game::Client {

/// Whether the line was marked as unread, also by an earlier run of the client.
bool IsKnownAsUnread(const FromLobby::ChatMessage& line);
void MarkAsUnread(const FromLobby::ChatMessage& line);
/// All lines of this friend.
void MarkAsRead(const std::string& friendName);

}  // namespace Vornholt::Game::Client
