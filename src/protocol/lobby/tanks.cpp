/*
 * Gives the tank messages of the lobby protocol their numbers on the wire, in one table for each
 * direction, and builds the log text of a tank's progress.
 */
#include "protocol/lobby/tanks.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// Since it is constinit, the table is ready before any dynamic initialization runs, so other
// static objects can be built from it.
constinit const Net::MessageRows GameClientToLobbyAgent::tanksRows = {
    Tag<RequestTankLevelUp>(231),
    Tag<RequestTankSkillLevelUp>(232),
    Tag<RequestFreeTankRoster>(301),
    Tag<RequestTankData>(304),
};

constinit const Net::MessageRows LobbyAgentToGameClient::tanksRows = {
    Tag<UserTanks>(114),           Tag<RequestTankLevelUpResponse>(129),
    Tag<SkillLevelOfferData>(130), Tag<RequestTankSkillLevelUpResponse>(131),
    Tag<SelectedTank>(139),        Tag<FreeTankRoster>(172),
    Tag<AbilityPointsConfig>(188),
};

// Leaves out ownership, offers and ability levels.
std::string LobbyAgentToGameClient::UserTankData::ToString() const {
    return Engine::Format("UpdatedTank {{TankId: {0} TankLevel: {1} ExperiencePointsSinceLevelUp: {2} }}", TankId,
                          TankLevel, ExperiencePointsSinceLevelUp);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
