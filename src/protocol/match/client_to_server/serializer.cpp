/*
 * Ties each message a client sends to the number that stands for its type, and builds the
 * protocol's serializer from that table. The fields inside a message are numbered apart from this,
 * by its own Fields.
 */
#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"

namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {

std::string SetPathfindingDestination::ToString() const {
    std::string points;
    for (const Engine::Vector3& point : Path) {
        // The separator goes before every point but the first, so two points give "(1, 2, 3), (4,
        // 5, 6)" and an empty path gives no text.
        if (!points.empty()) points += ", ";
        points += Engine::Format("({0}, {1}, {2})", point.X, point.Y, point.Z);
    }
    return Engine::Format("SetPathfindingDestination {{InstanceId: {0}Path: {1} }}", InstanceId, points);
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer

namespace Vornholt {

using namespace GameServerGameClientProtocol::GameClientToGameServer;
using Net::Tag;

// Each number belongs to one type, and both ends must agree on it. The other direction counts
// separately: EmotePing is 14 here and 176 there.
static constexpr Net::MessageRows rows = {
    Tag<Ping>(1),
    Tag<TimeSyncRequest>(2),
    Tag<UnitStopMovement>(3),
    Tag<UnitTargetingMotorCommand>(4),
    Tag<SetPathfindingDestination>(5),
    Tag<ActivateUnitSkill>(6),
    Tag<ActivateUnitAutoAttack>(7),
    Tag<VoiceChat>(8),
    Tag<PlayerSelectDrone>(9),
    Tag<Buyback>(10),
    Tag<BuySellItem>(11),
    Tag<ShopStatus>(12),
    Tag<PurchaseResearch>(13),
    Tag<EmotePing>(14),
    Tag<SpectatorLogin>(15),
    Tag<SetAutobuyShopItems>(16),
    Tag<TutorialResponseEvent>(17),
    Tag<InstantMatchFinishRequest>(18),
    Tag<SetCommanderOrder>(19),
    Tag<AbortMatchRequest>(20),
    Tag<SetControlPointState>(21),
    Tag<RequestWipeCreeps>(22),
    Tag<Login>(23),
    Tag<GameClientConnectionStats>(24),
    Tag<RequestWipeTanks>(25),
};

const Net::Serializer VornholtGameClientToGameServerProtocolSerializer = Net::SerializerOf<BaseMessage>({rows});

}  // namespace Vornholt
