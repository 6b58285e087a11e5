/*
 * Checks rotations from Euler angles, the conversion of floats to whole numbers, and the random
 * numbers with the text hash. The expected values fix conventions that other code depends on: the
 * order of the three turns, rounding, and which end of a range can be drawn.
 */
#include "engine/core/math.h"
#include "engine/core/random.h"

#include <gtest/gtest.h>
#include <set>
using namespace engine;

namespace {
TEST(Math, RollComesFirstThenPitchThenYaw) {
    auto near = [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-5f; };
    EXPECT_TRUE(near(FromEuler({0, 90, 0}) * Vec3(0, 0, 1), {1, 0, 0}));          // left-handed: yaw turns the nose to the right
    EXPECT_TRUE(near(FromEuler({90, 0, 0}) * Vec3(0, 0, 1), {0, -1, 0}));         // pitch turns it down
    // Roll turns x to y, and yaw around y leaves it there. In the other order yaw would first turn
    // x to -z, which roll does not move.
    EXPECT_TRUE(near(FromEuler({0, 90, 90}) * Vec3(1, 0, 0), {0, 1, 0}));
    EXPECT_TRUE(near(FromEuler({30, 40, 50}) * Vec3(1, 2, 3),
                     FromEuler({0, 40, 0}) * (FromEuler({30, 0, 0}) * (FromEuler({0, 0, 50}) * Vec3(1, 2, 3)))));
    // Angles come back between 0 and 360, so 350 must not turn into -10. A pitch of 89 is close to
    // 90, where yaw and roll can no longer be told apart.
    for (Vec3 degrees : {Vec3(10, 20, 30), Vec3(350, 200, 0), Vec3(89, 0, 359)}) {
        Vec3 read = ToEuler(FromEuler(degrees));
        EXPECT_LT(glm::distance(read, degrees), 0.01f) << read.x << ' ' << read.y << ' ' << read.z;
    }
}
TEST(Math, EveryFloatHasItsWholeNumber) {
    // Halves go to the even neighbour: 0.5 to 0, 1.5 to 2 and -2.5 to -2.
    EXPECT_EQ(RoundToInt(0.5), 0); EXPECT_EQ(RoundToInt(1.5), 2); EXPECT_EQ(RoundToInt(-2.5), -2);
    EXPECT_EQ(ToInt(1e20), std::numeric_limits<int>::max());
    EXPECT_EQ(ToInt<int64_t>(-INFINITY), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(ToInt(NAN), 0);
}
TEST(Math, RandomNumbersKeepTheirRangeAndFollowTheirSeed) {
    Random one(7), same(7);
    std::set<int> drawn;
    for (int i = 0; i < 1000; ++i) {
        int number = one.Range(-2, 3);
        // Both generators must draw the same kinds in the same order, or they would drift apart.
        EXPECT_EQ(number, same.Range(-2, 3));
        drawn.insert(number);
        float part = one.Range(0.5f, 0.6f);
        EXPECT_TRUE(part >= 0.5f && part <= 0.6f && part == same.Range(0.5f, 0.6f));
        part = one.Part();
        EXPECT_TRUE(part >= 0 && part < 1 && part == same.Part());
    }
    // Whole numbers leave out the upper end, so 3 never appears, while a float range may reach it.
    EXPECT_EQ(drawn, (std::set{-2, -1, 0, 1, 2}));
    EXPECT_EQ(one.Range(4, 4), 4);
    EXPECT_EQ(one.Range(INT_MIN, INT_MIN + 1), INT_MIN);
    EXPECT_EQ(TextHash("flight", 6), 3914001347u);                 // stored by others: it may never change
}
}  // namespace
