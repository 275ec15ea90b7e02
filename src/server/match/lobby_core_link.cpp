#include "server/match/lobby_core_link.h"

#include "engine/core/log_outputs.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "game/core/app_info.h"
#include "game/core/scene/container_component.h"
#include "game/server/server_context.h"
#include "net/link/network_connection.h"

namespace Vornholt::Game::Server {

namespace {

const Logger lobbyCoreLog = Logger::Get("LobbyCoreClient");

constexpr double reconnectDelaySec = 5;

}  // namespace

std::shared_ptr<LobbyCoreClient> LobbyCoreClient::Shared(std::shared_ptr<Net::Connection> connection) {
    auto* container = Core::ContainerComponent::Get("_LobbyCoreClientContainer", true);
    Engine::Scenes::KeepAlive(container->Object());
    if (!container->Content) {
        if (!connection) connection = std::make_shared<Net::NetworkConnection>(Protocol);
        container->Content = std::make_shared<LobbyCoreClient>(std::move(connection));
    }
    return std::static_pointer_cast<LobbyCoreClient>(container->Content);
}

LobbyCoreLink::LobbyCoreLink(std::shared_ptr<LobbyCoreClient> client, const Wording& wording)
    : client_(std::move(client)), wording_(wording) {
    client_->EventActions.SetAction<Net::ConnectionEstablishedEventArgs>([this](const auto&) { Register(); });
    client_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
        [this](const auto& event) { OnMessage(*event.Message); });
    ReconnectAfter<Net::ConnectionFailedEventArgs>("lobby core connection failed ");
    ReconnectAfter<Net::ConnectionLostEventArgs>("lobby core connection lost ");
    ReconnectAfter<Net::ConnectionExceptionEventArgs>("lobby core connection exception ");
}

LobbyCoreLink::~LobbyCoreLink() { client_->EventActions.Clear(); }

template <class TEvent>
void LobbyCoreLink::ReconnectAfter(const char* what) {
    client_->EventActions.SetAction<TEvent>([this, what](const TEvent& event) {
        const std::string failure = what + Net::FullTextOf(event.Exception);
        const bool isNews = std::exchange(lastFailure_, failure) != failure && refusal_.empty();
        lobbyCoreLog.Log(isNews ? Engine::LogLevel::Info : Engine::LogLevel::Debug, failure);
        lobbyCoreLog.Debug("starting delayed lobby core reconnect");
        if (!nextConnect_) nextConnect_ = now_ + reconnectDelaySec;
    });
}

bool LobbyCoreLink::Connect() {
    if (client_->ConnectionState() != Net::ClientConnectionState::Closed) return false;
    const ServerContext& context = ServerContext::Current();
    lobbyCoreLog.Log(lastFailure_.empty() ? Engine::LogLevel::Info : Engine::LogLevel::Debug,
                     Engine::Format(wording_.Connecting, context.GameServerLobbyHost, context.GameServerLobbyPort));
    client_->SetTimeout(context.LobbyCoreTimeout());
    client_->Connect(context.GameServerLobbyHost, context.GameServerLobbyPort);
    return true;
}

void LobbyCoreLink::Send(std::shared_ptr<const ToLobbyCore::BaseMessage> message) { client_->Send(std::move(message)); }

void LobbyCoreLink::Update() {
    now_ += Engine::Time::StepLength();
    client_->ProcessEvents();
    if (nextConnect_ && *nextConnect_ <= now_) {
        nextConnect_.reset();
        Connect();
    }
    const int64_t aliveIntervalMs = ServerContext::Current().Tuning().LobbyCoreAliveRequestIntervalMs;
    if (aliveIntervalMs >= 0 && nextAliveRequest_ <= now_) {
        nextAliveRequest_ = now_ + static_cast<double>(aliveIntervalMs) / 1000;
        Send(std::make_shared<ToLobbyCore::Alive>());
    }
}

void LobbyCoreLink::TakeOver() {
    const ServerContext& context = ServerContext::Current();
    const Net::EndPoint address{context.GameServerHost, context.GameServerPort};
    if (client_->RegisteredAddress != address) return Register();
    if (OnEstablished) OnEstablished();
}

void LobbyCoreLink::Register() {
    lobbyCoreLog.Log(refusal_.empty() ? Engine::LogLevel::Info : Engine::LogLevel::Debug, wording_.Established);
    lastFailure_.clear();
    const ServerContext& context = ServerContext::Current();
    client_->RegisteredAddress = {context.GameServerHost, context.GameServerPort};
    const auto registration = std::make_shared<ToLobbyCore::RegisterGameServer>();
    registration->IPAddress = registration->HostName = context.GameServerHost;
    registration->Port = context.GameServerPort;
    registration->InstanceID = context.InstanceID;
    registration->Region = context.CloudRegion;
    registration->Version = Core::AppInfo::version();
    registration->ContentVersion = context.ContentVersion;
    Send(registration);
    if (OnEstablished) OnEstablished();
}

void LobbyCoreLink::OnMessage(const Net::Message& message) {
    const auto* status = dynamic_cast<const FromLobbyCore::StatusMessage*>(&message);
    const std::string refusal = status ? status->message.value_or("") : "";
    if (std::exchange(refusal_, refusal) != refusal)
        status ? lobbyCoreLog.Warn("The lobby core says: " + refusal) : lobbyCoreLog.Info(wording_.Established);

    const Engine::LogContext context(wording_.MessageContext + Net::ShortName(Net::TypeOf(message)));
    try {
        MessageActions.ProcessEvent(message);
    } catch (const std::exception& failure) {
        lobbyCoreLog.Error("error while processing lobby core message", failure);
        throw;
    }
}

}  // namespace Vornholt::Game::Server
