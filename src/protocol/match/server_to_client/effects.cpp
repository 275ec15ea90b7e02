/*
 * Numbers the messages about effects, sounds, floating combat texts and projectile targets.
 */
#include "protocol/match/server_to_client/effects.h"

#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

// The order of the rows follows the numbers, not the header's order of declaration.
constinit const Net::MessageRows effectsRows = {
    Tag<CombatInfo>(9),        Tag<ProjectileSetTarget>(10), Tag<AddUnitEffect>(125), Tag<LinkedEffectSetupLink>(129),
    Tag<PlaySoundEffect>(178),
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
