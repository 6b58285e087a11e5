#include "../ui/ui_test.h"
#include "pages/flights/flights_content.h"
#include "pages/hangar_stand.h"
#include "small_lesson.h"
#include "pages/tutorial/waiting_steps.h"
#include "world/rw_main.h"

namespace game {

// Each step by itself, on a small page.
struct TutorialSteps : UITest, SmallLesson {
    Node& page = Node::Make("Page", ui->GetParent(true, 1)->node);
    Node& Begin(const std::string& components, const std::string& children = "") {
        Node& made = SmallLesson::Begin(components, children);
        Run(0.1f);
        return made;
    }
    Button& Key(const char* name) {
        Node& key = Node::Make(name, &page);
        key.Add<RectTransform>().SetSizeDelta({200, 100});
        key.Add<Image>();
        return key.Add<Button>();
    }
};

TEST_F(TutorialSteps, PassTheTapOnToTheKeyThatTheyShow) {
    Button& key = Key("Land");
    int landed = 0;
    key.clicked.Add(nullptr, [&] { ++landed; });
    Begin(R"({"type": "TutorialStepButtonClick", "buttonName": "Land"})");
    ASSERT_TRUE(lesson->Area()->Active());
    EXPECT_TRUE(key.node->Get<Canvas>()) << "it stands out of the dark";
    for (int twice = 0; twice < 2; ++twice) lesson->Area()->Get<Button>()->Click();
    EXPECT_EQ(landed, 1);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(key.node->Get<Canvas>());

    Begin(R"({"type": "TutorialStepButtonClick", "buttonName": "Nowhere"})");
    EXPECT_EQ(ended, 0);                               // it may still come
    Run(6);
    EXPECT_EQ(ended, 1);                               // nobody waits for ever
}

// Somebody turns his phone while the game is paused.
TEST_F(TutorialSteps, HoldToTheirPlacesWhenTheScreenTurns) {
    Button& key = Key("Land");
    int landed = 0;
    key.clicked.Add(nullptr, [&] { ++landed; });
    Node& step = Begin(R"({"type": "TutorialStepButtonClick", "buttonName": "Land", "besidePanel": true})");
    lesson->SetBackground(*step.Get<TutorialStep>());
    Node& skip = *lesson->node->Find("Skip");
    auto corner = [](const Node& node) {
        Vec3 corners[4];
        node.Rectangle()->WorldCorners(corners);
        return Vec2(corners[2]);
    };
    auto besideMiddle = [&] {                          // units
        Vec2 place;
        EXPECT_TRUE(lesson->node->Rectangle()->ScreenToLocal(corner(skip), place));
        return place.x - lesson->node->Rectangle()->LocalRect().Center().x;
    };
    const float before = besideMiddle();

    Time::scale = 0;
    for (Vec2 size : {Vec2(1440, 1080), Vec2(2520, 1080)}) {
        SetScreen(int(size.x), int(size.y));
        key.node->Rectangle()->SetAnchoredPosition(size / 8.f);
        Run(0.2f);
        EXPECT_NEAR(corner(*lesson->Area()).x, corner(*key.node).x, 1);
        EXPECT_NEAR(corner(*lesson->Area()).y, corner(*key.node).y, 1);
        EXPECT_NEAR(besideMiddle(), before, 1) << "it leaves its place beside the panel";
    }
    lesson->Area()->Get<Button>()->Click();
    EXPECT_EQ(landed, 1);
    EXPECT_EQ(ended, 1);
    Time::scale = 1;
}

// Nothing is covered by her: what stands where she does comes back once she has spoken.
TEST_F(TutorialSteps, HideWhatSheWouldStandBefore) {
    auto debrief = ui->GetOrLoadContentForCurrentPageFromTemplate("MissionEndContentExam");
    auto keys = debrief->node->Find("Keys");
    Node& step = Begin(
        R"({"type": "TutorialStepDialogue", "dialogueKey": "welcome", "hides": ["MissionEndContentExam/Keys", "MissionEndContentExam/Nothing"]})");
    EXPECT_FALSE(keys->ActiveSelf());
    EXPECT_TRUE(Logged("There is no MissionEndContentExam/Nothing to hide"));
    step.Destroy();
    Run(0.1f);
    EXPECT_TRUE(keys->ActiveSelf());
}

TEST_F(TutorialSteps, LeaveThePageAsItWas) {
    Node &seen = *Key("Seen").node, &hidden = *Key("Hidden").node;
    hidden.Add<CanvasGroup>().SetAlpha(0);
    Time::scale = 1;
    Node& step = Begin(R"({"type": "TutorialStepChangeObjectsVisibility", "objsNames": ["Seen", "Missing"]},
                          {"type": "TutorialStepChangeObjectsVisibility", "objsNames": ["Hidden", "Seen"], "useCanvasGroup": true, "activate": true},
                          {"type": "TutorialStepCustom", "freezeTimeDuringStep": true})");
    EXPECT_FALSE(seen.Active());
    EXPECT_EQ(hidden.Get<CanvasGroup>()->Alpha(), 1);
    Run(1.5f);
    EXPECT_EQ(Time::scale, 0);
    step.DestroyNow();                                 // somebody skips it all
    EXPECT_TRUE(seen.Active());
    EXPECT_EQ(hidden.Get<CanvasGroup>()->Alpha(), 0);
    EXPECT_EQ(Time::scale, 1);
}

TEST_F(TutorialSteps, CanBeMadeOfOthers) {
    const std::string waits =
        R"({"name": "Parts", "components": [{"type": "TutorialStepWaitSeconds", "secondsToWait": 0.5}, {"type": "TutorialStepWaitSeconds", "secondsToWait": 1}]},
                                 {"name": "Quick", "components": [{"type": "TutorialStepWaitSeconds", "secondsToWait": 0.5}]}, {"name": "Slow", "components": [{"type": "TutorialStepCustom"}]})";
    Begin(R"({"type": "TutorialMultiStep", "steps": ["@Quick", "@Slow"]})", waits);
    Run(0.8f);
    EXPECT_EQ(ended, 1) << "with the first of them";
    Begin(R"({"type": "TutorialSubSteps", "substepsObj": "@Parts"})", waits);
    Run(1.2f);
    EXPECT_EQ(ended, 0) << "only after the last of them";
    Run(1);
    EXPECT_EQ(ended, 1);
    Begin(R"({"type": "TutorialSubSteps", "substepsObj": "@Parts", "completeStepWithLastStepEnd": false})", waits);
    Run(3);
    EXPECT_EQ(ended, 0);
}

TEST_F(TutorialSteps, MoveThePageAndPutItBack) {
    Node& made = Instantiate(*LoadTemplate("Tests/Page", R"({"name": "Made", "components": [{"type": "RectTransform"}], "children": [
        {"name": "List", "components": [{"type": "RectTransform", "size": [200, 100]}, {"type": "ScrollRect", "content": "@List/Rows"}],
         "children": [{"name": "Rows", "components": [{"type": "RectTransform", "size": [200, 1000]}]}]},
        {"name": "Star", "components": [{"type": "RectTransform"},
         {"type": "ScaleAnimator", "rectTransf": "@Star", "starting": [1, 1, 1], "target": [3, 3, 3],
          "animationDuration": 1}]}]})"), &page);
    Node &list = *made.Find("List"), &rows = *list.Find("Rows"), &star = *made.Find("Star");
    Begin(R"({"type": "TutorialStepScrollTo", "objName": "List", "normalizedPos": [0, 1], "completeStepOnEnd": true})");
    EXPECT_EQ(ended, 1);
    const float above = rows.Rectangle()->AnchoredPosition().y;
    Begin(R"({"type": "TutorialStepScrollTo", "objName": "List", "normalizedPos": [0, 0]})");
    EXPECT_NEAR(std::abs(rows.Rectangle()->AnchoredPosition().y - above), 900, 1) << "all the way";
    EXPECT_EQ(ended, 0);

    Node& all = Begin(R"({"type": "TutorialStepEvidenceElementsOfType", "compType": "ScrollRect"})");
    EXPECT_TRUE(list.Get<Canvas>()) << "it stands out of the dark";
    EXPECT_FALSE(star.Get<Canvas>());
    all.DestroyNow();
    EXPECT_FALSE(list.Get<Canvas>());

    auto debrief = ui->GetOrLoadContentForCurrentPageFromTemplate("MissionEndContentExam");
    debrief->canvasGroup()->SetBlocksRaycasts(true);
    Node& lock = Begin(R"({"type": "TutorialStepLockContentsInput", "contentNames": ["MissionEndContentExam"]})");
    EXPECT_FALSE(debrief->canvasGroup()->BlocksRaycasts());
    lock.DestroyNow();
    EXPECT_TRUE(debrief->canvasGroup()->BlocksRaycasts());

    Node& turn = Begin(R"({"type": "TutorialStepAnimateObj", "objName": "Star", "resetAtEnd": true})");
    Run(0.5f);
    EXPECT_GT(star.LocalScale().x, 1.2f);
    turn.DestroyNow();
    EXPECT_EQ(star.LocalScale().x, 1);
    Begin(R"({"type": "TutorialStepUIAnimation", "animation": "@"},
             {"type": "UISceneAnimatorScheduler", "animatorsGroups": [{"animations": ["@Own"]}]})",
        R"({"name": "Own", "components": [{"type": "RectTransform"}, {"type": "ScaleAnimator", "rectTransf": "@Own",
            "schedulingTimeSecs": 1, "starting": [1, 1, 1], "target": [2, 2, 2], "animationDuration": 1}]})");
    EXPECT_EQ(ended, 0);
    Run(1.5f);
    EXPECT_EQ(ended, 1);
}

TEST_F(TutorialSteps, WaitForWhatTheyAreNamedAfter) {
    auto debrief = ui->GetOrLoadContentForCurrentPageFromTemplate("MissionEndContentExam");
    const std::pair<const char*, std::function<void()>> waits[] = {
        {R"("TutorialStepWaitForContentTransition", "contentName": "MissionEndContentExam")", [&] { debrief->Show(); }},
        {R"("TutorialStepWaitExpandEnd")", [] { FlightsContent::CellViewExpanded(); }},
        {R"("TutorialStepWairForAircraftLoad")", [] { HangarStand::AircraftReady(); }}};
    for (auto& [step, happens] : waits) {
        Node& waiting = Begin(R"({"type": )" + std::string(step) + "}");
        EXPECT_EQ(ended, 0) << step;
        happens();
        Run(1);
        EXPECT_EQ(ended, 1) << step;
        waiting.DestroyNow();
    }
    debrief->Hide();
    Begin(R"({"type": "TutorialStepWaitForUIIdle"})");
    EXPECT_EQ(ended, 0);
    Run(1);
    EXPECT_EQ(ended, 1) << "nothing moves any more";
}

TEST_F(TutorialSteps, WaitForTheRightAirport) {
    auto airplane = std::make_shared<AirplaneData>();
    airplane->AirportIds = {"EGLL"};
    RW_Main::SetFlightAirplane(airplane, RW_Main::ProgressionType::Main);
    Node& step = Begin(R"({"type": "TutorialStepWaitAirportSelection"})");
    auto open = [](const char* ident) {
        auto airport = std::make_shared<RW_Airport>();
        airport->Ident = ident;
        FlightsContent::AirportSelected(airport);
    };
    open("LFPG");
    EXPECT_EQ(ended, 0);
    open("EGLL");
    open("EGLL");
    EXPECT_EQ(ended, 1);
    step.DestroyNow();
    RW_Main::SetFlightAirplane(nullptr, RW_Main::ProgressionType::Main);
}

}  // namespace game
