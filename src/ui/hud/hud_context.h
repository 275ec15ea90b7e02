#pragma once

#include <memory>

#include "client/context/client_configuration.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/render/sprite.h"
#include "game/client/client_behaviour.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_tank.h"
#include "nls/nls_adapter.h"
#include "ui/hud/hud_names.h"

// What nearly every source file of the HUD reads of the client and its match.
namespace Vornholt::UI {

/// Fails outside a match.
inline Game::Client::ClientMapService& MatchClient() { return Game::Client::ClientBehaviour::ClientMapService(); }

/// Null until the server has created it.
inline ClientTank* FindPlayerTank() { return Game::Client::ClientBehaviour::PlayerTank().get(); }

inline ClientTank& RequirePlayerTank() { return Engine::Require(FindPlayerTank()); }

template <class Message>
void SendToServer(Message message) {
    MatchClient().Send(std::make_shared<const Message>(std::move(message)));
}

/// Addresses a message to the player's tank on the server.
template <class Message>
void SendForPlayerTank(Message message) {
    message.InstanceId = RequirePlayerTank().InstanceId();
    SendToServer(std::move(message));
}

/// Never negative.
inline float SecondsUntil(uint32_t tick) { return std::max(0.f, -MatchClient().GetDeltaTimeSeconds(tick)); }
/// "3.5s", in the player's language.
inline std::string CountdownText(float seconds, const char* numberFormat = "{0:N1}") {
    return Engine::FormatLocal(NLS::Localize("ui.seconds"), Engine::FormatLocal(numberFormat, seconds));
}

/// The colour of a side; the player's own object has a third one.
Color SideColor(const ClientMapObject& object);

}  // namespace Vornholt::UI
