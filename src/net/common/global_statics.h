#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "net/common/account.h"

namespace Vornholt::Common {

struct GlobalStatics {
    static constexpr int32_t MaxTankLevel = 15;
    static constexpr int32_t MaxComponentLevel = 5;
    /// Longest time between two automatic attacks, in seconds; also that of a unit whose attack speed is not above 0.
    static constexpr float MaxAttackDelay = 5.f;

    static constexpr std::string_view ProductName = "Vornholt";
    static constexpr std::string_view GuestUsername = "Guest";
    /// Beginning of the full names of all guest accounts.
    static constexpr std::string_view IgnoredGuestUsernameMatch = "Guest.";

    static constexpr std::array<std::string_view, 9> AWSRegions{"us-east-1",      "us-west-1",      "us-west-2",
                                                                "eu-west-1",      "eu-central-1",   "ap-southeast-1",
                                                                "ap-southeast-2", "ap-northeast-1", "sa-east-1"};

    /// Source labels of currency bookings.
    static constexpr std::string_view VCSSourceLobbyCorePurchase = "LobbyCore - Purchase";
    static constexpr std::string_view VCSSourceLobbyCoreReward = "LobbyCore - Reward";
    static constexpr std::string_view VCSSourceLobbyCoreCompensation = "LobbyCore - Compensation";

    static constexpr std::string_view SceneNameLauncher = "ClientLauncher";
    static constexpr std::string_view SceneNameLobby = "ClientLobby";

    /// Levels count from 0 inside, from 1 for the player.
    static constexpr int32_t DisplayedTankLevel(int32_t level) { return level + 1; }
    static constexpr int32_t DisplayedTankSkillLevel(int32_t level) { return level + 1; }

    /// The full account name, "prefix.suffix"; an absent part counts as empty.
    static std::string MakeFullUsername(const std::optional<std::string>& prefix,
                                        const std::optional<std::string>& suffix);

    /// The client type of a build's platform text, such as "android".
    static ClientType GetClientType(std::optional<std::string_view> platform);
};

/// Ids and display names of the two currencies of the game.
struct VCSConstants {
    static constexpr std::string_view BattePointsCurrency = "BattlePoints";
    static constexpr std::string_view BraskPointsCurrency = "BraskPoints";
    static constexpr std::string_view BattePointsCurrencyDisplayValue = "Battle Points";
    static constexpr std::string_view BraskPointsCurrencyDisplayValue = "Brask Points";
    static constexpr std::string_view NewPlayerGiftReason = "Account Creation";
};

/// The minimap scales world positions by MinimapHalfSize / MinimapCameraProjectionHalfSize, then adds the offsets.
struct MinimapSettings {
    static constexpr float MinimapHalfSize = 154.f;
    static constexpr float MinimapCameraProjectionHalfSize = 250.f;
    static constexpr float MinimapCameraOffsetX = 0.f;
    static constexpr float MinimapCameraOffsetY = 8.f;
};

}  // namespace Vornholt::Common
