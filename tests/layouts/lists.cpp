#include "layouts/dynamic_layout_anchor.h"
#include "layouts/engine_layout_wrapper.h"
#include "layouts/fill.h"
#include "layouts/layout_animations.h"
#include "layouts/recycle_layout.h"
#include "list_test.h"
using namespace game;

namespace {
// ---- Long lists ---------------------------------------------------------------------------------------------------------
struct LongLists : ListTest {
    RecycleLayout& rows = list.node->Add<RecycleLayout>();
    VerticalRecycleLayoutGenerator& column = list.node->Add<VerticalRecycleLayoutGenerator>();
    void ScrollDown(float units) { list.SetAnchoredPosition(list.AnchoredPosition() + Vec2(0, units)); Run(0.1f); }
};
TEST_F(LongLists, HaveViewsOnlyForWhatCanBeSeen) {
    rows.Setup(Adapt(Words(500)));
    EXPECT_EQ(Shown(rows), "0 1 2 3 4");              // of 50 each, the fifth is cut
    Run(0.1f);
    EXPECT_EQ(list.Size(), Vec2(200, 25'000));
    ScrollDown(1'020);
    EXPECT_EQ(Shown(rows), "20 21 22 23 24");
    EXPECT_EQ(rows.CreatedElements()[1].uiRect->AnchoredPosition(), Vec2(50, -1'075));
    ScrollDown(-500);
    EXPECT_EQ(Shown(rows), "10 11 12 13 14");
    EXPECT_EQ(TestRow::made, 5);                      // the same views all the time
    for (auto& e : rows.CreatedElements()) EXPECT_EQ(e.uiRect->node->SiblingIndex(), e.position - 10);
    rows.ForceElementCreated(400, true);
    EXPECT_EQ(Shown(rows), "10 11 12 13 14 400");
    rows.ForceElementCreated(400, false);
    EXPECT_EQ(Shown(rows), "10 11 12 13 14");
    rows.Setup(Adapt({"last"}));
    Run(0.1f);                                        // the list scrolls back to what there is
    EXPECT_EQ(Shown(rows), "last");
    rows.Setup(nullptr);
    EXPECT_EQ(Shown(rows), "");
}
TEST_F(LongLists, ShowNewRowsInTheFrameInWhichTheyAreDragged) {
    rows.Setup(Adapt(Words(100)));
    Run(0.1f);
    viewport.SetNormalizedPosition({0, 0});
    EXPECT_EQ(Shown(rows), "95 96 97 98 99");
}
// The row of a few is the row of many: it is as high as what is in it.
TEST_F(LongLists, TakeARowWithoutASize) {
    Node& plain = *LoadTemplate(
        "UI/Plain", R"({"name": "Plain", "components": [{"type": "LayoutElement", "minHeight": 80}, {"type": "TestRow"}]})");
    rows.Setup(std::make_shared<UniformListAdapter<std::string>>(plain, Words(50)));
    Run(0.1f);
    EXPECT_EQ(list.Size().y, 50 * 80);
    EXPECT_EQ(Shown(rows), "0 1 2");
}
TEST_F(ListTest, AFewRowsStayAndShowOtherValues) {
    list.node->Add<VerticalLayout>();
    auto shown = [&] {
        std::string all;
        for (Node* each : list.node->Children()) all += each->Get<TestRow>()->shows + " ";
        return all;
    };
    Fill<std::string>(*list.node, row, {"a", "b", "c"});
    EXPECT_EQ(shown(), "a b c ");
    const Node* second = list.node->Children()[1];

    Fill<std::string>(*list.node, row, {"d", "e"});
    EXPECT_EQ(shown(), "d e ");
    EXPECT_EQ(list.node->Children()[1], second);
    Fill<std::string>(*list.node, row, {});
    EXPECT_EQ(shown(), "");
    EXPECT_THROW(Fill<int>(*list.node, row, {1}), std::invalid_argument);
}
TEST_F(LongLists, FollowTheWindow) {
    auto& wide = list.node->Add<ExpandElementsToLayout>();
    FromJson(R"({"x": true})", wide);
    wide.SetLayout(&rows);
    rows.Setup(Adapt(Words(20)));
    Run(0.1f);
    EXPECT_EQ(rows.CreatedElements()[2].uiRect->Size(), Vec2(200, 50));
    viewport.node->Rectangle()->SetSizeDelta({320, 120});
    Run(0.1f);
    EXPECT_EQ(rows.CreatedElements()[2].uiRect->Size(), Vec2(320, 50));
    EXPECT_EQ(Shown(rows), "0 1 2");
    EXPECT_EQ(rows.GetRectForElement(1), (ElementRect{0, 50, 320, 50}));

    wide.SetLayout(nullptr);
    rows.Setup(Adapt(Words(3)));
    Run(0.1f);
    EXPECT_EQ(rows.CreatedElements()[0].uiRect->Size(), Vec2(100, 50)) << "the next list has rows of its own size";
}
TEST_F(LongLists, WaitUntilTheyAreShown) {
    list.node->SetActive(false);
    rows.Setup(Adapt(Words(2)));
    EXPECT_EQ(rows.ElementsCount(), 0);
    list.node->SetActive(true);
    EXPECT_EQ(Shown(rows), "0 1");

    auto& wide = list.node->Add<ExpandElementsToLayout>();
    FromJson(R"({"x": true})", wide);
    wide.SetLayout(&rows);
    list.node->SetActive(false);
    rows.Setup(Adapt(Words(2)));
    list.node->SetActive(true);
    EXPECT_EQ(rows.GetRectForElement(1), (ElementRect{0, 50, 200, 50}));
    EXPECT_EQ(rows.CreatedElements()[1].uiRect->AnchoredPosition(), Vec2(100, -75)) << "as wide as the list, and in its middle";
}

// ---- Coming and going ---------------------------------------------------------------------------------------------------
struct MovingLists : LongLists {
    CanvasGroup& group = list.node->Add<CanvasGroup>();
    MovingLists() { rows.animations.showAnimation = rows.animations.hideAnimation = &list.node->Add<DynamicLayoutFadeAnimation>(); }
};
TEST_F(MovingLists, FadeOutBeforeTheNextOneFadesIn) {
    rows.Setup(Adapt({"old"}));
    EXPECT_EQ(group.Alpha(), 0); EXPECT_FALSE(group.BlocksRaycasts());
    rows.Setup(Adapt({"never"}));                     // it waits for the first one
    rows.Setup(Adapt({"new"}));
    Run(0.1f);
    EXPECT_NEAR(group.Alpha(), 0.5f, 0.01f); EXPECT_EQ(Shown(rows), "old");
    Run(0.2f);
    EXPECT_LT(group.Alpha(), 1); EXPECT_EQ(Shown(rows), "old");
    Run(0.5f);
    EXPECT_EQ(Shown(rows), "new"); EXPECT_EQ(group.Alpha(), 1); EXPECT_TRUE(group.BlocksRaycasts());

    rows.animations.showAnimation = nullptr;
    rows.Setup(nullptr);
    Run(0.4f);
    EXPECT_EQ(Shown(rows), ""); EXPECT_EQ(group.Alpha(), 1);
}
TEST_F(MovingLists, MoveTheirElementsToTheirNewPlaces) {
    rows.animations = {};
    auto words = Adapt({"a", "b", "c"});
    rows.Setup(words);
    Run(0.1f);
    auto& slide = list.node->Add<ConstantTimeReorderAnimation>();
    FromJson(R"({"time": 0.2})", slide);
    rows.animations.reorderAnimation = &slide;
    words->Reorder(std::vector<std::string>{"c", "a", "x"});                  // b goes
    auto view = [&](int i) { return rows.CreatedElements()[size_t(i)].uiRect; };
    EXPECT_EQ(Shown(rows), "c a x");
    EXPECT_EQ(view(0)->AnchoredPosition().y, -125);   // where c was
    EXPECT_EQ(view(2)->node->LocalScale().x, 0);
    EXPECT_EQ(list.node->Children().size(), 4u);      // with the copy of b
    words->AddElement("y");                           // its turn comes
    Run(0.1f);
    EXPECT_EQ(view(0)->AnchoredPosition().y, -75);
    Run(0.6f);
    EXPECT_EQ(view(0)->AnchoredPosition().y, -25); EXPECT_EQ(view(2)->node->LocalScale().x, 1);
    EXPECT_EQ(Shown(rows), "c a x y");
    EXPECT_EQ(list.node->Children().size(), 4u);
    EXPECT_TRUE(group.BlocksRaycasts());
}
TEST_F(MovingLists, ShowOneElementAfterTheOther) {
    rows.animations = {};
    auto& each = list.node->Add<DynamicLayoutPerElementAnimation>();
    list.node->Add<PerItemFadeAnimation>();
    list.node->Add<LinearSequencer>();
    rows.animations.showAnimation = rows.animations.hideAnimation = &each;
    rows.Setup(Adapt(Words(3)));
    EXPECT_EQ(group.Alpha(), 0);                      // nobody sees them before their turn
    Run(0.1f);
    auto alpha = [&](int i) { return rows.CreatedElements()[size_t(i)].uiRect->node->Get<CanvasGroup>()->Alpha(); };
    EXPECT_EQ(group.Alpha(), 1); EXPECT_EQ(alpha(0), 0); EXPECT_EQ(alpha(2), 0);
    Run(0.2f);
    EXPECT_GT(alpha(0), alpha(1)); EXPECT_GT(alpha(1), 0);
    Run(0.6f);
    EXPECT_EQ(alpha(2), 1);
    rows.animations.showAnimation = nullptr;
    rows.Setup(Adapt(Words(3)));
    Run(1);
    EXPECT_EQ(alpha(0), 1);                           // the views that were hidden serve again
}
struct BrokenAnimation : DynamicLayoutAnimation {
    Task<> Play(Ref<DynamicLayout>, AdapterRef, DynamicLayoutAnimationMode, Token) override {
        co_await NextFrame();
        throw std::runtime_error("no curve");
    }
};
COMPONENT(BrokenAnimation, DynamicLayoutAnimation)
TEST_F(MovingLists, StayUsableWhenAnAnimationFails) {
    rows.animations = {.showAnimation = &list.node->Add<BrokenAnimation>()};
    rows.Setup(Adapt({"a"}));
    Run(0.2f);
    EXPECT_TRUE(Logged("no curve"));
    EXPECT_TRUE(group.BlocksRaycasts());
    rows.animations.showAnimation = &list.node->Add<DynamicLayoutFadeAnimation>();
    rows.Setup(Adapt({"b"}));
    EXPECT_EQ(Shown(rows), "b");
    list.node->Destroy();                             // in the middle of it
    Run(0.3f);
}

// ---- Short ones, and anchors --------------------------------------------------------------------------------------------
TEST_F(ListTest, ALayoutGroupCanPlaceTheElements) {
    auto& rows = list.node->Add<EngineLayoutWrapper>();
    auto& group = list.node->Add<VerticalLayout>();
    FromJson(R"({"controlWidth": false, "controlHeight": false})", group);
    group.SetSpacing({0, 10});
    auto words = Adapt({"a", "b", "c"});
    rows.Setup(words);
    Run(0.1f);
    EXPECT_EQ(rows.GetRectForElement(2), (ElementRect{0, 120, 100, 50}));
    EXPECT_EQ(list.Size().y, 170);
    words->RemoveElement(0);                          // without an animation it is simply set up again
    Run(0.1f);
    EXPECT_EQ(Shown(rows), "b c"); EXPECT_EQ(list.Size().y, 110);
}
TEST_F(LongLists, MeasureEachRowOnce) {
    auto words = std::make_shared<UniformListAdapter<std::string>>(row, Words(300), SizeCacheType::PerItem);
    rows.Setup(words);
    Run(0.1f);
    EXPECT_GE(TestRow::filled, 300);
    TestRow::filled = 0;
    words->AddElement("new");
    Run(0.1f);
    EXPECT_LT(TestRow::filled, 20);                   // what can be seen, and the new one
    EXPECT_EQ(rows.GetRectForElement(300).y, rows.GetRectForElement(299).y + 50);
}

struct Anchors : LongLists {
    DynamicLayoutAnchor& anchor = Make<DynamicLayoutAnchor>("Anchor", viewport.node, {0, 0});
    Anchors() { anchor.SetLayout(&rows); }
    float MiddleOf(int position) {                    // units below the middle of the viewport
        const ElementRect r = rows.GetRectForElement(position);
        return r.y + r.height / 2 - list.AnchoredPosition().y - 110;
    }
};
TEST_F(Anchors, BringAnElementToTheirPlace) {
    rows.Setup(Adapt(Words(100)));
    anchor.MoveToElementImmediately(40);              // in the same frame: when the places are final
    Run(0.1f);
    EXPECT_NEAR(MiddleOf(40), 0, 0.01f); EXPECT_EQ(anchor.GetNearestElement(), 40);
    anchor.MoveToElementImmediately(70);
    EXPECT_NEAR(MiddleOf(70), 0, 0.01f);
    for (int nobody : {-1, 100}) anchor.MoveToElementImmediately(nobody);
    EXPECT_NEAR(MiddleOf(70), 0, 0.01f);
    anchor.MoveToElementImmediately(0);
    EXPECT_EQ(list.AnchoredPosition().y, 0);          // no further than the list goes
}
TEST_F(Anchors, LetTheListRestOnlyAtAnElement) {
    rows.Setup(Adapt(Words(100)));
    anchor.SetConstrainAnchoring(true);
    Run(0.1f);
    list.SetAnchoredPosition({0, 1'000});             // 21.7 elements down
    Frames(300);
    EXPECT_NEAR(MiddleOf(anchor.GetNearestElement()), 0, 0.5f);
    anchor.MoveToElement(60);
    Frames(300);
    EXPECT_NEAR(MiddleOf(60), 0, 0.5f);
}
}  // namespace
