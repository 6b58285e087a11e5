/*
 * Drives the UI manager through whole transitions and reads back what it did. Templates are built
 * from JSON strings and loaded as a page, as content of the current page or as an extra, then
 * frames are stepped by hand until fades, queues and time-outs have run. Contents write their
 * lifecycle steps into one shared string, which the tests compare along with the names on screen
 * and the transition states. What must happen at once is checked before the next Run.
 */
#include "ui_test.h"

namespace game {

// Writes down the steps of its life.
static std::string steps;
struct Diary : UIContent {
    void ContentDidLoad() override { Note("load"); }
    void ContentWillBeUnloaded() override { Note("will be unloaded"); }
    void ContentWillAppear() override { Note("will appear"); }
    void ContentDidAppear() override { Note("did appear"); }
    void ContentWillDisappear() override { Note("will disappear"); }
    void ContentDidDisappear() override { Note("did disappear"); }
    void ContentWillUnload() override { Note("will unload"); }
    // The answer decides whether the question goes on: false passes it to the next content, true
    // ends it.
    bool ContentBackNavigation() override { Note("back"); return handlesBack; }
    void Note(const char* what) { steps += contentName() + " " + what + ", "; }
    bool handlesBack = false;
    FIELDS(handlesBack)
};
COMPONENT(Diary, UIContent)

struct Pages : UITest {
    // The string is static and outlives a test, so the steps of an earlier one would otherwise
    // come first.
    Pages() { steps.clear(); }
    // A template with one content; `fields` are further ones of it.
    static void Template(const std::string& name, const std::string& fields = {}) {
        // The further fields land inside the Diary object. Without them that object ends in a
        // comma, which the template reader has to accept. The name is stored with UI/ in front,
        // while the manager is asked for it without.
        LoadTemplate("UI/" + name, R"({"name": ")" + name + R"(", "components": [{"type": "RectTransform"}, )"
                                   R"({"type": "Diary", )" + fields + "}]}");
    }
    Ref<UIContent> Load(const std::string& name) { return ui->LoadContentForCurrentPageFromTemplate(name); }
    // The order follows showing, not loading: where First, Second and Now are loaded in turn but
    // Now overtakes Second, this gives "First Now Second ".
    std::string Visible() const {
        std::string names;
        for (auto& c : ui->GetVisibleContents()) names += c->contentName() + " ";
        return names;
    }
    using State = UIContent::TransitionState;
};

TEST_F(Pages, ANewPageTakesThePlaceOfTheOldOneOnceItHasAppeared) {
    Template("Home"); Template("Map");
    ui->PushNewPageFromTemplate("Home");
    Run(0.5f);
    EXPECT_EQ(steps, "Home load, Home will appear, Home did appear, ");
    EXPECT_EQ(Visible(), "Home ");

    steps.clear();
    ui->PushNewPageFromTemplate("Map");
    EXPECT_EQ(steps, "Map load, Home will be unloaded, Map will appear, ");
    EXPECT_EQ(ui->state(), UIManager::State::TRANSITION_IN_PROGRESS);
    EXPECT_FALSE(ui->GetContentByName("Home"));
    // Both pages are Diaries, but the one found visible is the old page. Its name no longer leads
    // to it, though it is still on screen.
    Ref<UIContent> old = ui->FindVisibleContent<Diary>(), page = ui->GetContentByName("Map");
    steps.clear();
    Frames(1, 0.05f);                                                    // the old one fades first
    EXPECT_NEAR(old->canvasGroup()->Alpha(), 0.5f, 0.01f);
    EXPECT_EQ(page->canvasGroup()->Alpha(), 0);
    Run(0.6f);
    // The old page is warned a second time here, after the warning during the push, so
    // ContentWillBeUnloaded must bear being called twice. It disappears and unloads only once the
    // new page has appeared.
    EXPECT_EQ(steps, "Map did appear, Home will be unloaded, Home will disappear, Home did disappear, Home will unload, ");
    EXPECT_EQ(Visible(), "Map ");
    EXPECT_EQ(ui->state(), UIManager::State::IDLING);

    steps.clear();
    ui->PushNewPageFromTemplate("Map");                                  // is there already
    EXPECT_EQ(steps, "");
    ui->PushNewPageFromTemplate("Map", Duplicates::Accept);
    Run(0.5f);
    EXPECT_EQ(Visible(), "Map ");
    EXPECT_EQ(Node::FindAll<Diary>(Node::InactiveToo).size(), 1u);
}

TEST_F(Pages, APageThatIsVisibleFromTheStartReplacesAtOnce) {
    Template("Home"); Template("Ready", R"("initialState": "VISIBLE")");
    ui->PushNewPageFromTemplate("Home");
    Run(0.5f);
    ui->PushNewPageFromTemplate("Ready");
    // One frame is enough, because a page that starts visible has no fading in for the old one to
    // wait on.
    Run(0.1f);
    EXPECT_EQ(Node::FindAll<Diary>(Node::InactiveToo).size(), 1u);
    EXPECT_EQ(ui->GetContentByName("Ready")->transitionState(), State::VISIBLE);
}

TEST_F(Pages, ShowsWaitUntilNothingMovesAndImmediateOnesDoNot) {
    Template("First"); Template("Second"); Template("Now");
    auto first = Load("First"), second = Load("Second"), now = Load("Now");
    first->Show();
    second->Show();
    // Starts beside the running transition of First, while Second, shown the ordinary way, stays
    // hidden until nothing moves.
    now->ShowImmediately();
    EXPECT_EQ(second->transitionState(), State::HIDDEN);
    EXPECT_EQ(now->transitionState(), State::IN_TRANSITION);
    Run(0.4f);
    EXPECT_EQ(first->transitionState(), State::VISIBLE);
    EXPECT_EQ(second->transitionState(), State::IN_TRANSITION);
    Run(0.4f);
    EXPECT_EQ(Visible(), "First Now Second ");
}

TEST_F(Pages, FadesOutFromWhereItStandsAndComesBack) {
    Template("Panel", R"("targetTransitionDurationSecs": 1)");
    auto panel = Load("Panel");
    panel->Show();
    panel->Show();                                                       // nothing new
    Run(0.5f);
    EXPECT_NEAR(panel->canvasGroup()->Alpha(), 0.5f, 0.01f);
    panel->Hide();
    Run(0.5f);
    // Hiding starts from the alpha reached and spreads it over the full second: 0.5 * (1 - 0.5) =
    // 0.25. At the speed of a full fade it would be 0 by now.
    EXPECT_NEAR(panel->canvasGroup()->Alpha(), 0.25f, 0.01f);
    EXPECT_FALSE(panel->canvasGroup()->BlocksRaycasts());
    panel->Show();
    EXPECT_TRUE(panel->canvasGroup()->BlocksRaycasts());
    EXPECT_TRUE(panel->SkipTransition());
    EXPECT_FALSE(panel->SkipTransition());
    EXPECT_EQ(panel->canvasGroup()->Alpha(), 1);
    // The first showing was cut short at half, yet "did appear" stands before "will disappear": an
    // interrupted transition still reports its end, so the steps stay in pairs.
    EXPECT_EQ(steps, "Panel load, Panel will appear, Panel did appear, Panel will disappear, Panel did disappear, "
                     "Panel will appear, Panel did appear, ");
}

TEST_F(Pages, ScalesSlidesAndJumps) {
    struct Case { const char* fields; Vec3 hidden, visible; bool slides; };
    for (auto& c : std::initializer_list<Case>{
             {R"("animationType": "SCALE")", Vec3(0), Vec3(1), false},
             {R"("animationType": "SLIDE", "targetHiddenSlidingPos": [0, -300, 0])", {0, -300, 0}, Vec3(0), true},
             {R"("animationType": "SCALE", "transitionBehaviourID": "INSTANT", "timeOut": 9)", Vec3(0), Vec3(1), false}}) {
        Template("Panel", c.fields);
        auto panel = ui->LoadContentExtraFromTemplate("Panel");
        auto look = [&] { return c.slides ? panel->node->LocalPosition() : panel->node->LocalScale(); };
        EXPECT_EQ(look(), c.hidden);
        panel->Show();
        Run(0.4f);
        EXPECT_EQ(look(), c.visible);
        panel->Hide();
        Run(0.4f);
        EXPECT_FALSE(panel);                                             // belongs to no page, so it went by itself
    }
}

TEST_F(Pages, TransitionsRunWhileTheGameStandsStillAndTimeOutsWait) {
    Template("Hint", R"("hasTimeout": true, "timeOut": 1)");
    auto hint = Load("Hint");
    Time::scale = 0;
    hint->Show();
    // Twice the time-out passes with the game standing still. The fade runs on unscaled time and
    // completes, but the time-out counts scaled time and has not moved.
    Run(2);
    EXPECT_EQ(hint->transitionState(), State::VISIBLE);
    Time::scale = 1;
    Run(1.5f);
    EXPECT_EQ(hint->transitionState(), State::HIDDEN);
}

TEST_F(Pages, WhoListensIsToldOnceAndInOrder) {
    Template("Panel");
    auto panel = Load("Panel");
    std::string heard;
    panel->OnShowStarted.Add(nullptr, [&](UIContent&) { heard += "started "; });
    panel->OnShowCompleted.Add(nullptr, [&](UIContent&) { heard += "shown "; });
    panel->OnTransitionCompletedOneShot.Once(nullptr, [&] { heard += "once "; });
    panel->OnHideCompleted.Add(nullptr, [&](UIContent&) { heard += "hidden "; });
    ui->OnShowAllCompleted.Add(nullptr, [&] { heard += "all shown "; });
    ui->OnHideAllCompleted.Add(nullptr, [&] { heard += "all hidden "; });
    ui->OnAllTransitionsCompleted.Add(nullptr, [&] { heard += "idle "; });
    panel->Show();
    Run(0.4f);
    panel->Hide();
    Run(0.4f);
    // On showing, the one-shot handler comes first, then the manager's events and last the
    // content's own completion. Hiding keeps that order without the one-shot handler, which is
    // gone after its first call.
    EXPECT_EQ(heard, "started once all shown idle shown all hidden idle hidden ");
}

TEST_F(Pages, WhatIsDestroyedWhileItMovesHoldsNothingUp) {
    for (const char* kind : {"SCRIPT_ANIMATION", "INSTANT"}) {
        Template("Panel", std::string(R"("transitionBehaviourID": ")") + kind + '"');
        Template("Next");
        auto panel = Load("Panel"), next = Load("Next");
        panel->Show();
        next->Show();
        // Destroyed in the middle of its transition while Next waits for it. A manager still
        // waiting for its end would leave Next hidden.
        panel->node->Destroy();
        Run(0.1f);
        EXPECT_EQ(next->transitionState(), State::IN_TRANSITION) << kind;
        Run(0.4f);
        EXPECT_EQ(Visible(), "Next ") << kind;
        ui->UnloadAllContents();
        Run(0.1f);
        EXPECT_EQ(Visible(), "") << kind;
    }
}

// As pages of the menu do, it wants the bar above them. He may have opened some while the flight was already loading.
TEST_F(Pages, WhatStillWaitsWhenItsSceneGoesHoldsNothingUp) {
    struct BelowBar : Diary {
        void ContentWillAppear() override { uiManager()->GetOrLoadContentForCurrentPageFromTemplate("Bar")->Show(); }
    };
    // Static, so the name is registered once per process even if the test is repeated.
    static const bool registered = Register<BelowBar, Diary>("BelowBar");
    ASSERT_TRUE(registered);
    LoadTemplate("UI/BelowBar", R"({"name": "BelowBar", "components": [{"type": "RectTransform"}, {"type": "BelowBar"}]})");
    Template("Bar"); Template("Home"); Template("Next");
    Load("Home")->Show();
    Load("BelowBar")->Show();
    // Home is still moving and BelowBar waits behind it. Both sit in this canvas, since contents
    // without an order use the scaled canvas 0, so both go with it.
    ui->GetCanvas(true, 0)->node->Destroy();
    Run(0.1f);
    ui->InitWith({MakeCanvas("0"), MakeCanvas("1")}, {}, {});
    Load("Next")->Show();
    Run(0.5f);
    EXPECT_EQ(Visible(), "Next ");
    EXPECT_EQ(ui->state(), UIManager::State::IDLING);
}

TEST_F(Pages, AnErrorInAPagesStepEndsOnlyThatStep) {
    // Throws in the middle of a push. The error is caught and logged with the content's name and
    // the step, and the transition goes on, so the page still becomes visible.
    struct Broken : Diary { void ContentWillAppear() override { throw std::runtime_error("no runway"); } };
    static const bool registered = Register<Broken, Diary>("Broken");
    ASSERT_TRUE(registered);
    LoadTemplate("UI/Broken", R"({"name": "Broken", "components": [{"type": "Broken"}]})");
    ui->PushNewPageFromTemplate("Broken");
    EXPECT_TRUE(Logged("Broken.ContentWillAppear: no runway"));
    Run(0.5f);
    EXPECT_EQ(Visible(), "Broken ");
}

TEST_F(Pages, AMissingTemplateOrOneWithoutContentIsSaidOnce) {
    LoadTemplate("UI/Bare", R"({"name": "Bare"})");
    ui->PushNewPageFromTemplate("Nowhere");
    EXPECT_TRUE(Logged("UI/Nowhere: there is no such template"));
    EXPECT_FALSE(Load("Bare"));
    EXPECT_TRUE(Logged("UI/Bare: no component of it is a UIContent"));
}

// ---- Canvases -----------------------------------------------------------------------------------------------------------
TEST_F(Pages, EachOrderHasItsCanvasAndHigherOnesThePersistentOne) {
    // There are canvases for orders 0 and 1. Order 7 lies beyond them and falls to the persistent
    // canvas, the non-scaled one because scalingActive is false.
    Template("Low"); Template("High", R"("orderInLayer": 1)"); Template("Top", R"("orderInLayer": 7, "scalingActive": false)");
    auto canvasOf = [&](const char* name) { return Load(name)->node->GetAbove<Canvas>()->node->name; };
    EXPECT_EQ(canvasOf("Low"), "0");
    EXPECT_EQ(canvasOf("High"), "1");
    EXPECT_EQ(canvasOf("Top"), "Persistent non-scaled");
    ui->MoveContentToLastCanvas(*ui->GetContentByName("Low"), *ui->GetContentByName("Low")->node);
    EXPECT_EQ(ui->GetContentByName("Low")->node->GetAbove<Canvas>()->node->name, "Persistent");
}

TEST_F(Pages, ContentsKeepToTheUsablePartOfAnyWindow) {
    auto& area = *ui->GetParent(true, 0);
    LoadTemplate("Ground",
        R"({"components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, {"type": "ReverseRenderArea"}]})");
    auto& ground = *Instantiate("Ground", area.node).Rectangle();
    struct Case { int width, height; float left, right, wide, ground; };
    // In the 2520 window the area is 126 narrower although nothing is cut off. A cut of 90 at the
    // left gives 2520 - 90 = 2430 instead, so the two are not added up. The 1440 window still
    // counts as 1920 units wide.
    for (auto& c : {Case{2520, 1080, 0, 0, 2394, 2520}, Case{1440, 1080, 0, 0, 1920, 1920}, Case{2520, 1080, 90, 0, 2430, 2520}}) {
        SetScreen(c.width, c.height);
        // SetScreen resets the usable part to the full window, so the cut goes in after it and has
        // to be announced again.
        Screen::safeArea.min.x += c.left;
        Screen::changed();
        Run(0.1f);
        EXPECT_NEAR(area.Size().x, c.wide, 0.01f) << c.width;
        EXPECT_NEAR(ground.Size().x, c.ground, 0.01f) << c.width;
    }
}

TEST_F(Pages, APageThatCoversOthersSwitchesTheirCanvasesOff) {
    Template("Cover", R"("disableLayerIndices": [0], "orderInLayer": 1)");
    auto cover = Load("Cover");
    auto below = ui->GetCanvas(true, 0)->node->Get<CanvasGroup>();
    cover->Show();
    // The canvas below stays on until the cover has fully appeared and is back the moment hiding
    // starts, as a fading cover can be seen through.
    EXPECT_EQ(below->Alpha(), 1);
    Run(0.4f);
    EXPECT_EQ(below->Alpha(), 0);
    cover->Hide();
    EXPECT_EQ(below->Alpha(), 1);
}

TEST_F(Pages, WhenASceneTakesItsCanvasesTheManagerWantsNewOnes) {
    EXPECT_TRUE(ui->IsInitialized());
    ui->GetCanvas(true, 1)->node->Destroy();
    Run(0.1f);
    EXPECT_FALSE(ui->IsInitialized());
    Node& references = Node::Make("References");
    references.Add<AppContextReferences>().scaledCanvases = {MakeCanvas("menu")};
    references.Get<AppContextReferences>()->nonScaledCanvases = {MakeCanvas("menu non-scaled")};
    ApplicationContext::current()->SetContextReferences(references);
    EXPECT_TRUE(ui->IsInitialized());
    EXPECT_EQ(ui->GetParent(true, 0)->node->Parent()->name, "menu");
}

// ---- Conflicts and the show queue ---------------------------------------------------------------------------------------
TEST_F(Pages, ExclusiveContentsOfOneCategoryHideEachOther) {
    const std::string exclusive = R"("contentConflictBehaviourID": "SAME_CAT_MUTUALLY_EXCLUSIVE", "category": )";
    Template("Skills", exclusive + R"("PAGE_ITEM")"); Template("Licences", exclusive + R"("PAGE_ITEM")");
    Template("Other", exclusive + R"("OVERLAY")"); Template("Free", R"("category": "PAGE_ITEM")");
    for (auto name : {"Skills", "Other", "Free"}) Load(name)->ShowImmediately();
    Run(0.4f);
    Load("Licences")->Show();
    Run(0.8f);
    // Only Skills is gone. Other has the same behaviour in another category, and Free shares the
    // category but not the behaviour, so both stay.
    EXPECT_EQ(Visible(), "Other Free Licences ");
}

struct Queue : Pages {
    static constexpr auto Locked = UIManager::BufferQueueStatus::LOCKED, Unlocked = UIManager::BufferQueueStatus::UNLOCKED;
    using Mode = UIContent::QueuePushMode;
    using Buffer = UIContent::QueueBufferId;
    // No category is given, so popups share the default one and exclude each other. The buffer has
    // to be set before Show, which puts the popup into its queue. The reference turns empty when
    // the popup is destroyed.
    Ref<UIContent> Popup(const std::string& name, Mode mode = Mode::DEFAULT, Buffer buffer = Buffer::DEFAULT) {
        Template(name, R"("contentConflictBehaviourID": "SAME_CAT_QUEUED_EXCLUSIVE")");
        auto popup = ui->LoadContentExtraFromTemplate(name);
        popup->m_queueBufferId = buffer;
        popup->Show(mode);
        return popup;
    }
    // Hides whatever is on screen, one after another, and says what came.
    std::string Order() {
        // Nine rounds are more than the queues here need; a round with nothing on screen adds no
        // name.
        std::string names;
        for (int i = 0; i < 9; ++i) {
            Run(0.4f);
            names += Visible();
            ui->HideAllContents();
            Run(0.4f);
        }
        return names;
    }
};
TEST_F(Queue, ShowsOneAfterAnother) {
    Popup("A"); Popup("B"); Popup("C");
    Popup("D", Mode::FRONT);                                             // right behind the one on screen
    // A is already on its way when the others come, so FRONT puts D ahead of B and C but not of A.
    EXPECT_EQ(Order(), "A D B C ");
}
TEST_F(Queue, OneThatGoesBeforeItsTurnIsSkipped) {
    auto a = Popup("A"), b = Popup("B"), c = Popup("C");
    Popup("D");
    b->node->Destroy();
    Run(0.4f);
    c->Hide();                                                           // nobody ever sees it
    Run(0.1f);
    EXPECT_FALSE(c);
    EXPECT_EQ(Visible(), "A ");
    // It goes without a hiding transition, so the queue has to notice the loss itself before D can
    // come.
    a->node->Destroy();                                                  // as a scene change would do
    EXPECT_EQ(Order(), "D ");
}
TEST_F(Queue, ReplacesThoseOfTheSameIdOrJoins) {
    Popup("A", Mode::REPLACE_SAME_ID);
    Popup("B");
    // A is already fading in and B waits. C has the same buffer id, so it replaces the running one
    // as well as the waiting one.
    Popup("C", Mode::REPLACE_SAME_ID);
    EXPECT_EQ(Order(), "C ");
}
TEST_F(Queue, ALockedBufferHoldsItsContents) {
    ui->SetQueueBufferStatus(Buffer::LOW_PRI, Locked);
    Popup("Low", Mode::DEFAULT, Buffer::LOW_PRI);
    Popup("A");
    EXPECT_EQ(Order(), "A ");
    Popup("B");
    ui->SetQueueBufferStatus(Buffer::LOW_PRI, Unlocked);
    EXPECT_EQ(Order(), "B Low ");

    Popup("C"); Popup("D"); Popup("E");
    Run(0.4f);
    // C stays until it is hidden. D and E are held, not dropped, and come in their old order after
    // unlocking.
    ui->SetQueueBufferStatus(Buffer::DEFAULT, Locked, UIManager::BufferQueueLockMode::TRANSFER_BACK_RUNNING);
    EXPECT_EQ(Order(), "C ");                                            // was on screen already
    ui->SetAllQueueBuffersStatus(Unlocked);
    EXPECT_EQ(Order(), "D E ");
}
TEST_F(Queue, FlushingLeavesNothing) {
    ui->SetQueueBufferStatus(Buffer::LOW_PRI, Locked);
    Popup("Low", Mode::DEFAULT, Buffer::LOW_PRI);
    Popup("A"); Popup("B");
    Run(0.4f);
    ui->FlushAllQueues();
    // Unlocking shows that Low was thrown away and not just held back by the lock.
    ui->SetQueueBufferStatus(Buffer::LOW_PRI, Unlocked);
    EXPECT_EQ(Order(), "");
    EXPECT_TRUE(Node::FindAll<Diary>(Node::InactiveToo).empty());
}

// ---- The back key -------------------------------------------------------------------------------------------------------
TEST_F(Pages, TheBackKeyAsksTheTopmostFirst) {
    Template("Page");
    Template("Panel", R"("orderInLayer": 1, "handlesBack": true)");
    Template("Bar", R"("orderInLayer": 1, "scalingActive": false)");
    for (auto name : {"Panel", "Bar", "Page"}) Load(name)->ShowImmediately();
    steps.clear();
    ui->OnCancelPressed();                                               // something still moves
    EXPECT_EQ(steps, "");
    Run(0.4f);
    steps.clear();
    ui->OnCancelPressed();
    // They were shown as Panel, Bar, Page but are asked by layer: order 1 before 0, and the
    // non-scaled Bar before the scaled Panel. Panel answers true, so Page is not asked.
    EXPECT_EQ(steps, "Bar back, Panel back, ");
}

// ---- The context --------------------------------------------------------------------------------------------------------
TEST_F(Pages, ALevelThatStartsByItselfHasWhatPagesNeed) {
    ApplicationContext::SetCurrent(std::make_shared<ApplicationContext>(ApplicationContext::Managers()));
    ApplicationContext::MakeSureOfCurrent();
    auto context = ApplicationContext::current();
    EXPECT_TRUE(context->ui() && context->animatorManager() && context->audioManager<Component>());
}

TEST_F(Pages, ARestartComesBackToTheBootPage) {
    struct Server : IServer {
        bool ready = true;
        bool isInitialized() const override { return ready; }
        int64_t ServerTimeStamp() const override { return 0; }
        Player CurrentPlayer() const override { return {}; }
        void Dispose() override { ready = false; }
    };
    auto context = ApplicationContext::current();
    context->SetServerPlayFab(std::make_shared<Server>());
    EXPECT_TRUE(context->isServerPlayfabInitialized());
    Template("InitContent");
    ui->PushNewPageFromTemplate("InitContent");
    Run(0.4f);
    auto first = ui->GetContentByName("InitContent");
    // Both are set so that the restart can be seen to keep the first and clear the second.
    context->forceTutorial = context->IsTutorialInProgress = true;
    context->Restart();
    Run(0.8f);
    // The page that comes back has the same name, so this reference is what shows that the first
    // one was replaced.
    EXPECT_FALSE(first);
    EXPECT_EQ(Visible(), "InitContent ");
    EXPECT_FALSE(context->isServerPlayfabInitialized());
    EXPECT_TRUE(context->forceTutorial);
    EXPECT_FALSE(context->IsTutorialInProgress);
}

}  // namespace game
