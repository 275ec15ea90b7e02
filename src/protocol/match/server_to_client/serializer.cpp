/*
 * Merges the message tables of this direction into one serializer for BaseMessage.
 */
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/base_message.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt {

using namespace GameServerGameClientProtocol::GameServerToGameClient;

// A constinit table is ready before this is built, whatever order the source files initialise in.
// A new table must be listed here too.
const Net::Serializer VornholtGameServerToGameClientProtocolSerializer = Net::SerializerOf<BaseMessage>(
    {motorsRows, movementRows, unitsRows, skillsRows, effectsRows, appearanceRows, matchFlowRows, announcementsRows,
     deathRecapRows, tutorialRows, tankSetupRows, objectivesRows, researchRows});

}  // namespace Vornholt
