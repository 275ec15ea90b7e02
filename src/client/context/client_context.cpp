#include "client/context/client_context.h"

#include <algorithm>
#include <stdexcept>

#include "client/context/analytics.h"
#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/data_context_service_impl.h"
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

/// A level beyond the table looks like the last one.
const AvatarLevelData& AvatarOf(const ClientConfiguration& configuration, int32_t profileLevel) {
    const auto& levels = configuration.AvatarData.Levels;
    if (levels.empty()) throw std::runtime_error("The client configuration has no avatar levels");
    const auto found = std::ranges::find_if(levels, [&](const auto& entry) { return entry.Level >= profileLevel; });
    return found != levels.end() ? *found : levels.back();
}

AudioController* AudibleController() { return CachedPrefs::Sound::Mute() ? nullptr : AudioController::Current(); }

}  // namespace

ClientContext& ClientContext::Current() {
    if (!current) current = new ClientContext;
    return *current;
}

bool ClientContext::IsAvailable() { return current != nullptr; }

std::unique_ptr<ClientContext> ClientContext::Reset() {
    return std::unique_ptr<ClientContext>(std::exchange(current, nullptr));
}

ClientContext::ClientContext() : badges_(std::make_unique<LobbyBadges>(DataContext)) {
    SetSharedResources(Engine::Resources::Load<Core::SharedResources>("SharedResources"));
    if (!sharedResources_) contextLog.Error("Failed to load shared resources!");
    ContentVersion = sharedResources_ ? Core::AppInfo::version() : "0.0.0";

    auto* configuration = Engine::Resources::Load<ClientConfiguration>("ClientConfigurationFixed");
    if (!configuration) throw std::runtime_error("no fixed client settings found");
    UseConfiguration(*configuration);
}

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

ClientContext::~ClientContext() = default;

const LobbyAgentAddress& ClientContext::ReviewLobbyAgent() const { return ClientConfigurationFixed->ReviewLobbyAgent; }

bool ClientContext::IsInLobby() {
    const Engine::Scene* scene = Engine::Scenes::Active();
    return scene && scene->Name() == Common::GlobalStatics::SceneNameLobby;
}

void ClientContext::SetSharedResources(Ref<const Core::SharedResources> resources, Ref<Engine::Bundle> bundle) {
    sharedResources_ = std::move(resources);
    sharedResourceBundle_ = std::move(bundle);
    resourceManager_ = sharedResources_
                           ? std::make_unique<Core::CachedResourceLoader>(sharedResources_, sharedResourceBundle_)
                           : nullptr;
}

Core::CachedResourceLoader& ClientContext::ResourceManager() const { return Engine::Require(resourceManager_.get()); }

int32_t ClientContext::TargetFps() const {
    constexpr int32_t limit = 30, engineChooses = -1;
    const int32_t configured = ClientConfigurationFixed->TargetFps;
    if (!EnableFpsLimit) return configured;
    return configured == engineChooses ? limit : std::min(configured, limit);
}

bool ClientContext::EnableMusic() const {
    return ClientConfigurationFixed->EnableMusic &&
           Engine::Quality::Level() != static_cast<int>(Core::CommonStatics::ClientFastest);
}

bool ClientContext::RunAsTestBot() const {
    return Core::CommonContext::RuntimeStartMode == Core::EditorAppMode::TestBot;
}

DataContextServiceImpl& ClientContext::DataServices() {
    if (!dataServices_) dataServices_ = std::make_unique<DataContextServiceImpl>(*this);
    return *dataServices_;
}

bool ClientContext::UserIsGuest() const {
    return CachedPrefs::Authentication::StoredAuthenticationMethod() == Common::AuthenticationMethod::Guest;
}

void ClientContext::UpdateConsumableSelection() const {
    const std::string& selected = CachedPrefs::Lobby::MostRecentSelectedSupply();
    const auto inStock = [&](const auto& supply) { return supply.SupplyId == selected && supply.Stock > 0; };
    if (!selected.empty() && std::ranges::none_of(DataContext.UserAcquisitionClientData->Supplys, inStock))
        CachedPrefs::Lobby::MostRecentSelectedSupply.Set({});
}

std::string ClientContext::MapSceneName() const {
    return PlayMode == Common::GamePlayMode::Domination ? "Map4vs4" : "SkirmishMap4vs4";
}

bool ClientContext::RunLocal() const {
    return DataContext.MatchMakeResponse && DataContext.MatchMakeResponse->RunLocal;
}

const Common::AbilityPointsCalculator* ClientContext::AbilityPointsCalculator() {
    if (const auto config = abilityPointsCalculator_ ? nullptr : DataContext.AbilityPointsConfig()) {
        abilityPointsCalculator_ = std::make_unique<Common::AbilityPointsCalculator>(
            Common::AbilityPointsCalculator{config->AbilityPointsPerLevel,
                                            {config->SkillLevelUpCost.begin(), config->SkillLevelUpCost.end()},
                                            config->DroneLevelUpThresholds});
    }
    return abilityPointsCalculator_.get();
}

int32_t ClientContext::ItemCustomizationProfileLevelRequirement() const {
    return DataContext.GlobalServerData ? DataContext.GlobalServerData->ItemCustomizationProfileLevelRequirement : 0;
}

std::shared_ptr<const Core::ItemConfigurationSpecification> ClientContext::GetItemConfig(
    const FromLobby::ConfigData& config) const {
    constexpr size_t levelsWithComponent = 3;
    const Core::ItemConfigurationSpecification* item = nullptr;
    try {
        item = ResourceManager().GetItemConfiguration(config.UpgradeId.value_or(""));
    } catch (const std::exception& unknown) {
        contextLog.Warn("The lobby names an unknown item", unknown);
    }
    if (!item) return nullptr;

    std::vector<const Core::ComponentSpecification*> components;
    if (const auto* component = ResourceManager().GetComponentSpecification(config.ComponentId.value_or("")))
        components.assign(levelsWithComponent, component);
    return item->Customize(components);
}

bool ClientContext::IsThresholdLevel(int32_t profileLevel) const {
    return std::ranges::count(ClientConfigurationFixed->AvatarData.Levels, profileLevel, &AvatarLevelData::Level) > 0;
}

Ref<Engine::Sprite> ClientContext::GetProfileLevelIcon(int32_t profileLevel) const {
    return AvatarOf(*ClientConfigurationFixed, profileLevel).Icon;
}

std::string ClientContext::GetProfileLevelTitle(int32_t profileLevel) const {
    return NLS::Localize(AvatarOf(*ClientConfigurationFixed, profileLevel).Title);
}

std::string ClientContext::GetProfileLevelTitleShort(int32_t profileLevel) const {
    return NLS::Localize(AvatarOf(*ClientConfigurationFixed, profileLevel).TitleShort);
}

Ref<Engine::Sprite> ClientContext::GetTankLevelIcon(int32_t tankLevel) const {
    const auto& icons = ClientConfigurationFixed->TankLevelIcons;
    if (icons.empty()) return nullptr;
    const auto index = std::clamp<ptrdiff_t>(tankLevel, 0, std::ssize(icons) - 1);
    return Core::CommonContext::Current().GetSpriteFromBundle(icons[static_cast<size_t>(index)]);
}

int32_t ClientContext::TechLevelFromTankLevel(int32_t tankLevel) const {
    const auto& required = Engine::Require(DataContext.GlobalServerData).ComponentTankLevelRequirements;
    if (required.empty()) return 0;
    const auto unmet =
        std::find_if(required.begin() + 1, required.end(), [&](int32_t level) { return level > tankLevel; });
    return static_cast<int32_t>(unmet - required.begin() - 1);
}

int32_t ClientContext::DroneLevelFromTankLevel(int32_t tankLevel) {
    return Engine::Require(AbilityPointsCalculator()).CalculateDroneLevel(tankLevel);
}

Ref<Engine::Sprite> ClientContext::GetFlagForLanguageCode(std::string_view languageCode) const {
    constexpr std::pair<std::string_view, std::string_view> countries[] = {{"en", "gb"}, {"vi", "vn"}, {"ms", "my"}};
    for (const auto& [language, country] : countries)
        if (Engine::EqualIgnoringCase(languageCode, language)) return GetPlayerFlag(country);
    return GetPlayerFlag(languageCode);
}

Ref<Engine::Sprite> ClientContext::GetPlayerFlag(std::string_view countryCode) const {
    for (const PlayerFlagData& flag : ClientConfigurationFixed->PlayerFlags)
        if (!countryCode.empty() && Engine::EqualIgnoringCase(flag.CountryCode, countryCode)) return flag.Sprite;
    return ClientConfigurationFixed->FallbackFlag;
}

void ClientContext::PlayClickSound() const {
    if (AudioController* audio = AudibleController()) audio->PlayDefaultClickSound();
}

void ClientContext::PlayLongTouchSound() const {
    if (AudioController* audio = AudibleController()) audio->PlayLongTouchSound();
}

void ClientContext::LogAttributionTrackingEvent(AttributionTrackingEvents kind) const {
    if (!Engine::IsDeclared(kind)) return contextLog.Error(Engine::Format("AdTracking Event {0} unknown.", kind));
    try {
        AnalyticsServices::Current().TrackAttribution(kind);
    } catch (const std::exception& failure) {
        contextLog.Error(Engine::NameOf(kind), failure);
    }
}

}  // namespace Vornholt::Game::Client
