#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/component.h"
#include "engine/core/scenes.h"
#include "game/core/engine_names.h"
#include "net/common/documents.h"

namespace Engine {
class Bundle;
class Text;
}  // namespace Engine

namespace Vornholt::Game::Server {
struct ServerConfiguration;
}

namespace Vornholt::Game::Client {

/// Brings the content that is packed in bundles onto the device and hands it to the contexts. Two indexes name the
/// bundles: "assetbundles.json" among the shipped files, and the one at `AssetBundleUpdateUrl`. Without
/// `DownloadHDAssets` nothing touches the network. The routines fail for an index that cannot be read.
class AssetBundleInitializer final : public Component {
public:
    enum class LoadingErrorType { None, DownloadError, MissingAssets };

    LoadingErrorType LoadingError = LoadingErrorType::None;
    std::string LoadingErrorMessage;

    /// Fills the cache with the pictures in high definition.
    Engine::Routine DownloadAssetBundles(Ref<Engine::Text> status);
    /// Applies every bundle that is newer than the content version: texts, configuration, records.
    Engine::Routine UpdateAssetBundles(Ref<Engine::Text> status);
    /// Gives the common context the pictures of a quality, "hd" or "sd".
    Engine::Routine LoadAssetBundles(std::string qualitySuffix);

    /// How much of the update is done, 0 to 1.
    float Progress() const;

    static void Fields(auto&&) {}

private:
    /// A bundle, or why there is none.
    struct Opened {
        Ref<Engine::Bundle> Bundle;
        std::string Error;
    };

    Engine::Routine GetLocalAssetBundlesList();
    Engine::Routine GetServerAssetBundlesList();
    /// Null when the installation does not have the bundle in that version or a later one.
    const Common::AssetBundleData* FindShipped(const Common::AssetBundleData& wanted) const;

    /// Kept in the cache by its digest, or without one by its name.
    Engine::Routine Open(std::string folder, std::string path, std::optional<std::string> hash, Opened& opened);
    void Apply(const std::string& name, Engine::Bundle& bundle);
    void HandOverToServer() const;

    std::optional<Common::AssetBundlesData> localAssetBundles_, serverAssetBundles_;
    std::string assetBundleUrlPath_;  // the server's folder of bundles
    Ref<const Server::ServerConfiguration> serverConfiguration_;
    size_t downloadingStep_ = 0, maxDownloadingStep_ = 0;
    std::shared_ptr<Engine::Operation> operation_;
};

}  // namespace Vornholt::Game::Client
