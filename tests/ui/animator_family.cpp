/*
 * Plays the ready-made animators one after another and reads the result off the element they move,
 * fade, fill or write on. Make builds a template named after the animator class and returns the
 * animator on a fresh copy of it under a common page. Run then lets time pass in frames; a value
 * read after it is the one reached before its last frame, so half a second of progress needs
 * Run(0.6f). The later tests build templates of their own for particles, schedules and materials.
 */
#include "ui_test.h"
#include "ui/animators/graphic_animators.h"
#include "ui/animators/number_animators.h"
#include "ui/animators/scale_animator.h"
#include "ui/animators/switching_animators.h"
#include "ui/animators/transform_animators.h"

namespace game {

// Each on a picture of its own, as a template has it. They last a second, run evenly and wait to be started.
struct AnimatorFamily : UITest {
    // T must be registered as a component, since its registered name serves as the template's
    // name, the node's name and the component type. In the fields "@" points to the element
    // itself. Without fields a comma is left before the closing bracket, which the template reader
    // has to accept.
    template<class T> T& Make(const std::string& fields = {}) {
        const std::string name(ComponentClass::Find(typeid(T))->name);
        LoadTemplate(name, R"({"name": ")" + name + R"(", "components": [
            {"type": "RectTransform"}, {"type": "CanvasGroup"}, {"type": "Image", "kind": "Filled"}, {"type": "Label"},
            {"type": ")" + name + R"(", "enabled": false, "animationDuration": 1, )" + fields + "}]}");
        T& made = *Instantiate(name, &page).Get<T>();
        // Replaces the animator's own curve, so that progress equals the seconds played and the
        // expected values can be worked out by hand.
        made.m_animationCurve = Curve::Linear(0, 0, 1, 1);
        return made;
    }
    Node& page = *MakeCanvas("Page")->node;
};
// Up and down again.
static const Curve bump({{0, 0, 2, 2}, {0.5f, 1, 2, -2}, {1, 0, -2, -2}});

TEST_F(AnimatorFamily, AFillBeginsAnewBeyondAFullOne) {
    auto& fill = Make<ImageFillAmountAnimator>(R"("targetImage": "@")");
    // Only the part beyond the last full turn is shown, so 1.25 shows 0.25. A whole number above
    // zero shows a full image and not an empty one: 2 gives 1.
    for (auto [value, shown] : {std::pair(0.0f, 0.0f), {0.5f, 0.5f}, {1.0f, 1.0f}, {1.25f, 0.25f}, {2.0f, 1.0f}}) {
        fill.SetCurrentFillAmount(value);
        EXPECT_FLOAT_EQ(fill.image()->FillAmount(), shown) << value;
    }
    fill.Set(0.5f, 2.25f);
    fill.StartAnimation();
    Run(0.6f);
    // Half of the way from 0.5 to 2.25 is 0.5 + 0.5 * 1.75 = 1.375, of which the image shows
    // 0.375.
    EXPECT_NEAR(fill.currentAmount(), 1.375f, 0.001f);
    EXPECT_NEAR(fill.image()->FillAmount(), 0.375f, 0.001f);
    Run(0.6f);
    EXPECT_FLOAT_EQ(fill.image()->FillAmount(), 0.25f);
}

TEST_F(AnimatorFamily, WhatHasFadedOutLetsTouchesThrough) {
    auto& fade = Make<CanvasGroupAnimator>(R"("canvasGroup": "@", "starting": 1)");
    for (bool inverse : {false, true}) {                                 // either way it ends faded out
        fade.StartAnimation(inverse);
        Run(0.4f);
        // Run(0.4f) shows the progress of 0.3 seconds. Forwards the alpha has fallen from 1 to
        // 0.7; inversely it has risen from 0 to 0.3, and the end then puts the forward target of 0
        // in place.
        EXPECT_NEAR(fade.canvasGroup()->Alpha(), inverse ? 0.3f : 0.7f, 0.01f);
        Run(1);
        EXPECT_EQ(fade.canvasGroup()->Alpha(), 0);
        EXPECT_FALSE(fade.canvasGroup()->BlocksRaycasts());
    }
    // Back at the beginning the alpha is 1, and the group must take touches again.
    fade.StopAnimation(UISceneAnimator::ToBeginning);
    EXPECT_TRUE(fade.canvasGroup()->BlocksRaycasts());
    // Without a group both start and stop must report the trouble by the name of the method and
    // the node, and carry on.
    fade.SetCanvasGroup({});
    fade.StartAnimation();
    EXPECT_TRUE(Logged("CanvasGroupAnimator.OnAnimationStart: the canvas group must not be missing on CanvasGroupAnimator"));
    fade.StopAnimation();
    EXPECT_TRUE(Logged("CanvasGroupAnimator.OnAnimationStop"));
}

TEST_F(AnimatorFamily, APulseComesBackWithItsCurve) {
    auto& scale = Make<ScaleAnimator>(R"("rectTransf": "@", "starting": [1, 1, 1], "target": [2, 2, 2])");
    auto& turn = Make<RotateAnimator>(R"("targetTransform": "@", "target": [0, 0, 180])");
    // The two have different types, so they are gathered by their common base.
    for (UISceneAnimator* a : {static_cast<UISceneAnimator*>(&scale), static_cast<UISceneAnimator*>(&turn)}) {
        a->m_animationCurve = bump;
        a->StartAnimation();
    }
    Run(0.6f);
    // After half a second the curve is at its top of 1, so both stand at their targets.
    EXPECT_NEAR(scale.node->LocalScale().x, 2, 0.01f);
    EXPECT_NEAR(turn.node->LocalEuler().z, 180, 0.1f);
    Run(1);
    // The end is where the curve ends and not the target: the curve returns to 0, which gives the
    // starting values exactly.
    EXPECT_EQ(scale.node->LocalScale().x, 1);
    EXPECT_EQ(turn.node->LocalEuler().z, 0);
}

TEST_F(AnimatorFamily, RelativeOnesBeginWhereTheElementIs) {
    auto& slide = Make<SlideRelativeAnimator>(R"("transform": "@", "slideOffset": [100, 0, 0], "direction": "FROM_CURRENT_TO_TARGET")");
    auto& pulse = Make<PulseAnimator>(R"("rectTransform": "@", "pulseOffset": [0.5, 0.5])");
    // The starting point is read anew at each start. The second play therefore goes on from the
    // first: 100 and then 200 for the slide, 1.5 and then 2 for the pulse.
    for (int play = 1; play <= 2; ++play) {
        slide.StartAnimation();
        pulse.StartAnimation();
        Run(1.2f);
        EXPECT_FLOAT_EQ(slide.node->LocalPosition().x, 100.0f * float(play));
        EXPECT_FLOAT_EQ(pulse.node->LocalScale().x, 1 + 0.5f * float(play));
    }
    // Without a direction it goes the other way round: it begins at the offset and ends where the
    // element was.
    auto& arrives = Make<SlideRelativeAnimator>(R"("transform": "@", "slideOffset": [0, 100, 0])");
    arrives.StartAnimation();
    // The offset is in place before any frame has run, so the element is not seen at its
    // destination first.
    EXPECT_EQ(arrives.node->LocalPosition().y, 100);
    Run(1.2f);
    EXPECT_EQ(arrives.node->LocalPosition().y, 0);
}

TEST_F(AnimatorFamily, NumbersCountToTheirExactEnd) {
    auto& whole = Make<IntTextAnimator>(R"("text": "@")");
    whole.Set(0, 5);
    whole.StartAnimation();
    std::string shown;
    // The first frame still shows the start, and each further one adds 0.5: 0, 0.5, 1, 1.5 and so
    // on, rounded to whole numbers. The tenth, at about 4.5, shows 5.
    for (int frame = 0; frame < 12; ++frame) {
        Run(0.1f);
        shown += whole.textComponent()->Text();
    }
    EXPECT_EQ(shown, "001222344555");                                    // 2.5 is 2, 3.5 is 4
    whole.SetFormattingFunc([](int points) { return "+" + std::to_string(points); });
    whole.StartAnimation(UISceneAnimator::Backwards);
    // Backwards the first frame shows the far end, 5, already through the new formatting.
    Run(0.1f);
    EXPECT_EQ(whole.textComponent()->Text(), "+5");

    auto& real = Make<FloatTextAnimator>(R"("text": "@")");
    real.Set(0, 1234.56f);
    // Stopping puts the target in place even though it was not started. The expected text is built
    // with the culture of the device, so the test holds whatever separators that uses.
    real.StopAnimation();
    EXPECT_EQ(real.textComponent()->Text(), Format(Culture::Device(), "{0:N1}", 1234.56f));

    auto& silent = Make<FloatAnimator>();
    std::vector<float> heard;
    silent.ValueChanged.Add(nullptr, [&](float value) { heard.push_back(value); });
    silent.StartAnimation();
    // Starting tells listeners nothing yet; the first value is heard with the first frame, and the
    // last one is exactly the target.
    EXPECT_TRUE(heard.empty());
    Run(1.2f);
    EXPECT_EQ(heard.front(), 0);
    EXPECT_EQ(heard.back(), 1);
}

TEST_F(AnimatorFamily, WhatIsLiftedForAPlayComesBack) {
    Node& above = Node::Make("Above", &page);
    above.Add<RectTransform>().SetAnchoredPosition({50, 0});
    auto& lift = Make<SetParentAnimator>();
    auto& sort = Make<CanvasSortOrderAnimator>(R"("targetSortOrder": 7)");
    lift.Set(&above);
    // Puts it before its siblings. If it were merely added to the page again afterwards, it would
    // come last, and the check of the index below would notice.
    lift.node->SetSiblingIndex(0);
    const Vec3 place = lift.node->Position();
    // the second one begins in the frame in which the first was stopped
    for (int play = 0; play < 2; ++play) {
        lift.StartAnimationFromBeginning(UISceneAnimator::LoopType::LOOP);
        sort.StartAnimationFromBeginning(UISceneAnimator::LoopType::LOOP);
        // Longer than one play of a second, so the lift has to last from one round of the loop to
        // the next.
        Run(1.5f);
        EXPECT_EQ(lift.node->Parent(), &above);
        // The new parent stands 50 to the right, so the local position has to change for the place
        // on screen to stay the same.
        EXPECT_EQ(lift.node->Position(), place);
        ASSERT_TRUE(sort.node->Get<Canvas>());
        EXPECT_TRUE(sort.node->Get<Canvas>()->Running());
        EXPECT_EQ(sort.node->Get<Canvas>()->sortingOrder, 7);
    }
    lift.StopAnimation();
    sort.StopAnimation();
    EXPECT_EQ(lift.node->Parent(), &page);
    EXPECT_EQ(lift.node->SiblingIndex(), 0);
    // The canvas is still on the element but switched off, so it no longer sorts it apart from the
    // rest.
    EXPECT_FALSE(sort.node->Get<Canvas>()->Running());
}

TEST_F(AnimatorFamily, ParticlesFlyForAsLongAsItPlays) {
    // At 50 a second, each living 0.2 seconds, about 10 are in the air at a time, hence more than
    // 5 below. Emission is off in the template, so it takes the animator to turn it on.
    LoadTemplate("Confetti", R"({"components": [{"type": "ParticleSystem", "rate": 50, "emission": false, "lifetime": 0.2},
        {"type": "ParticlesAnimator", "particleSystem": "@", "enabled": false, "animationDuration": 1}]})");
    auto& player = *Instantiate("Confetti", &page).Get<ParticlesAnimator>();
    auto confetti = player.node->Get<ParticleSystem>();
    player.StartAnimation();
    Run(0.5f);
    EXPECT_GT(confetti->Count(), 5);
    Run(1);
    EXPECT_FALSE(confetti->Playing());
}

TEST_F(AnimatorFamily, AWholeScheduleIsOneAnimator) {
    LoadTemplate("Schedule", R"({"components": [{"type": "UISceneAnimatorScheduler"},
        {"type": "SchedulerAnimator", "animation": "@", "enabled": false, "animationDuration": 1}]})");
    auto& player = *Instantiate("Schedule", &page).Get<SchedulerAnimator>();
    // Each group holds the schedule for 0.3 seconds, so after Run(0.2f) just the first group to
    // play has begun: first going forwards, second going inversely.
    auto &first = Make<IdleAnimator>(R"("schedulingTimeSecs": 0.3)"), &second = Make<IdleAnimator>(R"("schedulingTimeSecs": 0.3)");
    player.animScheduler()->SetAnimatorsGroups({{{&first}}, {{&second}}});
    for (bool inverse : {false, true}) {
        player.StartAnimation(inverse);
        Run(0.2f);
        EXPECT_EQ(first.isPlaying(), !inverse);
        EXPECT_EQ(second.isPlaying(), inverse);
        Run(1);
        // An animator that began after about 0.3 seconds would play until 1.3 if left alone. The
        // player ends after 1, and by now, at 1.2, has stopped both.
        EXPECT_FALSE(first.isPlaying() || second.isPlaying());           // cut with it
    }
}

TEST_F(AnimatorFamily, CellsAndFillsGoThroughAMaterialOfTheirOwn) {
    // Not disabled, so the cells begin to play as soon as they are made, while the fill below
    // waits for StartFillAnimation.
    LoadTemplate("Cells", R"({"components": [{"type": "RectTransform"}, {"type": "Image", "material": "Materials/UI/Cells"},
        {"type": "RadialClusterizedFadeAnimator", "graphicToAnimate": "@", "animationDuration": 1}]})");
    LoadTemplate("Fill", R"({"components": [{"type": "RectTransform"}, {"type": "Image"},
        {"type": "DiagonalFillAnimator", "targetImage": "@", "diagonalFillMaterial": "Materials/UI/Fill"}]})");
    Run(0.1f);                                                           // how many cells a frame is for depends on how long frames are
    auto& cells = *Instantiate("Cells", &page).Get<Image>()->Material();
    auto& fill = *Instantiate("Fill", &page).Get<DiagonalFillAnimator>();
    auto& filled = *fill.node->Get<Image>()->Material();
    fill.StartFillAnimation(0.8f);
    Run(0.6f);
    // Counts the pixels of the progress texture that have been written to, which tells how far the
    // cells have come.
    auto opaque = [&] {
        return std::ranges::count_if(cells.textures["_ProgressTexture"]->Pixels(), [](uint32_t pixel) { return pixel != 0; });
    };
    EXPECT_NEAR(cells.GetFloat("_AnimationProgress"), 0.5f, 0.01f);
    // Halfway some cells have begun and others have not; the limits are wide because the number
    // started per frame follows the length of frames.
    EXPECT_GT(opaque(), 20);
    EXPECT_LT(opaque(), 80);
    // Halfway to 0.8. The glow is strong on the way and must be gone at the end.
    EXPECT_NEAR(filled.GetFloat("_FillAmount"), 0.4f, 0.1f);
    EXPECT_GT(filled.GetFloat("_GlowAmount"), 0.5f);
    Run(1);
    EXPECT_EQ(cells.GetFloat("_AnimationProgress"), 1);
    // Once all is shown, the texture of its own gives way to the shared white one.
    EXPECT_EQ(cells.textures["_ProgressTexture"], Texture::White());
    EXPECT_FLOAT_EQ(fill.currentAmount(), 0.8f);
    EXPECT_EQ(filled.GetFloat("_GlowAmount"), 0);
    // The material in the resources must have stayed untouched, or other elements that use it
    // would show this animation's progress.
    EXPECT_TRUE(Resources::Load<Material>("Materials/UI/Cells")->floats.empty());
}

}  // namespace game
