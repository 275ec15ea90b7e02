#include "client/launcher/asset_bundle_initializer.h"

#include <algorithm>
#include <filesystem>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/launcher/parse_document.h"
#include "engine/bundles/bundle_cache.h"
#include "engine/core/field_table.h"
#include "engine/core/files.h"
#include "engine/services/device.h"
#include "engine/services/http_request.h"
#include "engine/ui/text.h"
#include "game/core/app_info.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/server/server_context.h"
#include "net/common/util.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::Game::Client {

using Common::AssetBundleData;
using Common::VersionHelper;
using Engine::Bundle;
using Engine::Routine;
namespace Texts = StaticStringResource;

namespace {

static_assert(Engine::Registered<AssetBundleInitializer>);
const Logger bundleLog = Logger::Get("AssetBundleInitializer");

const std::string& ShippedFolder() { return Engine::Device::Current().ShippedFilesFolder; }
bool IsAddress(std::string_view location) { return location.find("://") != location.npos; }
std::string FileName(const std::string& path) { return std::filesystem::path(path).filename(); }

std::string Replaced(std::string text, std::string_view old, std::string_view replacement) {
    for (size_t at = text.find(old); at != text.npos; at = text.find(old, at + replacement.size()))
        text.replace(at, old.size(), replacement);
    return text;
}

void Show(const Ref<Engine::Text>& status, const std::string& text) {
    if (status) status->SetContent(text);
}

/// It is emptied at every start: its files have no version by which a newer one would be noticed.
void UseHighDefinitionCache() {
    const std::string folder = Engine::Device::Current().PersistentDataFolder + "/hd";
    if (Engine::BundleCache::Find(folder)) bundleLog.Info("Cache " + folder + " already available");
    Engine::BundleCache::Create(folder).MakeCurrent();
    Engine::BundleCache::Current().Clear();
}

void ApplyTranslations(Bundle& bundle) {
    std::vector<std::string> files;
    const auto* languageList = bundle.Load<Engine::TextAsset>("AvailableLanguages");
    for (const auto* file : bundle.LoadAll<Engine::TextAsset>())
        if (file != languageList) files.push_back(file->Text);
    if (!NLS::NLSAdapter::LocalizationManager().ReplaceResources(files))
        bundleLog.Warn("The downloaded texts are damaged and not used");
    bundle.Unload(true);
}

template <class Resources>
void TakeInterfaceResources(Bundle& bundle) {
    if (bundle.Load<Resources>(Engine::TypeOf<Resources>().Name)) Resources::ClientResources = &bundle;
}

}  // namespace

float AssetBundleInitializer::Progress() const {
    if (maxDownloadingStep_ == 0) return 0;
    const float current = !operation_ ? 0 : operation_->Done ? 1 : operation_->Progress;
    return (static_cast<float>(downloadingStep_) + current) / static_cast<float>(maxDownloadingStep_);
}

Routine AssetBundleInitializer::GetLocalAssetBundlesList() {
    if (localAssetBundles_) co_return;
    const std::string location = ShippedFolder() + "/assetbundles.json";
    std::string text;
    if (IsAddress(location)) {
        const auto request = std::make_shared<Engine::HttpRequest>(location);
        co_await request;
        if (request->Succeeded()) text = request->Body();
    } else {
        text = Engine::TryReadFile(location).value_or("");
    }
    if (!text.empty()) localAssetBundles_ = ParseDocument<Common::AssetBundlesData>(text, bundleLog);
}

Routine AssetBundleInitializer::GetServerAssetBundlesList() {
    if (serverAssetBundles_ || Context().AssetBundleUpdateUrl.empty()) co_return;
    std::string address =
        Replaced(Context().AssetBundleUpdateUrl, "{minCompatibleVersion}", Core::AppInfo::minCompatibleVersion());
    address = Replaced(address, "{bundleType}", Core::EngineCompilerInfo::TargetPlatform);
    assetBundleUrlPath_ = address.substr(0, address.rfind('/'));

    const auto request = std::make_shared<Engine::HttpRequest>(address, Configuration().AssetBundleServerTimeout);
    co_await request;
    if (request->Succeeded()) {
        serverAssetBundles_ = ParseDocument<Common::AssetBundlesData>(request->Body(), bundleLog);
    } else {
        bundleLog.Info("Unable to download list of server asset bundles: " + request->Error());
    }
}

Routine AssetBundleInitializer::Open(std::string folder, std::string path, std::optional<std::string> hash,
                                     Opened& opened) {
    opened = {};
    if (IsAddress(folder)) {
        const auto digest = hash ? Engine::Digest::Parse(*hash) : std::nullopt;
        if (hash && !digest) {
            opened.Error = "The index has no valid hash for " + path;
            co_return;
        }
        const auto download = Engine::BundleDownload::Start(
            folder + "/" + path, digest ? Engine::BundleKey(*digest) : Engine::BundleKey(FileName(path), 0));
        co_await (operation_ = download);
        opened = {download->Bundle, download->Error};
    } else if (const auto file = Bundle::PathBelow(folder, path)) {
        const auto request = Bundle::OpenAsync(*file);
        co_await (operation_ = request);
        opened.Bundle = request->Get<Bundle>();
    }
    operation_ = nullptr;
    if (!opened.Bundle && opened.Error.empty()) opened.Error = "Cannot open " + path;
}

Routine AssetBundleInitializer::DownloadAssetBundles(Ref<Engine::Text> status) {
    Show(status, Texts::ClientLauncherCheckingForUpdates());
    co_await GetLocalAssetBundlesList();
    if (!localAssetBundles_ || !Context().DownloadHDAssets) co_return;
    UseHighDefinitionCache();
    co_await GetServerAssetBundlesList();
    if (!serverAssetBundles_) co_return;

    Show(status, Texts::ClientLauncherDownloadingHD());
    for (const AssetBundleData& entry : localAssetBundles_->AssetBundles) {
        // One that the common context holds since an earlier start-up must not be unloaded.
        if (entry.Name.find(".hd") == std::string::npos || Core::CommonContext::Current().HasAssetBundle(entry.Name))
            continue;
        const std::string file = FileName(entry.Name);
        const size_t cached = Engine::BundleCache::Current().Versions(file).size();
        bundleLog.Info(Engine::Format("Cache contains {0} versions of {1}", cached, file));
        if (cached > 0 ||
            std::ranges::count(serverAssetBundles_->AssetBundles, entry.Name, &AssetBundleData::Name) == 0)
            continue;

        Opened opened;
        co_await Open(assetBundleUrlPath_, entry.Path, std::nullopt, opened);
        if (opened.Bundle) {
            bundleLog.Info("Downloaded " + file);
            opened.Bundle->Unload(true);
        } else {
            bundleLog.Warn("Cannot download " + file + ": " + opened.Error);
        }
    }
}

const AssetBundleData* AssetBundleInitializer::FindShipped(const AssetBundleData& wanted) const {
    if (!localAssetBundles_) return nullptr;
    for (const AssetBundleData& entry : localAssetBundles_->AssetBundles)
        if (entry.Name == wanted.Name && VersionHelper::IsVersionGreaterOrEqual(entry.Version, wanted.Version))
            return &entry;
    return nullptr;
}

Routine AssetBundleInitializer::UpdateAssetBundles(Ref<Engine::Text> status) {
    Show(status, Texts::ClientLauncherCheckingForUpdates());
    if (!Context().DownloadHDAssets) co_return;
    co_await Engine::Seconds(0.25);
    co_await GetLocalAssetBundlesList();
    co_await GetServerAssetBundlesList();
    if (!serverAssetBundles_) co_return;

    std::string version = Context().ContentVersion;
    std::vector<AssetBundleData> newer = serverAssetBundles_->AssetBundles;
    std::erase_if(newer, [&](const auto& entry) { return !VersionHelper::IsVersionGreater(entry.Version, version); });
    maxDownloadingStep_ = newer.size();

    for (downloadingStep_ = 0; downloadingStep_ < newer.size(); ++downloadingStep_) {
        co_await Engine::Seconds(0.05);
        const AssetBundleData& entry = newer[downloadingStep_];
        const AssetBundleData* shipped = FindShipped(entry);
        const AssetBundleData& source = shipped ? *shipped : entry;
        const std::string& folder = shipped ? ShippedFolder() : assetBundleUrlPath_;
        Show(status, (shipped ? Texts::ClientLauncherPreparingContent : Texts::ClientLauncherDownloadingUpdates)(
                         downloadingStep_ + 1, newer.size()));

        Opened opened;
        co_await Open(folder, source.Path, source.Hash, opened);
        if (!opened.Bundle) {
            LoadingError = LoadingErrorType::DownloadError;
            LoadingErrorMessage = opened.Error;
            co_return;
        }
        if (!opened.Bundle->HoldsScenes()) Apply(entry.Name, *opened.Bundle);
        if (VersionHelper::IsVersionGreater(entry.Version, version)) version = entry.Version;
    }
    Context().ContentVersion = version;
    HandOverToServer();
}

void AssetBundleInitializer::Apply(const std::string& name, Bundle& bundle) {
    if (name == "client_localization") {
        ApplyTranslations(bundle);
    } else if (name == "client_resources") {
        if (auto* configuration = bundle.Load<ClientConfiguration>("ClientConfigurationFixed"))
            Context().ClientConfigurationFixed = configuration;
        TakeInterfaceResources<UI::MetaGameInterfaceResources>(bundle);
        TakeInterfaceResources<UI::BadgeInterfaceResources>(bundle);
        TakeInterfaceResources<UI::UserInterfaceResources>(bundle);
    } else if (name == "common_resources") {
        if (const auto* resources = bundle.Load<Core::SharedResources>("SharedResources"))
            Context().SetSharedResources(resources, &bundle);
    } else if (name == "server_resources") {
        serverConfiguration_ = bundle.Load<Server::ServerConfiguration>("ServerConfigurationFixed");
        bundle.Unload(false);
    }
}

void AssetBundleInitializer::HandOverToServer() const {
    Server::ServerContext& server = Server::ServerContext::Current();
    if (serverConfiguration_) server.ServerConfigurationFixed = serverConfiguration_;
    server.SharedResourceBundle = Context().SharedResourceBundle();
    server.SetSharedResources(Context().SharedResources());
    server.ContentVersion = Context().ContentVersion;
}

Routine AssetBundleInitializer::LoadAssetBundles(std::string qualitySuffix) {
    co_await GetLocalAssetBundlesList();
    if (!localAssetBundles_) {
        bundleLog.Error("Failed to load list of asset bundles!");
        LoadingError = LoadingErrorType::MissingAssets;
        co_return;
    }

    Core::CommonContext& common = Core::CommonContext::Current();
    const bool downloads = qualitySuffix == "hd" && !assetBundleUrlPath_.empty() && Context().DownloadHDAssets;
    for (const AssetBundleData& entry : localAssetBundles_->AssetBundles) {
        if (!entry.Name.ends_with(qualitySuffix) || common.HasAssetBundle(entry.Name)) continue;
        Opened opened;
        if (downloads) co_await Open(assetBundleUrlPath_, entry.Name, std::nullopt, opened);
        const std::string shipped = Core::AppInfo::minCompatibleVersion() + "/" + Replaced(entry.Name, ".hd", ".sd");
        if (!opened.Bundle) co_await Open(ShippedFolder(), shipped, std::nullopt, opened);
        if (!opened.Bundle) {
            bundleLog.Error("Failed to load AssetBundle!");
            LoadingError = LoadingErrorType::DownloadError;
            LoadingErrorMessage = opened.Error;
            co_return;
        }
        common.AddAssetBundle(entry.Name, *opened.Bundle);
    }
    common.SetAssetBundlesLoaded(true);
}

}  // namespace Vornholt::Game::Client
