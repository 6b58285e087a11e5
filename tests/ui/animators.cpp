/*
 * Tests the rules the animators share, and the scheduler that starts them in groups. Gauge is an
 * animator whose value is its own progress and which writes the events it hears into a string, so
 * a test can compare both how far it came and in what order it told so. Schedule adds five gauges
 * in three groups and a scheduler, with a string of its own for the groups that were started. As
 * frames apply what was reached before them, Run(0.6f) shows half a second.
 */
#include "ui_test.h"
#include "ui/animators/slide_animator.h"
#include "ui/animators/ui_scene_animator_scheduler.h"

namespace game {

// Shows its progress and writes down what happens to it.
struct Gauge : ValueAnimator<float> {
    Gauge() { m_target = 1; m_animationDuration = 1; m_animationCurve = Curve::Linear(0, 0, 1, 1); }
    void Apply(const float& v) override { value = v; }
    // Lies outside the range of 0 to 1, so a value that was not yet applied can be told apart.
    float value = -1;
    std::string heard;
    // Add keeps a listener for later plays, while Once is heard a single time and has to be set
    // again.
    void Listen() {
        AnimationStarted.Add(nullptr, [this](auto&) { heard += "started "; });
        AnimationEnded.Add(nullptr, [this](auto&) { heard += "ended "; });
        AnimationEndedOneShotEvent.Once(nullptr, [this] { heard += "once "; });
        AnimationCompleted.Add(nullptr, [this](auto&) { heard += "completed "; });
        AnimationCompletedOneShot.Once(nullptr, [this] { heard += "at last "; });
        SchedulingTimeEndedOneShotEvent.Once(nullptr, [this] { heard += "next "; });
    }
};
COMPONENT(Gauge, UISceneAnimator)

struct Animators : UITest {
    static Gauge& Make() {
        auto& g = Node::Make("Gauge").Add<Gauge>();                      // plays at once
        // Done before Listen, so the play that began by itself leaves nothing in the string.
        g.StopAnimation(UISceneAnimator::ToBeginning);
        g.Listen();
        return g;
    }
};

TEST_F(Animators, PlaysOnRealTimeAndTellsItsEnd) {
    auto& g = Make();
    // Game time stands still, and the animation must run nonetheless.
    Time::scale = 0;
    g.m_schedulingTimeSecs = 0.25f;
    g.StartAnimation();
    EXPECT_TRUE(animators->isAnimating());
    Run(0.6f);
    EXPECT_NEAR(g.value, 0.5f, 0.01f);                                   // what was reached before this frame
    // The scheduling time of 0.25 seconds has passed, so the next one may begin while this one
    // still plays.
    EXPECT_EQ(g.heard, "started next ");
    Run(1);
    EXPECT_EQ(g.value, 1);
    EXPECT_EQ(g.heard, "started next ended once completed at last ");
    EXPECT_FALSE(animators->isAnimating());
}
TEST_F(Animators, StoppedOrSkippedItIsNotComplete) {
    auto& g = Make();
    g.m_schedulingTimeSecs = 0.5f;
    g.StartAnimation();
    // Goes straight to the target and tells the end, but not completion. The scheduling time that
    // had not yet passed is told as well, or whoever waits for it would be stuck.
    g.Skip();
    EXPECT_EQ(g.value, 1);
    EXPECT_EQ(g.heard, "started ended once next ");
    Run(1);
    EXPECT_EQ(g.heard, "started ended once next ");
    g.StopAnimation(UISceneAnimator::ToBeginning);
    EXPECT_EQ(g.value, 0);
    EXPECT_EQ(g.heard, "started ended once next ");
}
TEST_F(Animators, AnInversePlayEndsAtTheForwardTarget) {
    auto& g = Make();
    g.StartAnimation(UISceneAnimator::Backwards);
    Run(0.8f);
    // After 0.7 seconds the value has come down from 1 to 0.3. The end then jumps to the forward
    // target, which the next check expects.
    EXPECT_NEAR(g.value, 0.3f, 0.01f);
    Run(0.5f);
    EXPECT_EQ(g.value, 1);
}
TEST_F(Animators, LoopsAndGoesBackAndForth) {
    auto& g = Make();
    g.m_animationCurve = Curve::EaseInOut(0, 0, 1, 1);
    // The second round starts it anew in the middle of a loop, and it must go through the same
    // values again.
    for (int play = 0; play < 2; ++play) {
        g.StartAnimationFromBeginning(UISceneAnimator::LoopType::PING_PONG);
        Run(0.6f);
        // There and back share the one second of the duration, so the top is reached after half of
        // it. After 0.9 seconds it is nearly back at 0.
        EXPECT_NEAR(g.value, 1, 0.01f);
        Run(0.4f);
        EXPECT_LT(g.value, 0.2f);
    }
    Run(5);
    EXPECT_TRUE(g.isPlaying());
    // An inactive node stops the loop, and activating it begins to play again without a call to
    // start.
    g.node->SetActive(false);
    EXPECT_FALSE(g.isPlaying());
    g.node->SetActive(true);
    EXPECT_TRUE(g.isPlaying());
    g.node->Destroy();
    Run(0.1f);
    // A destroyed animator must also leave the list of those that are playing, or the game would
    // count as animating forever.
    EXPECT_FALSE(animators->isAnimating());
}
TEST_F(Animators, ZeroSecondsEndAtTheFirstStep) {
    auto& g = Make();
    // With no duration there is no progress to work out: the first frame applies the target and
    // ends the play.
    g.m_animationDuration = 0;
    g.StartAnimation();
    Run(0.1f);
    EXPECT_EQ(g.value, 1);
    EXPECT_FALSE(g.isPlaying());
}
TEST_F(Animators, SlidesInAndBackOutByItself) {
    auto& slide = Node::Make("Drawer").Add<SlideAnimator>();
    slide.Set({0, 0, 0}, {100, 0, 0}, 0.3f);
    slide.SlideInOut();
    // Called again before a frame has run, it must still go out, come back by itself and rest at
    // 0.
    slide.SlideInOut();
    Run(0.3f);
    EXPECT_GT(slide.node->LocalPosition().x, 40);
    Run(0.2f);
    EXPECT_LT(slide.node->LocalPosition().x, 90);
    Run(0.5f);
    EXPECT_FALSE(slide.isPlaying());
    EXPECT_EQ(slide.node->LocalPosition().x, 0);
}

// ---- Schedules ----------------------------------------------------------------------------------------------------------
struct Schedule : Animators {
    Schedule() : scheduler(Node::Make("Scheduler").Add<UISceneAnimatorScheduler>()) {
        UISceneAnimatorScheduler::Groups groups(3);
        for (int i = 0; i < 5; ++i) {
            gauges.push_back(&Make());
            gauges[i]->m_schedulingTimeSecs = 0.2f;
            groups[i < 2 ? 0 : i < 4 ? 1 : 2].Append(gauges[i]);         // two, two, one
        }
        scheduler.SetAnimatorsGroups(groups);
        // Stays for later runs, unlike the end event below, which is heard once.
        scheduler.SetOnAnimatorsGroupStartCallback({nullptr, [this](const UISceneAnimatorGroup& group, int i) {
            heard += std::to_string(i) + ":" + std::to_string(group.animations.size()) + " ";
        }});
        scheduler.OnAnimatorSchedulerEndedOneShotEvent.Once(nullptr, [this] { heard += "end "; });
    }
    UISceneAnimatorScheduler& scheduler;
    std::vector<Gauge*> gauges;
    std::string heard;
};
TEST_F(Schedule, StartsTheNextGroupWhileTheLastStillPlays) {
    scheduler.StartAnimations();
    Run(0.3f);
    // The groups start at about 0 and 0.2 seconds; the third is due at 0.4.
    EXPECT_EQ(heard, "0:2 1:2 ");
    EXPECT_TRUE(gauges[0]->isPlaying());
    Run(0.5f);
    // The schedule ends when the scheduling time of the last group is over, at about 0.6, although
    // its gauge plays on until about 1.4.
    EXPECT_EQ(heard, "0:2 1:2 2:1 end ");
    EXPECT_FALSE(scheduler.isRunning());
}
TEST_F(Schedule, RunsBackwardsAndForwardsAgain) {
    scheduler.StartAnimationsInReverse();
    Run(1);
    // The index counts the groups in the order they are played, so the group of one, last in the
    // list, is number 0 here.
    EXPECT_EQ(heard, "0:1 1:2 2:2 end ");
    heard.clear();
    scheduler.StartAnimations();
    Run(1);
    // No "end" this time, since that listener was used up by the first run.
    EXPECT_EQ(heard, "0:2 1:2 2:1 ");
}
TEST_F(Schedule, SkipsGroupsAndPassesOverWhatIsNotThere) {
    // Leaves the middle group with one inactive gauge and one destroyed, so none that can play.
    gauges[2]->node->SetActive(false);
    gauges[3]->node->Destroy();
    Run(0.1f);
    scheduler.StartAnimations();
    EXPECT_EQ(heard, "0:2 ");
    scheduler.SkipAllAnimations();
    // The groups not yet begun are still announced, in order and with their full size of 2 for the
    // middle one, before the end is told.
    EXPECT_EQ(heard, "0:2 1:2 2:1 end ");
    scheduler.ClearAnimators();
    scheduler.OnAnimatorSchedulerEndedOneShotEvent.Once(nullptr, [this] { heard += "at once"; });
    scheduler.StartAnimations();
    // With no groups the end comes within the call to start, without waiting for a frame.
    EXPECT_EQ(heard, "0:2 1:2 2:1 end at once");
}

}  // namespace game
