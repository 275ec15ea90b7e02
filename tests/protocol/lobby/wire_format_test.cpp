#include "net/wire/known_bytes.h"

#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_link.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/developer_requests.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/social.h"
#include "protocol/lobby/tanks.h"
#include "protocol/lobbycore/messages.h"

namespace Vornholt::LobbyAgentGameClientProtocol {
namespace {

const Net::Serializer& toAgent = VornholtGameClientToLobbyAgentProtocolSerializer;
const Net::Serializer& toClient = VornholtLobbyAgentToGameClientProtocolSerializer;

using Net::Make;
using Net::With;

TEST(LobbyProtocol, WritesWhatTheAgentReads) {
    using namespace GameClientToLobbyAgent;
    using LobbyCoreGameServerProtocol::GameServerToLobbyCore::MatchResult;
    Net::ExpectWritten(
        toAgent,
        {
            // The revision stands before the build number, an empty text is written.
            {Make<ClientInfo>(1, 5, 7401, 966, "a", "", std::nullopt, std::nullopt, std::nullopt),
             "0A 0F 08 01 10 05 18 E9 39 20 C6 07 2A 01 61 32 00"},
            // Values at 0 are left out.
            {Make<AndroidStoreRatingResponse>(), "FA 12 00"},
            // A map entry has its value, 0 too.
            {Make<CloudPingResults>("a", std::map<std::string, int32_t>{{"b", 0}}),
             "8A 0E 0A 0A 01 61 12 05 0A 01 62 10 00"},
            {With<RequestLogin>([](auto& m) { m.GuestToken = ""; }), "B2 12 02 12 00"},
            // The subtype stands before the fields of its base.
            {With<MicrosoftLogin>([](auto& m) { m.ClientAddress = "a"; }), "A2 06 06 DA 0C 00 0A 01 61"},
            // A message inside of another one is a whole root.
            {With<CreateAccount>([](auto& m) { m.AuthenticationMethod = std::make_shared<GoogleLogin>("t"); }),
             "DA 0C 0B 2A 09 A2 06 06 CA 0C 03 5A 01 74"},
            {With<RequestLink>([](auto& m) { m.GameCenterLoginData.emplace().Signature.emplace(); }),
             "8A 13 04 22 02 1A 00"},
            {With<ChatMessage>([](auto& m) { m.Addressee = "a", m.Message = "m"; }), "CA 0C 06 12 01 61 22 01 6D"},
            // A negative enum takes ten bytes.
            {Make<RequestMatch>("", Common::Team::TeamInvalid), "D2 0C 0D 12 00 18 FF FF FF FF FF FF FF FF FF 01"},
            {With<MatchFinishedAck>([](auto& m) { m.AccountId = 1, m.MatchId = 2; }), "C2 0D 04 08 01 10 02"},
            {Make<PurchasePostBattleBoostRequest>(), "B2 0F 00"},
            {With<UserBuyModule>([](auto& m) { m.OfferId = -5, m.ExpectedPriceBattlePoints = 500; }),
             "82 0D 0E 08 FB FF FF FF FF FF FF FF FF 01 10 F4 03"},
            {With<UserBuyTank>([](auto& m) { m.ExpectedPriceBattlePoints = 500; }), "D2 0F 03 20 F4 03"},
            // Of two tags the writer takes the first.
            {With<UserBuyOffer>([](auto& m) { m.IsConfirmed = true; }), "9A 0D 02 20 01"},
            {Make<SaveTankDrone>(), "D2 0D 00"},
            {With<RemoveComponent>([](auto& m) { m.IsConfirmed = true; }), "EA 10 02 20 01"},
            {With<UpgradeComponent>([](auto& m) { m.RecipeId = "r", m.IsConfirmed = true; }),
             "82 11 05 22 01 72 28 01"},
            {Make<Request10kBrP>(), "BA 0F 00"},
            {With<RequestLeaderboardData>([](auto& m) { m.Verbosity = RequestLeaderboardData::RequestType::Short; }),
             "D2 11 02 08 01"},
            {Make<LocalMatchResult>(), "B2 10 00"},
            // The result is a root of the lobby core.
            {Make<LocalMatchResult>(std::make_shared<MatchResult>()),
             "B2 10 11 0A 0F B2 06 0C 1A 04 08 01 10 0F 22 04 08 01 10 0F"},
        });
}

TEST(LobbyProtocol, WritesWhatTheClientReads) {
    using namespace LobbyAgentToGameClient;
    using LobbyCoreGameServerProtocol::LobbyCoreToGameServer::BeginMatch;
    Net::ExpectWritten(
        toClient,
        {
            {With<SessionMessage>([](auto& m) { m.Message = std::make_shared<ForceLogout>(); }),
             "9A 0A 05 12 03 E2 06 00"},
            // A date is always written; the smallest one is -1 with scale 15.
            {With<LoginResponse>([](auto& m) {
                 m.ComponentTankLevelRequirements = {3, 0, 5};
             }),
             "C2 06 0F 12 04 08 01 10 0F 88 01 03 88 01 00 88 01 05"},
            // Rights are not tested.
            {With<GlobalServerData>([](auto& m) { m.DevelopmentRights = Common::DevelopmentRights(64); }),
             "D2 0C 02 18 40"},
            {With<GlobalServerData>(
                 [](auto& m) { (m.MatchMakingDelay = std::make_shared<MatchMakingDelay>())->MatchmakingSoloSec = 5; }),
             "D2 0C 07 0A 05 9A 0B 02 08 05"},
            {With<RequestLinkResponse>([](auto& m) { m.OverridingAccountInformation.emplace(); }),
             "E2 0C 06 12 04 3A 00 42 00"},
            {Make<AccountInformation>(), "BA 0C 02 72 00"},
            {With<AccountInformation>([](auto& m) { m.ChatHistory = {std::make_shared<ChatMessage>()}; }),
             "BA 0C 09 4A 05 AA 06 02 12 00 72 00"},
            // An optional number is written at 0, too.
            {With<ServiceToResolveSuspension>([](auto& m) { m.ServiceId = 0; }), "C2 0C 02 10 00"},
            // Elements of a list are written at 0, too.
            {With<ChangeUsernameResponse>([](auto& m) { m.validationErrors = {Common::ValidationError::TooShort}; }),
             "DA 06 02 20 00"},
            // A GUID has both halves, its first groups little-endian.
            {With<GroupStatus>([](auto& m) {
                 m.GroupId = {{0x33, 0x22, 0x11, 0x00, 0x55, 0x44, 0x77, 0x66}};
             }),
             "A2 08 14 0A 12 09 33 22 11 00 55 44 77 66 11 00 00 00 00 00 00 00 00"},
            {With<PlayerSocialData>([](auto& m) { m.GroupStatus = std::make_shared<GroupStatus>(); }),
             "E2 07 05 22 03 A2 08 00"},
            {With<UserDataUpdate>([](auto& m) { m.User.emplace().ActiveGameMode = Common::GameMode::None; }),
             "F2 07 05 12 03 90 01 0B"},
            {Make<MatchFinished>(), "EA 06 00"},
            {With<MatchFinished>(
                 [](auto& m) { m.UpdatedTank.emplace(), m.ProfileData = std::make_shared<ProfileLevel>(); }),
             "EA 06 07 0A 00 6A 03 9A 09 00"},
            {With<UserProfile>([](auto& m) { m.MatchHistory.emplace_back(); }), "EA 0B 06 32 04 22 00 2A 00"},
            {Make<LocalBeginMatch>(), "C2 0A 00"},
            {With<LocalBeginMatch>([](auto& m) { (m.BeginMatch = std::make_shared<BeginMatch>())->TeamSize = 4; }),
             "C2 0A 07 0A 05 B2 06 02 20 04"},
            // An optional date counts from 1970.
            {With<MissionData>([](auto& m) { m.NextAvailablity = Engine::DateTime::UnixEpoch; }), "8A 0A 02 1A 00"},
            {With<RewardStatus>([](auto& m) { m.AccountRewards.emplace_back().DateEarned.emplace(); }),
             "AA 0B 06 0A 02 12 00 12 00"},
            // 90 minutes, in the largest unit that fits.
            {With<LeaderboardData>(
                 [](auto& m) { m.SoloLeagueData.emplace_back().BestMatchTime.Ticks = 54'000'000'000; }),
             "DA 0B 0B 0A 07 22 05 08 B4 01 10 02 2A 00"},
        });
}

TEST(LobbyProtocol, ReadsWhatItWouldNotWrite) {
    const Net::ForeignRoot fromClient[] = {
        // An empty root.
        {"", ""},
        // An unknown message.
        {"9A 06 03 61 62 63", ""},
        // An unknown field before a known message.
        {"38 01 B2 06 00", "B2 06 00"},
        // The second tags of two messages.
        {"82 0F 02 08 05", "9A 0D 02 08 05"},
        {"EA 0E 02 10 03", "D2 0D 02 10 03"},
        // Fields without a meaning.
        {"CA 0C 06 1A 01 78 22 01 6D", "CA 0C 03 22 01 6D"},
        {"D2 0C 09 08 01 28 01 32 01 78 68 01", "D2 0C 02 68 01"},
        // One record in two pieces.
        {"B2 12 0D 2A 04 1A 02 61 62 2A 05 1A 01 63 28 01", "B2 12 09 2A 07 1A 03 61 62 63 28 01"},
        // Another subtype later on.
        {"A2 06 0C E2 0C 03 52 01 67 0A 01 61 DA 0C 00", "A2 06 06 DA 0C 00 0A 01 61"},
    };
    const Net::ForeignRoot fromAgent[] = {
        // The same message twice.
        {"CA 07 0E 08 04 12 03 12 01 61 18 07 12 03 12 01 62 CA 07 02 18 08",
         "CA 07 0E 08 04 12 03 12 01 61 12 03 12 01 62 18 08"},
        // Another message later on.
        {"E2 06 00 D2 0B 00", "D2 0B 00"},
        // Packed numbers beside single ones.
        {"DA 06 06 22 02 00 03 20 01", "DA 06 06 20 00 20 03 20 01"},
        {"BA 0C 04 7A 02 03 01", "BA 0C 06 72 00 78 03 78 01"},
        // Fields without a meaning.
        {"EA 06 04 78 01 50 01", "EA 06 02 50 01"},
        {"92 09 05 0A 01 78 12 00", "92 09 02 12 00"},
        // Pairs may lack a half and repeat.
        {"C2 06 0C 52 03 0A 01 61 52 03 0A 01 61 52 00",
         "C2 06 12 12 04 08 01 10 0F 52 03 0A 01 61 52 03 0A 01 61 52 00"},
    };
    Net::ExpectRead(toAgent, fromClient);
    Net::ExpectRead(toClient, fromAgent);
}

TEST(LobbyProtocol, RefusesWhatMakesNoSense) {
    const std::string fromClient[] = {
        // A base field before the subtype.
        "A2 06 06 0A 01 61 DA 0C 00",
        // No subtype.
        "A2 06 00",
        // Another message where a login belongs.
        "DA 0C 05 2A 03 AA 06 00",
        // A key twice.
        "8A 0E 0A 12 03 0A 01 61 12 03 0A 01 61",
        // No key.
        "8A 0E 04 12 02 10 01",
        // Another message of the lobby core.
        "B2 10 05 0A 03 AA 06 00",
    };
    const std::string fromAgent[] = {
        // Numbers that are no members.
        "B2 0C 02 08 07",
        "BA 06 02 30 0F",
        "AA 08 02 08 01",
        "D2 0A 04 0A 02 10 01",
        "EA 06 04 62 02 10 00",
        // An empty root where a message belongs.
        "EA 06 02 6A 00",
        // Another message than the wanted one.
        "E2 07 05 22 03 E2 06 00",
        "C2 0A 05 0A 03 BA 06 00",
        // A flag of 2.
        "BA 0B 02 08 02",
        // A date after the year 9999.
        "82 09 0C 0A 0A 08 80 80 DD A1 DF 8E 8A E5 2B",
    };
    Net::ExpectRefused(toAgent, fromClient);
    Net::ExpectRefused(toClient, fromAgent);
}

}  // namespace
}  // namespace Vornholt::LobbyAgentGameClientProtocol
