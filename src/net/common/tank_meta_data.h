/*
 * Describes a tank as plain data; the texts are views that own nothing.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Vornholt::Common {

// The member order is the column order of the table in AllTanks; change both together.
struct TankMetaData {
    std::string_view TankId;
    std::string_view TankName;
    std::string_view TankRole;
    int32_t TankTier = 0;
    bool IsDeveloperTank = false;
    bool BotTank = false;
    bool IsAvailableForRotation = false;

    /// The 24 tanks by name.
    static std::array<TankMetaData, 24> AllTanks();
};

}  // namespace Vornholt::Common
