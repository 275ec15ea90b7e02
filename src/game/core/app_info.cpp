#include "game/core/app_info.h"

#include "engine/core/text.h"
#include "net/common/util.h"

// A build for release defines it. Builds from a working copy leave it, so that a commit compiles nothing anew.
#ifndef SOURCE_REVISION
#define SOURCE_REVISION "000000000000"
#endif

namespace Vornholt::Game::Core {

using Engine::Format;

std::string AppInfo::versionRevisionShort() { return SOURCE_REVISION; }

std::string AppInfo::version() { return Format("{0}.{1}.{2}", versionMajor, versionMinor, versionRevisionNumber); }

std::string AppInfo::minCompatibleVersion() {
    return Format("{0}.{1}.{2}", minCompatibleVersionMajor, minCompatibleVersionMinor,
                  minCompatibleVersionRevisionNumber);
}

std::string AppInfo::exactVersion() { return Format("{0}-({1})", publicVersionLong(), versionRevisionShort()); }

std::string AppInfo::publicVersionLong() { return Format("{0}.{1}", version(), versionBuildNumber); }

int32_t AppInfo::GetVersionCode(int32_t major, int32_t minor, int32_t revision) {
    // The numbers may come from a download: too large ones wrap.
    return static_cast<int32_t>(int64_t{major} * 10'000'000 + int64_t{minor} * 10'000 + revision);
}

std::array<int32_t, 3> AppInfo::ParseVersion(std::string_view text) {
    return Common::VersionHelper::ParseVersion(text);
}

}  // namespace Vornholt::Game::Core
