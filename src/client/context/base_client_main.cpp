/*
 * Sets up and tears down what a main component of a scene needs, and passes errors from the
 * client's log on to the lobby. Waking fixes the asset quality and then fills the shared atlas
 * list, from which later atlas requests are answered. Starting subscribes to the engine log and to
 * low memory, and destruction ends all these subscriptions. A logged error goes from the logging
 * thread through the invoker to the sender, which keeps its count in the client context.
 */
#include "client/context/base_client_main.h"

#include "client/context/auto_quality_settings.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/lobby_shell.h"
#include "client/context/logging_client_config.h"
#include "client/context/navigation.h"
#include "engine/assets/resources.h"
#include "engine/core/engine_log.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/render/sprite.h"
#include "engine/services/phone.h"
#include "game/core/common_statics.h"
#include "game/core/console_log.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/engine_invoker.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/connection.h"

namespace Vornholt::Game::Client {

using Engine::EngineLogType;

namespace {

constexpr int32_t mostForwardedLogMessages = 100;

void SendLogMessage(const std::string& text) {
    if (!ClientContext::IsAvailable()) return;
    ClientContext& context = ClientContext::Current();
    // The count starts the limit: at 0 to 99 the text itself is sent, at 100 the closing warning
    // goes out in its place, and from 101 on this line returns.
    if (context.CountSentLogMessages > mostForwardedLogMessages) return;
    // Counted first, since sending may log.
    const bool isLast = context.CountSentLogMessages++ == mostForwardedLogMessages;
    SendToLobby(ToLobby::LogMessage(
        isLast ? "GAMECLIENTLOG: -  warning: 100 log messages sent, sending no more from now on" : text));
}

/// Runs on the thread that logs.
void ClientLogHandler(const std::string& message, const std::string& trace, EngineLogType type) {
    Core::ConsoleLog::AddLog(message, trace, type);
    const char* kind = type == EngineLogType::Error       ? "Error"
                       : type == EngineLogType::Warning   ? "Warning"
                       : type == EngineLogType::Exception ? "Exception"
                                                          : nullptr;
    // Other types end here, with their entry in the console log.
    if (!kind) return;
    // The text is formatted now and moved into the closure, because `message` and `trace` are only
    // references and may be gone when the closure runs.
    Core::EngineInvoker::Current().Invoke([text = Engine::Format("GAMECLIENTLOG: {0} - {1}; Trace: {2}", kind, message,
                                                                 trace)] { SendLogMessage(text); });
}

void RequestAtlas(const std::string& name, const Engine::Atlas::Answer& answer) {
    // The first atlas of that name answers. If none matches, `answer` is not called.
    for (const Ref<Engine::Atlas>& atlas : Core::CommonContext::Current().commonAtlases)
        if (atlas && atlas->Name == name) return answer(atlas);
}

}  // namespace

void ClientMain::ReconnectConnections() { Engine::Scenes::Load(Common::GlobalStatics::SceneNameLauncher); }

void ClientMain::OnWake() {
    LoggingClientConfig::Install();
    Engine::Loop::SetTargetFrameRate(ClientContext::Current().TargetFps());
    AutoQualitySettings::AdjustQualityLevelIfNecessary();
    // Read after the adjustment above, so that a level changed there counts. Each level but
    // `ClientFantastic` takes the "sd" resources.
    const bool isFantastic =
        AutoQualitySettings::ChosenQualityLevel == static_cast<int>(Core::CommonStatics::ClientFantastic);
    assetQualitySuffix = isFantastic ? "hd" : "sd";

    auto& atlases = Core::CommonContext::Current().commonAtlases;
    // The list is shared and outlives this component, so the entries of an earlier one are dropped
    // first. A name "Units" is loaded as "Units.hd" or "Units.sd", and left out if that gives
    // null.
    atlases.clear();
    for (const std::string& name : commonAtlasNames)
        if (auto* atlas = Engine::Resources::Load<Engine::Atlas>(name + "." + assetQualitySuffix))
            atlases.push_back(atlas);
    atlasRequests_ = Engine::Atlas::Requested().Subscribe(RequestAtlas);
}

void ClientMain::OnStart() {
    LoggingClientConfig::Install().DelayedInit();
    Core::EngineInvoker::Current();  // made here, on the main thread
    logForwarding_ = Engine::EngineLog::Subscribe(ClientLogHandler);
    // The callback holds `this`, so the subscription must end before the component does;
    // `OnDestroy` sees to it.
    lowMemory_ = Engine::PhoneServices::Current().OnLowMemory.Subscribe([this] { OnLowMemory(); });
}

void ClientMain::OnDestroy() {
    logForwarding_ = nullptr;
    lowMemory_.Reset();
    atlasRequests_.Reset();
}

void ClientMain::OnPause(bool paused) {
    Logger::Get(GetType().Name).Debug(Engine::Format("OnApplicationPause {0}", paused));
}

ILobbyMain* ILobbyMain::Find() { return SceneObject::FindComponent<ILobbyMain>(); }

LobbyShell& LobbyShell::Current() {
    static LobbyShell shell;
    return shell;
}

void LobbyShell::ShowMessage(std::string title, std::string text, bool isError) const {
    const auto popUps = ClientContext::Current().PopUpManager;
    // Without a pop-up manager, or while `MessagePopUp` is unset, nothing is shown.
    if (popUps && MessagePopUp) popUps->ShowNotice(MessagePopUp(std::move(title), std::move(text), isError));
}

}  // namespace Vornholt::Game::Client
