#pragma once

#include <cstdint>
#include <vector>

namespace Vornholt::Game::Core {

/// The same long drive every time: units that turn, reverse, collide and are pushed about. Gives the bits of all their
/// numbers after each tick, unit by unit; the first number tells which end leads.
std::vector<uint32_t> DriveRecord();

struct DrivingRecord {
    static constexpr int Ticks = 10'000, Units = 5, Numbers = 13;
};

}  // namespace Vornholt::Game::Core
