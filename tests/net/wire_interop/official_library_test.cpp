/*
 * Checks our codec against the official library with the messages from Samples. A root goes from
 * our Encode through the library's parser and writer to our Decode, and the last encoding must
 * equal the first. The look callbacks read single fields in between, because a value carried under
 * the wrong name would survive the trip unnoticed.
 */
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
    // These bytes may be ordered or packed otherwise than ours, so they are decoded and encoded
    // again before the comparison. The string must outlive the span that Decode gets.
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
        // The sample aims at a point and sets no target instance, so this field must be absent.
        EXPECT_FALSE(root.targeting_command().has_target_unit());
    });
    ExpectAgreement<ClientToServer, Samples::ActivateUnitSkill>();
    ExpectAgreement<ClientToServer, Samples::SetPathfindingDestination>();
    ExpectAgreement<ClientToServer, Samples::Login>(
        [](const ClientToServer& root) { EXPECT_EQ(root.login().player_name(), "Änne.4711"); });
    ExpectAgreement<ClientToServer, Samples::GameClientConnectionStats>();
}

TEST(OfficialLibrary, AgreesOnMessagesToTheClient) {
    using official::ServerToClient;
    ExpectAgreement<ServerToClient, Samples::TankMovementMotorSynchronization>([](const ServerToClient& root) {
        EXPECT_EQ(root.motor_synchronization().movement().rotation().w(), 0.8f);
        EXPECT_EQ(root.motor_synchronization().tick(), 48211);
    });
    ExpectAgreement<ServerToClient, Samples::AddUnitEffect>();
    // Only the consumables, the last of six entries, have three slots; the third is empty and has
    // level -1.
    ExpectAgreement<ServerToClient, Samples::TankItems>(
        [](const ServerToClient& root) { EXPECT_EQ(root.tank_items().inventory(5).slots(2).level(), -1); });
}

TEST(OfficialLibrary, AgreesOnTheLobby) {
    ExpectAgreement<official::ClientToAgent, Samples::RequestLogin>([](const official::ClientToAgent& root) {
        // The length is given because the salt contains a zero byte, where a plain literal would
        // end.
        EXPECT_EQ(root.request_login().game_center_login_data().salt(), std::string("\1\0\2\377", 4));
    });
    ExpectAgreement<official::AgentToClient, Samples::AccountInformation>([](const official::AgentToClient& root) {
        const official::AccountInformation& account = root.account_information();
        // Three tanks with two items each make six entries, the last for TankMedic.
        EXPECT_EQ(account.user_configs().user_configs().configs(5).tank_id(), "TankMedic");
        EXPECT_EQ(account.chat_history(4).chat_message().message_time().ticks(), 639'057'168'123'456'793);
    });
}

TEST(OfficialLibrary, AgreesOnTheLinkToTheLobbyCore) {
    ExpectAgreement<official::ServerToLobbyCore, Samples::RegisterGameServer>();
    ExpectAgreement<official::LobbyCoreToServer, Samples::BeginMatch>([](const official::LobbyCoreToServer& root) {
        // The id bytes 1 to 8 form the low half, least significant first.
        EXPECT_EQ(root.begin_match().match_id().low(), 0x0807060504030201);
        EXPECT_EQ(root.begin_match().players(9).skill_levels_size(), 4);
    });
    ExpectAgreement<official::ServerToLobbyCore, Samples::MatchResult>([](const official::ServerToLobbyCore& root) {
        // Player 9 is odd, hence Team01 and a loss of 14 points.
        const official::PlayerResult& player = root.match_result().player_results(9);
        EXPECT_EQ(player.player_team(), official::TEAM_01);
        EXPECT_EQ(player.gained_rating_points(), -14);
        EXPECT_EQ(player.gained_component_ids().at("ComponentTier02Variant03"), 2);
        EXPECT_EQ(player.item_configuration_data().at(4).level(), 3);
        // The end time is a whole number of minutes but not of hours: 639,057,180,000,000,000 /
        // 600,000,000 = 1,065,095,300.
        EXPECT_EQ(root.match_result().end_utc().scale(), 2) << "minutes";
    });
}

}  // namespace
}  // namespace Vornholt
