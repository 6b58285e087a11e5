#include "../engine/world_test.h"
#include "foundation/maths/easing.h"
#include "foundation/maths/gradient_color_keys_helper.h"
#include "foundation/maths/intersection.h"
#include "foundation/maths/math_utilities.h"
#include "foundation/maths/resize_bicubic.h"
#include "foundation/maths/solar_zenith.h"
using namespace game;

namespace {

TEST(Lines2D, MeetOrPassEachOther) {
    auto meet = Intersection::FasterLineSegmentIntersection;
    EXPECT_TRUE(meet({0, 0}, {2, 2}, {0, 2}, {2, 0})); EXPECT_TRUE(meet({0, 2}, {2, 0}, {0, 0}, {2, 2}));
    EXPECT_TRUE(meet({0, 0}, {1, 0}, {1, 0}, {1, 5}));
    EXPECT_FALSE(meet({0, 0}, {2, 0}, {0, 1}, {2, 1})); EXPECT_FALSE(meet({0, 0}, {1, 1}, {0, 4}, {4, 0}));
}
TEST(Lines3D, MeetOrPassEachOther) {
    auto meet = Intersection::LineLineIntersection;
    EXPECT_EQ(meet({0, 0, 0}, {4, 0, 0}, {1, -1, 0}, {0, 1, 0}), Vec3(1, 0, 0));
    EXPECT_FALSE(meet({0, 0, 0}, {4, 0, 0}, {5, -1, 0}, {0, 1, 0})); EXPECT_FALSE(meet({0, 0, 0}, {4, 0, 0}, {1, -1, 1}, {0, 1, 0}));
    EXPECT_FALSE(meet({0, 0, 0}, {4, 0, 0}, {0, 1, 0}, {1, 0, 0}));
    auto nearest = Math3d::NearestPointOnFiniteLine;
    EXPECT_EQ(nearest({0, 0, 0}, {4, 0, 0}, {1, 3, 0}), Vec3(1, 0, 0)); EXPECT_EQ(nearest({0, 0, 0}, {4, 0, 0}, {9, 3, 0}), Vec3(4, 0, 0));
    EXPECT_EQ(nearest({1, 1, 1}, {1, 1, 1}, {9, 3, 0}), Vec3(1, 1, 1));
}
TEST(Easings, FollowTheirCurves) {
    using enum EasingType;
    EXPECT_FLOAT_EQ(Easing::EaseOut(0.5, Quadratic), 0.75f); EXPECT_FLOAT_EQ(Easing::EaseIn(0.5, Cubic), 0.125f);
    EXPECT_FLOAT_EQ(Easing::EaseOut(0.5, Cubic), 0.875f); EXPECT_EQ(Easing::EaseIn(0.5, Step), 1);
    for (auto type : {Step, Linear, Sine, Quadratic, Cubic, Quartic, Quintic}) {
        EXPECT_NEAR(Easing::EaseIn(0, type), 0, 1e-6) << Name(type); EXPECT_NEAR(Easing::EaseIn(1, type), 1, 1e-6) << Name(type);
        EXPECT_NEAR(Easing::EaseOut(0, type), 0, 1e-6) << Name(type); EXPECT_NEAR(Easing::EaseOut(1, type), 1, 1e-6) << Name(type);
    }
    EXPECT_THROW(Easing::EaseIn(0, EasingType(9)), std::invalid_argument);
    EXPECT_NEAR(MathUtilities::Ease(0, 0.3f, 0.7f), 0, 1e-6); EXPECT_NEAR(MathUtilities::Ease(0.5f, 0.3f, 0.7f), 0.5f, 1e-6);
    EXPECT_NEAR(MathUtilities::Ease(1, 0.3f, 0.7f), 1, 1e-6);
}
TEST(Rotations, AreInterpolated) {
    auto near = [](const Quat& a, const Quat& b) { return std::abs(glm::dot(a, b)) > 0.99999f; };
    Quat a = FromEuler({0, 0, 0}), b = FromEuler({0, 90, 0}), c = FromEuler({0, 180, 0});
    EXPECT_TRUE(near(MathUtilities::Slerp(a, a, 0.3f), a)); EXPECT_TRUE(near(MathUtilities::Slerp(a, b, 0.5f), FromEuler({0, 45, 0})));
    EXPECT_TRUE(near(MathUtilities::GetQuatExp(MathUtilities::GetQuatLog(b)), b));
    EXPECT_TRUE(near(MathUtilities::GetSquadIntermediate(a, b, c), b));                  // an even turn needs no detour
    EXPECT_TRUE(near(MathUtilities::GetQuatSquad(0.5f, a, b, a, b), FromEuler({0, 45, 0})));
}
TEST(Sun, StandsOverTheEquatorAtNoon) {
    Time::utc = DateTime::Of(2023, 3, 20, 12, 0, 0, DateTime::Utc);
    EXPECT_NEAR(SolarZenith::ComputeSolarZenith(0, 0), 2, 2); EXPECT_NEAR(SolarZenith::ComputeSolarZenith(90, 0), 90, 1);
    EXPECT_NEAR(SolarZenith::ComputeSolarZenith(0, 180), 178, 2);
    EXPECT_EQ(SolarZenith::ConvertToJulian2000(DateTime::Of(2000, 1, 1)), 0);
    EXPECT_EQ(SolarZenith::ConvertToJulian2000(DateTime::Of(2000, 3, 1, 12)), 60.5f);
}
TEST(Heights, StayLevelAndGetRoughOutsideCities) {
    EXPECT_NEAR(ResizeBicubic::BiCubicKernel(0), 2.0 / 3, 1e-9); EXPECT_EQ(ResizeBicubic::BiCubicKernel(2.5), 0);
    auto texture = [](uint32_t pixel) {
        auto t = Texture::Make(16, 16, Texture::NoMipmaps);
        t->SetPixels(std::vector<uint32_t>(256, pixel));
        return t;
    };
    std::vector<float> noise(65 * 65);
    noise[65 * 2 + 3] = 0.5f;
    float half = 128 / 255.0f;
    auto ground = texture(0xFF000080), desert = texture(0xFF000000), city = texture(0xFF0000FF);
    auto wild = ResizeBicubic::Resize(*ground, noise, *desert, 0, 0), town = ResizeBicubic::Resize(*ground, noise, *city, 0, 0);
    EXPECT_NEAR(wild[0][0], half, 1e-5); EXPECT_NEAR(wild[2][3], half * 1.5f, 1e-5); EXPECT_NEAR(town[2][3], half, 1e-5);
}
TEST(Gradients, ReadHexKeys) {
    auto keys = GradientColorKeysHelper::ColorKeys({{"#FF0000", 0}, {"0000FF", 1}});
    EXPECT_EQ(keys[1].color, Color(0, 0, 1)); EXPECT_EQ(keys[1].time, 1);
}

}  // namespace
