/*
 * Drives the lobby and the far ends of its connections from the test's own thread, over TCP on the
 * local machine. A test sends through a Peer and then waits; meanwhile StepUntil moves both the
 * lobby and the link, and arriving messages go into the Peer's queue, from which Next takes them.
 * The fixture holds the engine's clocks still, so a test moves the lobby's time with Pass, while
 * the limit on waiting runs on real time.
 */
#include "dev/devlobby/lobby_fixture.h"

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "net/link/network_connection.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/social.h"

namespace Vornholt::Dev {

using Engine::Clock;

Peer::Peer(DevLobby& lobby, Net::LinkProtocol protocol, int32_t port)
    : lobby_(lobby), link_(std::make_shared<Net::GenericClient>(std::make_shared<Net::NetworkConnection>(protocol))) {
    // Set before Connect so that no message can come too early for it. The action captures this,
    // so a Peer must stay at the address where it was built.
    link_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
        [this](const auto& event) { received_.push_back(event.Message); });
    link_->Connect("127.0.0.1", port);
    StepUntil([&] { return link_->ConnectionState() == Net::ClientConnectionState::Connected; }, "the connection");
}

// Checks done before the first step, so a condition that already holds costs no step. The twenty
// seconds come from the standard steady clock, because the engine's stands still during a test and
// the wait would have no end.
void Peer::StepUntil(const std::function<bool()>& done, const std::string& what) {
    using namespace std::chrono_literals;
    for (const auto end = std::chrono::steady_clock::now() + 20s; !done(); std::this_thread::sleep_for(100us)) {
        if (std::chrono::steady_clock::now() > end) throw std::runtime_error("Waited in vain for " + what);
        lobby_.Step();
        link_->ProcessEvents();
    }
}

std::shared_ptr<const Net::Message> Peer::Next(Net::MessageType expected) {
    StepUntil([&] { return !received_.empty(); }, expected ? Net::ShortName(expected) : "a message");
    auto message = std::move(received_.front());
    // The message leaves the queue before its class is checked, so a test that catches the
    // exception goes on with the one after it.
    received_.pop_front();
    if (expected && Net::TypeOf(*message) != expected)
        throw std::runtime_error("Expected " + Net::ShortName(expected) + ", got " + message->ToString());
    return message;
}

void Peer::WaitUntilClosed() {
    StepUntil([&] { return link_->ConnectionState() == Net::ClientConnectionState::Closed; }, "the end");
}

ScriptedClient::ScriptedClient(DevLobby& lobby)
    : Peer(lobby, Net::ProtocolOf<ToClient::BaseMessage, FromClient::BaseMessage>, lobby.AgentPort()) {
    // A connection that has never said anything would be closed soon.
    ExpectNothing();
}

ToClient::RequestLoginResponse ScriptedClient::TryLogin(const std::string& token) {
    FromClient::RequestLogin request;
    request.AuthenticationMethod = Common::AuthenticationMethod::Guest;
    request.GuestToken = token;
    Send(request);
    return Expect<ToClient::RequestLoginResponse>();
}

ScriptedClient& ScriptedClient::LogIn(const std::string& token) {
    // The lobby may not have heard yet that an earlier connection of the account has closed.
    auto response = TryLogin(token);
    // Each try steps the lobby until it answers, which lets it notice the closed connection. After
    // 1001 refusals the last response is used as it is, and value() throws if it holds no token.
    for (int tries = 0; tries < 1000 && response.Result != Common::LoginRequestResult::Success; ++tries)
        response = TryLogin(token);
    AccountId = response.AccountId;
    Token = response.GuestToken.value();
    Send(FromClient::AccountInformationAcknowledged());
    Expect<ToClient::PlayerSocialData>();
    return *this;
}

void ScriptedClient::ExpectNothing() {
    // Twice: what becomes due in a step goes out after the answers of that step.
    for (int round = 0; round < 2; ++round) {
        Send(FromClient::Alive());
        Expect<ToClient::AliveResponse>();
    }
}

void ScriptedClient::RequestMatch(Common::GameMode mode, const std::string& tankId) {
    FromClient::RequestMatch request(tankId, Common::Team::Team01);
    request.SelectedGameMode = mode;
    Send(request);
}

ToClient::MatchMakeResponse ScriptedClient::ExpectStatus(std::initializer_list<Status> statuses) {
    ToClient::MatchMakeResponse response;
    // A wrong status is recorded as a failure and the loop goes on, while a message of another
    // class throws.
    for (const Status status : statuses) {
        response = Expect<ToClient::MatchMakeResponse>();
        EXPECT_EQ(Engine::NameOf(response.Status), Engine::NameOf(status));
    }
    return response;
}

FromServer::PlayerResult ScriptedClient::BeginLocalMatch(const std::string& tankId) {
    RequestMatch(Common::GameMode::Solo, tankId);
    ExpectStatus({Status::INPROGRESS, Status::FOUND, Status::START});
    Expect<ToClient::LocalBeginMatch>();
    return {.PlayerToken = ExpectStatus({Status::SUCCESS}).OneTimeToken, .PlayerState = Common::MatchPlayerState::Won};
}

void ScriptedClient::Report(const FromServer::PlayerResult& result, double seconds) {
    FromServer::MatchResult match;
    // Only the times in the report differ; the lobby's clocks stay where they are unless the test
    // also calls Pass.
    match.EndUtc = match.BeginUtc.AddSeconds(seconds);
    match.PlayerResults = {result};
    Send(FromClient::LocalMatchResult(Share(match)));
}

ToClient::MatchFinished ScriptedClient::ExpectFinished(bool withLevelUp) {
    Expect<ToClient::UserTanks>();
    Expect<ToClient::UserAcquisitionClientData>();
    Expect<ToClient::RewardStatus>();
    // The flag must be right in both directions: a level-up that was not announced makes the next
    // line throw, and one announced in vain throws here.
    if (withLevelUp) Expect<ToClient::ProfileLevelUp>();
    return Expect<ToClient::MatchFinished>();
}

ScriptedGameServer::ScriptedGameServer(DevLobby& lobby, int32_t playerPort, const std::string& address)
    : Peer(lobby, Net::ProtocolOf<ToServer::BaseMessage, FromServer::BaseMessage>, lobby.CorePort()) {
    FromServer::RegisterGameServer registration;
    registration.IPAddress = address;
    registration.Port = playerPort;
    Send(registration);
}

void ScriptedGameServer::ExpectNothing() {
    for (int round = 0; round < 2; ++round) {
        Send(FromServer::Alive());
        Expect<ToServer::AliveResponse>();
    }
}

void ScriptedGameServer::Report(const ToServer::BeginMatch& match) {
    using enum Common::MatchPlayerState;
    FromServer::MatchResult result;
    for (const auto& entry : match.Players) {
        result.PlayerResults.push_back({.PlayerToken = entry.OneTimeToken,
                                        .PlayerState = entry.TeamId == Common::Team::Team01 ? Won : Lost,
                                        .GainedBattlePoints = 100});
    }
    Send(result);
    // This must be the very next message, so the test has to read what came earlier before it
    // reports.
    Expect<ToServer::ResetMatch>();
}

DevLobbyTest::DevLobbyTest() {
    Clock::SetSteady(1000);
    Clock::SetUtc(Engine::DateTime::FromDate(2024, 3, 9, 12));  // a Saturday
    // Port 0 lets the system pick free ports, so peers ask the lobby for the real ones.
    settings_.AgentPort = settings_.CorePort = 0;
    settings_.MatchDelaySec = 0;
    settings_.FreeTanks = "all";
    settings_.ShortMatches = true;
    std::filesystem::create_directories(folder_);
    settings_.DataFile = folder_ + "/lobby.db";
    Restart();
}

DevLobbyTest::~DevLobbyTest() {
    // The lobby goes first, so that it has let go of its data file when the folder is removed. The
    // clocks are static and would otherwise carry this test's time beyond it.
    lobby_.reset();
    std::filesystem::remove_all(folder_);
    Clock::SetSteady({});
    Clock::SetUtc({});
}

// The new lobby opens the same data file and so finds what the old one stored. Peers from before
// were connected to the old one, and the new one may listen on other ports.
void DevLobbyTest::Restart() {
    lobby_.reset();
    lobby_.emplace(settings_);
}

void DevLobbyTest::CopyDataFile(const std::string& copy) const {
    // The write-ahead log of SQLite can hold commits that are not yet in the main file, so both
    // are copied. If either is missing, copy_file throws.
    for (const char* file : {"", "-wal"})
        std::filesystem::copy_file(settings_.DataFile + file, copy + file,
                                   std::filesystem::copy_options::overwrite_existing);
}

Account DevLobbyTest::AfterAKill(int64_t accountId) const {
    const std::string copy = folder_ + "/copy.db";
    CopyDataFile(copy);
    return AccountStore(copy).Get(accountId);
}

// Moves both clocks in one jump and then steps once. Pass(60) at the start of a test takes the
// steady clock from 1000 to 1060 and the UTC time from 12:00 to 12:01.
void DevLobbyTest::Pass(double seconds) {
    Clock::SetSteady(Clock::Steady() + seconds);
    Clock::SetUtc(Clock::UtcNow().AddSeconds(seconds));
    lobby_->Step();
}

}  // namespace Vornholt::Dev
