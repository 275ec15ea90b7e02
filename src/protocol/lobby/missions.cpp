/*
 * Ties the mission and tutorial gift messages to their wire tags, with one table for each
 * direction, and gives MissionStatus its comparison and its text.
 */
#include "protocol/lobby/missions.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// The extern declaration in rows.h gives this const table external linkage, so serializers.cpp can
// reach it.
constinit const Net::MessageRows GameClientToLobbyAgent::missionsRows = {
    Tag<RequestTutorialGift>(280),
    Tag<ClaimMissionReward>(289),
};

constinit const Net::MessageRows LobbyAgentToGameClient::missionsRows = {
    Tag<MissionData>(161),
    Tag<TutorialGiftResponse>(184),
};

// Progress takes no part: 2 of 5 and 4 of 5 of one mission compare equal.
bool LobbyAgentToGameClient::MissionStatus::operator==(const MissionStatus& other) const {
    return GameModeRestriction == other.GameModeRestriction && Goal == other.Goal && MissionType == other.MissionType &&
           TankRoleRestriction == other.TankRoleRestriction;
}

std::string LobbyAgentToGameClient::MissionStatus::ToString() const {
    return Engine::Format("Mode: {0}, Roles: {1}, Type: {2}, Goal: {3}", GameModeRestriction, TankRoleRestriction,
                          MissionType, Goal);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
