#include "support/match/match_harness.h"

#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/render/quality.h"
#include "game/core/loading/common_context.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "net/link/generic_client.h"
#include "net/link/intern_connection.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "server/match/server_map_main.h"

namespace Vornholt::Game::Server {

using Common::ServerMapState;

ScriptedClient::ScriptedClient(MatchHarness& match, std::string token) : Token(std::move(token)), match_(match) {}
ScriptedClient::~ScriptedClient() = default;

void ScriptedClient::Connect() {
    connection_ = std::make_shared<Net::GenericClient>(
        std::make_shared<Net::InternConnection>(Net::ProtocolOf<ToClient::BaseMessage, FromClient::BaseMessage>));
    connection_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
        [this](const auto& event) { Messages.push_back(event.Message); });
    connection_->Connect("localhost", ServerMapMain::Current().Endpoint()->LocalEndPoint().Port);
    match_.Step();
}

void ScriptedClient::Login(bool asSpectator) {
    Connect();
    FromClient::Login login;
    login.playerName = "Client of " + Token;
    login.OneTimeToken = Token;
    login.Spectator = asSpectator;
    Send(login);
    match_.Step();
}

void ScriptedClient::Disconnect() { connection_ = nullptr; }

bool ScriptedClient::IsConnected() const {
    return connection_ && connection_->ConnectionState() == Net::ClientConnectionState::Connected;
}

void ScriptedClient::SendShared(std::shared_ptr<const FromClient::BaseMessage> message) {
    if (connection_) connection_->Send(std::move(message));
}

ServerMapPlayer& ScriptedClient::Player() const {
    for (ServerMapPlayer* player : match_.Service().ConnectedPlayers()) {
        if (player->OneTimeToken == Token) return *player;
    }
    throw std::runtime_error("No player of the match has the token " + Token);
}

int32_t ScriptedClient::TankId() const { return Tank().InstanceId(); }

MatchHarness::MatchHarness(int32_t seed) {
    logSubscription_ =
        Engine::EngineLog::Subscribe([this](const std::string& text, const std::string& trace, auto type) {
            if (type != Engine::EngineLogType::Log) OnLog(text + trace, type != Engine::EngineLogType::Warning);
        });
    Net::InternConnection::ThroughCodec = true;
    Engine::Loop::Reset();
    Engine::SetLogLevel(Engine::LogLevel::Info);
    Engine::Quality::SetLevel(static_cast<int>(Core::CommonStatics::Server));
    Engine::Random::Game().SetSeed(seed);
    Core::CommonContext::RuntimeStartMode = Core::EditorAppMode::Server;

    ServerContext::Reset();
    ServerContext& context = ServerContext::Current();
    context.LocalServer = true;
    Configuration = *context.ServerConfigurationFixed;
    Configuration.AfkTimeout = Configuration.AfkTimeoutWarning = 1'000'000;
    context.ServerConfigurationFixed = &Configuration;

    Setup.GameMode = Common::GameMode::NormalPvp;
    Setup.PlayMode = Common::GamePlayMode::Skirmish;
    Setup.TeamSize = 4;
    Setup.ComponentTankLevelRequirements = {0, 0, 0, 0};
}

MatchHarness::~MatchHarness() {
    Engine::Loop::Reset();
    ServerContext::Reset();
    logSubscription_ = nullptr;
    for (const auto& [text, came] : expectedErrors_) EXPECT_TRUE(came) << "No error said: " << text;
}

void MatchHarness::KeepOnlyMapObjects(std::function<bool(const Core::MapObjectSpecification&)> keep) {
    OnMapLoaded = [keep] {
        for (auto* spawner : SceneObject::FindComponents<Core::SceneMapObjectSpawner>()) {
            if (!keep || !keep(*spawner->ObjectSpec)) Engine::DestroyNow(spawner);
        }
    };
}

MatchHarness::Entry& MatchHarness::AddBot(Common::Team team, const std::string& tankId, Common::BotMode mode) {
    Entry& entry = Setup.Players.emplace_back();
    entry.OneTimeToken = "token" + std::to_string(Setup.Players.size());
    entry.Name = "Player" + std::to_string(Setup.Players.size());
    entry.TeamId = team;
    entry.TankId = tankId;
    entry.SkillLevels = {0, 0, 0, 0};
    entry.ProfileLevel = 30;  // beyond the help that beginners get
    entry.BotLevel = mode;
    return entry;
}

ScriptedClient& MatchHarness::AddPlayer(Common::Team team, const std::string& tankId) {
    Entry& entry = AddBot(team, tankId);
    entry.AccountId = std::ssize(Setup.Players);
    return *players_.emplace_back(&AddClient(*entry.OneTimeToken));
}

ScriptedClient& MatchHarness::AddClient(std::string token) { return clients_.emplace_back(*this, std::move(token)); }

void MatchHarness::Start() {
    ServerContext& context = ServerContext::Current();
    context.SetMatch(std::make_shared<FromLobbyCore::BeginMatch>(Setup));
    Engine::Scenes::Load(context.MapSceneName);
    Step();
    if (OnMapLoaded) OnMapLoaded();
    Step();
    if (!ServerMapMain::Current().MapService()) throw std::runtime_error("The match has not started.");
}

void MatchHarness::Prepare() {
    Start();
    for (ScriptedClient* player : players_) player->Login();
    if (!RunUntil([&] { return Service().GameState() != ServerMapState::WaitingForPlayers; }, 1) ||
        Service().GameState() != ServerMapState::PreparationPhase) {
        throw std::runtime_error("The preparation phase has not begun. A match needs at least one `AddPlayer`.");
    }
}

void MatchHarness::Play() {
    Prepare();
    Service().StartMatch();
    Step();
}

void MatchHarness::Step(int steps) {
    for (int step = 0; step < steps; ++step) {
        Engine::Loop::Frame(Engine::Time::StepLength());
        for (ScriptedClient& client : clients_) {
            if (client.connection_) client.connection_->ProcessEvents();
        }
        if (AfterStep) AfterStep();
    }
}

void MatchHarness::Run(double seconds) { Step(static_cast<int>(std::lround(seconds / Engine::Time::StepLength()))); }

bool MatchHarness::RunUntil(const std::function<bool()>& condition, double seconds) {
    for (double left = seconds; !condition(); left -= Engine::Time::StepLength()) {
        if (left <= 0) return false;
        Step();
    }
    return true;
}

ServerTank& MatchHarness::Tank(size_t index) const {
    for (const ServerMapPlayer* player : Service().ConnectedPlayers()) {
        if (player->OneTimeToken == Service().BeginMatch().Players.at(index).OneTimeToken) return *player->Tank;
    }
    throw std::runtime_error("The player has no tank yet.");
}

std::shared_ptr<ServerMapObject> MatchHarness::Spawn(const std::string& specificationId, Common::Team team,
                                                     const Vector3& position) {
    return Service().CreateObject(nullptr, specificationId, specificationId, position, {}, team);
}

void MatchHarness::ExpectError(std::string text) {
    const std::lock_guard lock(logMutex_);
    expectedErrors_.emplace(std::move(text), false);
}

std::vector<std::string> MatchHarness::Warnings() const {
    const std::lock_guard lock(logMutex_);
    return warnings_;
}

void MatchHarness::OnLog(const std::string& text, bool isError) {
    constexpr int mostErrorsShown = 3;  // one that comes in every tick would bury the rest
    const std::lock_guard lock(logMutex_);
    if (!isError) return warnings_.push_back(text);
    for (auto& [expected, came] : expectedErrors_) {
        if (text.find(expected) == std::string::npos) continue;
        came = true;
        return;
    }
    if (++errors_ <= mostErrorsShown) ADD_FAILURE() << "Logged: " << text;
}

}  // namespace Vornholt::Game::Server
