/*
 * Checks that references find a late target once, turn null when the target dies, and throw when
 * used empty.
 */
#include "engine/core/ref.h"

#include <gtest/gtest.h>

namespace Engine {

TEST(RefTest, CopiesOfALateReferenceSearchOnce) {
    struct Search : LateTarget {
        Referable* Target;
        int* Times;
        Search(Referable* target, int* times) : Target(target), Times(times) {}
        // Counts the searches, which shows whether copies share one result.
        Result Find() override {
            ++*Times;
            return {Target, Target};
        }
    };
    int times = 0;
    auto target = std::make_unique<Referable>();
    const auto late = Ref<Referable>::Late(std::make_unique<Search>(target.get(), &times));

    for (int i = 0; i < 3; ++i) {
        const Ref<Referable> copy = late;
        EXPECT_EQ(copy.Get(), target.get());
    }
    EXPECT_EQ(times, 1);

    // This copy is not asked until its target is gone, so it must turn null without a Get before.
    const Ref<Referable> unasked = late;
    target = nullptr;
    EXPECT_EQ(unasked, nullptr);
    EXPECT_EQ(late, nullptr);
}

TEST(RefTest, AnEmptyOneThrowsWhereItIsUsed) {
    auto target = std::make_unique<Referable>();
    const Ref<Referable> ref = target.get();
    target = nullptr;
    // The arrow itself throws, before IsExpired is called.
    EXPECT_THROW(ref->IsExpired(), NullReferenceError);
    EXPECT_THROW(Require(target), NullReferenceError);
    EXPECT_THROW(At(std::string("ab"), -1), std::out_of_range);
}

}  // namespace Engine
