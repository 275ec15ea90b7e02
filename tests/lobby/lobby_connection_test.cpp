/*
 * Plays the lobby server to a LobbyConnection and checks what the connection stores, raises to
 * subscribers, keeps in the cached preferences and sends back. A real GenericClient sits between
 * the connection and a link that reports itself established at once and hands written messages to
 * a recorder. Tests usually push a message in with Receive and then read the client's requests
 * from the recorder with Take. Preferences, badges, the device and the phone services are shared
 * state outside the connection, so the order of steps inside a test matters.
 */
#include "lobby/connection/lobby_connection.h"

#include "client/context/context_fixture.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "net/link/generic_client.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

using testing::ElementsAre;

namespace {

/// A link that is up at once and keeps what is written.
struct RecordingLink final : Net::Connection {
    RecordingLobby Agent;

    // Address and port are ignored, and the event is raised from inside the call, so no socket or
    // waiting is involved.
    void Connect(const std::string&, int32_t) override { Raise<Net::ConnectionEstablishedEventArgs>(); }
    void Write(std::shared_ptr<const Net::Message> message) override {
        // The cast is unchecked, so only messages derived from ToLobby::BaseMessage may be written
        // to this link.
        Agent.Send(std::static_pointer_cast<const ToLobby::BaseMessage>(message));
    }
    void Close() override {}
};

// Connects the client and makes the connection the lobby of the context before each test body
// starts, so a test can begin with a received message.
class LobbyConnectionTest : public ContextTest {
protected:
    LobbyConnectionTest() {
        client->Connect("", 0);
        // Gives the client its turn to handle what the connect has raised before the connection
        // takes its place in the context.
        client->ProcessEvents();
        context.SetLobby(connection);
    }

    // Hands the message straight to the connection's handler, past client and link, so its effects
    // can be checked on the next line. Without a fill function the message keeps its default
    // values. The message type has to be named by the caller, as it cannot be deduced from a
    // lambda.
    template <class Message>
    void Receive(const std::function<void(Message&)>& fill = {}) {
        const auto message = std::make_shared<Message>();
        if (fill) fill(*message);
        connection->OnLobbyMessageReceived(message);
    }
    int32_t Badges(std::string_view path) const { return context.NotificationManager.GetNotifications(path); }

    // The next members depend on their order: the agent refers into the link, the client takes the
    // link and the connection takes the client. Each must be declared after the one it uses.
    const std::shared_ptr<RecordingLink> link = std::make_shared<RecordingLink>();
    RecordingLobby& agent = link->Agent;
    const std::shared_ptr<Net::GenericClient> client = std::make_shared<Net::GenericClient>(link);
    const std::shared_ptr<LobbyConnection> connection = std::make_shared<LobbyConnection>(client);
};

}  // namespace

// Profile levels 1 and 2 arrive during the match and reach the subscriber only in the replay, in
// the order of their arrival.
TEST_F(LobbyConnectionTest, KeepsMessagesDuringAMatchAndReplaysAllInOrder) {
    std::vector<int32_t> levels;
    const auto listening = data.ProfileLevel.Subscribe([&](const auto& profile) { levels.push_back(profile->Level); });
    connection->SwitchToMatchMode();
    context.IsInRunningMatch = true;
    Receive<FromLobby::ProfileLevel>([](auto& profile) { profile.Level = 1; });
    Receive<FromLobby::LoginResponse>();  // its handler fails
    Receive<FromLobby::ForceMaintenance>([](auto& notice) { notice.MaintenanceActive = true; });
    // Comes behind the failing login response, so seeing level 2 at the end shows that one failed
    // handler does not cut the replay short.
    Receive<FromLobby::ProfileLevel>([](auto& profile) { profile.Level = 2; });
    // The answer carries the current game time, and Step then runs before the replay. A round trip
    // measured only at the replay would include that stretch, while the expected ping is 0.
    Receive<FromLobby::LobbyPingResponse>([](auto& answer) { answer.ClientTimeSec = Engine::Time::GameTime(); });
    Step(32);
    EXPECT_TRUE(levels.empty());
    // The maintenance notice takes effect during the match, unlike the profile levels, which are
    // still waiting here.
    EXPECT_TRUE(connection->MaintenanceModeOn);

    connection->SwitchToLobbyMode();
    // IsInRunningMatch is still true at this point, so the replay has to go by the connection's
    // own mode and not by that flag.
    connection->ProcessPendingMessages();
    EXPECT_THAT(levels, ElementsAre(1, 2));
    EXPECT_TRUE(context.DelayedLobbyMessages.empty()) << "although the match still counts as running";
    EXPECT_EQ(connection->Ping(), 0) << "the match is no delay of the link";
}

// A successful response for a remote match sends one LobbyPing while it is being handled. A match
// that runs locally has no server to travel to and sends none.
TEST_F(LobbyConnectionTest, TellsTheLobbyAtOnceThatThePlayerComesToAGameServer) {
    for (const bool isLocal : {true, false}) {
        Receive<FromLobby::MatchMakeResponse>([&](auto& response) {
            response.Status = FromLobby::MatchMakeResponse::MMStatus::SUCCESS;
            response.RunLocal = isLocal;
        });
        EXPECT_EQ(agent.Take<ToLobby::LobbyPing>().size(), isLocal ? 0u : 1u);
    }
}

// The order under test is: listeners of MatchFinished run while the tank still has level 3, then
// the stored tank becomes level 4, and the change is announced with the old level 3.
TEST_F(LobbyConnectionTest, AcknowledgesAResultAndShowsListenersTheLevelsFromBefore) {
    Receive<FromLobby::UserTanks>([](auto& tanks) { tanks.Tanks = {{.TankId = "Tank024", .TankLevel = 3}}; });
    // Starting at -1 makes a listener that never ran fail the checks below, as both expect 3.
    int32_t levelSeen = -1, oldLevel = -1;
    const auto finished =
        data.MatchFinished.Subscribe([&](const auto&) { levelSeen = data.FindUserTankData("Tank024")->TankLevel; });
    const auto risen = data.UserTankLevelChanged.Subscribe([&](const auto&, int32_t old) { oldLevel = old; });
    CachedPrefs::RegisterEvents();

    Receive<FromLobby::MatchFinished>([](auto& result) {
        result.MatchId = 17;
        result.UpdatedTank = {.TankId = "Tank024", .TankLevel = 4};
        // The profile is held by a pointer, so it has to be created before its level can be
        // written.
        result.ProfileData = std::make_shared<FromLobby::ProfileLevel>();
        result.ProfileData->Level = 9;
    });
    EXPECT_EQ(agent.Take<ToLobby::MatchFinishedAck>().at(0).MatchId, 17);
    EXPECT_EQ(levelSeen, 3);
    EXPECT_EQ(oldLevel, 3);
    EXPECT_EQ(data.FindUserTankData("Tank024")->TankLevel, 4);
    EXPECT_EQ(CachedPrefs::Lobby::ProfileLevelLevel(), 9);
}

// The first login makes account 1 current. Logging in as 1 again keeps the unsaved false and sends
// it once. Logging in as 2 drops the change: the setting reads true again and nothing is sent, so
// one player's choice never lands in another's account.
TEST_F(LobbyConnectionTest, SettingsThatWaitToBeSavedReachTheirOwnAccountOnly) {
    const auto logIn = [&](int64_t accountId) {
        Receive<FromLobby::RequestLoginResponse>([&](auto& response) { response.AccountId = accountId; });
        Receive<FromLobby::AccountInformation>([](auto& account) { account.UserSettings = "{}"; });
    };
    logIn(1);
    for (const int64_t accountId : {1, 2}) {
        // In both rounds this is written while account 1 is still current, because the login of
        // the round comes after it.
        CachedPrefs::Game::AutobuyShopItems.Set(false);
        logIn(accountId);
        EXPECT_EQ(CachedPrefs::Game::AutobuyShopItems(), accountId == 2);
        EXPECT_EQ(agent.Take<ToLobby::SaveSettings>().size(), accountId == 1 ? 1u : 0u);
    }
}

TEST_F(LobbyConnectionTest, ForgetsDesignsThatAreNotOwnedEvenBeforeTheAccountHasCome) {
    // Leaves the data without account information, the state in which the list of owned items may
    // arrive first.
    data.AccountInformation.Take();
    CachedPrefs::Lobby::SelectedTankDesignIds.Set({{"Owned", "Tank001"}, {"Locked", "Tank002"}, {"Gone", "Tank006"}});
    std::vector<size_t> chosen;
    const auto listening = data.UserAcquisitionClientData.Subscribe(
        [&](const auto&) { chosen.push_back(CachedPrefs::Lobby::SelectedTankDesignIds().size()); });
    Receive<FromLobby::UserAcquisitionClientData>([](auto& owned) {
        owned.TankDesigns = {{"Owned", true}, {"Locked", false}};
    });
    // The listener runs twice, first with all three choices still in place and then with one.
    // Locked goes because it is listed as false, Gone because it is not listed at all, and the
    // removal is saved with a single request.
    EXPECT_THAT(chosen, ElementsAre(3, 1));
    EXPECT_EQ(agent.Take<ToLobby::SaveSettings>().size(), 1u);
}

TEST_F(LobbyConnectionTest, SendsAPriceInTheOffersCurrencyOnlyAndOneRequestAtATime) {
    using enum Common::ShopCurrency;
    connection->PurchaseSupplyOffer({.OfferId = 5, .PriceValue = 250, .PriceCurrency = BraskPoints});
    // Take removes the requests it returns, which is why Sent can be checked for being empty after
    // the second attempt.
    const auto supply = agent.Take<ToLobby::UserBuySupply>().at(0);
    EXPECT_EQ(std::tuple(supply.OfferId, supply.ExpectedPriceBraskPoints, supply.ExpectedPriceBattlePoints),
              std::tuple(5, 250, 0));
    connection->PurchaseSupplyOffer({.OfferId = 5, .PriceValue = 250, .PriceCurrency = BraskPoints});
    EXPECT_TRUE(agent.Sent.empty()) << "a double tap pays once";
    // The result ends the pending purchase. Without it the next offer would be held back like the
    // repeated one above.
    Receive<FromLobby::BuyOfferResult>();

    connection->PurchaseTankDesignOffer({.OfferId = 6, .PriceValue = 250, .PriceCurrency = BattlePoints});
    // The same amount of 250 in the other currency must leave this field at 0, so the price is
    // never sent in both.
    EXPECT_EQ(agent.Take<ToLobby::UserBuyTankDesign>().at(0).ExpectedPriceBraskPoints, 0);
    EXPECT_TRUE(connection->IsPurchasePending());
    Receive<FromLobby::BuyOfferResult>();
    EXPECT_FALSE(connection->IsPurchasePending());
}

TEST_F(LobbyConnectionTest, SendsEachKindOfPurchaseAsItsOwnRequest) {
    const FromLobby::ShopOfferData offer;
    const std::function<void()> purchases[] = {
        [&] { connection->PurchaseTankOffer(offer, nullptr); },   [&] { connection->PurchaseDroneModelOffer(offer); },
        [&] { connection->PurchaseComponentOffer(offer); },       [&] { connection->PurchaseModuleOffer(offer); },
        [&] { connection->PurchasePremiumOffer(offer); },         [&] { connection->PurchaseBattlePointsOffer(offer); },
        [&] { connection->PurchaseDroneSlot(7, 300, "Tank024"); }};
    for (const auto& purchase : purchases) {
        purchase();
        // A purchase that is still pending blocks the next one, so each needs its result or the
        // list of requests would come out too short.
        Receive<FromLobby::BuyOfferResult>();
    }
    std::vector<std::string> sent;
    // Reads the type names without removing the requests, so the Take below still finds the one
    // for the drone slot.
    for (const auto& request : agent.Sent) sent.emplace_back(Net::ShortName(Net::TypeOf(*request)));
    EXPECT_THAT(sent, ElementsAre("UserBuyTank", "UserBuyDrone", "UserBuyComponent", "UserBuyModule", "UserBuyPremium",
                                  "UserBuyBattlePoints", "UserBuyAdditionalDroneSlot"));
    const auto slot = agent.Take<ToLobby::UserBuyAdditionalDroneSlot>().at(0);
    EXPECT_EQ(std::tuple(slot.OfferId, slot.ExpectedPriceBattlePoints, *slot.TankId), std::tuple(7, 300, "Tank024"));
}

TEST_F(LobbyConnectionTest, KeepsTheWaitForAPurchaseUntilTheResultAlsoWhenAnotherPopUpReplacesIt) {
    // Keeps one pop-up and no queue: showing another, or null, drops the manager's reference to
    // the former one.
    struct PopUps final : UI::IPopUpManager {
        std::shared_ptr<UI::IPopUpViewModel> Shown;
        void ShowPopUp(std::shared_ptr<UI::IPopUpViewModel> popUp) override { Shown = std::move(popUp); }
        bool IsPopUpQueueEmpty() const override { return !Shown; }
        std::shared_ptr<UI::IPopUpViewModel> GetActivePopup() const override { return Shown; }
    };
    // Counts results for as long as the object lives, so the counter tells whether someone still
    // held the pop-up when a result came.
    struct Wait final : UI::PopUp<UI::PopUpId::PleaseWait> {
        explicit Wait(int& results) : result_(Data().BuyOfferResult.Subscribe([&](const auto&) { ++results; })) {}
        Engine::Subscription result_;
    };
    int results = 0;
    auto& shell = LobbyShell::Current().WaitForPurchasePopUp;
    // Swaps the factory of the shared shell and keeps the former one, which is put back at the
    // end.
    const auto before = std::exchange(shell, [&](const auto&) { return std::make_shared<Wait>(results); });
    context.PopUpManager = std::make_shared<PopUps>();
    connection->PurchaseSupplyOffer({});
    // The manager lets go of the wait here, so from now on it lives only if the connection holds
    // it too.
    context.PopUpManager->ShowPopUp(nullptr);
    // The first result has to reach the wait and the second has to find it released, which gives a
    // count of 1 and not 0 or 2.
    for (int i = 0; i < 2; ++i) Receive<FromLobby::BuyOfferResult>();
    EXPECT_EQ(results, 1);
    // The replaced factory refers to the local counter and must not stay behind in the shell after
    // this test.
    shell = before;
}

TEST_F(LobbyConnectionTest, RegistersThePushIdAsThePlatformWantsIt) {
    struct Phone final : Engine::PhoneServices {
        bool Succeeds = true;
        void RequestPushId(const std::function<void(const PushId&)>& answer) override {
            // Answers before returning, so the registration is already recorded when
            // AcquirePushNotificationId comes back.
            answer({Succeeds, "device", ""});
        }
    };
    using enum Engine::RuntimePlatform;
    const struct {
        Engine::RuntimePlatform platform;
        bool succeeds;
        size_t android, apple;
    } cases[] = {{Android, true, 1, 0}, {IOS, true, 0, 1}, {Android, false, 0, 0}, {Linux, true, 0, 0}};
    for (const auto& [platform, succeeds, android, apple] : cases) {
        // Install takes ownership, so each row needs a new phone, and its outcome has to be set
        // before it is moved away.
        auto phone = std::make_unique<Phone>();
        phone->Succeeds = succeeds;
        Engine::PhoneServices::Install(std::move(phone));
        Engine::Device::Current().Platform = platform;
        connection->AcquirePushNotificationId();
        // Counting everything sent also catches a request of an unexpected type. The Takes below
        // then empty the record for the next row.
        EXPECT_EQ(agent.Sent.size(), android + apple);
        if (android) {
            EXPECT_EQ(agent.Take<ToLobby::GCMPushDeviceId>().at(0).DeviceId, "device");
        }
        if (apple) {
            EXPECT_EQ(agent.Take<ToLobby::APNSPushDeviceId>().at(0).DeviceId, "device");
        }
    }
    Engine::PhoneServices::Install(nullptr);
}

// Recommendations are delivered anew before each login. The listener still finds them for account
// 1 both times, but the change from 1 to 2 has cleared them before it runs.
TEST_F(LobbyConnectionTest, ForgetsTheLastAccountBeforeListenersHearOfAnotherOne) {
    std::vector<bool> hadRecommendations;
    const auto listening = data.RequestLoginResponse.Subscribe(
        [&](const auto&) { hadRecommendations.push_back(bool(data.UserRecommendations)); });
    for (const int64_t account : {1, 1, 2}) {
        Receive<FromLobby::UserRecommendations>();
        Receive<FromLobby::RequestLoginResponse>([&](auto& response) { response.AccountId = account; });
    }
    EXPECT_THAT(hadRecommendations, ElementsAre(true, true, false));
}

TEST_F(LobbyConnectionTest, SmoothsThePingAlsoOfAClientThatIsOpenForMonths) {
    // 60 days are 5184000 seconds, where neighbouring float values lie 0.5 apart. A round trip of
    // 0.12 seconds would be lost in a plain float of this clock.
    double now = 60 * 24 * 3600;
    // Each answer moves the ping a sixth of the way towards the measured 120 ms: 0 + 120 / 6 = 20,
    // then 20 + (120 - 20) / 6 = 36.67.
    for (const float expected : {20.f, 36.67f}) {
        Engine::Time::Set(now, 0);
        connection->SendPing();
        const float sentAt = agent.Take<ToLobby::LobbyPing>().at(0).ClientTimeSec;
        Engine::Time::Set(now += 0.12, 0);
        Receive<FromLobby::LobbyPingResponse>([&](auto& answer) { answer.ClientTimeSec = sentAt; });
        EXPECT_NEAR(connection->Ping(), expected, 0.05f);
    }
}

// The full name is built from the first and last parts between dots: "a.b.c" gives "a.c", and
// "Rook" has one part, which serves as both.
TEST_F(LobbyConnectionTest, RenamesOnlyForASuccessWithAName) {
    using enum FromLobby::ChangeUsernameResult;
    const struct {
        FromLobby::ChangeUsernameResult result;
        std::optional<std::string> name;
        const char* expected;
    } cases[] = {
        {FAILURE, "No.2", "Me.1"}, {SUCCESS, {}, "Me.1"}, {SUCCESS, "a.b.c", "a.c"}, {SUCCESS, "Rook", "Rook.Rook"}};
    // The rows share one data context, so the two that must leave "Me.1" alone have to come before
    // those that change it.
    for (const auto& row : cases) {
        Receive<FromLobby::ChangeUsernameResponse>([&](auto& response) {
            response.changeUsernameResult = row.result;
            response.NewUsername = row.name;
        });
        EXPECT_EQ(data.FullUsername(), row.expected);
    }
}

TEST_F(LobbyConnectionTest, KeepsOneBadgeForRewardsAndOneForANewSeason) {
    // Two equal reports of an unlocked, unclaimed reward leave one badge, not two, and the report
    // that it is claimed takes the badge away.
    for (const bool claimed : {false, false, true}) {
        Receive<FromLobby::RewardStatus>([&](auto& status) {
            status.AccountRewards = {{.Claimed = claimed, .Unlocked = true}, {}};
        });
        EXPECT_EQ(Badges("Rewards/"), claimed ? 0 : 1);
    }
    // Going from season 7 to 8 and hearing of 8 again leaves a single badge.
    for (const int64_t id : {7, 8, 8}) {
        Receive<FromLobby::SeasonData>([&](auto& season) {
            season.SeasonActive = true;
            season.SeasonId = id;
        });
    }
    EXPECT_EQ(Badges("Leaderboard/NewSeason/"), 1);

    // The end of a season makes the connection ask for the leaderboard by itself, in the short
    // form.
    Receive<FromLobby::SeasonClosed>();
    EXPECT_EQ(agent.Take<ToLobby::RequestLeaderboardData>().at(0).Verbosity,
              ToLobby::RequestLeaderboardData::RequestType::Short);
}

TEST_F(LobbyConnectionTest, MarksASeasonThatHasBegunWhileThePlayerWasAway) {
    const Engine::DateTime now = Engine::Clock::UtcNow();
    // The last check was two hours ago and the season began one hour ago, so its start falls into
    // the time when the player was away.
    CachedPrefs::Lobby::LastSeasonCheckTime.Set(now.AddSeconds(-7200));
    Receive<FromLobby::RequestLoginResponse>();
    for (int i = 0; i < 2; ++i) {
        Receive<FromLobby::SeasonData>([&](auto& season) {
            season.SeasonActive = true;
            season.CurrentSeasonStartDate.Utc = now.AddSeconds(-3600);
        });
        // Empties the leaderboard data, so the second message finds nothing left by the first and
        // still must not add a badge.
        data.LeaderboardData.Take();
    }
    EXPECT_EQ(Badges("Leaderboard/NewSeason/"), 1) << "once";
}

TEST_F(LobbyConnectionTest, MarksChatLinesThatThePlayerHasNotSeen) {
    struct Overlay final : IChatOverlay {
        bool ShowsNewestLineOfFriend(const std::string& name) const override { return name == "Shown.2"; }
        bool ShowsNewestLineOfGroup() const override { return false; }
        void SetOfflineMessageLimitReached() override {}
    };
    const auto overlay = std::make_shared<Overlay>();
    context.ChatOverlayViewModel = overlay;
    // Only Ann.3 earns a badge: the overlay already shows the newest line of Shown.2, Me.1 is the
    // player, and Historic.4 sends old lines.
    for (const std::string sender : {"Shown.2", "Ann.3", "Me.1", "Historic.4", "Historic.4"}) {
        Receive<FromLobby::ChatMessage>([&](auto& line) {
            // The sender doubles as the message id, so the second line of Historic.4 repeats a
            // known id. Five lines arrive and four are kept.
            line.MessageId = line.Sender = sender;
            line.Addressee = "Me.1";
            line.IsHistoric = sender.starts_with("Historic");
        });
    }
    EXPECT_EQ(data.ChatMessages.size(), 4u);
    EXPECT_EQ(Badges("Chat/Friends"), 1);
    EXPECT_EQ(Badges("Chat/Friends/Ann.3"), 1);
    EXPECT_EQ(Badges("Friends/PrivateChat/"), 1);
}

TEST_F(LobbyConnectionTest, OpensOnlyWebAddressesAndTakesNoticesWithoutALobbyScene) {
    Engine::PhoneServices::Install(nullptr);
    for (const char* address : {"file:///etc/passwd", "", "https://forum.example/"})
        Receive<FromLobby::RequestForumTokenResponse>([&](auto& response) { response.RedirectUrl = address; });
    // After Install(nullptr) there is still a current service, and it lists its calls. Only the
    // https address may appear there; the other two are dropped without a call.
    EXPECT_THAT(Engine::PhoneServices::Current().Calls(), ElementsAre("OpenAddress https://forum.example/"));

    EXPECT_NO_THROW(Receive<FromLobby::ForceMaintenance>([](auto& notice) { notice.MaintenanceActive = true; }));
    EXPECT_NO_THROW(Receive<FromLobby::NotifyRestriction>(
        [](auto& notice) { notice.Restriction = Common::AccountRestriction::CannotCommunicate; }));
}

}  // namespace Vornholt::Game::Client
