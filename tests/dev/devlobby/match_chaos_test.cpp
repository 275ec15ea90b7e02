// Players who do anything in any order, game servers that come, go and fall silent, and a lobby that is killed: nobody
// waits for ever, nobody is in two places, and each result that was reported is booked once.
#include <random>
#include <thread>

#include "dev/devlobby/lobby_fixture.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/social.h"

namespace Vornholt::Dev {
namespace {

using Common::GameMode;
using enum Status;

struct Player {
    std::optional<ScriptedClient> Client;
    std::string Token, TankId;
    int64_t Id = 0;
    /// What his screen shows: he waits for a match.
    bool IsWaiting = false;
    /// When he has last asked for a match or cancelled one.
    double DecidedAt = 0;
    /// Of the local match that his client plays.
    std::string LocalToken;
};

/// As a match on a game server knows it. Results are told apart by their number of kills.
struct Battle {
    ToServer::BeginMatch Setup;
    int32_t Number = 0;
    std::set<int64_t> Joined;
    /// Who has gone on to another match; the first ones while the lobby knew that this one runs.
    std::set<int64_t> Deserters, GoneOn;
};

struct Server {
    enum class State { Free, SettingUp, Playing, Reporting };

    int32_t Port = 0;
    std::optional<ScriptedGameServer> Link;
    State Now = State::Free;
    std::optional<Battle> Match;
    /// When its state ends, when it connects, and until when nothing comes through, though its link stands.
    double StateEnd = 0, ConnectAt = 0, SilentUntil = 0;
    double HeardAt = 0;
    /// It hears now what was said while it was silent, and has something to say itself.
    bool IsCatchingUp = false, HasNews = false;
};

struct MatchChaosTest : DevLobbyTest {
    std::mt19937 random;
    /// What has happened over all seeds, since a chaos in which nothing does would pass too.
    std::map<std::string, int> deeds;
    std::vector<Player> players;
    std::vector<Server> servers;
    int32_t lastNumber = 0;
    std::map<int64_t, std::set<int32_t>> booked;

    int32_t Lot(int32_t end) { return int32_t(random() % uint32_t(end)); }
    static double Now() { return Engine::Clock::Steady(); }
    /// As the lobby sees it.
    static bool IsHeard(const Server& server) { return server.Link && Now() <= server.HeardAt + 4; }
    static bool IsReachable(const Server& server) { return server.Link && Now() >= server.SilentUntil; }

    void Begin(unsigned seed) {
        constexpr const char* tanks[] = {"Tank001", "Tank002", "Tank005", "Tank006", "Tank007", "Tank008"};
        random.seed(seed);
        lastNumber = 0;
        booked.clear();
        players = std::vector<Player>(6);
        servers = std::vector<Server>(1 + seed % 2);
        settings_.DataFile = folder_ + "/chaos" + std::to_string(seed) + ".db";
        settings_.TeamSize = 3;
        settings_.MatchDelaySec = 2;
        Restart();
        for (size_t i = 0; i < servers.size(); ++i) servers[i].Port = int32_t(7100 + i);
        for (size_t i = 0; i < players.size(); ++i) {
            players[i].TankId = tanks[i];
            LogIn(players[i]);
        }
        for (const Player& one : players)
            for (const Player& other : players)
                if (&one != &other) Lobby().Accounts().Edit(one.Id).Friends.push_back(other.Id);
        Settle();
    }

    // Players

    void LogIn(Player& player) {
        player.Client.emplace(Lobby()).LogIn(player.Token);
        player.Token = player.Client->Token;
        player.Id = player.Client->AccountId;
    }
    void Leave(Player& player) {
        player.Client.reset();
        player.IsWaiting = false;
        player.DecidedAt = Now();
    }
    void Ask(Player& player, GameMode mode) {
        player.Client->RequestMatch(mode, player.TankId);
        player.DecidedAt = Now();
        player.LocalToken.clear();
        for (Server& server : servers)
            if (server.Match) (IsHeard(server) ? server.Match->Deserters : server.Match->GoneOn).insert(player.Id);
    }
    void Cancel(Player& player) {
        player.Client->Send(FromClient::AbortMatchMaking());
        player.DecidedAt = Now();
    }
    void ReportLocalMatch(Player& player) {
        const int32_t number = ++lastNumber;
        const FromServer::PlayerResult result{.PlayerToken = std::exchange(player.LocalToken, {}),
                                              .Kills = number,
                                              .PlayerState = Common::MatchPlayerState::Won};
        for (int32_t times = 1 + Lot(2); times > 0; --times) player.Client->Report(result);
        Settle();
        ExpectBooked(player.Id, number);
        ++deeds["local result"];
    }
    void Invite(Player& player, const Player& other) {
        FromClient::InviteToGroupRequest request;
        request.FullUserName = Lobby().Accounts().Get(other.Id).FullName();
        player.Client->Send(request);
    }

    void Hear(Player& player, const Net::Message& message) {
        if (const auto* invitation = dynamic_cast<const ToClient::GroupInviteNotification*>(&message)) {
            FromClient::InvitationAcceptDecline answer;
            answer.Playername = invitation->User->Username;
            answer.InvitationType = Common::InvitationType::Group;
            answer.Accept = true;
            player.Client->Send(answer);
        }
        if (const auto* offer = dynamic_cast<const ToClient::ReconnectMatchData*>(&message);
            offer && offer->TankIdInMatch) {
            EXPECT_FALSE(player.IsWaiting) << "he is offered a match while he waits for another one";
            player.Client->Send(FromClient::ReconnectMatch());
            ++deeds["reconnect"];
        }
        const auto* response = dynamic_cast<const ToClient::MatchMakeResponse*>(&message);
        if (!response) return;
        ++deeds[std::string(Engine::NameOf(response->Status))];
        if (response->Status == SUCCESS) Enter(player, *response);
        if (response->Status != FOUND && response->Status != START)
            player.IsWaiting =
                response->Status == INPROGRESS || response->Status == RETRY || response->Status == READYFORGROUP;
    }
    void Enter(Player& player, const ToClient::MatchMakeResponse& success) {
        if (success.RunLocal) {
            player.LocalToken = *success.OneTimeToken;
            return;
        }
        player.Client->Send(FromClient::LobbyPing());
        for (Server& server : servers)
            if (server.Port == success.Port && server.Now == Server::State::Playing &&
                server.Match->Setup.FindPlayer(success.OneTimeToken))
                server.Match->Joined.insert(player.Id);
    }

    // Game servers

    template <class T>
    void Say(Server& server, T message) {
        if (!IsReachable(server)) return;
        server.Link->Send(std::move(message));
        server.HeardAt = Now();
    }
    /// After each connect, and when its state has changed.
    void TellState(Server& server) {
        server.HasNews = !IsReachable(server);
        if (server.Now == Server::State::Free) Say(server, FromServer::LauncherReady());
        if (server.Now == Server::State::Playing) Say(server, FromServer::MatchReady());
        if (server.Now != Server::State::Reporting) return;
        FromServer::MatchResult result;
        for (const auto& entry : server.Match->Setup.Players) {
            const bool hasJoined = entry.AccountId && server.Match->Joined.contains(*entry.AccountId);
            result.PlayerResults.push_back(
                {.PlayerToken = entry.OneTimeToken,
                 .Kills = server.Match->Number,
                 .PlayerState = hasJoined ? Common::MatchPlayerState::Won : Common::MatchPlayerState::Aborted});
        }
        if (server.Match->Joined.empty()) result.EndReason = Common::MatchEndReason::AbortMatch;
        Say(server, result);
    }
    void Become(Server& server, Server::State state, double seconds) {
        server.Now = state;
        server.StateEnd = Now() + seconds;
        if (state == Server::State::Free) server.Match.reset();
        TellState(server);
    }
    void Step(Server& server) {
        if (server.Link && !server.Link->IsConnected()) Disconnect(server);
        if (!server.Link && Now() >= server.ConnectAt) {
            server.Link.emplace(Lobby(), server.Port);
            TellState(server);
        }
        if (server.SilentUntil > 0 && IsReachable(server)) {
            server.SilentUntil = 0;
            server.IsCatchingUp = true;
            if (server.HasNews) TellState(server);
        }
        if (Now() < server.StateEnd) return;
        if (server.Now == Server::State::SettingUp) return Become(server, Server::State::Playing, 5 + Lot(60));
        if (server.Now == Server::State::Playing) Become(server, Server::State::Reporting, INFINITY);
    }
    void Disconnect(Server& server) {
        const size_t registered = Lobby().RegisteredGameServers();
        const bool wasConnected = server.Link && server.Link->IsConnected();
        server.Link.reset();
        // The lobby shall know it when the players do the next thing, unless it has given up the server itself.
        for (int tries = 0; wasConnected && tries < 2000 && Lobby().RegisteredGameServers() == registered; ++tries) {
            std::this_thread::sleep_for(std::chrono::microseconds(100));
            Lobby().Step();
        }
        server.SilentUntil = 0;
        server.ConnectAt = Now() + 5 * (1 + Lot(12));
    }
    void Hear(Server& server, const Net::Message& message) {
        if (const auto* begin = dynamic_cast<const ToServer::BeginMatch*>(&message)) {
            EXPECT_EQ(server.Now, Server::State::Free);
            server.Match = {*begin, ++lastNumber};
            for (const Player& player : players) {
                if (!std::ranges::count(begin->Players, player.Id, &ToServer::BeginMatch::PlayerEntry::AccountId))
                    continue;
                EXPECT_TRUE(player.IsWaiting || player.DecidedAt == Now() || server.IsCatchingUp)
                    << "he has not asked for this match";
            }
            // Some need longer than the lobby waits.
            Become(server, Server::State::SettingUp, Lot(8) ? Lot(20) : 70);
        }
        if (!dynamic_cast<const ToServer::ResetMatch*>(&message) || !server.Match) return;
        const Battle match = *server.Match;
        const bool wasReported = server.Now == Server::State::Reporting;
        Become(server, Server::State::Free, 0);
        for (const int64_t accountId : match.Joined) {
            const bool hasDeserted = match.Deserters.contains(accountId), hasGoneOn = match.GoneOn.contains(accountId);
            EXPECT_TRUE(wasReported || hasDeserted || hasGoneOn) << "a match was taken from its players";
            const bool counts = wasReported && !hasDeserted;
            ExpectBooked(accountId, match.Number, counts);
            if (counts) ++deeds[hasGoneOn ? "result for one who has gone on" : "result"];
        }
    }

    void ExpectBooked(int64_t accountId, int32_t number, int times = 1) {
        EXPECT_EQ(std::ranges::count(Lobby().Accounts().Get(accountId).History, number, &PlayedMatch::Kills), times)
            << "account " << accountId << ", match " << number;
    }

    /// Until nobody has anything to say any more.
    void Settle() {
        for (int silentRounds = 0; silentRounds < 2;) {
            size_t heard = 0;
            const auto exchange = [&](auto& self, auto& link) {
                if (!link || !link->IsConnected()) return;
                std::vector<std::shared_ptr<const Net::Message>> news;
                bool isAnswered = false;
                link->StepUntil(
                    [&] {
                        for (const auto& message : link->TakeReceived()) {
                            const bool isAnswer = Net::TypeOf(*message) == Net::TypeOf<ToClient::AliveResponse>() ||
                                                  Net::TypeOf(*message) == Net::TypeOf<ToServer::AliveResponse>();
                            isAnswered |= isAnswer;
                            if (!isAnswer) news.push_back(message);
                        }
                        return isAnswered || !link->IsConnected();
                    },
                    "an answer");
                // By now the lobby has handled all that was said to it, such as a result.
                for (const auto& message : news) Hear(self, *message);
                heard += news.size();
            };
            for (Player& player : players)
                if (player.Client) player.Client->Send(FromClient::Alive());
            for (Server& server : servers) Say(server, FromServer::Alive());
            for (Player& player : players) exchange(player, player.Client);
            for (Server& server : servers)
                if (IsReachable(server)) exchange(server, server.Link);
            silentRounds = heard == 0 ? silentRounds + 1 : 0;
        }
        for (Server& server : servers) server.IsCatchingUp = false;
        for (const Player& player : players)
            for (const PlayedMatch& match : Lobby().Accounts().Get(player.Id).History)
                booked[player.Id].insert(match.Kills);
    }
    void PassAndSettle(int32_t steps) {
        for (; steps > 0; --steps) {
            Pass(5);
            for (Server& server : servers) Step(server);
            Settle();
        }
    }

    void KillLobby() {
        const std::string copy = settings_.DataFile + "+";
        CopyDataFile(copy);
        settings_.DataFile = copy;
        for (Player& player : players) Leave(player);
        for (Server& server : servers) Disconnect(server);
        Restart();
        ++deeds["killed lobby"];
    }
    template <class T>
    T& AnyOf(std::vector<T>& all) {
        return all[size_t(Lot(int32_t(all.size())))];
    }
    void ActAtRandom() {
        if (Lot(50) == 0) return KillLobby();
        Lot(10) == 0 ? Disturb(AnyOf(servers)) : Act(AnyOf(players));
    }
    void Disturb(Server& server) {
        const int32_t lot = Lot(5);
        if (lot > 1) {
            server.SilentUntil = Now() + Lot(40);
            return;
        }
        Disconnect(server);
        if (lot == 1) return;
        server.Now = Server::State::Free;  // it has crashed
        server.Match.reset();
    }
    void Act(Player& player) {
        constexpr GameMode modes[] = {GameMode::NormalPvp, GameMode::NormalPvp, GameMode::Coop, GameMode::Solo};
        if (!player.Client) return LogIn(player);
        const int32_t lot = Lot(12);
        // He plays, and finds himself on the main screen at times. When the game server is out of reach he goes on.
        if (const Server* server = ServerOf(player))
            return IsHeard(*server) && Lot(20) ? player.Client->Send(FromClient::LobbyPing())
                                               : Ask(player, modes[Lot(4)]);
        if (player.IsWaiting && lot > 2) return;
        if (!player.LocalToken.empty() && lot > 2) return lot > 6 ? ReportLocalMatch(player) : Leave(player);
        if (lot == 0) return Lot(2) ? Leave(player) : player.Client->Send(FromClient::LeaveGroup());
        if (lot == 1) return Cancel(player);
        if (3 <= lot && lot < 6) return Invite(player, AnyOf(players));
        // Some press twice, or do two things at once.
        if (lot == 2) Cancel(player);
        Ask(player, modes[Lot(4)]);
        if (lot == 10) Ask(player, modes[Lot(4)]);
        if (lot == 11) Cancel(player);
    }
    /// Null for who is in no match there.
    Server* ServerOf(const Player& player) {
        for (Server& server : servers)
            if (server.Match && server.Match->Joined.contains(player.Id)) return &server;
        return nullptr;
    }
    /// All are there and do what they should. Whoever has asked for a match must get one, or an answer.
    void ExpectThatNobodyWaitsForEver() {
        for (Server& server : servers) {
            server.SilentUntil = std::min(server.SilentUntil, Now());
            Step(server);
        }
        for (Player& player : players) {
            if (!player.Client) LogIn(player);
            if (!player.LocalToken.empty()) ReportLocalMatch(player);
        }
        std::set<int64_t> ready;
        const auto isWaiting = [](const Player& player) { return player.IsWaiting; };
        const auto isBusy = [](const Server& server) { return server.Now != Server::State::Free; };
        for (int round = 0; round < 60; ++round) {
            if (std::ranges::none_of(players, isWaiting) && std::ranges::none_of(servers, isBusy)) return;
            // Squads wait for each of their members.
            for (Player& player : players)
                if (!ServerOf(player) && ready.insert(player.Id).second && !player.IsWaiting)
                    Ask(player, GameMode::Coop);
            PassAndSettle(4);
        }
        ADD_FAILURE() << "somebody still waits after twenty minutes";
    }
    void Run(unsigned seed) {
        SCOPED_TRACE(seed);
        Begin(seed);
        for (int act = 0; act < 100 && !HasFailure(); ++act) {
            ActAtRandom();
            Settle();
            PassAndSettle(Lot(4));
        }
        ExpectThatNobodyWaitsForEver();
        for (const Player& player : players)
            EXPECT_EQ(size_t(Lobby().Accounts().Get(player.Id).TotalMatches), booked[player.Id].size())
                << "booked twice";
        for (Player& player : players) Leave(player);
        constexpr double day = 24 * 60 * 60;
        for (int time = 0; time < 3; ++time) Pass(day);
        EXPECT_TRUE(Lobby().Accounts().OpenMatches().empty());
        players.clear();
        servers.clear();
    }
    void Run(unsigned firstSeed, int seeds) {
        for (unsigned seed = firstSeed; seed < firstSeed + unsigned(seeds) && !HasFailure(); ++seed) Run(seed);
        for (const char* deed : {"result", "result for one who has gone on", "local result", "reconnect",
                                 "killed lobby", "READYFORGROUP", "RETRY", "CANCELLED", "FAILURE"})
            EXPECT_GT(deeds[deed], seeds / 10) << deed;
    }
};
struct LongMatchChaosTest : MatchChaosTest {};

TEST_F(MatchChaosTest, WhateverPlayersAndServersDoEachGetsHisMatchAndItsResultOnce) { Run(7, 3); }
TEST_F(LongMatchChaosTest, TheSameOverManySeeds) { Run(100, 100); }

}  // namespace
}  // namespace Vornholt::Dev
