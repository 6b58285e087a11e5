#include "layouts/groups/clock_layout_group.h"
#include "layouts/fan_layout.h"
#include "layouts/groups/flex_box_layout_group.h"
#include "layouts/layout_generators.h"
#include "layouts/groups/tight_grid_layout_group.h"
#include "list_test.h"
using namespace game;

namespace {
std::string Text(float number) { return std::to_string(RoundToInt(number)); }

// ---- Generators ---------------------------------------------------------------------------------------------------------
struct Sizes : DynamicLayoutItemsSource {
    std::vector<Vec2> sizes;
    int newLineAt = -1;
    Sizes(std::vector<Vec2> s) : sizes(std::move(s)) {}
    int Count() const override { return int(sizes.size()); }
    Vec2 GetElementSize(int position) override { return sizes[size_t(position)]; }
    bool HasElementValue(int position, const std::string& key) const override { return position == newLineAt && key == "PutMeInNewLine"; }
};
struct Generators : WorldTest {
    template<class T> std::string Places(const char* settings, Sizes source, Vec2 room = {300, 300}) {
        auto& generator = Node::Make("Generator").Add<T>();
        FromJson(settings, generator);
        LayoutData data;
        generator.Generate(room, source, data);
        std::string text;
        for (auto& e : data.elements) text += Text(e.x) + "," + Text(e.y) + " ";
        return text + (data.width ? "w" + Text(*data.width) : "") + (data.height ? "h" + Text(*data.height) : "");
    }
};
TEST_F(Generators, PutOneAfterTheOther) {
    const Sizes two({{100, 50}, {200, 70}});
    struct { const char* settings, *places; } cases[] = {
        {"{}", "0,0 0,50 h120"},
        {R"({"padding": [10, 5, 30, 20], "spacing": 8})", "10,20 10,78 h153"},
        {R"({"reverseArrangement": true})", "0,70 0,0 h120"},
        {R"({"alignItems": "Center"})", "100,0 50,50 h120"},
        {R"({"alignItems": "End", "padding": [0, 0, 30, 0]})", "170,0 70,50 h120"},
        {R"({"justifyContent": "End"})", "100,0 100,50 h120"},
        {R"({"justifyContent": "Center"})", "50,0 50,50 h120"},
    };
    for (auto& c : cases) EXPECT_EQ(Places<VerticalRecycleLayoutGenerator>(c.settings, two), c.places) << c.settings;
    EXPECT_EQ(Places<HorizontalRecycleLayoutGenerator>(R"({"spacing": 8, "alignItems": "Center"})", two), "0,125 108,115 w308");
}
TEST_F(Generators, PackDifferentSizes) {
    Sizes source({{90, 90}, {190, 90}, {190, 190}, {90, 90}, {500, 90}});
    const char* down = R"({"fillDirection": "Vertical"})";
    EXPECT_EQ(Places<TightGridLayoutGenerator>(down, source), "0,0 100,0 0,100 200,100 0,300 h390");
    source.newLineAt = 3;
    EXPECT_EQ(Places<TightGridLayoutGenerator>(down, source), "0,0 100,0 0,100 0,300 0,400 h490");
    EXPECT_EQ(Places<TightGridLayoutGenerator>(down, Sizes({{90, 90}, {90, 90}}), {50, 50}), "0,0 0,100 h190");
    EXPECT_EQ(Places<TightGridLayoutGenerator>(R"({"cellSize": [0, 0]})", source), "");
}

// ---- Groups -------------------------------------------------------------------------------------------------------------
struct Groups : ListTest {
    std::vector<RectTransform*> children;
    template<class T> T& Group(const char* settings, Vec2 size, std::vector<Vec2> sizes) {
        T& group = Make<T>("Group", canvas.node, size);
        FromJson(settings, group);
        children.clear();
        for (Vec2 s : sizes) children.push_back(&Make<RectTransform>("Child", group.node, s));
        return group;
    }
    std::string Places() {                            // of the upper left corners
        Run(0.1f);
        std::string text;
        for (auto* c : children) {
            const Vec2 corner = c->AnchoredPosition() + c->Size() * Vec2(-0.5f, 0.5f);
            text += Text(corner.x) + "," + Text(-corner.y) + " ";
        }
        return text;
    }
};
TEST_F(Groups, AFlexBoxWrapsItsLines) {
    const std::vector<Vec2> three(3, {100, 50});
    struct { const char* settings, *places; float height = 140; } cases[] = {
        {"{}", "0,0 110,0 0,70 "},
        {R"({"flexWrap": "NoWrap"})", "0,0 110,0 220,0 ", 70},
        {R"({"flexDirection": "RowReverse"})", "200,0 90,0 200,70 "},
        {R"({"flexWrap": "WrapReverse"})", "0,250 110,250 0,180 "},
        {R"({"justifyContent": "FlexEnd"})", "90,0 200,0 200,70 "},
        {R"({"justifyContent": "SpaceBetween"})", "0,0 200,0 0,70 "},
        {R"({"justifyContent": "SpaceEvenly"})", "30,0 170,0 100,70 "},
        {R"({"justifyLines": "End"})", "0,160 110,160 0,230 "},
        {R"({"flexDirection": "Column"})", "0,0 0,60 0,120 ", 300},
    };
    for (auto& c : cases) {
        auto& box = Group<FlexBoxLayoutGroup>(c.settings, {300, 300}, three);
        box.SetDistanceBetweenElements(10);
        box.SetDistanceBetweenLines(20);
        EXPECT_EQ(Places(), c.places) << c.settings;
        EXPECT_EQ(box.Sizes(1).preferred, c.height) << c.settings;
    }
}
TEST_F(Groups, ChildrenOfAFlexBoxHaveASay) {
    Group<FlexBoxLayoutGroup>(R"({"alignItems": "Stretch"})", {300, 300}, {{80, 50}, {80, 90}, {80, 0}, {80, 20}});
    children[0]->node->Add<LayoutOrder>().SetOrder(1);                   // after all others
    children[2]->node->Add<LayoutPutMeInNewLine>();
    children[3]->node->Add<LayoutBreakLineAfterMe>();
    EXPECT_EQ(Places(), "0,110 0,0 0,90 80,90 ");
    EXPECT_EQ(children[2]->Size().y, 20);             // as high as its line
}
TEST_F(Groups, AGridPlacesItsChildren) {
    const char* grid = R"({"fillDirection": "Vertical", "cellSize": [100, 100]})";
    Group<TightGridLayoutGroup>(grid, {300, 300}, {{100, 100}, {200, 100}, {100, 100}, {100, 100}});
    EXPECT_EQ(Places(), "0,0 100,0 0,100 100,100 ");
    auto& marker = children[3]->node->Add<LayoutPutMeInNewLine>();
    EXPECT_EQ(Places(), "0,0 100,0 0,100 0,200 ");
    marker.Setup(false);
    children[0]->node->SetActive(false);
    EXPECT_EQ(Places(), "0,0 0,0 200,0 0,100 ");
}
TEST_F(Groups, AClockTurnsWithTheFinger) {
    auto& clock = Group<ClockLayoutGroup>("{}", {400, 200}, std::vector<Vec2>(4, {0, 0}));
    EXPECT_EQ(Places(), "400,100 200,200 0,100 200,0 ");
    const Vec2 middle(clock.node->Position());
    auto at = [&](Vec2 from) { return PointerEvent{.position = middle + from, .press = middle + Vec2(50, 0)}; };
    PointerEvent right = at({50, 0}), below = at({0, -50});
    clock.OnBeginDrag(right);
    clock.OnDrag(below);
    EXPECT_EQ(clock.Rotation(), 90);                  // clockwise
    Run(0.1f);
    clock.OnEndDrag(below);
    const float speed = clock.Velocity();
    EXPECT_GT(speed, 100);
    Run(1);
    EXPECT_NEAR(clock.Velocity(), speed * 0.1f, speed * 0.001f);
    EXPECT_GT(clock.Rotation(), 90);
    clock.OnPotentialDrag(right);
    EXPECT_EQ(clock.Velocity(), 0);
}

// ---- A hand of cards ----------------------------------------------------------------------------------------------------
struct Fans : ListTest {
    FanLayout& fan = Make<FanLayout>("Fan", canvas.node, {200, 200});
    std::string selected;
    Fans() {
        FromJson(R"({"elementShift": [20, 0], "elementRotation": -5, "elementScale": 0.9})", fan.node->Add<DefaultFanLayoutParameters>());
        fan.selectedChanged.Add(nullptr, [this](int n) { selected += std::to_string(n); });
        fan.Setup(Adapt(Words(3)));
    }
    Node& Card(int i) { return *fan.CreatedElements()[size_t(i)].uiRect->node; }
    std::string Places() {
        std::string text;
        for (int i = 0; i < 3; ++i) text += Text(Card(i).Rectangle()->AnchoredPosition().x) + " ";
        return text;
    }
};
TEST_F(Fans, LieWithTheChosenCardInFront) {
    EXPECT_EQ(Places(), "0 20 40 ");
    EXPECT_NEAR(Card(2).LocalEuler().z, 350, 0.01f); EXPECT_NEAR(Card(2).LocalScale().x, 0.81f, 0.001f);
    EXPECT_EQ(Card(0).SiblingIndex(), 2);
    fan.MoveToPrevious();
    EXPECT_EQ(Places(), "20 40 0 ");
    fan.MoveToNext();
    fan.MoveToNextImmediately(FanLayout::Tell::No);
    EXPECT_EQ(selected, "20"); EXPECT_EQ(fan.SelectedNumber(), 1);
    fan.Setup(Adapt({"alone"}));
    fan.MoveToNext();
    EXPECT_EQ(selected, "20");
}
TEST_F(Fans, TurnTheirCardsOver) {
    FromJson(R"({"hideAnimation": {"moveOutShift": [-100, 0], "moveOutRotation": 360}})", fan.node->Add<FanLayoutAnimation>());
    fan.MoveToNext();
    fan.MoveToNext();                                 // one at a time
    EXPECT_EQ(selected, "1");
    Run(0.1f);
    EXPECT_EQ(Places(), "-50 10 30 ");
    EXPECT_NEAR(Card(2).LocalEuler().z, 352.5f, 0.01f);                  // the shorter way
    EXPECT_NEAR(Card(0).LocalEuler().z, 90, 0.01f) << "once round on its way out";
    Run(0.6f);
    EXPECT_EQ(Places(), "40 0 20 ");
    EXPECT_EQ(Card(0).SiblingIndex(), 0);
    fan.MoveToPrevious();
    Run(0.1f);
    fan.Setup(Adapt(Words(3)));                       // in the middle of it
    Run(1);
    EXPECT_EQ(Places(), "0 20 40 ");
    fan.MoveToNext();
    EXPECT_EQ(selected, "101");
}
}  // namespace
