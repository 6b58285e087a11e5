/*
 * Builds the world that the UI tests run in. The constructor sets the screen, makes the managers
 * and persistent canvases, hands both managers to the application context and last gives the UI
 * manager its own canvases.
 */
#pragma once
#include "../engine/world_test.h"
#include "ui/animators/ui_scene_animator.h"
#include "ui/application_context.h"
#include "ui/screen/persistent_canvas_registry.h"
#include "ui/ui_manager.h"

namespace game {

// A world with a UI manager: two canvases of each kind, and the persistent ones. Frames last 0.1 s.
struct UITest : WorldTest {
    UITest() {
        SetScreen(1920, 1080);
        Node& managers = Node::Make("Managers");
        ui = &managers.Add<UIManager>();
        animators = &managers.Add<UISceneAnimatorManager>();
        PersistentCanvasRegistry::Scaled = MakeCanvas("Persistent");
        PersistentCanvasRegistry::NonScaled = MakeCanvas("Persistent non-scaled");
        MakeContext(ui, animators);
        ui->InitWith({MakeCanvas("0"), MakeCanvas("1")}, {MakeCanvas("0 non-scaled"), MakeCanvas("1 non-scaled")}, {});
        ui->BackButtonEnabled = true;
    }
    // The screen values are static, so a size or cut-out set by one test would otherwise reach the
    // next.
    ~UITest() override { SetScreen(1920, 1080); }
    static void SetScreen(int width, int height) {
        Screen::width = width;
        Screen::height = height;
        // Drops any cut-out, so a test has to set its own after this call and announce it with
        // changed().
        Screen::safeArea = {{0, 0}, {width, height}};
        Screen::changed();
    }
    static void MakeContext(Ref<UIManager> ui, Ref<UISceneAnimatorManager> animators) {
        ApplicationContext::Managers managers{.ui = ui, .animators = animators};
        ApplicationContext::SetCurrent(std::make_shared<ApplicationContext>(managers));
    }
    static Ref<Canvas> MakeCanvas(std::string name) {
        Node& n = Node::Make(std::move(name));
        n.Add<RectTransform>().SetSizeDelta({1920, 1080});
        n.Add<CanvasGroup>();
        return &n.Add<Canvas>();
    }
    // Rounds to whole frames: Run(0.5f) is five, Run(0.04f) would be none.
    void Run(float seconds) { Frames(int(std::round(seconds / 0.1f)), 0.1f); }

    Ref<UIManager> ui;
    Ref<UISceneAnimatorManager> animators;
};

}  // namespace game
