#include "net/wire/hex.h"
#include "net/wire/round_trip.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"

namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {
namespace {

TEST(ClientToServer, RoundTrips) {
    Net::ExpectRoundTrips<Ping, TimeSyncRequest, UnitStopMovement, UnitTargetingMotorCommand, UnitMovementMotorCommand,
                          SetPathfindingDestination, ActivateUnitSkill, ActivateUnitAutoAttack, VoiceChat,
                          PlayerSelectDrone, Buyback, BuySellItem, ShopStatus, PurchaseResearch, EmotePing,
                          SpectatorLogin, SetAutobuyShopItems, TutorialResponseEvent, InstantMatchFinishRequest,
                          SetCommanderOrder, AbortMatchRequest, SetControlPointState, RequestWipeCreeps, Login,
                          GameClientConnectionStats, RequestWipeTanks>(
        VornholtGameClientToGameServerProtocolSerializer);
}

}  // namespace
}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer
