/*
 * Carries a match from the loading of its scene to the return to the lobby. `OnWake` loads the map
 * if it is not there yet, and `OnStart` begins a routine that waits for it, builds transport,
 * generic client and `ClientMapService`, and connects. From then on the fixed step hands over
 * received messages before it ticks the service, and the frame hooks draw. A failed connection is
 * retried within limits of time and number, after which the lobby is loaded. The service is null
 * until the routine has made it, so the hooks test for it.
 */
#include "game/client/client_map_main.h"

#include "client/context/audio_controller.h"
#include "client/context/auto_quality_settings.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/require.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "game/client/client_behaviour.h"
#include "game/client/client_map_service.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/scene/map_main.h"
#include "game/core/scene/match_side.h"
#include "game/server/server_context.h"
#include "net/link/datagram_connection.h"
#include "net/link/datagram_worker.h"
#include "net/link/generic_client.h"
#include "net/link/intern_connection.h"
#include "net/link/network_connection.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/match_making.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/server_to_client/base_message.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::Game::Client {

using Engine::Scenes;
using Net::DatagramWorker;

namespace {

static_assert(Engine::Registered<ClientMapMain>);
const Logger matchLog = Logger::Get("ClientMapMain");

// An exception ends only the step it was thrown in and is logged, so the rest of the loop still
// runs. What does not derive from `std::exception` passes through.
void Attempt(std::string_view failureText, const auto& step) {
    try {
        step();
    } catch (const std::exception& failure) {
        matchLog.Error(failureText, failure);
    }
}

/// The server of a local match plays with the client's content, which bundles may have updated.
void PrepareLocalServer() {
    const ClientContext& client = ClientContext::Current();
    Server::ServerContext& server = Server::ServerContext::Current();
    // Set before the early return below, because it must hold even when both sides already share
    // their resources.
    server.LocalServer = true;
    if (server.SharedResources() == client.SharedResources()) return;
    server.SharedResourceBundle = client.SharedResourceBundle();
    server.SetSharedResources(client.SharedResources());
}

/// Tells map scenes what they ask of the client.
void InstallMatchSide() {
    // These are callables and not stored references, so they find the current context or match
    // client at each use, and neither has to exist when they are installed.
    Core::MatchSide::Client = {[]() -> Core::IResourceLoader& { return ClientContext::Current().ResourceManager(); },
                               []() -> Core::IMapService& { return ClientBehaviour::ClientMapService(); }};
    Core::MatchSide::RunLocal = [] { return ClientContext::Current().RunLocal(); };
    Core::MatchSide::PrepareLocalServer = PrepareLocalServer;
}
// The comma expression runs the installation during the initialisation of this constant, so nobody
// has to call it; `true` only gives the constant a value.
const bool installed = (InstallMatchSide(), true);

/// The lobby need not know the port of a server in this process.
int32_t PortOf(const FromLobby::MatchMakeResponse& answer) {
    // Only a zero port of a local match is replaced: a local answer with 7000 keeps 7000, and a
    // remote answer with 0 stays at 0.
    return answer.RunLocal && answer.Port == 0 ? Server::ServerContext::Current().GameServerPort : answer.Port;
}

/// A game server beside the lobby is found in the same way as the lobby.
std::string HostOf(const FromLobby::MatchMakeResponse& answer) {
    // An absent address and an empty one are treated alike.
    const std::string host = answer.IPAddress.value_or("");
    return host.empty() ? ClientContext::Current().LobbyAgentHost : host;
}

// A local match outranks the wish for datagrams. The timeout is set on the network connection
// alone; the other two transports do not get it here.
std::shared_ptr<Net::Connection> MakeConnection(bool isLocal, bool usesDatagrams, int32_t connectTimeoutMs) {
    // All three transports are given the same protocol, with the messages from the server first
    // and those to it second.
    constexpr Net::LinkProtocol protocol = Net::ProtocolOf<FromServer::BaseMessage, ToServer::BaseMessage>;
    if (isLocal) return std::make_shared<Net::InternConnection>(protocol);
    if (usesDatagrams) return std::make_shared<Net::DatagramConnection>(protocol);
    const auto connection = std::make_shared<Net::NetworkConnection>(protocol);
    connection->ConnectTimeout = connectTimeoutMs;
    return connection;
}

}  // namespace

// Constructor and destructor are defined here because the header only declares `ClientMapService`,
// and a `unique_ptr` needs the complete type to delete it.
ClientMapMain::ClientMapMain() = default;
ClientMapMain::~ClientMapMain() = default;

ClientMapService* ClientMapMain::FindService() {
    const ClientMapMain* main = Find();
    return main ? main->ClientMapService() : nullptr;
}

// Relies on the order of `ServerMapState`: every phase that is declared after `InMatch` counts as
// over.
bool ClientMapMain::IsMatchOver() const { return ClientContext::Current().Phase > Common::ServerMapState::InMatch; }
// This figure and the next three belong to the connection, so they can be asked for only once the
// start routine has created `gameClient_`.
int32_t ClientMapMain::LastEventQueueSize() const { return Engine::Require(gameClient_).LastEventQueueSize(); }
int64_t ClientMapMain::GameClientBytesReceived() const { return Engine::Require(gameClient_).BytesReceived(); }
int64_t ClientMapMain::GameClientBytesSent() const { return Engine::Require(gameClient_).BytesSent(); }
int32_t ClientMapMain::GameClientPendingMessages() const { return Engine::Require(gameClient_).PendingMessageToSend(); }

// --- Beginning and end

void ClientMapMain::OnWake() {
    matchLog.Info(Engine::Format("We are in RuntimeStartMode: {0}.", Core::CommonContext::RuntimeStartMode));
    Scenes::ReleaseUnusedAssets();
    ClientMain::OnWake();

    const ClientContext& context = ClientContext::Current();
    // Loaded additively, so that the scene with this component stays. The call does not wait; the
    // start routine does.
    if (!SceneObject::Find("_Main")) Scenes::LoadAsync(context.MapSceneName(), Engine::LoadMode::Additive);
    const Ref<SceneObject>& music = context.ClientConfigurationFixed->AudioObjectTemplates.MapAudio;
    if (EnableMusic() && music) Engine::Instantiate(*music);
    // A server in the same process may have its own map scene loaded. Its event system is switched
    // off for the client's sake; only the roots are searched, not their children.
    if (const Engine::Scene* server = Scenes::Find("ServerMap")) {
        for (SceneObject* root : server->Roots()) {
            if (root->Name() == "EventSystem") root->SetActive(false);
        }
    }
}

void ClientMapMain::OnStart() {
    matchLog.Info("starting the match");
    ClientMain::OnStart();
    Engine::Loop::SetTargetFrameRate(ClientContext::Current().TargetFps());
    AutoQualitySettings::AdjustQualityLevelIfNecessary();
    StartRoutine(StartClientMapService());
}

Engine::Routine ClientMapMain::StartClientMapService() {
    // `MapMain::Current()` is read further down, so the map scene, which loads in the background,
    // must have brought its main object first.
    co_await Engine::Until([] { return SceneObject::Find("_Main") != nullptr; });

    const ClientContext& context = ClientContext::Current();
    const auto& answer = context.DataContext.MatchMakeResponse;
    // Stays false for a local match even if the answer asks for UDP, and then the loop leaves the
    // datagram worker alone.
    usesDatagrams_ = answer && answer->UseUdp && !answer->RunLocal;
    const int32_t timeoutMs = context.ClientConfigurationFixed->GameServerTimeoutMilliSec;
    gameClient_ = std::make_shared<Net::GenericClient>(MakeConnection(context.RunLocal(), usesDatagrams_, timeoutMs));
    gameClient_->SetTimeout(timeoutMs);
    // The silence is counted from here, so the time of the first attempt to connect already uses
    // up the timeout.
    unreachedSince_ = Engine::Clock::Steady();

    service_ = std::make_unique<Client::ClientMapService>(Core::MapMain::Current(), gameClient_);
    // The handlers are added before `Start`, so that a connection that fails at once is not
    // missed.
    service_->OnConnectionLost.Add(this, &ClientMapMain::OnConnectionLost);
    service_->OnConnectionFailure.Add(this, &ClientMapMain::OnConnectionFailure);
    service_->OnMapFinished.Add(this, &ClientMapMain::OnMapFinished);
    // Being reached ends the silence but leaves the number of attempts as it is, so retries are
    // counted over the life of this component.
    serverReached_ = service_->OnReconnectFinished.Subscribe([this](auto&) { unreachedSince_.reset(); });
    // Without an answer from the match making, the service exists and is driven by the loop, but
    // it does not connect.
    if (!answer) co_return matchLog.Warn("there is no match to connect to");
    matchLog.Info("start client map service");
    service_->Start(HostOf(*answer), PortOf(*answer), context.DataContext.FullUsername(),
                    answer->OneTimeToken.value_or(""));
}

void ClientMapMain::OnMapFinished() {
    matchLog.Debug("map finished reload lobby");
    LoadLobbyScene();
}

void ClientMapMain::LoadLobbyScene() { Scenes::LoadAsync("LobbyLoader"); }

void ClientMapMain::OnDestroy() {
    matchLog.Info("stopping the client map service");
    // The scene can end while the routine still waits for the map, and then there is no service to
    // stop.
    if (service_) service_->Stop();
    ClientMain::OnDestroy();
}

// --- The loop

void ClientMapMain::OnFixedStep() {
    if (!service_) return;
    Attempt("exception while processing game client events", [this] {
        // Units hear of the new step before any of its messages are handled.
        service_->BeginFixedStep();
        // The worker goes first, so that what it takes in can reach `gameClient_` in this step and
        // not one later.
        if (usesDatagrams_) DatagramWorker::Instance().ProcessEvents();
        gameClient_->ProcessEvents();
    });
    // A separate attempt, so a failed message does not cost the match its tick. Once the match is
    // over, messages are still processed but the simulation stands still.
    if (!IsMatchOver()) Attempt("exception while tick events", [this] { service_->Tick(); });
    if (!usesDatagrams_) return;
    // Sending comes last, so that answers and commands from this step can leave with it.
    Attempt("exception while processing game client send events",
            [] { DatagramWorker::Instance().ProcessSendEvents(); });
}

void ClientMapMain::OnFrame() {
    if (service_ && !IsMatchOver()) service_->RenderUpdate(Engine::Time::FrameTime());
    // The worker also runs between fixed steps, which shortens the wait of datagrams when frames
    // come faster; the events of `gameClient_` are still processed in the fixed step.
    if (!usesDatagrams_) return;
    Attempt("exception while processing datagram worker events", [] {
        DatagramWorker::Instance().ProcessEvents();
        DatagramWorker::Instance().ProcessSendEvents();
    });
}

void ClientMapMain::OnLateFrame() {
    if (service_ && !IsMatchOver()) service_->RenderLateUpdate(Engine::Time::StepLength());
}

void ClientMapMain::OnLowMemory() {
    ClientMain::OnLowMemory();
    if (service_) service_->OnLowMemory();
}

// --- When the connection fails

void ClientMapMain::OnConnectionFailure() {
    Attempt("exception in on connection failure", [this] { RetryOrGiveUp(); });
}

void ClientMapMain::RetryOrGiveUp() {
    if (IsMatchOver()) return;  // the summary leads back
    const ClientContext& context = ClientContext::Current();
    const auto& answer = context.DataContext.MatchMakeResponse;
    const ClientConfiguration& rules = *context.ClientConfigurationFixed;
    // Set only if no silence is running, so that repeated failures add up to one span of time and
    // do not each begin a new one.
    if (!unreachedSince_) unreachedSince_ = Engine::Clock::Steady();
    // The clock counts in seconds and the limit is in milliseconds: 12.5 s of silence become
    // 12500.
    const double silentMs = (Engine::Clock::Steady() - *unreachedSince_) * 1000;
    // A timeout of -1 sets no limit of time, but the number of retries still holds. With 10000, a
    // failure after 8 s may be retried and one after 10 s may not.
    const bool isPatient = rules.GameServerTimeoutMilliSec == -1 || silentMs < rules.GameServerTimeoutMilliSec;
    if (answer && isPatient && gameServerConnectionAttempts_ < rules.GameServerConnectionRetryCount) {
        // Counted before connecting, so an attempt that throws is used up as well.
        ++gameServerConnectionAttempts_;
        service_->RetryGameServerConnection(HostOf(*answer), PortOf(*answer));
    } else {
        matchLog.Warn("game server connection failure, reload lobby");
        LoadLobbyScene();
    }
}

void ClientMapMain::OnConnectionLost() {
    namespace StaticStringResource = NLS::StaticStringResource;
    // A lost connection waits for the player, unlike a failed one, which is retried at once. The
    // callback holds no pointer to this component, so it does not matter whether the component
    // still exists when the player answers.
    UI::GenericPopUp::Current().OpenText(StaticStringResource::PopUpConnectingLostHeader(),
                                         StaticStringResource::PopUpConnectingLostText(), UI::PositiveButton::OK,
                                         UI::NegativeButton::None, [](bool) { ReconnectConnections(); });
}

}  // namespace Vornholt::Game::Client
