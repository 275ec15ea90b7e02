#include "net/wire/hex.h"
#include "net/wire/round_trip.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"

namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {
namespace {

using namespace Common;

const Net::Serializer& serializer = VornholtGameClientToGameServerProtocolSerializer;

TEST(ClientToServer, RoundTrips) {
    Net::ExpectRoundTrips<Ping, TimeSyncRequest, UnitStopMovement, UnitTargetingMotorCommand, UnitMovementMotorCommand,
                          SetPathfindingDestination, ActivateUnitSkill, ActivateUnitAutoAttack, VoiceChat,
                          PlayerSelectDrone, Buyback, BuySellItem, ShopStatus, PurchaseResearch, EmotePing,
                          SpectatorLogin, SetAutobuyShopItems, TutorialResponseEvent, InstantMatchFinishRequest,
                          SetCommanderOrder, AbortMatchRequest, SetControlPointState, RequestWipeCreeps, Login,
                          GameClientConnectionStats, RequestWipeTanks>(serializer);
}

template <class T>
std::string Frame(void (*fill)(T&) = [](T&) {}) {
    T message;
    fill(message);
    return Net::ToHex(serializer.Encode(message)->Frame);
}

TEST(ClientToServer, WritesTheBytesThatServersKnow) {
    const struct {
        std::string written;
        const char* expected;
    } cases[] = {
        {Frame<ActivateUnitAutoAttack>([](auto& m) {
             m.InstanceId = 5;
             m.TargetInstanceId = 7;
             m.EnableAutoAttacks = true;
         }),
         "08 3A 06 08 05 10 07 18 01"},
        {Frame<ActivateUnitAutoAttack>([](auto& m) { m.InstanceId = 5; }), "04 3A 02 08 05"},
        {Frame<AbortMatchRequest>(), "03 A2 01 00"},
        {Frame<Buyback>(), "02 52 00"},
        {Frame<UnitMovementMotorCommand>([](auto& m) {
             m.InstanceId = 12;
             m.System = TargetingSystem::Movement;
             m.TargetingType = TargetingType::Direction;
             m.TargetDirection = {1, 0, 0};
             m.StartTick = 101;
             m.OnlyForward = true;
         }),
         "16 22 14 A2 06 02 10 01 08 0C 10 04 18 01 22 05 0D 00 00 80 3F 70 65"},
        {Frame<UnitTargetingMotorCommand>([](auto& m) { m.TargetUnitPoint = SkeletonPointType::None; }),
         "04 22 02 38 00"},
        {Frame<SetAutobuyShopItems>([](auto& m) { m.InstanceId = 3; }), "05 82 01 02 10 03"},
        {Frame<SetPathfindingDestination>([](auto& m) {
             m.Path = {{1, 0, 0}, {}, {0, 0, 1}};
         }),
         "12 2A 10 12 05 0D 00 00 80 3F 12 00 12 05 1D 00 00 80 3F"},
        {Frame<SetCommanderOrder>([](auto& m) { m.InstanceId = 3; }), "05 9A 01 02 08 03"},
        {Frame<BuySellItem>([](auto& m) { m.ItemId = ""; }), "04 5A 02 12 00"},
        {Frame<InstantMatchFinishRequest>([](auto& m) {
             m.MatchEndReason = MatchEndReason::AbortMatch;
             m.WinningTeam = Team::TeamInvalid;
         }),
         "10 92 01 0D 08 02 10 FF FF FF FF FF FF FF FF FF 01"},
        {Frame<EmotePing>(), "04 72 02 0A 00"},
        {Frame<Login>([](auto& m) { m.OneTimeToken = ""; }), "05 BA 01 02 12 00"},
        {Frame<PlayerSelectDrone>([](auto& m) { m.Drone = 0; }), "04 4A 02 08 00"},
        {Frame<PlayerSelectDrone>(), "02 4A 00"},
    };
    for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST(ClientToServer, NeedsAKnownMessageFirst) {
    const auto decode = [](const char* hex) { return serializer.Decode(Net::FromHex(hex)); };
    EXPECT_THROW(decode(""), Net::WireError);
    EXPECT_THROW(decode("D2 01 00"), Net::WireError) << "tag 26";
    EXPECT_THROW(decode("D2 01 00 3A 00"), Net::WireError);
    EXPECT_EQ(Net::TypeOf(*decode("3A 00 D2 01 00")), Net::TypeOf<ActivateUnitAutoAttack>());
}

TEST(ClientToServer, TellsWhichInstanceAMessageIsFor) {
    const auto instanceOf = [](const char* hex) {
        return dynamic_cast<const IInstanceMessage*>(serializer.Decode(Net::FromHex(hex)).get()) != nullptr;
    };
    EXPECT_TRUE(instanceOf("22 05 A2 06 02 10 01"));
    EXPECT_FALSE(instanceOf("AA 01 00")) << "SetControlPointState has an InstanceId, but is none";
}

}  // namespace
}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer
