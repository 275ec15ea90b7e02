#include "client/context/profile_level_progress_percentage.h"

#include "client/context/cached_prefs.h"
#include "client/context/data_context.h"
#include "protocol/lobby/profile.h"

namespace Vornholt::Game::Client {

float CalculateProfileLevelPercentage() {
    const auto& profile = Data().ProfileLevel;
    if (!profile) return CachedPrefs::Lobby::ProfileLevelProgressPercentage();
    const auto gained = static_cast<float>(profile->NewProfilePointsSinceLastProfileLevelUp);
    const auto needed = static_cast<float>(profile->ProfilePointsForNextProfileLevelUp);
    return profile->IsMaxLevel || needed <= 0 ? 100 : gained * 100 / needed;
}

}  // namespace Vornholt::Game::Client
