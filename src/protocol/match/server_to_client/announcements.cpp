/*
 * Numbers the messages about kills, notices and emotes.
 */
#include "protocol/match/server_to_client/announcements.h"

#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

// The gaps are partly filled by other tables of this direction, as 178 by PlaySoundEffect, so a
// new number must be free in all of them.
constinit const Net::MessageRows announcementsRows = {
    Tag<PlayerKilled>(143),       Tag<ShowSystemMessage>(169), Tag<KillStreakMessage>(170),
    Tag<FirstStrikeMessage>(171), Tag<MostWantedMessage>(175), Tag<EmotePing>(176),
    Tag<TowerDestroyed>(189),     Tag<BossDestroyed>(190),     Tag<TeamWipe>(191),
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
