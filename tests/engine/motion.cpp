/*
 * Steps the world by fixed times and compares positions, angles and a log of callbacks with values
 * worked out by hand. It goes from curves, gradients and eases over single tweens to sequences,
 * then to Sequencer and Animator built from JSON templates, and last to clips on the parts of a
 * model. Tweens move only when the world steps, so the order of steps and checks is the timeline
 * itself. Linear eases are used where a value in the middle is checked, so that it is simply a
 * share of the way.
 */
#include "engine/motion/clip_player.h"
#include "engine/ui/graphic.h"
#include "world_test.h"

using namespace engine;

namespace {
struct Motion : WorldTest {
    Node& node = Node::Make("node");
    std::string log;
    // The owner is null, so the callback hangs on no object and also runs for targets that are
    // gone; a log that stays the same then really means no call.
    Callback<> Say(std::string text) { return {nullptr, [this, text] { log += text; }}; }
    float X() const { return node.LocalPosition().x; }
    Tween Go(float x, float seconds) { return Tweens::Position(&node, {x, 0, 0}, seconds).SetEase(Ease::Linear); }
};

TEST_F(Motion, CurveGoesThroughItsKeysAndStaysAtTheEnds) {
    // The line gains 10 in 2 seconds, so at 1.5 it has 10 + 10 * 0.25 = 12.5. The ease follows 3t²
    // - 2t³, which at 0.25 is 0.1875 - 0.03125 = 0.15625.
    Curve line = Curve::Linear(1, 10, 3, 20), ease = Curve::EaseInOut(0, 0, 1, 1);
    struct { const Curve& curve; float time, value; } cases[] = {
        {line, 0, 10}, {line, 1, 10}, {line, 1.5f, 12.5f}, {line, 3, 20}, {line, 9, 20},
        {ease, -1, 0}, {ease, 0.25f, 0.15625f}, {ease, 0.5f, 0.5f}, {ease, 2, 1}, {Curve(), 5, 0}};
    for (auto& c : cases) EXPECT_FLOAT_EQ(c.curve.Evaluate(c.time), c.value) << c.time;

    Curve read;
    EXPECT_TRUE(FromJson(ToJson(line), read));
    EXPECT_FLOAT_EQ(read.Evaluate(1.5f), line.Evaluate(1.5f));
}

TEST_F(Motion, GradientMixesColoursAndAlphaApart) {
    Gradient g;
    EXPECT_EQ(g.Evaluate(0.5f), Color());
    g.colorKeys = {{{1, 0, 0}, 0}, {{0, 0, 1}, 0.5f}};
    // Each key is a value and then its time: alpha is 0 at 0.5 and 1 at 1.
    g.alphaKeys = {{0, 0.5f}, {1, 1}};
    // Halfway between red and blue, but still before the first alpha key, so alpha stays at that
    // key's 0.
    EXPECT_EQ(g.Evaluate(0.25f), Color(0.5f, 0, 0.5f, 0));
    EXPECT_EQ(g.Evaluate(0.75f), Color(0, 0, 1, 0.5f));
    g.steps = true;
    // With steps nothing is mixed: red holds until the blue key at 0.5 is reached.
    EXPECT_EQ(g.Evaluate(0.49f), Color(1, 0, 0, 0));
    EXPECT_EQ(g.Evaluate(2), Color(0, 0, 1, 1));
}

TEST_F(Motion, EasesStartAndEndInPlace) {
    for (auto& [name, value] : NamesOf(Ease()).items) {
        EXPECT_FLOAT_EQ(Evaluate(Ease(value), 0), 0) << name;
        EXPECT_FLOAT_EQ(Evaluate(Ease(value), 1), 1) << name;
        // A value close to each end shows that the ease does not jump there; the exact ends alone
        // would not.
        EXPECT_NEAR(Evaluate(Ease(value), 0.0001f), 0, 0.01f) << name;
        EXPECT_NEAR(Evaluate(Ease(value), 0.9999f), 1, 0.01f) << name;
    }
    // As a browser draws them.
    struct { Ease ease; float t, value; } cases[] = {
        {Ease::Out, 0.2f, 0.68179f}, {Ease::InOut, 0.5f, 0.77556f}, {Ease::In, 0.98f, 0.96751f}, {Ease::Overshoot, 0.5f, 1.04883f}};
    for (auto& c : cases) EXPECT_NEAR(Evaluate(c.ease, c.t), c.value, 1e-4f) << Name(c.ease);
}

TEST_F(Motion, TweenRunsOnRealTimeAndReportsOnce) {
    // Game time stands still, so only the tween on real time may move, and slow must stay where it
    // is.
    Time::scale = 0;
    Tween t = Go(10, 1).SetDelay(0.5f).OnStart(Say("s")).OnComplete(Say("c"));
    Tween slow = Tweens::Scale(&node, Vec3(2), 1).SetGameTime();
    // The delay counts: 0.5 + 1.
    EXPECT_FLOAT_EQ(t.Duration(), 1.5f);
    world.Step(0.4f);
    EXPECT_EQ(log, "");
    node.SetLocalPosition({-10, 0, 0});               // it starts from where the target is by then
    // One second has passed, half of it delay, so the tween is halfway from -10 to 10.
    world.Step(0.6f);
    EXPECT_FLOAT_EQ(X(), 0);
    t.Pause();
    world.Step(5);
    EXPECT_FLOAT_EQ(X(), 0);
    t.Resume();
    // Far more time than is left: the tween stops at its end and reports once.
    world.Step(5);
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_EQ(log, "sc");
    EXPECT_FALSE(t.Running());
    EXPECT_FLOAT_EQ(node.LocalScale().x, 1);
    EXPECT_TRUE(slow.Running());

    Go(3, 0).OnComplete(Say("z"));                    // no time: it jumps
    world.Step(0.01f);
    EXPECT_FLOAT_EQ(X(), 3);
    EXPECT_EQ(log, "scz");
}

TEST_F(Motion, EndsByHandleByTargetAndWithIt) {
    Tween killed = Go(10, 1).OnComplete(Say("no")), done = Go(10, 1).OnComplete(Say("yes"));
    killed.Kill();
    done.Complete();
    // The second Complete finds the tween over and must not log again.
    done.Complete();
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_EQ(log, "yes");

    Go(20, 1).OnComplete(Say("no"));
    // An endless tween can still be completed: it goes to its end value and reports.
    Tweens::Scale(&node, Vec3(3), 1).SetLoops(-1).OnComplete(Say("!"));
    Node& other = Node::Make("other");
    Tween stays = Tweens::Scale(&other, Vec3(3), 1).OnComplete(Say("no"));
    // Both tweens on the node are finished and counted, in the order they were made, so "no" and
    // "!" follow "yes". The one on the other node goes on.
    EXPECT_EQ(Tweens::Kill(&node, true), 2);          // `killed` and `done` are over
    EXPECT_EQ(log, "yesno!");
    EXPECT_FLOAT_EQ(X(), 20);
    EXPECT_FLOAT_EQ(node.LocalScale().x, 3);
    EXPECT_EQ(Tweens::Kill(&node), 0);
    EXPECT_EQ(Tweens::Kill(nullptr), 0);

    // With its target gone the tween ends without its OnComplete, so the log stays as it is.
    other.Destroy();
    world.Step(0.5f);
    EXPECT_FALSE(stays.Running());
    world.Step(5);
    EXPECT_EQ(log, "yesno!");
}

TEST_F(Motion, AnErrorOrAKillInACallbackEndsOnlyThatTween) {
    int steps = 0;
    Tweens::Value(&node, 0, 1, 1, [](float) { throw std::runtime_error("broken setter"); });
    // The lambda refers to self, which is assigned before Frames runs the setter for the first
    // time. After Kill there may be neither another step nor a report.
    Tween self = Tweens::Value(&node, 0, 1, 1, [&](float) { ++steps; self.Kill(); }).OnComplete(Say("no"));
    // Complete is called from inside the tween's own step; the log must hold its report only once.
    Tween skip = Tweens::Value(&node, 0, 1, 1, {}).OnStep({nullptr, [&](float) { skip.Complete(); }}).OnComplete(Say("once"));
    Tween fine = Go(1, 1);
    Frames(3, 0.1f);
    EXPECT_TRUE(Logged("broken setter"));
    EXPECT_EQ(steps, 1);
    EXPECT_EQ(log, "once");
    EXPECT_TRUE(fine.Running());
}

TEST_F(Motion, LoopsThereAndBackAndRotatesFullTurns) {
    // Four passes of a second each: up, back, up, back. It therefore ends at 0, not at 10.
    Go(10, 1).SetLoops(4, Tween::ThereAndBack);
    // Start and end look the same, so a turn by the shortest way would not move at all. Here it is
    // 45 degrees for each half second.
    Tweens::Rotate(&node, {0, 0, -360}, 4).SetEase(Ease::Linear);
    float expected[] = {5, 10, 5, 0, 5, 10, 5, 0, 0}, angle = 360;
    for (float x : expected) {
        world.Step(0.5f);
        EXPECT_NEAR(X(), x, 1e-4f);
        angle = std::max(0.0f, angle - 45);
        // Angles that differ by a full turn are equal, and the remainder removes such turns before
        // comparing.
        EXPECT_NEAR(std::remainder(node.LocalEuler().z - angle, 360.0f), 0, 0.01f);
    }
}

TEST_F(Motion, MovesTheUi) {
    Node& card = Node::Make("card");
    auto& rect = card.Add<RectTransform>();
    auto& group = card.Add<CanvasGroup>();
    auto& image = card.Add<Image>();
    rect.SetAnchoredPosition({5, 5});
    Tweens::Move(&rect, {10, 20}, 1);
    Tweens::Size(&rect, {30, 40}, 1);
    Tweens::Fade(&group, 0.5f, 1);
    Tweens::Tint(&image, {0, 1, 0, 0.25f}, 1);
    world.Step(1);
    EXPECT_EQ(rect.AnchoredPosition(), Vec2(10, 20));
    EXPECT_EQ(rect.SizeDelta(), Vec2(30, 40));
    EXPECT_EQ(group.Alpha(), 0.5f);
    EXPECT_EQ(image.Color(), Color(0, 1, 0, 0.25f));
    // Fade on an image changes alpha alone; the green from the tint must still be there at the
    // end.
    Tweens::Fade(&image, 1, 1);
    Tweens::Shake(&rect, 0.5f, 10);
    float far = 0;
    // Ten steps of 0.05 cover the half second of the shake. The farthest point must lie within the
    // strength of 10, and the last step must put the rect back where it was.
    for (int i = 0; i < 10; ++i) {
        world.Step(0.05f);
        far = std::max(far, glm::distance(rect.AnchoredPosition(), Vec2(10, 20)));
    }
    EXPECT_GT(far, 3);
    EXPECT_LE(far, 10);
    EXPECT_EQ(rect.AnchoredPosition(), Vec2(10, 20));
    world.Step(1);
    EXPECT_EQ(image.Color(), Color(0, 1, 0, 1));
}

TEST_F(Motion, SequencePlaysInOrderAndAgain) {
    Node& lamp = Node::Make("lamp");
    Sequence s;
    // On the timeline the node moves from 0 to 1 and grows from 0 to 0.5, "a" comes at 1, the
    // pause lasts until 2, the lamp moves from 2 to 3, and "b" comes at 3.
    s.Append(Go(10, 1)).Join(Tweens::Scale(&node, Vec3(2), 0.5f)).Call(Say("a")).Wait(1)
     .Append(Tweens::Position(&lamp, {4, 0, 0}, 1).SetEase(Ease::Linear)).Call(Say("b"));
    world.Step(5);
    EXPECT_FLOAT_EQ(X(), 0);                          // nothing moves before Play
    Tween whole = s.Play().SetLoops(2).OnComplete(Say("."));
    // Two passes of 3 seconds.
    EXPECT_FLOAT_EQ(whole.Duration(), 6);
    world.Step(0.5f);
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_FLOAT_EQ(node.LocalScale().x, 2);
    world.Step(1);
    EXPECT_EQ(log, "a");
    node.SetLocalPosition({7, 0, 0});                 // what is over leaves its target alone
    // Now at 2.5: the node's own part ended at 1 and no longer overwrites the 7, and the lamp is
    // halfway.
    world.Step(1);
    EXPECT_FLOAT_EQ(X(), 7);
    EXPECT_FLOAT_EQ(lamp.LocalPosition().x, 2);
    world.Step(1);                                    // into the second pass: all of it is back at its start
    EXPECT_EQ(log, "ab");
    // At 3.5 the second pass is half a second old. It starts from the 0 of the first pass and not
    // from the 7 set in between, so x is 5.
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_FLOAT_EQ(lamp.LocalPosition().x, 0);
    world.Step(9);
    EXPECT_EQ(log, "abab.");
    EXPECT_FLOAT_EQ(lamp.LocalPosition().x, 4);

    // The variable whole is not assigned again, yet it answers for this run too: it stays tied to
    // the sequence.
    s.Play().SetLoops(-1);
    lamp.Destroy();
    world.Step(0.5f);
    EXPECT_TRUE(whole.Running());                     // one target is left
    node.Destroy();
    world.Step(0.5f);
    EXPECT_FALSE(whole.Running());
}

TEST_F(Motion, SequenceComesBackTheWayItWent) {
    Sequence s;
    // One second to 10 and one to 4, then the same way back, so 10 is passed again before 0. The
    // last value is already the next pass forwards.
    s.Append(Go(10, 1)).Append(Go(4, 1)).Play().SetLoops(-1, Tween::ThereAndBack);
    for (float x : {5, 10, 7, 4, 7, 10, 5, 0, 5}) {
        world.Step(0.5f);
        EXPECT_NEAR(X(), x, 1e-4f);
    }
}

// A door that opens in a second, and a lamp that moves after half of it.
struct Authored : WorldTest {
    // Declared before hall because members are set up in this order, and Instantiate needs the
    // template. The steps are listed out of their order in time: the door runs from 0 to 1, the
    // lamp from 0.5 to 1.5, and the sign switches at 1.
    const Node* loaded = LoadTemplate("Hall", R"json({"components": [{"type": "Sequencer", "steps": [
            {"target": "@Lamp", "to": [8, 0, 0], "fromCurrent": true, "at": 0.5, "seconds": 1, "ease": "Linear"},
            {"target": "@Door", "change": "Rotate", "to": [0, 270, 0], "seconds": 1, "ease": "Linear"},
            {"target": "@Sign", "change": "Active", "to": 1, "at": 1},
        ]}], "children": [{"name": "Door"}, {"name": "Lamp"}, {"name": "Sign"}]})json");
    Sequencer& hall = Instantiate<Sequencer>("Hall");
    Ref<Node> door = hall.node->Find("Door"), lamp = hall.node->Find("Lamp"), sign = hall.node->Find("Sign");
    int done = 0;
    Callback<> Done() { return {nullptr, [this] { ++done; }}; }
};

TEST_F(Authored, SequencerPlaysForwardsAndBackwards) {
    // The lamp's step has "fromCurrent", so it goes from this 4 to 8 and not from 0.
    lamp->SetLocalPosition({4, 0, 0});
    EXPECT_FLOAT_EQ(hall.Duration(), 1.5f);
    hall.Play(Done());
    world.Step(0.5f);
    // Half of 270. A turn by the shortest way would have gone to the other side.
    EXPECT_NEAR(door->LocalEuler().y, 135, 0.01f);
    EXPECT_FALSE(sign->ActiveSelf());
    world.Step(0.5f);
    EXPECT_FLOAT_EQ(lamp->LocalPosition().x, 6);
    EXPECT_TRUE(sign->ActiveSelf());
    hall.PlayBackwards(false, Done());                // from where it is
    // Backwards from 1 to 0.25: the lamp is before its beginning at 0.5 and so back at 4, and the
    // door has a quarter of 270.
    world.Step(0.75f);
    EXPECT_FLOAT_EQ(lamp->LocalPosition().x, 4);
    EXPECT_NEAR(door->LocalEuler().y, 67.5f, 0.01f);
    world.Step(1);
    EXPECT_NEAR(door->LocalEuler().y, 0, 0.01f);
    EXPECT_EQ(done, 1);                               // the first play was replaced

    hall.completed.Add(nullptr, [this] { ++done; });
    hall.Play(Done());
    hall.Complete();
    // Complete calls both the callback of Play and the lasting handler on completed, so 1 becomes
    // 3.
    EXPECT_EQ(done, 3);
    EXPECT_FLOAT_EQ(lamp->LocalPosition().x, 8);
    hall.PlayBackwards();
    world.Step(5);
    hall.JumpToEnd();
    // The backward run and the jump to the end together raise completed only once.
    EXPECT_EQ(done, 4);
    EXPECT_FLOAT_EQ(lamp->LocalPosition().x, 8);
    EXPECT_FALSE(hall.Playing());

    Sequence two;                                     // as a part of something larger
    // After the wait of a second, the step of 2 seconds below brings the sequencer to its time 1,
    // where the door is fully open.
    two.Wait(1).Append(hall.AsTween()).Play();
    lamp->Destroy();                                  // a step without its target moves nothing else
    world.Step(2);
    EXPECT_NEAR(door->LocalEuler().y, 270, 0.01f);
    // A step that never had a target acts on the sequencer's own node; one that lost its target
    // must not fall back to that.
    EXPECT_FLOAT_EQ(hall.node->LocalPosition().x, 0);
}

TEST_F(Authored, SequencerThatHidesItsOwnNodeStillReports) {
    // No target means the sequencer's own node. With no length the change happens at once at 0.2,
    // between the two steps of the world below.
    hall.steps = {{.change = Sequencer::Change::Active, .from = Vec4(1), .to = Vec4(0), .at = 0.2f, .seconds = 0}};
    hall.Play(Done());
    world.Step(0.1f);
    EXPECT_TRUE(hall.node->Active());
    world.Step(0.5f);
    EXPECT_FALSE(hall.node->Active());
    EXPECT_EQ(done, 1);
}

TEST_F(Authored, AnimatorGoesFromStateToState) {
    LoadTemplate("Flag", R"json({"components": [{"type": "Animator", "start": "down", "gameTime": false,
        "states": {"down": {}, "rise": {"next": "wave", "steps": [{"to": [0, 4, 0], "seconds": 1, "ease": "Linear"}]},
                   "wave": {"loop": true, "steps": [{"change": "Rotate", "to": [0, 0, 90], "seconds": 1, "ease": "Linear"}]}},
        "transitions": [{"from": "down", "to": "rise", "trigger": "wind"}, {"to": "down", "trigger": "calm"}]}]})json");
    auto& flag = Instantiate<Animator>("Flag");
    EXPECT_EQ(flag.State(), "down");
    EXPECT_FLOAT_EQ(flag.Length("rise"), 1);
    EXPECT_FLOAT_EQ(flag.Length("none"), 0);
    // An unknown state is ignored, so the trigger below still finds the animator in "down".
    flag.Play("none");
    flag.SetTrigger("wind");
    world.Step(0.5f);
    EXPECT_EQ(flag.State(), "rise");
    EXPECT_FLOAT_EQ(flag.node->LocalPosition().y, 2);
    // At 1.1 seconds rise is over and "next" leads to wave, and the height reached stays.
    world.Step(0.6f);
    EXPECT_EQ(flag.State(), "wave");
    EXPECT_FLOAT_EQ(flag.node->LocalPosition().y, 4);
    world.Step(1.5f);
    // The 0.1 seconds left over from rise are not carried into wave: 1.5 seconds there are one
    // full loop and a half, which is 45 degrees.
    EXPECT_NEAR(flag.node->LocalEuler().z, 45, 0.01f);
    // The transition to "down" names no "from", so it applies in wave as well. A bool stays set
    // until it is cleared.
    flag.SetBool("calm", true);
    Frames(2);
    EXPECT_EQ(flag.State(), "down");
    flag.SetTrigger("wind");
    // A step without time still takes a transition: wind leads to rise, and the next step lets
    // calm end it.
    world.Step(0);
    EXPECT_EQ(flag.State(), "rise");
    world.Step(0);
    EXPECT_EQ(flag.State(), "down");                  // still calm
    // Cleared first, so that the "down" at the end can only come from switching the node off and
    // on.
    flag.SetBool("calm", false);
    flag.Play("wave");
    flag.node->SetActive(false);
    flag.node->SetActive(true);
    EXPECT_EQ(flag.State(), "down");                  // begins anew
}

// ---- Clips on a model -------------------------------------------------------------------------------------------------------------
struct Clips : WorldTest {
    Node& model = Node::Make("model");
    ClipPlayer& player = model.Add<ClipPlayer>();
    Clips() {
        for (const char* part : {"Door", "Left", "Right"}) Node::Make(part, &model);
        auto set = std::make_shared<ClipSet>();
        // The group names a Centre that this model does not have; such a part is passed over. An
        // empty node name means the model itself.
        EXPECT_TRUE(FromJson(R"({
            "groups": {"legs": ["Left", "Right", "Centre"]},
            "clips": {"gear": [{"nodes": ["legs"], "to": [0, 0, 90], "seconds": 1, "ease": "Linear"}],
                      "door": [{"nodes": ["Door"], "from": [0, 0, 10], "to": [0, 0, 50], "seconds": 2, "ease": "Linear"}],
                      "leave": [{"nodes": [""], "change": "Move", "relative": true, "to": [0, 0, 10], "seconds": 1}]},
            "notches": {"flaps": {"seconds": 1, "parts": [{"nodes": ["Left"], "places": [[0, 0, 0], [0, 0, 10], [0, 0, 30]]}]}}})", *set));
        // The set is made from text here and not loaded by its path, so OnLoaded is called by hand
        // before the player gets the set.
        set->OnLoaded();
        player.clips = set;
    }
    float Turned(const char* part) { return model.Find(part)->LocalEuler().z; }
};

TEST_F(Clips, RunSideBySideBothWays) {
    // Blend starts a clip beside those that run. Its second value is the speed, and a negative one
    // starts from the end.
    player.Blend("gear");
    player.Blend("door", -1);                         // from its end
    EXPECT_NEAR(Turned("Door"), 50, 0.01f);           // at once
    // Half a second, as a frame lasts 0.02. The gear has 45 of 90 degrees, and the door, with 40
    // degrees in 2 seconds, went from 50 to 40.
    Frames(25);
    EXPECT_NEAR(Turned("Left"), 45, 0.1f);
    EXPECT_NEAR(Turned("Door"), 40, 0.1f);
    // Now at 1.1 seconds: gear with its 1 second is over, door with its 2 is not.
    Frames(30);
    EXPECT_NEAR(Turned("Right"), 90, 0.01f);
    EXPECT_TRUE(player.Playing("door") && !player.Playing("gear"));
    // So fast that one frame takes it through the whole clip, back to its beginning.
    player.Blend("gear", -1000);
    Frames(1);
    EXPECT_NEAR(Turned("Left"), 0, 0.01f);
    player.Play("gear");                              // alone: the door stops where it is
    const float door = Turned("Door");
    Frames(60);
    EXPECT_FALSE(player.Playing());
    EXPECT_NEAR(Turned("Door"), door, 0.01f);
    player.Sample("door", 1);
    // One second of two: 10 + 40 / 2.
    EXPECT_NEAR(Turned("Door"), 30, 0.01f);
    EXPECT_EQ(player.Length("door"), 2);

    player.Blend("gear_c");                           // no such clip
    player.Queue("gear_c");
    player.Sample("gear_c", 1);
    EXPECT_EQ(player.Length("gear_c"), 0);
    EXPECT_FALSE(player.Playing());
}

TEST_F(Clips, TheNextOneWaitsAndIsReachedSoftly) {
    // At double speed gear takes 25 frames, then its way back takes 50, and door follows after
    // that.
    player.Blend("gear", 2);
    player.Queue("gear", -1);
    player.Queue("door");
    Frames(26);
    EXPECT_NEAR(Turned("Left"), 90, 0.5f);
    Frames(51);
    EXPECT_NEAR(Turned("Left"), 0, 0.1f);
    EXPECT_TRUE(player.Playing("door"));
    for (float last = Turned("Door"); Turned("Door") < 12;) {            // its beginning is 10 degrees away
        Frames(1);
        // A hard start would jump by 10 degrees in one frame. The clip itself turns only 0.4 per
        // frame, so the limit leaves room for the soft way there and no more.
        EXPECT_LT(Turned("Door") - last, 1.5f);
        last = Turned("Door");
    }
}

TEST_F(Clips, AModelLeavesTheWayItLooks) {
    model.SetLocalPosition({5, 0, 1});
    // Turned by 90 degrees the model looks along x, so the relative move of 10 along its own z
    // goes from 5 to 15 in x.
    model.SetLocalEuler({0, 90, 0});
    player.Play("leave");
    // Play sets the first pose at once, and a relative clip must begin where the model stands.
    EXPECT_LT(glm::distance(model.LocalPosition(), {5, 0, 1}), 1e-4f);
    Frames(60);
    EXPECT_LT(glm::distance(model.LocalPosition(), {15, 0, 1}), 1e-4f);
}

TEST_F(Clips, NotchesLeadFromEachToEach) {
    // One digit holds that notch, two lead from the first to the second, and the bare name runs
    // from the first place to the last.
    for (auto [clip, from, to] :
        {std::tuple("flaps0", 0, 0), {"flaps2", 30, 30}, {"flaps01", 0, 10}, {"flaps12", 10, 30}, {"flaps02", 0, 30}, {"flaps", 0, 30}}) {
        player.Sample(clip, 0);
        EXPECT_NEAR(Turned("Left"), from, 0.01f) << clip;
        // A time past the end gives the last pose.
        player.Sample(clip, 9);
        EXPECT_NEAR(Turned("Left"), to, 0.01f) << clip;
    }
    // Each notch takes a second, and the way from 0 to 2 passes two of them.
    EXPECT_EQ(player.Length("flaps02"), 2);
}

// Every airplane folds its gear and sets its flaps by the same clips.
TEST_F(Clips, ServeAllAirplanes) {
    for (const char* type : {"A320", "S340", "B747", "A340"}) {
        Node& plane = Instantiate(std::string("Models/") + type);
        auto& p = plane.Add<ClipPlayer>();
        // The same set serves each type, so its clips may name parts that a model lacks.
        p.clips = Resources::Load<ClipSet>("Models/Clips");
        ASSERT_TRUE(p.clips);
        for (const char* clip : {"gear_f", "gear_r", "gear_l", "gear_c", "flaps04"}) {
            EXPECT_GT(p.Length(clip), 0) << clip;
            // Far past the end, so the legs and flaps stand in their last pose for the checks.
            p.Sample(clip, 99);
        }
        // Not each type needs to have each of these legs; the ones it lacks are skipped.
        for (const char* leg : {"GearNose", "Right/GearMain", "Left/GearMain", "Right/GearBody", "GearCentre"})
            if (auto hinge = plane.Find(std::string(leg) + "/Hinge")) EXPECT_NEAR(hinge->LocalEuler().z, 90, 0.1f) << type << ' ' << leg;
        EXPECT_NEAR(plane.Find("Left/FlapInner/Hinge")->LocalEuler().z, 34, 0.1f) << type;
    }
}
}  // namespace
