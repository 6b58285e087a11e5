#include "../flight/live_flight.h"

#include "flight/levels/manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

// In flight the back key pauses, and goes back by one step: it never does both at once, however long it is held.
struct BackKeyInFlight : LiveFlight {
    static Ref<UIManager> ui() { return ApplicationContext::current()->ui(); }
    void Back() {
        for (bool down : {true, false}) {
            Input::Events::NewFrame();
            Input::Events::Key("Escape", down);
            Frames(1);
            Input::Events::NewFrame();
            Frames(40);
        }
    }
};

TEST_F(BackKeyInFlight, GoesBackByOneStep) {
    Start("EGLL LFPG A320 landing clear");
    ui()->BackButtonEnabled = true;                    // as the boot page leaves it
    Frames(40);
    Back();
    ASSERT_TRUE(Master::Paused());
    ui()->LoadContentExtraFromTemplate("ControlRemapping")->Show();
    Frames(40);
    Back();
    EXPECT_FALSE(ui()->GetContentByName("ControlRemapping"));
    EXPECT_TRUE(Master::Paused());
    Back();
    EXPECT_FALSE(Master::Paused());

    level()->ShowSkipFlightCompletePopup();
    Frames(40);
    ASSERT_TRUE(Master::Paused());
    Back();
    EXPECT_FALSE(Master::Paused());
    EXPECT_FALSE(ui()->GetContentByName("PauseContent"));
}

}  // namespace game
