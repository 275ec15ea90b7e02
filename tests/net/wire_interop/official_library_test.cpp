#include <gtest/gtest.h>

#include "net/wire/hex.h"
#include "net/wire/serializer.h"
#include "net/wire_interop/samples.h"
#include "tests/net/wire_interop/messages.pb.h"

namespace Vornholt {
namespace {

/// What we write, the official library reads; what it then writes, we read; and nothing is lost on the way.
template <class Official, class T>
void ExpectAgreement(void (*look)(const Official&) = [](const Official&) {}) {
    const auto ours = T::Protocol.Encode(Samples::Sample<T>());
    Official official;
    ASSERT_TRUE(official.ParseFromArray(ours->Root().data(), ours->Root().size()));
    look(official);
    // It would hand fields on that it has not understood.
    official.DiscardUnknownFields();
    const std::string theirs = official.SerializeAsString();
    const auto message = T::Protocol.Decode({reinterpret_cast<const uint8_t*>(theirs.data()), theirs.size()});
    EXPECT_EQ(Net::ToHex(T::Protocol.Encode(*message)->Frame), Net::ToHex(ours->Frame)) << typeid(T).name();
}

TEST(OfficialLibrary, AgreesOnMessagesToTheGameServer) {
    using official::ClientToServer;
    ExpectAgreement<ClientToServer, Samples::TimeSyncRequest>();
    ExpectAgreement<ClientToServer, Samples::ActivateUnitAutoAttack>();
    ExpectAgreement<ClientToServer, Samples::UnitMovementMotorCommand>([](const ClientToServer& root) {
        EXPECT_TRUE(root.targeting_command().movement().exact_stop());
        EXPECT_EQ(root.targeting_command().target_point().z(), -73);
        EXPECT_FALSE(root.targeting_command().has_target_unit());
    });
    ExpectAgreement<ClientToServer, Samples::ActivateUnitSkill>();
    ExpectAgreement<ClientToServer, Samples::SetPathfindingDestination>();
    ExpectAgreement<ClientToServer, Samples::Login>(
        [](const ClientToServer& root) { EXPECT_EQ(root.login().player_name(), "Änne.4711"); });
    ExpectAgreement<ClientToServer, Samples::GameClientConnectionStats>();
}

TEST(OfficialLibrary, AgreesOnTheLinkToTheLobbyCore) {
    ExpectAgreement<official::ServerToLobbyCore, Samples::RegisterGameServer>();
    ExpectAgreement<official::LobbyCoreToServer, Samples::BeginMatch>([](const official::LobbyCoreToServer& root) {
        EXPECT_EQ(root.begin_match().match_id().low(), 0x0807060504030201);
        EXPECT_EQ(root.begin_match().players(9).skill_levels_size(), 4);
    });
    ExpectAgreement<official::ServerToLobbyCore, Samples::MatchResult>([](const official::ServerToLobbyCore& root) {
        const official::PlayerResult& player = root.match_result().player_results(9);
        EXPECT_EQ(player.player_team(), official::TEAM_01);
        EXPECT_EQ(player.gained_rating_points(), -14);
        EXPECT_EQ(player.gained_component_ids().at("ComponentTier02Variant03"), 2);
        EXPECT_EQ(player.item_configuration_data().at(4).level(), 3);
        EXPECT_EQ(root.match_result().end_utc().scale(), 2) << "minutes";
    });
}

}  // namespace
}  // namespace Vornholt
