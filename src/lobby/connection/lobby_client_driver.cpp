#include "lobby/connection/lobby_client_driver.h"

#include "client/context/auto_quality_settings.h"
#include "client/context/base_client_main.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scenes.h"
#include "engine/core/time.h"
#include "engine/services/device.h"
#include "game/core/app_info.h"
#include "game/core/loading/common_context.h"
#include "lobby/auth/authentication_manager.h"
#include "lobby/connection/lobby_connection.h"
#include "net/link/generic_client.h"
#include "net/link/network_connection.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"

namespace Vornholt::Game::Client {

using Core::AppInfo;
using Net::ClientConnectionState;

namespace {

static_assert(Engine::Registered<LobbyClientDriver>);
const Logger driverLog = Logger::Get("LobbyClientDriver");

void LogEnd(std::string_view what, const Net::ConnectionEndedEventArgs& event) {
    try {
        if (event.Exception) std::rethrow_exception(event.Exception);
        driverLog.Error(what);
    } catch (const std::exception& failure) {
        driverLog.Error(what, failure);
    }
}

std::shared_ptr<ToLobby::ClientInfo> DescribeClient() {
    const Engine::SystemInfo& system = Engine::Device::Current().System;
    return std::make_shared<ToLobby::ClientInfo>(
        AppInfo::versionMajor, AppInfo::versionMinor, AppInfo::versionRevisionNumber, AppInfo::versionBuildNumber,
        AppInfo::versionRevisionShort(), std::string(Core::EngineCompilerInfo::TargetPlatform), system.deviceModel,
        system.operatingSystem, AutoQualitySettings::logDeviceInfo());
}

bool PlaysFirstTutorial(const ClientContext& context) {
    const auto& match = context.DataContext.MatchMakeResponse;
    return match && match->GameMode == Common::GameMode::Tutorial1;
}

}  // namespace

bool LobbyClientDriver::IsLobbyConnected() const {
    return lobbyClient_ && lobbyClient_->ConnectionState() == ClientConnectionState::Connected;
}

void LobbyClientDriver::OnWake() {
    ClientContext& context = ClientContext::Current();
    if (!context.EnableGameClientLobby) return;
    for (LobbyClientDriver* other : SceneObject::FindComponents<LobbyClientDriver>())
        if (other != this) Engine::DestroyNow(other->Object());
    Engine::Scenes::KeepAlive(Object());

    lobbyClient_ = std::make_shared<Net::GenericClient>(
        std::make_shared<Net::NetworkConnection>(Net::ProtocolOf<FromLobby::BaseMessage, ToLobby::BaseMessage>));
    lobbyClient_->SetTimeout(context.ClientConfigurationFixed->LobbyAgentTimeout);

    auto& actions = lobbyClient_->EventActions;
    actions.SetAction<Net::ConnectionEstablishedEventArgs>([this](const auto&) { OnEstablished(); });
    actions.SetAction<Net::ConnectionFailedEventArgs>(
        [](const auto& event) { LogEnd("OnLobbyConnectionFailed", event); });
    actions.SetAction<Net::ConnectionLostEventArgs>([this](const auto& event) { OnLost(event); });
    actions.SetAction<Net::ConnectionExceptionEventArgs>([this](const auto& event) { OnException(event); });

    connection_ = std::make_shared<LobbyConnection>(lobbyClient_);
    context.SetLobby(connection_);
    CachedPrefs::RegisterEvents();
}

void LobbyClientDriver::OnFixedStep() {
    if (!lobbyClient_) return;
    if (lobbyClient_->ConnectionState() == ClientConnectionState::Closed && Engine::Time::GameTime() >= nextConnect_)
        Connect();
    lobbyClient_->ProcessEvents();
}

void LobbyClientDriver::Connect() {
    ClientContext& context = ClientContext::Current();
    context.DelayedLobbyMessages.clear();
    wasEstablished_ = false;
    nextConnect_ = Engine::Time::GameTime() + 1;
    if (!context.LobbyAgentUseSSL) {
        lobbyClient_->Connect(context.LobbyAgentHost, context.LobbyAgentPort);
    } else if (LoadCertificate()) {
        lobbyClient_->ConnectSSL(context.LobbyAgentHost, context.LobbyAgentPort);
    }
}

bool LobbyClientDriver::LoadCertificate() {
    try {
        const std::string& text = Configuration().LobbyAgentSslCertificate->Text;
        lobbyClient_->ReferenceSslCertificate =
            std::make_shared<Net::Certificate>(std::vector<uint8_t>(text.begin(), text.end()));
        return true;
    } catch (const std::exception& failure) {
        if (!std::exchange(missedCertificate_, true))
            driverLog.Error("Not connecting: LobbyAgentSslCertificate is missing or no certificate", failure);
        return false;
    }
}

void LobbyClientDriver::OnEstablished() {
    driverLog.Info("Connection to lobby core was established.");
    wasEstablished_ = true;
    lobbyClient_->Send(DescribeClient());
    keepAlive_.Stop();
    keepAlive_ = StartRoutine(KeepAlive());
}

Engine::Routine LobbyClientDriver::KeepAlive() {
    while (IsLobbyConnected()) {
        co_await Engine::Seconds(Configuration().LobbyAgentAliveIntervalSec);
        lobbyClient_->Send(std::make_shared<ToLobby::Alive>());
        ClientContext::Current().ShortLivedLobbyLinks = 0;
    }
}

void LobbyClientDriver::OnLost(const Net::ConnectionEndedEventArgs& event) {
    if (!wasEstablished_) return LogEnd("OnLobbyConnectionFailed", event);
    LogEnd("LobbyConnectionLost", event);
    CachedPrefs::DeregisterEvents();
    ClientContext& context = ClientContext::Current();
    if (context.IsInRunningMatch) context.SetLobby(nullptr);
    if (!context.IsInRunningMatch || PlaysFirstTutorial(context)) RestartClient();
}

void LobbyClientDriver::OnException(const Net::ConnectionEndedEventArgs& event) {
    // A handshake that fails would fail after a restart as well: the launcher's retry limit ends it instead.
    if (!wasEstablished_) return LogEnd("OnLobbyConnectionFailed", event);
    LogEnd("OnLobbyConnectionException", event);
    if (IsLobbyConnected()) return;
    ClientContext& context = ClientContext::Current();
    context.IsInRunningMatch ? context.SetLobby(nullptr) : RestartClient();
}

void LobbyClientDriver::RestartClient() {
    ++ClientContext::Current().ShortLivedLobbyLinks;
    Engine::DestroyNow(Object());
    ClientMain::ReconnectConnections();
}

void LobbyClientDriver::OnQuit() { AuthenticationManager::Instance().IsAuthenticated = false; }

void LobbyClientDriver::OnDestroy() {
    if (!lobbyClient_) return;
    AuthenticationManager& authentication = AuthenticationManager::Instance();
    if (authentication.IsAuthenticated && ClientContext::IsAvailable() && ClientContext::Current().Lobby()) {
        SendToLobby(ToLobby::Logout());
        authentication.Disconnect();
    }
    // This may be inside `ProcessEvents`: what still waits there finds no handler.
    lobbyClient_->EventActions.Clear();
    lobbyClient_->Close();
}

}  // namespace Vornholt::Game::Client
