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
        f("Name", &AssetBundleData::Name);
        f("Path", &AssetBundleData::Path);
        f("Version", &AssetBundleData::Version);
        f("Hash", &AssetBundleData::Hash);
    }
};

struct AssetBundlesData {
    std::vector<AssetBundleData> AssetBundles;

    static void Fields(auto&& f) { f("AssetBundles", &AssetBundlesData::AssetBundles); }
};

struct EnvironmentState {
    bool MaintenanceMode = false;

    static void Fields(auto&& f) { f("MaintenanceMode", &EnvironmentState::MaintenanceMode); }
};

}  // namespace Vornholt::Common
