/*
 * Creates the context shared by the client's scenes and fills it in two steps: shared resources
 * first, then the fixed configuration with its lobby addresses. The data services and the ability
 * points calculator wait until somebody asks for them. `Data`, `Configuration` and `SendToLobby`
 * go through `Context()`, so even they create the context if none exists.
 */
#include "client/context/client_context.h"

#include <algorithm>
#include <stdexcept>

#include "client/context/analytics.h"
#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/data_context_service_impl.h"
#include "client/context/i_lobby.h"
#include "client/context/lobby_badges.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/render/quality.h"
#include "engine/render/sprite.h"
#include "game/core/app_info.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "net/common/ability_points.h"
#include "net/common/global_statics.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {

const Logger contextLog = Logger::Get("ClientContext");

/// Not destroyed at the end of the process: what it holds would outlive the engine's own statics.
ClientContext* current = nullptr;

}  // namespace

// `current` is set only after the constructor has returned. If that throws, the next call tries
// again; and code run by the constructor must not call `Current`, which would begin another
// context.
ClientContext& ClientContext::Current() {
    if (!current) current = new ClientContext;
    return *current;
}

bool ClientContext::IsAvailable() { return current != nullptr; }

// The pointer is cleared before the old context dies, so during its destruction `IsAvailable` is
// already false. References taken from the old context last only as long as the caller keeps the
// result.
std::unique_ptr<ClientContext> ClientContext::Reset() {
    return std::unique_ptr<ClientContext>(std::exchange(current, nullptr));
}

// `badges_` is built on `DataContext`, so that member has to stay declared before it. Missing
// shared resources are only logged, leaving version "0.0.0" and no resource manager; a missing
// configuration throws.
ClientContext::ClientContext() : badges_(std::make_unique<LobbyBadges>(DataContext)) {
    SetSharedResources(Engine::Resources::Load<Core::SharedResources>("SharedResources"));
    if (!sharedResources_) contextLog.Error("Failed to load shared resources!");
    ContentVersion = sharedResources_ ? Core::AppInfo::version() : "0.0.0";

    auto* configuration = Engine::Resources::Load<ClientConfiguration>("ClientConfigurationFixed");
    if (!configuration) throw std::runtime_error("no fixed client settings found");
    UseConfiguration(*configuration);
}

// Copies the values of the first agent, overwriting what the fields held. Later edits to the
// configuration do not reach them until this is called again.
void ClientContext::UseConfiguration(ClientConfiguration& configuration) {
    ClientConfigurationFixed = &configuration;
    const LobbyAgentAddress& agent = Engine::At(ClientConfigurationFixed->PublicLobbyAgents, 0);
    LobbyAgentHost = agent.Address;
    LobbyAgentPort = agent.Port;
    LobbyAgentUseSSL = agent.UseSSL;
    AssetBundleUpdateUrl = agent.UpdateUrl;
    NewsUrl = agent.NewsUrl;
    NewsPageUrl = agent.NewsPageUrl;
    EnvironmentStateUrl = agent.EnvironmentStateUrl;
    DownloadHDAssets = agent.DownloadHDAssets;
}

// Defined here because the `unique_ptr` members need their complete types, which the header only
// declares.
ClientContext::~ClientContext() = default;

void ClientContext::SetSharedResources(Ref<const Core::SharedResources> resources, Ref<Engine::Bundle> bundle) {
    sharedResources_ = std::move(resources);
    sharedResourceBundle_ = std::move(bundle);
    // Built from the members, as the parameters have been moved from. The former loader is
    // destroyed here, so references from `ResourceManager` must not be kept across this call.
    resourceManager_ = sharedResources_
                           ? std::make_unique<Core::CachedResourceLoader>(sharedResources_, sharedResourceBundle_)
                           : nullptr;
}

Core::CachedResourceLoader& ClientContext::ResourceManager() const { return Engine::Require(resourceManager_.get()); }

// With the limit on, 60 becomes 30 and 20 stays 20. The -1 needs its own case, since `std::min(-1,
// 30)` would return -1 and lift the limit.
int32_t ClientContext::TargetFps() const {
    constexpr int32_t limit = 30, engineChooses = -1;
    const int32_t configured = ClientConfigurationFixed->TargetFps;
    if (!EnableFpsLimit) return configured;
    return configured == engineChooses ? limit : std::min(configured, limit);
}

bool ClientContext::RunAsTestBot() const {
    return Core::CommonContext::RuntimeStartMode == Core::EditorAppMode::TestBot;
}

// Made at the first call, because the services take the whole context, and then kept as long as it
// lives.
DataContextServiceImpl& ClientContext::DataServices() {
    if (!dataServices_) dataServices_ = std::make_unique<DataContextServiceImpl>(*this);
    return *dataServices_;
}

// A supply missing from the list counts like one with a stock of 0. The acquisitions must be
// present if something is selected; with an empty selection they are not touched.
void ClientContext::UpdateConsumableSelection() const {
    const std::string& selected = CachedPrefs::Lobby::MostRecentSelectedSupply();
    const auto inStock = [&](const auto& supply) { return supply.SupplyId == selected && supply.Stock > 0; };
    if (!selected.empty() && std::ranges::none_of(DataContext.UserAcquisitionClientData->Supplys, inStock))
        CachedPrefs::Lobby::MostRecentSelectedSupply.Set({});
}

std::string ClientContext::MapSceneName() const {
    return PlayMode == Common::GamePlayMode::Domination ? "Map4vs4" : "SkirmishMap4vs4";
}

// False as well while no answer has arrived.
bool ClientContext::RunLocal() const {
    return DataContext.MatchMakeResponse && DataContext.MatchMakeResponse->RunLocal;
}

const Common::AbilityPointsCalculator* ClientContext::AbilityPointsCalculator() {
    // The configuration is asked for only until a calculator exists. Without one the result stays
    // null and the next call asks again; once made, the calculator ignores later numbers.
    if (const auto config = abilityPointsCalculator_ ? nullptr : DataContext.AbilityPointsConfig()) {
        abilityPointsCalculator_ = std::make_unique<Common::AbilityPointsCalculator>(
            Common::AbilityPointsCalculator{config->AbilityPointsPerLevel,
                                            {config->SkillLevelUpCost.begin(), config->SkillLevelUpCost.end()},
                                            config->DroneLevelUpThresholds});
    }
    return abilityPointsCalculator_.get();
}

DataContext& Data() { return Context().DataContext; }

const ClientConfiguration& Configuration() { return *Context().ClientConfigurationFixed; }

// Without a lobby the message is dropped, and the caller is not told.
void SendToLobby(std::shared_ptr<const ToLobby::BaseMessage> message) {
    if (const auto& lobby = Context().Lobby()) lobby->Send(std::move(message));
}

}  // namespace Vornholt::Game::Client
