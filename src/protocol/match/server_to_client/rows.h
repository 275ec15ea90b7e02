#pragma once

#include "net/wire/serializer.h"

// The messages of each source file, by tag.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

extern const Net::MessageRows motorsRows, movementRows, unitsRows, skillsRows, effectsRows, appearanceRows,
    matchFlowRows, announcementsRows, deathRecapRows, tutorialRows, tankSetupRows, objectivesRows, researchRows;

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
