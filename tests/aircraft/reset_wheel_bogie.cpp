#include "aircraft/systems/reset_wheel_bogie.h"

#include "../engine/world_test.h"

namespace game {

struct Wheels : WorldTest {};
TEST_F(Wheels, AreLevelOnTheGround) {
    LoadTemplate("Plane", R"({"components": [{"type": "ResetWheelBogie", "bogies": ["@Left", "@Right"]}],
        "children": [{"name": "Left", "rotation": [20, 0, 0]}, {"name": "Right", "rotation": [25, 0, 0]}]})");
    auto& wheels = *Instantiate("Plane").Get<ResetWheelBogie>();
    Frames(1);
    wheels.Reset();
    EXPECT_NEAR(wheels.node->Find("Right")->LocalEuler().x, 0, 0.01f);
    wheels.SetToInitPosition();
    EXPECT_NEAR(wheels.node->Find("Right")->LocalEuler().x, 25, 0.01f);
}

}  // namespace game
