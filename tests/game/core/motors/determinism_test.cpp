#include <gtest/gtest.h>

#include <algorithm>
#include <bit>

#include "game/core/motors/driving_record.h"

// Physics, mathematics and motors as the build compiles them a second time: without optimisation, in this namespace.
namespace PlainVornholt::Game::Core {
std::vector<uint32_t> DriveRecord();
}

namespace Vornholt::Game::Core {

TEST(MotorDeterminism, TenThousandTicksEndInTheSameBitsWithAndWithoutOptimisation) {
    const std::vector<uint32_t> optimised = DriveRecord(), plain = PlainVornholt::Game::Core::DriveRecord();
    ASSERT_EQ(optimised.size(), size_t(DrivingRecord::Ticks * DrivingRecord::Units * DrivingRecord::Numbers));
    ASSERT_EQ(optimised.size(), plain.size());

    const auto [a, b] = std::mismatch(optimised.begin(), optimised.end(), plain.begin());
    if (a != optimised.end()) {
        const long number = a - optimised.begin(), unit = number / DrivingRecord::Numbers;
        FAIL() << "tick " << unit / DrivingRecord::Units << ", unit " << unit % DrivingRecord::Units << ", number "
               << number % DrivingRecord::Numbers << ": " << std::bit_cast<float>(*a) << " and "
               << std::bit_cast<float>(*b);
    }
}

}  // namespace Vornholt::Game::Core
