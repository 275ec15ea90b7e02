/*
 * Builds account names and turns a build's platform text into a ClientType, with no state of its
 * own.
 */
#include "net/common/global_statics.h"

namespace Vornholt::Common {

// The dot stays even when a part is absent: "Guest" without a suffix gives "Guest.", and two
// absent parts give ".".
std::string GlobalStatics::MakeFullUsername(const std::optional<std::string>& prefix,
                                            const std::optional<std::string>& suffix) {
    return prefix.value_or("") + "." + suffix.value_or("");
}

// The match is exact and case-sensitive; an absent platform equals none of the texts and ends as
// Unknown.
ClientType GlobalStatics::GetClientType(std::optional<std::string_view> platform) {
    if (platform == "ios") return ClientType::ClientTypeIOS;
    if (platform == "android") return ClientType::ClientTypeAndroid;
    if (platform == "editor windows") return ClientType::ClientTypeEditorWindows;
    if (platform == "stand-alone windows") return ClientType::ClientTypeStandAloneWindows;
    if (platform == "stand-alone linux") return ClientType::ClientTypeStandAloneLinux;
    return ClientType::Unknown;
}

}  // namespace Vornholt::Common
