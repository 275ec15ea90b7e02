/*
 * Answers what a profile level or tank level stands for, from two sources: the client
 * configuration supplies icons and titles, and the lobby's server data supplies the requirements.
 * Nothing is cached, so each call sees the current data. Calls differ in what they do when data is
 * absent: some have a fallback, others demand it.
 */
#include "client/context/levels.h"

#include <algorithm>
#include <stdexcept>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/core/require.h"
#include "engine/render/sprite.h"
#include "game/core/loading/common_context.h"
#include "net/common/ability_points.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"

namespace Vornholt::Game::Client {

namespace {

/// A level beyond the table looks like the last one.
const AvatarLevelData& AvatarOf(int32_t profileLevel) {
    const auto& levels = Configuration().AvatarData.Levels;
    if (levels.empty()) throw std::runtime_error("The client configuration has no avatar levels");
    // Takes the first entry at or above the level, so the table must ascend. With entries 5, 10
    // and 20, level 6 gets entry 10 and level 25 gets entry 20.
    const auto found = std::ranges::find_if(levels, [&](const auto& entry) { return entry.Level >= profileLevel; });
    return found != levels.end() ? *found : levels.back();
}

}  // namespace

bool IsThresholdLevel(int32_t profileLevel) {
    // Only an exact match counts, unlike in `AvatarOf`.
    return std::ranges::count(Configuration().AvatarData.Levels, profileLevel, &AvatarLevelData::Level) > 0;
}

Ref<Engine::Sprite> GetProfileLevelIcon(int32_t profileLevel) { return AvatarOf(profileLevel).Icon; }

std::string GetProfileLevelTitle(int32_t profileLevel) { return NLS::Localize(AvatarOf(profileLevel).Title); }

std::string GetProfileLevelTitleShort(int32_t profileLevel) { return NLS::Localize(AvatarOf(profileLevel).TitleShort); }

int32_t ItemCustomizationProfileLevelRequirement() {
    const auto& server = Data().GlobalServerData;
    return server ? server->ItemCustomizationProfileLevelRequirement : 0;
}

Ref<Engine::Sprite> GetTankLevelIcon(int32_t tankLevel) {
    const auto& icons = Configuration().TankLevelIcons;
    // Must precede the clamp, whose upper bound would otherwise be -1, below its lower one.
    if (icons.empty()) return nullptr;
    const auto index = std::clamp<ptrdiff_t>(tankLevel, 0, std::ssize(icons) - 1);
    return Core::CommonContext::Current().GetSpriteFromBundle(icons[static_cast<size_t>(index)]);
}

int32_t TechLevelFromTankLevel(int32_t tankLevel) {
    const auto& required = Engine::Require(Data().GlobalServerData).ComponentTankLevelRequirements;
    if (required.empty()) return 0;
    // Starts at the second entry, so the result is never negative. With {0, 5, 10}, tank level 7
    // stops at index 2 and gives 1; level 10 reaches the end and gives 2.
    const auto unmet =
        std::find_if(required.begin() + 1, required.end(), [&](int32_t level) { return level > tankLevel; });
    return static_cast<int32_t>(unmet - required.begin() - 1);
}

int32_t DroneLevelFromTankLevel(int32_t tankLevel) {
    return Engine::Require(Context().AbilityPointsCalculator()).CalculateDroneLevel(tankLevel);
}

}  // namespace Vornholt::Game::Client
