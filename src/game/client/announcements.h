#pragma once

#include "game/client/client_fwd.h"
#include "net/link/action_switch.h"

namespace Vornholt::Game::Client {

/// Adds the handlers of the messages that only tell the player something, by a banner, a line, a ping or a sound.
void HandleAnnouncements(Net::ActionSwitch<FromServer::BaseMessage>& actions, ClientMapService& mapService);

}  // namespace Vornholt::Game::Client
