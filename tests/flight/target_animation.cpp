#include "flight/target_animation.h"

#include "../engine/world_test.h"

namespace game {

struct Markers : WorldTest {};
TEST_F(Markers, GrowWithTheDistanceAndRestWhenNobodyFlies) {
    auto& marker = Node::Make("Marker").Add<TargetAnimation>();
    Vec3 aircraft{0, 0, 100};
    auto before = std::exchange(TargetAnimation::AircraftPosition, [&] { return std::optional(aircraft); });
    Frames(1);
    EXPECT_NEAR(marker.node->LocalScale().x, 3.017f, 0.001f);
    aircraft.z = 9000;
    Frames(1);
    EXPECT_EQ(marker.node->LocalScale(), Vec3(20, 50, 20));
    TargetAnimation::AircraftPosition = {};
    Frames(1);
    EXPECT_FALSE(marker.Enabled());
    TargetAnimation::AircraftPosition = before;
}

}  // namespace game
