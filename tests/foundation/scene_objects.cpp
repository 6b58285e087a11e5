#include "../engine/world_test.h"
#include "foundation/scene/scaled_layout_element.h"
#include "foundation/scene/scene_object_extensions.h"
#include "foundation/scene/scroll_view_helper.h"
using namespace game;

namespace {

struct SceneObjects : WorldTest {
    static RectTransform& Box(Node* parent, Vec2 size) {
        auto& rect = Node::Make("Box", parent).Add<RectTransform>();
        rect.SetSizeDelta(size);
        return rect;
    }
};
TEST_F(SceneObjects, AreListedMovedAndEmptied) {
    Node& root = Node::Make("Root"); Node& a = Node::Make("A", &root); Node::Make("B", &a);
    EXPECT_EQ(GetHierarchy(root), "Root\n\tA\n\t\tB\n");
    SetLayerRecursively(&root, 5); EXPECT_EQ(a.Children()[0]->layer, 5);
    SetLayerRecursively({}, 5); SetActiveSafe({}, true); SetActiveSafe(&a, false); EXPECT_FALSE(a.Active());
    root.SetPosition({1, 2, 3}); SetXPosition(root, 9); EXPECT_EQ(root.Position(), Vec3(9, 2, 3));
    DestroyChildren(root); EXPECT_TRUE(root.Children().empty());
}
TEST_F(SceneObjects, CopyTheStateOfTheirLikes) {
    auto &a = Box(nullptr, {10, 20}), &b = Box(nullptr, {30, 40});
    b.SetPivot({0, 1}); b.SetAnchoredPosition({5, 6});
    EXPECT_TRUE(GetCopyOf(a, b)); EXPECT_EQ(a.SizeDelta(), Vec2(30, 40)); EXPECT_EQ(a.Pivot(), Vec2(0, 1));
    EXPECT_EQ(a.AnchoredPosition(), Vec2(5, 6));
    auto &one = a.node->Add<Image>(), &two = b.node->Add<Image>();
    two.SetFillAmount(0.25f); two.SetColor(Color(1, 0, 0));
    EXPECT_TRUE(GetCopyOf(one, two)); EXPECT_EQ(one.FillAmount(), 0.25f); EXPECT_EQ(one.Color(), Color(1, 0, 0));
    EXPECT_FALSE(GetCopyOf<Component>(a, one)); EXPECT_TRUE(Logged("does not match the type"));
}
TEST_F(SceneObjects, AskForPartsOfTheirParent) {
    auto& parent = Box(nullptr, {200, 100});
    auto& element = Box(parent.node, {10, 10}).node->Add<ScaledLayoutElement>();
    EXPECT_LT(element.Sizes(0).preferred, 0);
    element.SetPreferredWidthScale(0.5f); element.SetMinHeightScale(0.1f);
    EXPECT_EQ(element.Sizes(0).preferred, 100); EXPECT_EQ(element.Sizes(1).min, 10);
    auto& loose = Box(nullptr, {10, 10}).node->Add<ScaledLayoutElement>();
    loose.SetPreferredWidthScale(0.5f); EXPECT_EQ(loose.Sizes(0).preferred, float(Screen::width) / 2);
}

struct Scrolling : SceneObjects {
    RectTransform &view = Box(nullptr, {100, 100}), &content = Box(view.node, {300, 80});
    ScrollRect& scroll = view.node->Add<ScrollRect>();
    Scrolling() { scroll.content = &content; scroll.horizontal = scroll.vertical = true; }
};
TEST_F(Scrolling, BringsAPointIntoTheMiddleAsFarAsItGoes) {
    auto focus = [&](Vec2 point) { return ScrollViewHelper::CalculateFocusedScrollPosition(scroll, point); };
    EXPECT_EQ(focus({0, 0}).x, 0); EXPECT_EQ(focus({300, 80}).x, 1); EXPECT_FLOAT_EQ(focus({150, 0}).x, 0.5f);
    EXPECT_EQ(focus({150, 0}).y, scroll.NormalizedPosition().y);         // nothing to scroll there
    auto& item = Box(content.node, {20, 20}); item.SetAnchoredPosition({50, 0});         // from the middle
    EXPECT_FLOAT_EQ(ScrollViewHelper::CalculateFocusedScrollPosition(scroll, item).x, 0.75f);
}
TEST_F(Scrolling, GlidesInRealTime) {
    Time::scale = 0;
    Routine glide = scroll.StartRoutine(ScrollViewHelper::FocusAtPointRoutine(scroll, {300, 0}, 2));
    Frames(1, 0.25f); EXPECT_GT(scroll.NormalizedPosition().x, 0.5f); EXPECT_TRUE(glide.Running());
    Frames(1, 0.25f); EXPECT_FLOAT_EQ(scroll.NormalizedPosition().x, 1); EXPECT_FALSE(glide.Running());
}

}  // namespace
