#include "script_test.h"
#include "app/background_music_manager.h"
#include "app/player_settings.h"
#include "flight/overlay/single_control_manager_hider.h"

#include "flight/steps/mission_timer.h"

namespace game {

COMPONENT(ScriptLevel, Level)

struct Script : ScriptTest {
    Script() { Sit("A320"); }
};

TEST_F(Script, AMessageIsReadAndThenTheNextStepBegins) {
    Play<LevelStep>(Text(6));
    Frames(5);
    EXPECT_EQ(Said(), "Hello");
    Frames(int(5.8f * 50));
    EXPECT_FALSE(Done());
    Frames(10);
    EXPECT_TRUE(Done());
}
TEST_F(Script, ATapOnTheMessageEndsItsStepSoon) {
    Play<LevelStep>(Text(6));
    Frames(10);
    Manager::instance->GUIMessage->skipMessage();
    Frames(10);
    EXPECT_FALSE(Done());
    Frames(10);
    EXPECT_TRUE(Done());
}
TEST_F(Script, WhatIsNoLongerTrueWhenItsTurnComesIsNotSaid) {
    bool gearUp = true;
    Text(2)->Show();
    Frames(5);
    auto reminder = TextMessageEntity::CreateLocalized("Gear down", {.duration = 2});
    reminder->stillTrue = [&] { return gearUp; };
    reminder->Show();
    TextMessageEntity::CreateLocalized("Welcome", {.duration = 2})->Show();
    gearUp = false;
    Frames(150);
    EXPECT_EQ(Said(), "Welcome");
    EXPECT_FALSE(reminder->showed);
}
TEST_F(Script, WordsSaidSeveralTimesGoWithTheLastOfThem) {
    auto box = Instantiate("Menu/Message", canvas.Get()).Get<GUIMessage>();
    Manager::instance->GUIMessage = box;
    auto again = [](bool last) {
        return std::make_shared<LevelStep>(TextMessageEntity::CreateLocalized("Hello", {.duration = 1.33f, .hideAtEnd = last}));
    };
    flight->script.Steps = {again(false), again(false), again(true), std::make_shared<LevelStep_NeverEnd>()};
    flight->script.SetStep(0);
    Frames(100);
    EXPECT_FALSE(box->node->Get<SingleControlManager_Hider>()->isHide());
    Frames(400);
    EXPECT_TRUE(box->node->Get<SingleControlManager_Hider>()->isHide());
}
// The tower's voice says that there is a new runway, but not which one.
TEST_F(Script, WithoutSubtitlesOnlyWhatAVoiceTellsInFullIsNotWritten) {
    LoadTemplate(
        "Radio", R"({"name": "Radio", "components": [{"type": "AudioSource"}, {"type": "AudioRadio", "commAudioSource": "@Chatter"}],
        "children": [{"name": "Chatter", "components": [{"type": "AudioSource"}]}]})");
    Instantiate("Radio");
    auto isWritten = [&](const char* key) {
        Node& strip = Instantiate("Menu/Message", canvas.Get());
        strip.Get<GUIMessage>()->DisplayMessage(TextMessageEntity::CreateLocalized(key));
        Frames(5);
        const bool written = !strip.Get<SingleControlManager_Hider>()->isHide();
        strip.DestroyNow();
        return written;
    };
    EXPECT_TRUE(isWritten("com_departure"));
    RPlayerSettings::Subtitle = false;
    EXPECT_FALSE(isWritten("com_departure"));
    for (const char* key : {"com_fog", "com_changerunway", "com_enginestop"}) EXPECT_TRUE(isWritten(key)) << key;
    BackgroundMusicManager::AudioRadioEnabled = false;
    EXPECT_TRUE(isWritten("com_departure")) << "the radio is off";
    BackgroundMusicManager::AudioRadioEnabled = true;
    RPlayerSettings::Subtitle = true;
}
TEST_F(Script, AllThatIsOnlyToBeDoneHappensInOneFrame) {
    std::string done;
    auto note = [&](const char* what) { return std::make_shared<LevelStep_Do>([&done, what] { done += what; }); };
    flight->script.Steps = {note("a"), note("b"), std::make_shared<LevelStep_Wait>(2.f), note("c"), std::make_shared<LevelStep_NeverEnd>()};
    flight->script.SetStep(0);
    EXPECT_EQ(done, "ab");
    Frames(99);
    EXPECT_EQ(done, "ab");
    Frames(4);
    EXPECT_EQ(done, "abc");
}
TEST_F(Script, AnInterruptedStepBeginsAnew) {
    Play<LevelStep>(Text(3));
    Frames(100);
    flight->script.InsertSteps({std::make_shared<LevelStep>(TextMessageEntity::CreateLocalized("Listen", {.duration = 1}))});
    Frames(60);
    EXPECT_EQ(flight->script.CurrentStepIndex, 1);
    Frames(100);
    EXPECT_EQ(flight->script.CurrentStepIndex, 1);            // it has its three seconds again
    EXPECT_EQ(Said(), "Hello");
    Frames(60);
    EXPECT_EQ(flight->script.CurrentStepIndex, 2);
}
TEST_F(Script, TheGameStandsStillUntilThePilotHasUnderstood) {
    struct Understand : LevelStep {
        using LevelStep::LevelStep;
        bool understood = false;
        bool isAccomplished() override { return understood; }
    };
    auto step = std::make_shared<Understand>(Text(6));
    step->pauseWithDarkBGOnExecute = true;
    Time::scale = 0.5f;
    Play(step);
    Frames(20);
    EXPECT_EQ(Time::scale, 0);
    EXPECT_EQ(Said(), "Hello");
    step->understood = true;
    Frames(1);
    EXPECT_TRUE(Done());
    EXPECT_EQ(Time::scale, 0.5f);
}

TEST_F(Script, RemindersTakeTurnsWhileThePilotHesitates) {
    auto pool = [](bool repeat) {
        return std::make_shared<TextMessagePool>(20.f,
            TextMessagePool::Messages{TextMessageEntity::CreateLocalized("first"), TextMessageEntity::CreateLocalized("second")}, repeat);
    };
    auto reminded = [&](const std::shared_ptr<TextMessagePool>& p, float seconds) {
        std::string all;
        for (int i = 0; i < int(seconds * 50); ++i) {
            Frames(1);
            if (p->ShowIfCan()) { Frames(1); all += Said()[0]; }
        }
        return all;
    };
    EXPECT_EQ(reminded(pool(true), 65), "fsfs");
    Frames(500);
    EXPECT_EQ(reminded(pool(false), 65), "fs");
    Text(60)->Show();
    Frames(2);
    EXPECT_EQ(reminded(pool(true), 30), "");           // nobody interrupts
}
TEST_F(Script, AStepRemindsOnlyAfterItsOwnWords) {
    struct Forever : LevelStep_NeverEnd { Forever() { solicitMessagesPool = TextMessagePool::Of(20, {"do it"}), message = Text(5); } };
    Play(std::make_shared<Forever>());
    Frames(24 * 50);
    EXPECT_EQ(Said(), "");
    Frames(70);
    EXPECT_EQ(Said(), "do it");
}

TEST_F(Script, LongerTextsStayLonger) {
    struct { const char* text; MessageOptions options; float seconds;
    } cases[] = {{"", {.hideAtEnd = false}, 6}, {"", {}, 6.33f}, {"fifteen letters", {}, 3.53f}, {"just fourteen.", {}, 2.73f},
        {"{0}", {.localizationParams = {"fifteen letters"}}, 3.53f}, {"as it is told", {.duration = 3.5f}, 3.5f}};
    for (auto& c : cases) EXPECT_NEAR(TextMessageEntity::CreateLocalized(c.text, c.options)->duration, c.seconds, 1e-4) << c.text;
}

TEST_F(Script, TheMissionsClockRunsOutOnce) {
    struct LostByTime : ScriptLevel { int times = 0; };
    auto& clock = Node::Make("MissionTimer").Add<MissionTimer>();
    flight->missionTimer = &clock;
    flight->timerEnabled = true;
    clock.SetMissionTime(10);
    EXPECT_EQ(clock.getResidualTime(), 8);
    Frames(8 * 50);
    EXPECT_EQ(flight->lostBy, "");
    Frames(90);
    EXPECT_NE(flight->lostBy, "");
    EXPECT_FALSE(clock.node->ActiveSelf());
}

}  // namespace game
