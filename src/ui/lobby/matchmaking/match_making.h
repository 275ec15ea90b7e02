#pragma once

#include <functional>

#include "client/context/command.h"
#include "client/context/lobby_messages.h"
#include "net/common/tank.h"
#include "protocol/lobby/match_making.h"

// The steps on the way into a match that several screens share.
namespace Vornholt::UI {

using MatchMakeStatus = FromLobby::MatchMakeResponse::MMStatus;

/// Opens tank picking for a mode, if the player and his group may play it. It shows only the tanks of the role.
Command OpenTankPickingScreenCommand(Common::GameMode mode, Common::TankRole role = Common::TankRole::Any);
/// The choice of modes; a member of a group goes straight to the mode of his boss.
Command OpenGameModeSelectionOrTankPickingCommand();
/// The resource id of the text that tells why the group cannot play a mode; empty for a mode without groups.
std::string GroupCannotPlayText(Common::GameMode mode, bool isShort);

/// Takes over the mode that the player's group plays, if he has one, and tells him when his boss has changed it.
void FollowGroupMode(Common::GameMode& known);

/// Asks for the play mode in force, and remembers the request in the client context.
void RequestMatch(ToLobby::RequestMatch request);
/// The tank that every player has from the start.
inline const std::string beginnerTankId = "Tank024";
/// For the first matches, which need no choice of mode and tank.
void RequestBeginnerMatch();
/// Tells the player why the lobby has refused him. False, and nothing is shown, for a status that is no refusal.
bool ShowRefusal(MatchMakeStatus status, std::function<void()> afterwards = {});
/// Leaves the lobby for the match that this answer names.
void EnterMatch();

}  // namespace Vornholt::UI
