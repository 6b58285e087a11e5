#include "../steps/script_test.h"

#include "app/texts/localization.h"
#include "flight/tutorial/tutorial_scene.h"

namespace game {

struct Lesson : ScriptTest {
    std::string log;
    Lesson() { Sit("A320"); }
    // A step that tells its name when it begins and ends.
    std::shared_ptr<TutorialStepGyro> Step(const char* name, std::shared_ptr<ITutorialAction> action) {
        return std::make_shared<TutorialStepGyro>(std::move(action), [this, name] { log += name; }, [this, name] { log += Upper(name); });
    }
    static auto Seconds(float s) { return std::make_shared<WaitForSecondsTutorialAction>(s); }
    void Run(TutorialStepper& stepper, int frames) { for (int i = 0; i < frames; ++i) Frames(1), stepper.Tick(); }
};

TEST_F(Lesson, OneStepFollowsTheOther) {
    TutorialStepper stepper({Step("a", Seconds(0)), Step("b", Seconds(0)), Step("c", Seconds(1))});
    stepper.StartTutorial();
    EXPECT_EQ(log, "a");
    Run(stepper, 1);
    EXPECT_EQ(log, "aAb");
    Run(stepper, 1);
    EXPECT_EQ(log, "aAbBc");
    Time::scale = 0;
    Run(stepper, 100);                                 // nobody waits for seconds that don't pass
    EXPECT_FALSE(stepper.IsFinished);
    Time::scale = 1;
    Run(stepper, 52);
    EXPECT_TRUE(stepper.IsFinished);
    EXPECT_EQ(log, "aAbBcC");
}

TEST_F(Lesson, WhoRollsOneWayIsAskedForTheOther) {
    Aircraft& a = Fly("A320", 2000);
    a.SetEnabled(false);
    std::string tips;
    TutorialStepper stepper({std::make_shared<TutorialRollAircraftStep>(
        [&](const std::string& id) { tips += id + ' '; }, TutorialStepGyro::Then(), flight->ActiveAircraft)});
    stepper.StartTutorial();
    a.SetAsseH(0.2f);
    Run(stepper, 59);
    EXPECT_EQ(tips.find("Tilt"), tips.npos);
    Run(stepper, 60);
    EXPECT_NE(tips.find("TutorialGyro_TiltLeft"), tips.npos) << tips;
    Run(stepper, 100);                                 // on and on to the same side: that takes nothing back
    a.SetAsseH(-0.5f);
    Run(stepper, 22);
    EXPECT_FALSE(stepper.IsFinished);
    Run(stepper, 4);
    EXPECT_TRUE(stepper.IsFinished);
}

TEST_F(Lesson, TipsBringTheirPictures) {
    auto tips = Resources::Load<TutorialSequence>("Tutorials/TutorialGyro");
    auto& tip = Instantiate<TutorialSceneTip>("Tutorials/Tip", canvas.Get());
    tip.DisplayInformation(*tips->GetDataFromId("TutorialGyro_TiltAway"));
    Frames(30);
    EXPECT_TRUE(tip.node->ActiveSelf());
    auto holder = tip.node->Find("Picture");
    ASSERT_EQ(holder->Children().size(), 1u);
    const float narrow = tip.node->Find("Text")->Rectangle()->Size().x;
    tip.SetTipInformation({"", "no_such_text", "In English", ""});
    Frames(2);
    EXPECT_TRUE(holder->Children().empty());
    EXPECT_EQ(tip.node->Find("Text")->Get<Label>()->Text(), "In English");
    EXPECT_GT(tip.node->Find("Text")->Rectangle()->Size().x, narrow);
    tip.Hide();
    Frames(30);
    EXPECT_FALSE(tip.node->ActiveSelf());
}

}  // namespace game
