/*
 * Feeds raw events into Input::Events and checks what a game reads from Input before and after
 * NewFrame. Presses and releases stay visible for the frame in which they arrive, even when both
 * come between two frames. Touches go further: a finger shows one phase per frame, and what does
 * not fit waits for the next. The mouse and the controllers run through the same frame step.
 */
#include "engine/input/input.h"
#include "world_test.h"

using namespace engine;
using Phase = Input::Phase;

namespace {
struct InputTest : WorldTest {
    static std::string Fingers() {                    // "0Began(5,5) ..."
        std::string all;
        for (auto& t : Input::Touches())
            all += std::to_string(t.finger) + Name(t.phase) + "(" + std::to_string(int(t.position.x)) + "," +
                std::to_string(int(t.delta.x)) + ") ";
        return all;
    }
};

TEST_F(InputTest, KeysHaveEdgesAndAQuickPressIsSeen) {
    Input::Events::Key("Escape", true);
    Input::Events::Key("A", true);
    Input::Events::Key("A", false);
    EXPECT_TRUE(Input::KeyDown(27));
    // A was pressed and released within one frame. Key stays true until NewFrame, so a game that
    // asks only once per frame does not miss it.
    EXPECT_TRUE(Input::KeyDown("A") && Input::Key("A") && Input::KeyUp("A"));
    EXPECT_EQ(Input::AnyKeyDown(), "Escape");
    Input::Events::Text("é");
    Input::Events::Text("a");
    EXPECT_EQ(Input::typed, "éa");
    Input::Events::NewFrame();
    Input::Events::Key("Escape", true);               // a repeated key is no new press
    EXPECT_TRUE(Input::Key("Escape"));
    EXPECT_FALSE(Input::KeyDown("Escape") || Input::Key("A") || Input::KeyUp("A"));
    // Joined so that one comparison shows both are empty.
    EXPECT_EQ(Input::typed + Input::AnyKeyDown(), "");
}

TEST_F(InputTest, EveryFingerBeginsAndEndsInFramesOfItsOwn) {
    Input::Events::Touch(1, Phase::Began, {10, 0});
    Input::Events::Touch(1, Phase::Moved, {30, 0});
    Input::Events::Touch(1, Phase::Moved, {50, 0});
    Input::Events::Touch(2, Phase::Began, {5, 0});
    Input::Events::Touch(1, Phase::Ended, {50, 0});
    Input::Events::Touch(1, Phase::Began, {7, 0});
    Input::Events::Touch(9, Phase::Moved, {7, 0});    // never began
    // Finger 1 shows only its beginning at 10. Its moves, its end and its second beginning wait.
    EXPECT_EQ(Fingers(), "1Began(10,0) 2Began(5,0) ");
    Input::Events::NewFrame();
    // The two moves are folded into the end: from 10 to 50 is a delta of 40.
    EXPECT_EQ(Fingers(), "1Ended(50,40) 2Stationary(5,0) ");
    Input::Events::Touch(2, Phase::Moved, {6, 0});
    Input::Events::Touch(2, Phase::Moved, {8, 0});
    // Moves within one frame add up: 5 to 6 to 8 is a delta of 3.
    EXPECT_EQ(Fingers(), "1Ended(50,40) 2Moved(8,3) ");
    Input::Events::NewFrame();
    // The second touch of finger 1 is a new one, so it stands behind finger 2.
    EXPECT_EQ(Fingers(), "2Stationary(8,0) 1Began(7,0) ");
}

TEST_F(InputTest, TheMouseIsAlsoATouch) {
    Input::Events::Mouse({3, 4});
    EXPECT_EQ(Fingers(), "");
    Input::Events::Mouse({3, 4}, 1, true);
    EXPECT_EQ(Fingers(), "");                         // only its first button
    Input::Events::Mouse({3, 4}, 0, true);
    Input::Events::Mouse({3, 4}, 0, false);
    // Button 0 is already up again but still counts for this frame; button 1 was never released.
    EXPECT_TRUE(Input::MouseButton(0) && Input::MouseButton(1));
    EXPECT_EQ(Fingers(), "0Began(3,0) ");
    Input::Events::NewFrame();
    EXPECT_FALSE(Input::MouseButton(0));
    EXPECT_EQ(Fingers(), "0Ended(3,0) ");
    EXPECT_EQ(Input::Mouse(), Vec2(3, 4));
    Input::Events::Wheel(1);
    Input::Events::Wheel(0.5f);
    EXPECT_FLOAT_EQ(Input::Wheel(), 1.5f);
}

TEST_F(InputTest, ControllersComeAndGo) {
    // Two axes and two buttons, so index 1 is the last valid one for each.
    Input::Events::Plug({7, "Yoke", "guid", {0, 0}, {false, false}, {}});
    Input::Events::Axis(7, 1, -0.5f);
    Input::Events::Axis(7, 2, 1);                     // it has no such axis
    Input::Events::Button(7, 1, true);
    Input::Events::Button(7, 1, false);
    ASSERT_EQ(Input::Controllers().size(), 1u);
    // This reference must not be used after Unplug, which takes the controller out of the list.
    auto& yoke = Input::Controllers()[0];
    EXPECT_EQ(yoke.axes, (std::vector<float>{0, -0.5f}));
    EXPECT_TRUE(yoke.pressed[1] && !yoke.buttons[1]);
    Input::Events::NewFrame();
    EXPECT_FALSE(yoke.pressed[1]);
    Input::Events::Unplug(7);
    Input::Events::Button(7, 1, true);
    EXPECT_TRUE(Input::Controllers().empty());
}
}  // namespace
