#pragma once

#include <string>
#include <vector>

// The JSON documents that a client reads at start.
namespace Vornholt::Common {

/// One entry of the index of asset bundles.
struct AssetBundleData {
    std::string Name;
    std::string Path;
    std::string Version;
    std::string Hash;

    static void Fields(auto&& f) {
        f(Member<&AssetBundleData::Name>);
        f(Member<&AssetBundleData::Path>);
        f(Member<&AssetBundleData::Version>);
        f(Member<&AssetBundleData::Hash>);
    }
};

struct AssetBundlesData {
    std::vector<AssetBundleData> AssetBundles;

    static void Fields(auto&& f) { f(Member<&AssetBundlesData::AssetBundles>); }
};

struct EnvironmentState {
    bool MaintenanceMode = false;

    static void Fields(auto&& f) { f(Member<&EnvironmentState::MaintenanceMode>); }
};

}  // namespace Vornholt::Common
