#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/enum.h"

namespace Vornholt::Game::Core {

ENUM(AppPublishingType, int32_t, Office, Public);
ENUM(AppPlatform, int32_t, Windows, Linux, MacOSX, iOS, Android, WindowsStore);

/// The version of this build, as the lobby, the logs and the settings screen name it.
struct AppInfo {
    using AppPublishingType = Core::AppPublishingType;
    using Platform = AppPlatform;

    static constexpr int32_t versionMajor = 1, versionMinor = 5, versionRevisionNumber = 7401, versionBuildNumber = 966;
    static constexpr int32_t minCompatibleVersionMajor = 1, minCompatibleVersionMinor = 5,
                             minCompatibleVersionRevisionNumber = 7401;
    static constexpr AppPublishingType publishingType = AppPublishingType::Public;
    static constexpr Platform platform = Platform::Android;
    static constexpr bool isDebugBuild = false, isHeadless = false;
    static constexpr bool areClientScriptsIncluded = true, areServerScriptsIncluded = true;

    /// Twelve hexadecimal digits of the source revision.
    static std::string versionRevisionShort();
    /// "1.5.7401"
    static std::string version();
    static std::string minCompatibleVersion();
    /// "1.5.7401.966-(0123456789ab)"
    static std::string exactVersion();
    static std::string fullVersionString() { return exactVersion(); }
    static std::string publicVersionShort() { return version(); }
    /// "1.5.7401.966"
    static std::string publicVersionLong();

    static int32_t versionCode() { return GetVersionCode(versionMajor, versionMinor, versionRevisionNumber); }
    static int32_t GetVersionCode(int32_t major, int32_t minor, int32_t revision);
    /// Major, minor and revision; fails for a text that does not begin with three numbers.
    static std::array<int32_t, 3> ParseVersion(std::string_view text);
};

}  // namespace Vornholt::Game::Core
