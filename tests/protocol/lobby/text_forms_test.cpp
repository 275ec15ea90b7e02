/*
 * Checks small behaviours that the lobby's message types carry beside their data: the text they
 * give for logs, how they compare, and the limits of ranks and premium time. The texts are
 * compared whole, so spacing, punctuation and default values count. Messages holding a token get a
 * test that the token stays out of the text. The premium test sets the engine's clock itself, so
 * its result does not hang on the day it runs.
 */
#include <gtest/gtest.h>

#include "engine/core/time.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/social.h"

namespace Vornholt::LobbyAgentGameClientProtocol {
namespace {

TEST(TextForms, SayWhatTheProtocolLogNeeds) {
    using namespace GameClientToLobbyAgent;
    using namespace LobbyAgentToGameClient;
    SessionMessage session;
    // The first byte comes out as the last pair of the first group, 000000ab, because that group
    // is printed as a little-endian number.
    session.session.Bytes[0] = 0xAB;
    session.Message = std::make_shared<ForceLogout>();
    SearchUserResponse search;
    // Checked before players are added: an empty list prints as <null>, while two players print as
    // names joined by a comma.
    EXPECT_EQ(search.ToString(), "SearchPlayerResponse={ Result: InternalError, PlayerData: [ <null> ] }");
    search.PlayerData = {{.Username = "Ada.1"}, {.Username = "Bo.2"}};
    BuyOfferResult purchase;
    purchase.OfferId = 7;

    // Expected texts keep their oddities, such as the comma and space that end the AdTrackingInfo
    // text and the two spaces before the last brace of BuyOfferResult.
    const std::pair<std::string, std::string> cases[] = {
        {GameMetrics("Tutorial entered", 50, 0, 0).ToString(),
         "MetricName: Tutorial entered, MetricValue: 50, TutorialStarted: 0, TestGroup: 0"},
        {AdTrackingInfo().ToString(),
         "TrackerName: , TrackerToken: , Network: , Campaign: , AdGroup: , Creative: , ClickLabel: , "},
        {session.ToString(),
         "SessionMessage : { session: 000000ab-0000-0000-0000-000000000000, MessageType: ForceLogout }"},
        {GuestLogin("secret").ToString(), "Login via Guest"},
        {search.ToString(), "SearchPlayerResponse={ Result: InternalError, PlayerData: [ Ada.1, Bo.2 ] }"},
        {InvitationAcceptDecline().ToString(), "HandleInvitation = { Playername: , Accept: False, Type: None }"},
        {purchase.ToString(), "BuyOfferResult { OfferId = 7, Success = Success  }"},
        {MissionStatus().ToString(), "Mode: Any, Roles: None, Type: None, Goal: 0"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(TextForms, ShowNoTokens) {
    using namespace GameClientToLobbyAgent;
    using namespace LobbyAgentToGameClient;
    MatchMakeResponse match("10.0.0.1", 7100, "host", "secret", Common::Team::Team01, Common::GameMode::Coop, 8, false,
                            true);
    // The token prints as three stars, and the address and host passed above do not appear at all.
    EXPECT_EQ(match.ToString(),
              "MatchMakeResponse = { Token: ***, Team: Team01, Status: UNKNOWN, matched players count : 0 }");
    RequestLogin login;
    login.GuestToken = "secret";
    // The text is just the type's full name with dots, so no field can slip into it.
    EXPECT_EQ(login.ToString(), "Vornholt.LobbyAgentGameClientProtocol.GameClientToLobbyAgent.RequestLogin");
}

TEST(MissionStatus, IsTheSameMissionAtAnyProgress) {
    using namespace LobbyAgentToGameClient;
    const MissionStatus mission{.Progress = 1, .Goal = 5};
    // Progress 1 of 5 equals 3 of 5, but 1 of 6 is another mission. The extra parentheses keep the
    // macro from splitting the braces at their comma.
    EXPECT_EQ(mission, (MissionStatus{.Progress = 3, .Goal = 5}));
    EXPECT_NE(mission, (MissionStatus{.Progress = 1, .Goal = 6}));
}

TEST(RewardRank, BothBoundsBelongToTheTier) {
    using namespace LobbyAgentToGameClient;
    const RewardRank tier{.MinLeaderboardRank = 5, .MaxLeaderboardRank = 10};
    for (int32_t rank : {5, 10}) EXPECT_TRUE(tier.MatchLeaderboardRank(rank)) << rank;
    for (int32_t rank : {4, 11}) EXPECT_FALSE(tier.MatchLeaderboardRank(rank)) << rank;
}

TEST(AccountInformationExtensions, PremiumEndsAtItsDate) {
    using namespace LobbyAgentToGameClient;
    const auto now = Engine::DateTime::FromDate(2026, 2, 3);
    Engine::Clock::SetUtc(now);
    AccountInformation account;
    // Moves the expiry date relative to the set time: one tick ahead still counts as premium, zero
    // ticks means it has just ended.
    const auto hasPremium = [&](int64_t ticksFromNow) {
        account.PremiumExpirationDate.Utc.Ticks = now.Ticks + ticksFromNow;
        return AccountInformationExtensions::HasPremium(account);
    };
    EXPECT_TRUE(hasPremium(1));
    EXPECT_FALSE(hasPremium(0));
    Engine::Clock::SetUtc({});
    EXPECT_FALSE(AccountInformationExtensions::HasPremium(AccountInformation()));
}

}  // namespace
}  // namespace Vornholt::LobbyAgentGameClientProtocol
