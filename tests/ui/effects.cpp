/*
 * Builds small trees from JSON templates and checks how effects change them: colours and materials
 * passed down to children, views switched by a trigger, a pulse, a counter and a burst of
 * particles. Each test loads its template before it makes an instance under the common page, then
 * drives the component and looks at the nodes. Effects that take time are stepped with Run or
 * Frames.
 */
#include "ui_test.h"
#include "ui/effects/graphic_effects.h"
#include "ui/effects/switchers.h"
#include "ui/effects/triggered_effects.h"

namespace game {

struct Effects : UITest { Node& page = *MakeCanvas("Page")->node; };

TEST_F(Effects, ATreeChangesItsColourDownToABlocker) {
    LoadTemplate("Row",
        R"({"components": [{"type": "Image", "color": "red"}, {"type": "ColorSwitcher", "switched": "amber", "depth": 1}], "children": [
        {"name": "Child", "components": [{"type": "Image"}], "children": [{"name": "Grandchild", "components": [{"type": "Image", "color": "cyan"}]}]},
        {"name": "Blocked", "components": [{"type": "Image", "color": "cyan"}, {"type": "ColorSwitcherBlocker"}]}]})");
    auto& row = *Instantiate("Row", &page).Get<ColorSwitcher>();
    auto has = [&](const char* path, const char* color) { return row.node->Find(path)->Get<Image>()->Color() == Color(color); };
    // The child has no colour in the template: it takes the row's red as soon as the row is made.
    EXPECT_TRUE(has("Child", "red"));                                    // all in their first look: the tree's own
    row.SetSwitched(true);
    EXPECT_TRUE(row.IsSwitched());
    // Depth 1 ends at the children, so the grandchild keeps its cyan, and the blocker keeps it for
    // its node although that is a child too.
    EXPECT_TRUE(has("Child", "amber") && has("Child/Grandchild", "cyan") && has("Blocked", "cyan"));
    row.SetSwitched(false);
    EXPECT_TRUE(has("Child", "red"));
}
TEST_F(Effects, ALockedRowIsGreyAndSoAreItsNewChildren) {
    LoadTemplate(
        "Row", R"({"components": [{"type": "Image"}, {"type": "MaterialSwitcher", "switched": "Materials/UI/Grey", "depth": -1}]})");
    auto& row = *Instantiate("Row", &page).Get<MaterialSwitcher>();
    auto grey = Resources::Load<Material>("Materials/UI/Grey");
    row.SetSwitched(true);
    EXPECT_EQ(row.node->Get<Image>()->Material(), grey);
    auto& added = Node::Make("Reward", row.node).Add<Image>();
    // The child came after the switch, so it has to be given the current look by hand.
    row.Reapply(added.node);
    EXPECT_EQ(added.Material(), grey);
    row.SetSwitched(false);
    // One check for two things: the new child has lost the grey material, and the row is no longer
    // switched.
    EXPECT_FALSE(added.Material() || row.IsSwitched());
}

TEST_F(Effects, AnEffectRunsWhileItsTriggerHolds) {
    LoadTemplate("Badge", R"({"components": [
            {"type": "IntRangeUiTrigger", "minRange": 1, "maxRange": 60}, {"type": "StatusViewChanger", "statusView": "@"}, {"type": "TwoStateStatusView", "statusElements": [
                {"status": "Enabled", "elements": ["@Hot"], "components": ["@Face:Image"]}, {"status": "Disabled", "elements": ["@Calm"]}]}],
        "children": [{"name": "Hot"}, {"name": "Calm"}, {"name": "Face", "components": [{"type": "CanvasGroup"}, {"type": "Image"}]}]})");
    auto& badge = *Instantiate("Badge", &page).Get<StatusViewChanger>();
    // Also checks that all three parts agree: Hot and Calm are never both on or both off, and the
    // image on Face goes with Hot, though its node stays.
    auto shown = [&] {
        EXPECT_EQ(badge.node->Find("Hot")->Active(), !badge.node->Find("Calm")->Active());
        EXPECT_EQ(badge.node->Find("Hot")->Active(), badge.node->Find("Face")->Get<Image>()->Enabled());
        return badge.node->Find("Hot")->Active();
    };
    // Init puts the badge into its resting state, before any trigger was asked.
    badge.Init();
    EXPECT_FALSE(shown());
    struct Case { std::vector<Arg> args; bool runs; };
    // Both ends of the range 1 to 60 belong to it, and a number written as text counts. Other
    // text, a fraction and no argument at all don't. Refused cases follow accepted ones, so a
    // start that is refused must also end what runs.
    for (auto& c : {Case{{61}, false}, Case{{60}, true}, Case{{59}, true}, Case{{"x"}, false}, Case{{"1"}, true}, Case{{1.5f}, false},
             Case{{1}, true}, Case{{}, false}}) {
        badge.TryToStartAction(c.args);
        EXPECT_EQ(shown(), c.runs);
    }
    // The last case has already ended the effect, so this stop finds nothing running and must do
    // no harm.
    badge.TryToStopAction();
    EXPECT_FALSE(shown());
}

TEST_F(Effects, APulseLeavesTheScaleAsItWas) {
    LoadTemplate("Cue", R"({"scale": [2, 2, 1], "components": [{"type": "DOPulse", "endScale": [3, 3, 1], "duration": 0.5}]})");
    Node& cue = Instantiate("Cue", &page);
    // Half a second up to 3, half a second back to 2: 0.6 s is just past the top, 1.1 s just past
    // the bottom.
    Run(0.6f);
    EXPECT_NEAR(cue.LocalScale().x, 3, 0.2f);
    Run(0.5f);
    EXPECT_NEAR(cue.LocalScale().x, 2, 0.2f);
    // Now 1.4 s in, on the way up again. Switching it off there has to restore the exact scale,
    // not the one of that moment.
    Run(0.3f);
    cue.Get<DOPulse>()->SetEnabled(false);
    EXPECT_EQ(cue.LocalScale(), Vec3(2, 2, 1));
}
TEST_F(Effects, ACounterSaysWhenAllIsThere) {
    LoadTemplate("Counter", R"({"components": [{"type": "Label"}, {"type": "IntProgressCounter", "value2": 10}]})");
    LoadTemplate("Plain", R"({"components": [{"type": "Label"}, {"type": "IntProgressCounter", "value2": 10, "textWhenFull": ""}]})");
    // From the limit of 10 on the full text takes the place of the numbers, also for 11. An empty
    // textWhenFull keeps the numbers.
    for (auto [name, value, text] :
        {std::tuple("Counter", 3, "3/10"), {"Counter", 10, "100%"}, {"Counter", 11, "100%"}, {"Plain", 10, "10/10"}}) {
        auto& counter = *Instantiate(name, &page).Get<IntProgressCounter>();
        counter.SetValue1(value);
        EXPECT_EQ(counter.CounterLabel()->Text(), text);
    }
}

TEST_F(Effects, ABurstOfParticlesIsSeenUntilItHasFaded) {
    LoadTemplate("Burst",
        R"({"components": [{"type": "RectTransform", "size": [100, 100]}, {"type": "UIParticleSystem"}, {"type": "ParticleSystem", "local": true,
        "rate": 0, "burst": 30, "lifetime": 0.5, "vary": [0, 0, 0], "startSpeed": 200, "angle": 180}]})");
    auto& burst = *Instantiate("Burst", &page).Get<UIParticleSystem>();
    auto system = burst.node->Get<ParticleSystem>();
    Frames(3);
    // Without a Play it switches itself off, as there is nothing to draw.
    EXPECT_FALSE(burst.Enabled());
    Time::scale = 0;                                                     // also while the game is paused
    // Game time stands still from here on, so the particles have to age by another clock.
    burst.Play();
    Frames(10);
    EXPECT_EQ(system->Count(), 30);
    EXPECT_TRUE(burst.Enabled());
    burst.Play();                                                        // once more
    // Counted before any frame passes: the second burst joins the 30 that are still alive and
    // doesn't replace them.
    EXPECT_EQ(system->Count(), 60);
    // Long enough for the last particle to outlive its half second; then the component switches
    // itself off again.
    Frames(40);
    EXPECT_EQ(system->Count(), 0);
    EXPECT_FALSE(burst.Enabled());
}

}  // namespace game
