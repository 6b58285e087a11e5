#include "ui_test.h"

namespace engine {

struct Rects : CanvasTest {};
struct Layouts : CanvasTest {
    // A group from a template, laid out.
    Node& Show(std::string_view json) {
        EXPECT_TRUE(LoadTemplate("Test", json));
        Node& n = Instantiate("Test", &canvas);
        world.Step(0.02f);
        return n;
    }
    // Left, top, width, height in the parent, from its upper left corner.
    static Vec4 Place(const Node& n) {
        const Rect& own = n.Rectangle()->LocalRect();
        const Rect& parent = n.Parent()->Rectangle()->LocalRect();
        const Vec2 at(n.LocalPosition());
        return {at.x + own.min.x - parent.min.x, parent.max.y - at.y - own.max.y, own.Width(), own.Height()};
    }
};

TEST_F(Rects, ACanvasKeepsItsDesignOnEveryScreen) {
    struct { int width, height; Vec2 units; float scale; } cases[] = {
        {1920, 1080, {1920, 1080}, 1}, {2560, 1080, {2560, 1080}, 1}, {1280, 960, {1920, 1440}, 2 / 3.0f}, {3840, 2160, {1920, 1080}, 2}};
    for (auto& c : cases) {
        Screen::width = c.width;
        Screen::height = c.height;
        world.Step(0.02f);
        EXPECT_NEAR(canvas.Rectangle()->Size().x, c.units.x, 0.01f) << c.width;
        EXPECT_NEAR(canvas.Rectangle()->Size().y, c.units.y, 0.01f) << c.width;
        EXPECT_NEAR(canvas.Get<Canvas>()->ScaleFactor(), c.scale, 1e-5f);
        Vec3 corners[4];
        canvas.Rectangle()->WorldCorners(corners);                       // pixels
        EXPECT_NEAR(corners[0].x, 0, 0.01f);
        EXPECT_NEAR(corners[2].x, c.width, 0.01f);
        EXPECT_NEAR(corners[2].y, c.height, 0.01f);
    }
}

TEST_F(Rects, HoldToTheirAnchors) {
    auto& panel = Add("Panel", {100, 200}, {400, 300});
    auto& corner = RectTransform::Of(Node::Make("Corner", panel.node));
    corner.SetAnchors({1, 1}, {1, 1});
    corner.SetPivot({1, 1});
    corner.SetSizeDelta({50, 20});
    corner.SetAnchoredPosition({-10, -5});
    auto& filling = RectTransform::Of(Node::Make("Filling", panel.node));
    filling.SetAnchors({0, 0}, {1, 1});
    filling.SetOffsets({8, 16}, {-8, -16});
    int told = 0;
    filling.sizeChanged.Add(&filling, [&] { ++told; });
    world.Step(0.02f);
    told = 0;

    auto lowerLeft = [](RectTransform& r) { Vec3 c[4]; r.WorldCorners(c); return Vec2(c[0]); };
    EXPECT_EQ(lowerLeft(corner), Vec2(440, 475));
    EXPECT_EQ(filling.Size(), Vec2(384, 268));
    EXPECT_EQ(filling.OffsetMin(), Vec2(8, 16));

    panel.SetSizeDelta({500, 300});
    EXPECT_EQ(lowerLeft(corner), Vec2(540, 475));
    EXPECT_EQ(filling.Size(), Vec2(484, 268));
    world.Step(0.02f);
    EXPECT_EQ(told, 1);
    panel.SetAnchoredPosition({0, 0});
    world.Step(0.02f);
    EXPECT_EQ(told, 1) << "it only moved";

    Vec2 local;
    ASSERT_TRUE(corner.ScreenToLocal({500, 300}, local));
    EXPECT_NEAR(local.x, 10, 1e-3f);
    EXPECT_NEAR(local.y, 5, 1e-3f);
    panel.node->SetLocalScale({0, 1, 1});
    EXPECT_FALSE(corner.ScreenToLocal({500, 300}, local));
}

TEST_F(Layouts, ARowGivesEachWhatItAsksForAndSharesTheRest) {
    Node& row = Show(R"({"components": [{"type": "RectTransform", "size": [500, 100]},
                                        {"type": "HorizontalLayout", "padding": [10, 5, 20, 15], "spacing": [10, 0], "alignY": "End"}], "children": [
        {"name": "Fixed", "components": [{"type": "LayoutElement", "preferredWidth": 100, "preferredHeight": 40}]},
        {"name": "Out", "components": [{"type": "LayoutElement", "ignoreLayout": true}]},
        {"name": "Off", "active": false, "components": [{"type": "LayoutElement", "preferredWidth": 100}]},
        {"name": "Wide", "components": [{"type": "LayoutElement", "minWidth": 50, "flexibleWidth": 2, "flexibleHeight": 1}]},
        {"name": "Half", "components": [{"type": "LayoutElement", "flexibleWidth": 1}]}]})");
    EXPECT_EQ(Place(*row.Find("Fixed")), Vec4(10, 55, 100, 40));         // at the lower end
    EXPECT_EQ(Place(*row.Find("Wide")), Vec4(120, 15, 250, 80));         // 500 - 30 - 20 - 150 = 300 are left
    EXPECT_EQ(Place(*row.Find("Half")), Vec4(380, 95, 100, 0));

    row.Find("Off")->SetActive(true);
    row.Find("Half")->Destroy();
    world.Step(0.02f);
    EXPECT_EQ(Place(*row.Find("Wide")), Vec4(230, 15, 250, 80));

    row.Find("Wide")->SetFirst();
    world.Step(0.02f);
    EXPECT_EQ(Place(*row.Find("Wide")).x, 10);
    EXPECT_EQ(Place(*row.Find("Fixed")).x, 270);

    row.Rectangle()->SetSizeDelta({150, 100});                           // too narrow: all give way down to their least
    world.Step(0.02f);
    EXPECT_EQ(Place(*row.Find("Wide")).z, 50);
    EXPECT_FLOAT_EQ(Place(*row.Find("Fixed")).z, 25);
}

// As tabs do that are as wide as their words.
TEST_F(Layouts, ARowPlacesThoseWhoFitThemselvesByWhatTheyAreNow) {
    Node& row = Show(R"({"components": [{"type": "RectTransform", "size": [500, 100]},
                                        {"type": "HorizontalLayout", "spacing": [10, 0], "alignX": "End", "controlWidth": false}], "children": [
        {"name": "First", "components": [{"type": "RectTransform", "size": [20, 50]}, {"type": "LayoutElement", "preferredWidth": 200},
                                         {"type": "SizeFitter", "width": "Preferred", "maxWidth": 150}]},
        {"name": "Last", "components": [{"type": "RectTransform", "size": [20, 50]}, {"type": "LayoutElement", "preferredWidth": 90},
                                        {"type": "SizeFitter", "width": "Preferred"}]}]})");
    EXPECT_EQ(Place(*row.Find("Last")).x, 410);
    EXPECT_EQ(Place(*row.Find("First")).x, 250);
    row.Find("Last")->Get<LayoutElement>()->Set(0, {-1, 100, -1});
    world.Step(0.02f);
    EXPECT_EQ(Place(*row.Find("Last")).x, 400);
    EXPECT_EQ(Place(*row.Find("First")).x, 240);
}

TEST_F(Layouts, APanelGrowsWithTheTextInIt) {
    Node& panel = Show(
        R"({"components": [{"type": "RectTransform", "size": [480, 0]}, {"type": "VerticalLayout", "padding": [20, 20, 20, 20], "spacing": [0, 10]},
                                          {"type": "SizeFitter", "height": "Preferred"}], "children": [
        {"name": "Text", "components": [{"type": "Label", "text": "One line"}]},
        {"name": "Line", "components": [{"type": "LayoutElement", "preferredHeight": 2, "flexibleWidth": 1}]}]})");
    const float one = panel.Rectangle()->Size().y;
    auto text = panel.GetBelow<Label>();
    EXPECT_FLOAT_EQ(one, 52 + std::ceil(text->PreferredHeight(440)));
    text->SetText("Flugzeugwartungsvertrag verlängern? Die Generalüberholung der Triebwerke dauert sechs Stunden.");
    world.Step(0.02f);
    EXPECT_GT(panel.Rectangle()->Size().y, one * 1.5f);
    EXPECT_FLOAT_EQ(panel.Rectangle()->Size().y, 52 + text->PreferredHeight(440));
    EXPECT_LE(text->Layout().size.x, 440);
    EXPECT_FALSE(text->Layout().cut);
}

TEST_F(Layouts, AKeysWordsShrinkBeforeTheyWrap) {
    Node& key = Show(
        R"({"components": [{"type": "RectTransform", "size": [360, 188]}, {"type": "Label", "style": "action", "minSize": 44, "shrinksFirst": true}]})");
    auto words = key.Get<Label>();
    struct Case { const char* text; size_t lines; float size; };
    for (auto& c : {Case{"Fly", 1, 72}, Case{"Look around", 1, 60}, Case{"Accept the contract", 2, 64}}) {
        words->SetText(c.text);
        EXPECT_EQ(words->Layout().lines.size(), c.lines) << c.text;
        EXPECT_NEAR(words->Layout().glyphs[0].size, c.size, 4) << c.text;
        EXPECT_FLOAT_EQ(words->PreferredHeight(360), std::ceil(words->Layout().size.y)) << c.text;
    }
}

TEST_F(Layouts, AGridFillsItsLines) {
    std::string cells;
    for (int i = 0; i < 5; ++i) cells += R"({"name": "C)" + std::to_string(i) + R"(", "components": [{"type": "RectTransform"}]},)";
    Node& grid = Show(R"({"components": [{"type": "RectTransform", "size": [340, 0]}, {"type": "SizeFitter", "height": "Preferred"},
                          {"type": "GridLayout", "cellSize": [100, 50], "spacing": [20, 10], "alignX": "Center"}], "children": [)" +
        cells + "]}");
    EXPECT_EQ(Place(*grid.Find("C2")), Vec4(240, 0, 100, 50));
    EXPECT_EQ(Place(*grid.Find("C3")), Vec4(0, 60, 100, 50));
    EXPECT_EQ(grid.Rectangle()->Size().y, 110);
    grid.Rectangle()->SetSizeDelta({250, 0});
    world.Step(0.02f);
    EXPECT_EQ(Place(*grid.Find("C3")), Vec4(135, 60, 100, 50));     // two a line now, in the middle
    EXPECT_EQ(grid.Rectangle()->Size().y, 170);
}

TEST_F(Layouts, ATemplateThatWasNeverCreatedKnowsItsSize) {
    ASSERT_TRUE(LoadTemplate(
        "Row", R"({"components": [{"type": "RectTransform", "size": [300, 10]}, {"type": "VerticalLayout", "padding": [0, 8, 0, 8]}],
                                        "children": [{"components": [{"type": "LayoutElement", "minHeight": 60}]}, {"components": [{"type": "Label", "text": "Oslo"}]}]})"));
    const float height = Layout::SizesOf(*FindTemplate("Row")->Rectangle(), 1).preferred;
    EXPECT_GT(height, 76 + 30);
    EXPECT_LT(height, 76 + 60);
}

TEST_F(Layouts, NothingIsDoneWhereNothingChanges) {
    Node& list = Show(R"({"components": [{"type": "RectTransform", "size": [500, 900]}, {"type": "VerticalLayout"}], "children": [
        {"name": "A", "components": [{"type": "Label", "text": "LIS"}]}, {"name": "B", "components": [{"type": "Label", "text": "OSL"}]}]})");
    UI::Draw();
    EXPECT_EQ(UI::counts.rebuilt, 2);
    world.Step(0.02f);
    EXPECT_EQ(UI::counts.laidOut, 0);
    UI::Draw();
    EXPECT_EQ(UI::counts.rebuilt, 0);
    list.Find("A")->Get<Label>()->SetText("CAI");
    world.Step(0.02f);
    EXPECT_GT(UI::counts.laidOut, 0);
    UI::Draw();
    EXPECT_EQ(UI::counts.rebuilt, 1);
    list.Rectangle()->SetAnchoredPosition({50, 50});                     // moving is not building
    world.Step(0.02f);
    EXPECT_EQ(UI::counts.laidOut, 0);
    UI::Draw();
    EXPECT_EQ(UI::counts.rebuilt, 0);
    EXPECT_EQ(UI::counts.drawn, 2);
}

// A toggle's knob slides by moving its anchor and its pivot; what it shows must come along.
TEST_F(Rects, AGraphicFollowsItsPivot) {
    auto& knob = Add<Box>("Knob", {100, 100}, {56, 56});
    Rest(0.1f);
    UI::Draw();
    knob.Rectangle()->SetPivot({1, 0});
    world.Step(0.02f);
    UI::Draw();
    EXPECT_EQ(UI::counts.rebuilt, 1);
}

}  // namespace engine
