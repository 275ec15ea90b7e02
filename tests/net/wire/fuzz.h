/*
 * Copies the root, damages the copy and decodes it. A copy that decodes is written, read and
 * written again, and the two frames must agree; the damaged bytes themselves are no measure, since
 * they need not have the form that the serializer writes.
 */
#pragma once

#include <gtest/gtest.h>

#include <random>

#include "net/wire/buffer.h"
#include "net/wire/hex.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net {

/// Reads damaged copies of a root. Each must fail with a `WireError`, or give a message that can be written, and read
/// again as the same one. FUZZ_RUNS=100000 ./test protocol tries longer, FUZZ_SEED something else.
inline void ExpectSurvivesDamage(const Serializer& serializer, std::span<const uint8_t> root) {
    const auto setting = [](const char* name, int otherwise) {
        const char* text = std::getenv(name);
        return text ? std::atoi(text) : otherwise;
    };
    static const int runs = setting("FUZZ_RUNS", 50);
    // One generator serves the calls of a whole process, so the damage that a root gets depends on
    // the calls before it. To repeat a failure, keep the seed, the number of runs and the order of
    // the tests.
    static std::mt19937 random(setting("FUZZ_SEED", 1));
    const auto below = [](size_t end) { return random() % end; };

    for (int run = 0; run < runs; ++run) {
        std::vector<uint8_t> damaged(root.begin(), root.end());
        // The limit is drawn anew at each check: i = 0 passes whatever comes, i = 3 needs a 3, and
        // i = 4 cannot pass. Stopping at an empty copy keeps below from dividing by zero.
        for (size_t i = 0; i <= below(4) && !damaged.empty(); ++i) {
            const auto at = damaged.begin() + below(damaged.size());
            switch (below(6)) {
                case 0:
                    *at ^= 1 << below(8);
                    break;
                case 1:
                    *at = static_cast<uint8_t>(random());
                    break;
                case 2:
                    *at += below(2) ? 1 : -1;
                    break;
                case 3:
                    damaged.erase(at);
                    break;
                case 4:
                    damaged.insert(at, static_cast<uint8_t>(random()));
                    break;
                case 5:
                    damaged.resize(at - damaged.begin());
                    break;
            }
        }
        try {
            std::shared_ptr<Message> message;
            try {
                message = serializer.Decode(damaged);
            } catch (const WireError&) {
                continue;
            }
            message->ToString();
            const auto once = serializer.Encode(*message);
            const auto twice = serializer.Encode(*serializer.Decode(once->Root()));
            ASSERT_EQ(ToHex(once->Frame), ToHex(twice->Frame)) << "from " << ToHex(damaged);
        } catch (const std::exception& error) {
            FAIL() << error.what() << " from " << ToHex(damaged);
        }
    }
}

}  // namespace Vornholt::Net
