/*
 * Keeps the client's side of one match: the connection, the login, the estimate of the server's
 * tick and the dispatch of messages. The constructor registers the handlers before `Start`
 * connects. An established connection sends the login, its result sets team, mode and tick and
 * begins the time sync, and `ReconnectFinished` completes it. After that each fixed step begins
 * the units' step, takes messages and ticks, while frames show the units between two steps. Phase,
 * phase time and the player's team are also written to `ClientContext`, where other parts of the
 * client read them.
 */
#include "game/client/client_map_service.h"

#include <algorithm>
#include <cmath>

#include "client/context/client_configuration.h"
#include "client/context/client_configuration_match.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/render/quality.h"
#include "game/client/match_flow.h"
#include "game/client/objects/client_tank.h"
#include "game/core/loading/cached_resource_loader.h"
#include "net/link/generic_client.h"
#include "protocol/lobby/rewards.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Client {

using Common::ServerMapState;
using Engine::Format;
using Engine::Time;

namespace {

const Logger mapLog = Logger::Get("ClientMapService");

// Without an action of their own, these types would go to the default action, `ForwardToInstance`.
template <class... Messages>
void Ignore(Net::ActionSwitch<FromServer::BaseMessage>& actions) {
    (actions.SetAction<Messages>([](const Messages&) {}), ...);
}

}  // namespace

// `flow_` receives a reference to this object while it is still being built, and it must exist
// before `HandleMessages` binds handlers to it.
ClientMapService::ClientMapService(Core::IMap& map, std::shared_ptr<Net::GenericClient> gameClient)
    : map_(map),
      gameClient_(std::move(gameClient)),
      pool_(std::make_unique<Core::WorldObjectPoolManager>(SceneObject::Create("ClientPool"))),
      createdAt_(Time::GameTime()),
      flow_(std::make_unique<MatchFlow>(*this)) {
    // The lowest quality level starts with the limit that `OnLowMemory` would otherwise set later.
    if (Engine::Quality::Level() == int(Core::CommonStatics::ClientFastest)) pool_->MaxPoolElements = 1;

    ClientContext& context = ClientContext::Current();
    // Loaded before any message can arrive, because handlers read their display settings from it
    // through the context.
    context.ClientConfigurationMatch = Engine::Resources::Load<ClientConfigurationMatch>("ClientConfigurationMatch");
    if (!context.ClientConfigurationMatch) throw Engine::NullReferenceError("no fixed client MATCH settings found");
    // The last match has left its own.
    context.Phase = ServerMapState::InitPhase;
    context.PlayerTeam = playerTeam_;

    HandleConnectionEvents();
    HandleMessages();
}

// `ClientMapMain::OnDestroy` has usually called `Stop` already, so `Stop` must bear being called
// twice.
ClientMapService::~ClientMapService() { Stop(); }

// --- The connection

void ClientMapService::Start(const std::string& host, int32_t port, const std::string& userName,
                             const std::string& oneTimeToken) {
    mapLog.Info(Format("connecting to game server {0}:{1} as {2}", host, port, userName));
    userName_ = userName;
    // Cuts line breaks from the end only: "abc\r\n" becomes "abc". For a token that is empty or
    // has nothing but line breaks the search gives `npos`, which plus 1 wraps to 0 and so leaves
    // an empty string.
    userToken_ = oneTimeToken.substr(0, oneTimeToken.find_last_not_of("\r\n") + 1);
    // No measurement is due while there is no connection; `OnConnectionEstablished` schedules one.
    ticks_.Schedule(std::nullopt);
    gameClient_->Connect(host, port);
    ClientContext::Current().DataContext.ResetControlPointData();
}

// Name and token stay as `Start` left them, so a retry that succeeds logs in with the same ones.
void ClientMapService::RetryGameServerConnection(const std::string& host, int32_t port) {
    mapLog.Info(Format("retrying to connect to game server: {0}:{1}", host, port));
    gameClient_->Connect(host, port);
}

void ClientMapService::Stop() {
    Scripts.End();
    // Cleared before closing, so that an event caused by `Close` no longer reaches handlers that
    // hold `this`.
    gameClient_->EventActions.Clear();
    gameClient_->Close();
}

void ClientMapService::Send(std::shared_ptr<const ToServer::BaseMessage> message) {
    gameClient_->Send(std::move(message));
}

float ClientMapService::NetworkPing() const { return gameClient_->PingMs(); }

void ClientMapService::HandleConnectionEvents() {
    auto& events = gameClient_->EventActions;
    events.SetAction<Net::ConnectionEstablishedEventArgs>([this](const auto&) { OnConnectionEstablished(); });
    // A connection that could not be made and one that broke with an exception both raise
    // `OnConnectionFailure`, which `ClientMapMain` answers with a retry. A lost one raises
    // `OnConnectionLost`, which opens a pop-up.
    events.SetAction<Net::ConnectionFailedEventArgs>([this](const auto& event) {
        mapLog.Error("connection to game server failed: " + Net::FullTextOf(event.Exception));
        OnConnectionFailure.RaiseGuarded();
    });
    events.SetAction<Net::ConnectionExceptionEventArgs>([this](const auto& event) {
        mapLog.Error("game server connection exception: " + Net::FullTextOf(event.Exception));
        OnConnectionFailure.RaiseGuarded();
    });
    events.SetAction<Net::ConnectionLostEventArgs>([this](const auto& event) {
        const std::string text = "connection to game server lost: " + Net::FullTextOf(event.Exception);
        // Returning here also skips `OnConnectionLost`, so the player is not asked to reconnect to
        // a match that is over.
        if (!flow_->NeedsServer()) return mapLog.Info(text);  // a server leaves when its match is over
        mapLog.Error(text);
        OnConnectionLost.RaiseGuarded();
    });
    // The cast is not checked at run time. It relies on the connection having been made with a
    // protocol whose incoming messages derive from this base.
    events.SetAction<Net::MessageReceivedEventArgs>(
        [this](const auto& event) { Receive(static_cast<const FromServer::BaseMessage&>(*event.Message)); });
}

void ClientMapService::OnConnectionEstablished() {
    mapLog.Info("connection to game server established, sending login of " + userName_);
    auto login = std::make_shared<ToServer::Login>();
    login->playerName = userName_;
    login->OneTimeToken = userToken_;
    login->Spectator = Configuration().Spectator;
    Send(std::move(login));
    // Due from now on, so a tick that comes before the login result already asks for the time.
    ticks_.Schedule(Time::FixedTime());
}

// --- Messages

void ClientMapService::Receive(const FromServer::BaseMessage& message) {
    try {
        // The action runs before the subscribers, so they see the state that the message has
        // changed. If the action throws, the subscribers do not get this message, but the next one
        // is processed as usual.
        messageActions_.ProcessEvent(message);
        messageEvents_.Raise(message);
    } catch (const std::exception& failure) {
        mapLog.Error("error while processing game server message " + Engine::FullName(typeid(message)), failure);
    }
}

void ClientMapService::HandleMessages() {
    using namespace FromServer;
    auto& on = messageActions_;
    on.SetAction<LoginResult>(std::bind_front(&ClientMapService::OnLoginResult, this));
    on.SetAction<ReconnectFinished>([this](const auto&) { OnLoginFinished(); });
    on.SetAction<TimeSyncResponse>(std::bind_front(&ClientMapService::OnTimeSyncResponse, this));
    on.SetAction<SyncGameTime>(
        [](const auto& time) { ClientContext::Current().CurrentPhaseTimeSec = time.PhaseTimeSec; });
    on.SetAction<Error>(
        [](const auto& error) { mapLog.Error(Format("GameServer Error: {0}\n{1}", error.error, error.exception)); });

    on.SetAction<CreateUnit>(std::bind_front(&ClientMapService::OnCreateUnit, this));
    on.SetAction<DestroyUnit>([this](const auto& unit) { instances_.RemoveNetworkInstance(unit.InstanceId); });
    // Takes the types without an action of their own, among them those meant for a single object
    // on the map.
    on.SetDefaultAction(std::bind_front(&ClientMapService::ForwardToInstance, this));

    // Bound to the bare pointer: `flow_` must not be replaced while these actions are registered.
    on.SetAction<Preload>(std::bind_front(&MatchFlow::OnPreload, flow_.get()));
    on.SetAction<StartPhase>(std::bind_front(&MatchFlow::OnStartPhase, flow_.get()));

    on.SetAction<ResearchState>(std::bind_front(&ClientMapService::OnResearchState, this));
    on.SetAction<DominationState>([this](const auto& state) {
        // The copy does not check the size of its target, so a different number of teams has to be
        // refused first. The exception ends in `Receive`, and the old figures stay.
        if (state.dominationPoints.size() != dominationPoints_.size())
            throw std::length_error("Not one figure per team");
        std::ranges::copy(state.dominationPoints, dominationPoints_.begin());
    });
    Ignore<DominationPointsWarning, ControlPointAttacked, ControlPointDefended, PowerUpPickedUp, MostWantedMessage>(on);
}

void ClientMapService::ForwardToInstance(const FromServer::BaseMessage& message) {
    // The cast goes sideways from the base message to an interface that only some messages also
    // have; null means that the message names no instance.
    const auto* addressed = dynamic_cast<const GameServerGameClientProtocol::IInstanceMessage*>(&message);
    if (!addressed) {
        // `Receive` raises `messageEvents_` after this action, so a message that has a subscriber
        // there is not unhandled and needs no warning.
        if (!messageEvents_.Contains(message)) mapLog.Warn("unhandled message - " + Engine::FullName(typeid(message)));
        return;
    }
    if (instances_.ForwardMessage(addressed->InstanceId, message)) return;
    mapLog.Warn(
        Format("network instance not found id({0}) - {1}", addressed->InstanceId, Engine::FullName(typeid(message))));
}

std::shared_ptr<Core::IGenericNetworkInstance> ClientMapService::FindInstance(int32_t instanceId) const {
    return instances_.Find(instanceId);
}

const Core::UserTriggeredSkillSpecification* ClientMapService::FindUserTriggeredSkillSpecification(
    std::string_view id) const {
    // Null also when the id belongs to a skill of another kind.
    return dynamic_cast<const Core::UserTriggeredSkillSpecification*>(map_.GetSkillSpecification(id));
}

// --- The login

void ClientMapService::OnLoginResult(const FromServer::LoginResult& message) {
    // The measurement scheduled at connecting is dropped, because the next line asks for one
    // directly. Both happen for a refused login too.
    ticks_.Schedule(std::nullopt);
    RequestTimeSync();
    if (!message.Result) return;

    const Common::Team team = Common::TeamExtensions::ToTeam(message.TeamId);
    // The team arrives as a bare number, so it is checked before anything is stored; a bad one
    // leaves team, id and mode as they were.
    if (!Engine::IsDeclared(team)) throw std::invalid_argument("The login names an unknown team");
    ClientContext& context = ClientContext::Current();
    context.PlayerTeam = playerTeam_ = team;
    clientId_ = message.PlayerId;
    gameMode_ = message.GameMode;
    gameModeSpecification_ = map_.MapSpecification().GetGameModeSpecification(gameMode_);
    AutobuyShopItems = message.AutobuyShopItems;
    SetEstimatedTick(message.ServerTick);
    // Objects that are here before the login completes, as after a reconnect, are noted as not yet
    // confirmed. `OnLoginFinished` has the leftovers removed.
    for (const auto& object : MapObjects()) unannounced_.insert(object->InstanceId());

    SendToLobby(ToLobby::RequestRewardStatus());
}

void ClientMapService::OnLoginFinished() {
    // Removal comes before the event, so subscribers find the objects already sorted out.
    RemoveUnannouncedInstances();
    OnReconnectFinished.RaiseGuarded(*this);
}

// --- Time

float ClientMapService::SecondsPerTick() const { return Time::StepLength(); }

float ClientMapService::Seconds() const { return Time::GameTime() - createdAt_; }

void ClientMapService::RequestTimeSync() {
    auto request = std::make_shared<ToServer::TimeSyncRequest>();
    request->requestTime = Seconds();
    Send(std::move(request));
}

void ClientMapService::OnTimeSyncResponse(const FromServer::TimeSyncResponse& message) {
    // Both times come from this client's own clock, so it need not agree with the server's: a
    // request of 12.00 answered at 12.08 took 0.08 s.
    const float roundTrip = Seconds() - message.requestTime;
    // As long as another sample is wanted, each answer sends the next request.
    if (ticks_.AddSample(roundTrip, message.serverTick, Time::FixedTime(), SecondsPerTick())) RequestTimeSync();
}

void ClientMapService::BeginFixedStep() {
    for (const auto& unit : AllUnits()) unit->BeginFixedStep();
}

void ClientMapService::Tick() {
    if (ticks_.TakeDueMeasurement(Time::FixedTime())) RequestTimeSync();
    // Advanced locally in each tick, and overwritten whenever the server sends `SyncGameTime`, so
    // the two cannot drift apart for long.
    ClientContext::Current().CurrentPhaseTimeSec += SecondsPerTick();
    // `ticks_` decides when the simulation callback runs, and its result decides whether the
    // minutes played are reported.
    if (ticks_.Step([this] { onSimulationTick_.Run(); })) flow_->ReportMinutesPlayed();
}

void ClientMapService::RenderUpdate(float seconds) {
    const float sinceStep = Time::GameTime() - Time::FixedTime();
    // How far the frame lies between two fixed steps: with steps of 0.02 s, a frame 0.005 s after
    // the last one gives 0.25. The clamp keeps a late frame from pushing units beyond the step.
    const float share = std::clamp(sinceStep / SecondsPerTick(), 0.f, 1.f);
    for (const auto& unit : AllUnits()) unit->ShowBetweenSteps(share);
    // Raised after the units have been placed, so that subscribers work with their positions for
    // this frame.
    OnRenderUpdate.Run(seconds);
}

// --- The state of the match

void ClientMapService::OnResearchState(const FromServer::ResearchState& message) {
    ResearchPoints = message.ResearchPoints;
    SentryCount = message.SentryCount;
    SentryLevel = message.SentryLevel;
    ControlPointLevel = message.ControlPointLevel;
    ObserverSpotLevel = message.ObserverSpotLevel;
    ResearchStationLevel = message.ResearchStationLevel;
    DataContext& data = ClientContext::Current().DataContext;
    // The message is only lent for the duration of the call, so the context gets a copy of its
    // own. The event comes last, when both the members and the copy are up to date.
    data.ResearchState = std::make_shared<FromServer::ResearchState>(message);
    data.ResearchStateChanged.Raise();
}

int32_t ClientMapService::GetTeamDominationPoints(Common::Team team) const {
    // Rounded up, so a started point counts as a whole one: 10.1 gives 11, and 10.0 stays 10.
    return Engine::ToInt(std::ceil(Engine::At(dominationPoints_, Common::TeamExtensions::ToTeamIndex(team))));
}

void ClientMapService::FinishMap() {
    // Set before the event, because its handler in `ClientMapMain` already begins to load the
    // lobby.
    ClientContext::Current().IsReturningFromMatch = true;
    OnMapFinished.Raise();
}

void ClientMapService::OnLowMemory() {
    ClientContext& context = ClientContext::Current();
    mapLog.Warn(Format("low memory warning in phase {0}, after {1:N0} s", context.Phase, context.CurrentPhaseTimeSec));
    context.ResourceManager().ClearCache();
    if (context.UiPool) context.UiPool->ClearCache();
    pool_->ClearCache();
    // Clearing frees what is pooled now; the lower limit stays in force afterwards and keeps the
    // pool from filling up again.
    pool_->MaxPoolElements = 1;
}

}  // namespace Vornholt::Game::Client
