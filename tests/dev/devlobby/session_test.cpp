#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <list>

#include "dev/devlobby/lobby_fixture.h"
#include "engine/core/log_outputs.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/shop.h"

namespace Vornholt::Dev {
namespace {

using Common::LoginRequestResult;

std::string TextOf(const std::string& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

FromClient::SaveSettings Settings(const std::string& text) {
    FromClient::SaveSettings request;
    request.UserSettings = text;
    return request;
}

TEST_F(DevLobbyTest, TakesANewGuestThroughTheEightAnswers) {
    ScriptedClient client(Lobby());
    client.Send(FromClient::PreLoginChecks());
    EXPECT_EQ(client.Expect<ToClient::PreLoginChecksResponse>().PreCheckResult, ToClient::PreCheckResult::SUCCESS);
    EXPECT_EQ(client.TryLogin("").GuestToken->size(), 32);

    client.Send(FromClient::RequestRegionData());
    client.Send(FromClient::RequestGlobalServerData());
    client.Send(FromClient::RequestAccountInformation());
    client.Send(FromClient::RequestServiceToResolveSuspension());
    client.Send(FromClient::RequestFreeTankRoster());
    client.Send(FromClient::RequestActiveMatchData());
    client.Send(FromClient::RequestUserAcquisitionData());
    client.Send(FromClient::RequestRewardStatus());

    client.Expect<ToClient::RegionData>();
    const auto rules = client.Expect<ToClient::GlobalServerData>();
    EXPECT_TRUE(rules.MatchMakingDelay && rules.AbilityPointsConfig && rules.CraftingRecipes && rules.ShopData);
    EXPECT_TRUE(rules.DisableTutorial);
    const auto account = client.Expect<ToClient::AccountInformation>();
    EXPECT_TRUE(account.UserCurrency && account.UserConfigs && account.UserDrones);
    EXPECT_GT(account.ProfileLevel->ProfilePointsForNextProfileLevelUp, 0);
    EXPECT_EQ(account.UserSettings, "{}");
    for (const auto& tank : account.UserTanks->Tanks) EXPECT_EQ(tank.IsOwned, tank.TankId == "Tank024");
    EXPECT_FALSE(client.Expect<ToClient::ServiceToResolveSuspension>().AccountIsSuspended);
    EXPECT_EQ(client.Expect<ToClient::FreeTankRoster>().TankIds.size(), account.UserTanks->Tanks.size());
    EXPECT_FALSE(client.Expect<ToClient::ActiveMatchData>().AccountIsInActiveMatch);
    EXPECT_EQ(client.Expect<ToClient::UserAcquisitionClientData>().BattlePoints, settings_.StartBattlePoints);
    EXPECT_TRUE(client.Expect<ToClient::RewardStatus>().AccountEntitledToMissions);
    client.ExpectNothing();
}

TEST_F(DevLobbyTest, IgnoresAllAboutAccountsBeforeTheLoginAndAfterTheLogout) {
    ScriptedClient client(Lobby());
    client.Send(FromClient::RequestAccountInformation());
    client.ExpectNothing();
    client.LogIn().Send(FromClient::Logout());
    client.Send(Settings("{\"a\":1}"));
    client.RequestMatch(Common::GameMode::Solo);
    client.ExpectNothing();
    EXPECT_EQ(client.Stored().Settings, "{}");
}

TEST_F(DevLobbyTest, RefusesOtherSignInsAndAccountsBeyondItsLimit) {
    using enum Common::AuthenticationMethod;
    const std::pair<Common::AuthenticationMethod, LoginRequestResult> cases[] = {
        {HalvorikOffice, LoginRequestResult::ForbiddenIpAddress},
        {GameCenter, LoginRequestResult::InvalidGameCenterLoginData},
        {Google, LoginRequestResult::InvalidAuthToken},
        {Guest, LoginRequestResult::AccountCreationLimitExceeded},
    };
    for (size_t i = 0; i < AccountStore::MaxAccounts; ++i)
        Lobby().Accounts().Create(std::to_string(i)).TotalMatches = 1;
    ScriptedClient client(Lobby());
    for (const auto& [method, result] : cases) {
        FromClient::RequestLogin request;
        request.AuthenticationMethod = method;
        client.Send(request);
        EXPECT_EQ(client.Expect<ToClient::RequestLoginResponse>().Result, result);
    }
}

TEST_F(DevLobbyTest, AnAccountChangesItsConnectionOnlyWhenTheOldOneIsSilent) {
    ScriptedClient first(Lobby()), second(Lobby());
    first.LogIn().ExpectNothing();
    Pass(24);
    EXPECT_EQ(second.TryLogin(first.Token).Result, LoginRequestResult::InternalError);
    Pass(2);
    EXPECT_EQ(second.TryLogin(first.Token).AccountId, first.AccountId);
    first.WaitUntilClosed();
    Pass(61);
    second.WaitUntilClosed();
}

TEST_F(DevLobbyTest, AMatchThatItsPlayerHasLeftHoldsNoPlaceAgainstANewcomer) {
    std::optional<ScriptedClient> gone(Lobby());
    gone->LogIn().BeginLocalMatch();
    const int64_t id = gone->AccountId;
    for (size_t i = 1; i < AccountStore::MaxAccounts; ++i)
        Lobby().Accounts().Create(std::to_string(i)).TotalMatches = 1;
    gone.reset();
    ScriptedClient(Lobby()).LogIn();
    EXPECT_FALSE(Lobby().Accounts().All().contains(id));
}

TEST_F(DevLobbyTest, OneConnectionMakesOneAccountAndThoseWithoutAMatchGiveWay) {
    ScriptedClient player(Lobby()), newcomer(Lobby());
    player.LogIn();
    for (size_t i = 1; i < AccountStore::MaxAccounts; ++i) Lobby().Accounts().Create(std::to_string(i));
    Lobby().Accounts().Edit(2).TotalMatches = 1;
    Lobby().Accounts().Edit(3).Prefix = "Ada";  // costs one message
    Lobby().Accounts().Edit(2).Friends = {3, 4};

    newcomer.LogIn();
    EXPECT_EQ(Lobby().Accounts().All().size(), AccountStore::MaxAccounts);
    EXPECT_FALSE(Lobby().Accounts().All().contains(3));
    EXPECT_EQ(Lobby().Accounts().Get(2).Friends, std::vector<int64_t>{4});
    // A client that has missed the answer asks again.
    const auto again = newcomer.TryLogin("");
    EXPECT_EQ(again.AccountId, newcomer.AccountId);
    EXPECT_EQ(again.GuestToken, newcomer.Token);
}

TEST_F(DevLobbyTest, OneAddressMakesTwentyAccountsAnHour) {
    const auto newcomer = [&] { return ScriptedClient(Lobby()).TryLogin("").Result; };
    for (int i = 0; i < 20; ++i) EXPECT_EQ(newcomer(), LoginRequestResult::Success);
    EXPECT_EQ(newcomer(), LoginRequestResult::AccountCreationLimitExceeded);
    Pass(60 * 60);
    EXPECT_EQ(newcomer(), LoginRequestResult::Success);
}

TEST_F(DevLobbyTest, NobodyFillsTheLogByComingAgainAndAgain) {
    size_t lines = 0, longest = 0;
    Engine::AddLogOutput({.Filters = {Engine::LevelFilter(Engine::LogLevel::Debug, Engine::LogDecision::Deny)},
                          .Write = [&](const std::string& line) {
                              ++lines;
                              longest = std::max(longest, line.size());
                          }});
    std::string token;
    for (int i = 0; i < 30; ++i) {
        ScriptedClient client(Lobby());
        token = client.LogIn(token).Token;
        for (int j = 0; j < 5; ++j) client.Send(FromClient::LogMessage(std::string(10'000, 'x')));
        client.ExpectNothing();
    }
    Engine::ResetLogOutputs();
    EXPECT_EQ(lines, 50);
    EXPECT_LT(longest, 500);
}

/// A connection from another address of this machine, which says nothing.
struct SilentStranger {
    const int Socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);

    explicit SilentStranger(int32_t port) {
        const auto use = [&](auto call, uint32_t address, int32_t number) {
            sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(uint16_t(number))};
            place.sin_addr.s_addr = htonl(address);
            EXPECT_EQ(call(Socket, reinterpret_cast<sockaddr*>(&place), sizeof(place)), 0);
        };
        use(bind, INADDR_LOOPBACK + 1, 0);
        use(connect, INADDR_LOOPBACK, port);
    }
    ~SilentStranger() { close(Socket); }
};

TEST_F(DevLobbyTest, ACrowdFromOneAddressTakesNobodyElsesPlace) {
    ScriptedClient player(Lobby()), newcomer(Lobby());
    player.LogIn();
    std::list<SilentStranger> crowd;
    for (int i = 0; i < 200; ++i) crowd.emplace_back(Lobby().AgentPort());
    newcomer.StepUntil([&] { return Lobby().ConnectedClients() == 1 + 64; }, "the crowd");
    newcomer.LogIn();
    // The last of the crowd may still be on their way.
    for (int round = 0; round < 3; ++round) {
        Pass(11);
        player.ExpectNothing();
    }
    EXPECT_EQ(Lobby().ConnectedClients(), 2) << "the others have said nothing";
}

TEST_F(DevLobbyTest, KeepsToItsLimitsOfSize) {
    ScriptedClient client(Lobby());
    client.LogIn().Send(Settings(std::string(9 * 1024, ' ')));
    client.ExpectNothing();
    EXPECT_EQ(client.Stored().Settings, "{}");
    client.Send(Settings(std::string(ClientFrameLimit, ' ')));
    client.WaitUntilClosed();
}

TEST_F(DevLobbyTest, ARefusedNameLeavesTheOldOneInTheAnswer) {
    ScriptedClient client(Lobby());
    client.LogIn();
    for (const char* name : {"ab", "abcdefghijklmnopq", "a.b.c", "guest"}) {
        client.Send(FromClient::ChangeUsername(name));
        const auto response = client.Expect<ToClient::ChangeUsernameResponse>();
        EXPECT_EQ(response.validationErrors.size(), 1) << name;
        EXPECT_EQ(response.NewUsername, "Guest.1001");
    }
    client.Send(FromClient::ChangeUsername("Ada"));
    EXPECT_EQ(client.Expect<ToClient::ChangeUsernameResponse>().NewUsername, "Ada.1001");
}

TEST_F(DevLobbyTest, ALobbyKilledAtAnyMomentHasStoredWhatItHasTold) {
    ScriptedClient client(Lobby());
    client.LogIn().Send(Settings("louder"));
    client.ExpectNothing();
    EXPECT_EQ(AfterAKill(client.AccountId).Settings, "louder");

    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(settings_.DataFile).permissions(), perms::owner_read | perms::owner_write);
    lobby_.reset();
    EXPECT_EQ(TextOf(settings_.DataFile).find(client.Token), std::string::npos);
    EXPECT_NE(TextOf(settings_.DataFile).find("louder"), std::string::npos);
}

TEST_F(DevLobbyTest, ChangesWaitWhileTheDiskIsFull) {
    ScriptedClient client(Lobby());
    client.LogIn();
    const auto previous = signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{1, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    client.Send(Settings("louder"));
    client.ExpectNothing();
    setrlimit(RLIMIT_FSIZE, &limit);
    signal(SIGXFSZ, previous);

    EXPECT_EQ(AfterAKill(client.AccountId).Settings, "{}");
    Pass(1);
    EXPECT_EQ(AfterAKill(client.AccountId).Settings, "louder");
}

TEST_F(DevLobbyTest, TakesTheFormerFileOverOnceWithTheTanksThatWereDriven) {
    lobby_.reset();
    std::filesystem::remove(settings_.DataFile);
    const std::string former = folder_ + "/lobby.json";
    std::ofstream(former) << R"({"revision":1,"nextAccountId":8,"nextMatchId":3,"accounts":[{"id":7,"prefix":"Ada",
        "tanks":[{"id":"Tank001","experience":{"level":0,"points":5}},{"id":"Tank002"}]}]})";
    Restart();
    Lobby().Accounts().Edit(7).Prefix = "Eve";
    Restart();
    const Account& account = Lobby().Accounts().Get(7);
    EXPECT_EQ(account.Prefix, "Eve");
    EXPECT_TRUE(account.TankOf("Tank001").IsOwned);
    EXPECT_FALSE(account.TankOf("Tank002").IsOwned);
    EXPECT_EQ(Lobby().Accounts().Create("new").Id, 8);
    EXPECT_TRUE(std::filesystem::exists(former));
}

TEST_F(DevLobbyTest, BringsTheFirstDatabasesUpToDate) {
    lobby_.reset();
    std::filesystem::remove(settings_.DataFile);
    {
        Database former(settings_.DataFile);
        for (const char* statement : {
                 "CREATE TABLE accounts (id INTEGER PRIMARY KEY, data TEXT NOT NULL,"
                 " name TEXT AS (data ->> 'prefix' || '.' || (data ->> 'suffix')),"
                 " tokenHash TEXT AS (data ->> 'tokenHash'))",
                 "CREATE TABLE counters (id INTEGER PRIMARY KEY CHECK (id = 1), data TEXT NOT NULL)",
                 R"(INSERT INTO accounts (id, data) VALUES (7, '{"id":7,"prefix":"Ada","battlePoints":5,"privateLines":[
                    {"id":"a","friend":8,"own":true,"time":1,"text":"Hello","seen":true},{"id":"b","friend":8,"text":"Hi"}]}'))",
                 R"(INSERT INTO counters VALUES (1, '{"nextAccountId":9}'))",
                 "PRAGMA user_version = 1",
             })
            former.Run(statement);
    }
    for (int start = 0; start < 2; ++start) {
        Restart();
        EXPECT_EQ(Lobby().Accounts().Get(7).BattlePoints, 5);
        std::string words;
        for (const auto& [number, line] : Lobby().Accounts().LinesOf(7)) words += line.Text + (line.IsOwn ? "! " : "?");
        EXPECT_EQ(words, "Hello! Hi?");
    }
    EXPECT_EQ(Lobby().Accounts().Create("new").Id, 9);
    lobby_.reset();
    Database(settings_.DataFile).Run("SELECT data FROM accounts WHERE id = 7", {}, [](const auto& row) {
        EXPECT_EQ(row.Text(0).find("privateLines"), std::string::npos) << "else each change would write them again";
    });
}

TEST_F(DevLobbyTest, DoesNotStartOnAFileThatItCannotReadAndLeavesItAlone) {
    lobby_.reset();
    const std::string whole = TextOf(settings_.DataFile);
    for (const std::string& text : {std::string("{}"), whole.substr(0, whole.size() / 2), std::string(5000, 'x')}) {
        std::ofstream(settings_.DataFile) << text;
        EXPECT_THROW(Restart(), std::runtime_error);
        EXPECT_EQ(TextOf(settings_.DataFile), text);
    }
}

TEST_F(DevLobbyTest, TwoLobbiesDoNotShareAFile) {
    try {
        DevLobby second(settings_);
        FAIL();
    } catch (const std::runtime_error& failure) {
        EXPECT_NE(std::string(failure.what()).find("another process has it open"), std::string::npos);
    }
}

TEST_F(DevLobbyTest, DoesNotStartOnAPortThatIsTaken) {
    settings_.CorePort = Lobby().CorePort();
    settings_.DataFile = folder_ + "/other.db";
    EXPECT_THROW(DevLobby{settings_}, std::runtime_error);
}

TEST(DevLobbySettings, ComeFromTheCommandLine) {
    const auto settings = DevLobbySettings::FromArguments(
        std::vector<std::string>{"--AgentPort=0", "--Tutorial=true", "--DevelopmentRights=10", "--DataFile=a b=c"});
    EXPECT_EQ(settings.AgentPort, 0);
    EXPECT_TRUE(settings.Tutorial);
    EXPECT_EQ(int(settings.DevelopmentRights), 10);
    EXPECT_EQ(settings.DataFile, "a b=c");
    for (const std::string wrong :
         {"--Port=1", "TeamSize=2", "--TeamSize", "--TeamSize=0", "--Matches=x", "--UseUdp=7"})
        EXPECT_THROW(DevLobbySettings::FromArguments({&wrong, 1}), std::invalid_argument) << wrong;
}

}  // namespace
}  // namespace Vornholt::Dev
