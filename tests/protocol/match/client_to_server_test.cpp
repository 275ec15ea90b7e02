#include "net/wire/known_bytes.h"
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

TEST(ClientToServer, WritesTheBytesThatServersKnow) {
    using Net::Make, Net::With;
    const std::vector<Net::KnownMessage> cases = {
        {With<ActivateUnitAutoAttack>([](auto& m) {
             m.InstanceId = 5;
             m.TargetInstanceId = 7;
             m.EnableAutoAttacks = true;
         }),
         "3A 06 08 05 10 07 18 01"},
        {With<ActivateUnitAutoAttack>([](auto& m) { m.InstanceId = 5; }), "3A 02 08 05"},
        {Make<AbortMatchRequest>(), "A2 01 00"},
        {Make<Buyback>(), "52 00"},
        {With<UnitMovementMotorCommand>([](auto& m) {
             m.InstanceId = 12;
             m.System = TargetingSystem::Movement;
             m.TargetingType = TargetingType::Direction;
             m.TargetDirection = {1, 0, 0};
             m.StartTick = 101;
             m.OnlyForward = true;
         }),
         "22 14 A2 06 02 10 01 08 0C 10 04 18 01 22 05 0D 00 00 80 3F 70 65"},
        {With<UnitTargetingMotorCommand>([](auto& m) { m.TargetUnitPoint = SkeletonPointType::None; }), "22 02 38 00"},
        {With<SetAutobuyShopItems>([](auto& m) { m.InstanceId = 3; }), "82 01 02 10 03"},
        {With<SetPathfindingDestination>([](auto& m) {
             m.Path = {{1, 0, 0}, {}, {0, 0, 1}};
         }),
         "2A 10 12 05 0D 00 00 80 3F 12 00 12 05 1D 00 00 80 3F"},
        {With<SetCommanderOrder>([](auto& m) { m.InstanceId = 3; }), "9A 01 02 08 03"},
        {With<BuySellItem>([](auto& m) { m.ItemId = ""; }), "5A 02 12 00"},
        {With<InstantMatchFinishRequest>([](auto& m) {
             m.MatchEndReason = MatchEndReason::AbortMatch;
             m.WinningTeam = Team::TeamInvalid;
         }),
         "92 01 0D 08 02 10 FF FF FF FF FF FF FF FF FF 01"},
        {Make<EmotePing>(), "72 02 0A 00"},
        {With<Login>([](auto& m) { m.OneTimeToken = ""; }), "BA 01 02 12 00"},
        {With<PlayerSelectDrone>([](auto& m) { m.Drone = 0; }), "4A 02 08 00"},
        {Make<PlayerSelectDrone>(), "4A 00"},
    };
    Net::ExpectWritten(serializer, cases);
}

TEST(ClientToServer, NeedsAKnownMessageFirst) {
    const std::string refused[] = {"", "D2 01 00", "D2 01 00 3A 00"};  // nothing, and tag 26
    Net::ExpectRefused(serializer, refused);
    const Net::ForeignRoot read[] = {{"3A 00 D2 01 00", "3A 00"}};
    Net::ExpectRead(serializer, read);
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
