#include "ui_test.h"

namespace engine {

struct Widgets : CanvasTest {};
struct ScrollLists : CanvasTest {
    // A viewport of 400 x 400 with 20 rows of 100.
    ScrollLists() {
        LoadTemplate("List",
            R"({"components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "size": [400, 400]}, {"type": "Image"},
            {"type": "RectMask"}, {"type": "ScrollRect", "content": "@Rows"}], "children": [{"name": "Rows", "components": [
            {"type": "RectTransform", "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [0, 0]}, {"type": "VerticalLayout", "expandWidth": true},
            {"type": "SizeFitter", "height": "Preferred"}]}]})");
        Node& n = Instantiate("List", &canvas);
        list = n.Get<ScrollRect>();
        rows = n.Find("Rows").Get();
        for (int i = 0; i < 20; ++i) {
            Node& row = Node::Make("Row", rows);
            row.Add<Image>();
            row.Add<Button>().clicked.Add(nullptr, [this] { ++clicks; });
            row.Add<LayoutElement>().Set(1, {100, 100, 0});
        }
        world.Step(0.02f);
    }
    float Scrolled() const { return rows->Rectangle()->AnchoredPosition().y; }      // how much is hidden above
    Ref<ScrollRect> list;
    Node* rows = nullptr;
    int clicks = 0;
};
struct Fields : CanvasTest {
    Fields() {
        LoadTemplate("Field",
            R"({"components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "size": [400, 80]}, {"type": "Box", "look": "field"},
            {"type": "InputField", "label": "@Text", "marks": "@Marks"}], "children": [
            {"name": "Marks", "components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, {"type": "Drawing"}]},
            {"name": "Text", "components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, {"type": "Label", "wrap": false}]}]})");
        field = Instantiate("Field", &canvas).Get<InputField>();
        world.Step(0.02f);
    }
    void Hold(std::string modifier, std::string key) {
        Input::Events::NewFrame();
        Input::Events::Key(modifier, true);
        Key(key);
        Input::Events::NewFrame();
        Input::Events::Key(modifier, false);
        world.Step(0.02f);
    }
    Ref<InputField> field;
};

TEST_F(ScrollLists, OnlyRowsInSightAreLookedThroughAndOthersComeAtOnce) {
    auto isSeen = [](const Node& node) {
        for (auto& sheet : UI::Sheets()) for (auto& item : sheet.items) if (item.graphic->node == &node) return true;
        return false;
    };
    EXPECT_TRUE(isSeen(*rows->Children()[3]));
    EXPECT_FALSE(isSeen(*rows->Children()[12]));

    auto& mark = Add<Image>("Mark", {0, 0}, {10, 10}, rows->Children()[12]);
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"it moves", [&] { mark.Rectangle()->SetAnchoredPosition({0, 1000}); }},
        {"it grows", [&] { mark.Rectangle()->SetSizeDelta({10, 1000}); }},
        {"it is stretched", [&] { mark.node->SetLocalScale({1, 100, 1}); }},
        {"it is turned", [&] { mark.Rectangle()->SetSizeDelta({1000, 10}), mark.node->SetLocalEuler({0, 0, 90}); }},
        {"its row is stretched", [&] { mark.node->Parent()->SetLocalScale({1, 20, 1}); }},
        {"it is switched on", [&] {
            mark.node->SetActive(false);
            mark.Rectangle()->SetAnchoredPosition({0, 1000});
            world.Step(0.02f);
            mark.node->SetActive(true);
        }},
        {"it comes from elsewhere", [&] { mark.node->SetParent(rows->Children()[0]); }},
        {"the list moves", [&] { list->SetNormalizedPosition({0, 0.3f}); }},
    };
    for (auto& [way, happens] : ways) {
        world.Step(0.02f);
        ASSERT_FALSE(isSeen(*mark.node)) << way;
        happens();
        world.Step(0.02f);
        EXPECT_TRUE(isSeen(*mark.node)) << way;

        list->SetNormalizedPosition({0, 1});
        mark.node->SetParent(rows->Children()[12]);
        mark.node->Parent()->SetLocalScale(Vec3(1));
        mark.node->SetLocalScale(Vec3(1));
        mark.node->SetLocalEuler(Vec3(0));
        mark.Rectangle()->SetSizeDelta({10, 10});
        mark.Rectangle()->SetAnchoredPosition({0, 0});
    }
}

TEST_F(Widgets, AToggleGroupSaysOffBeforeOn) {
    auto& group = canvas.Add<ToggleGroup>();
    std::string heard;
    std::vector<Toggle*> toggles;
    for (int i = 0; i < 3; ++i) {
        LoadTemplate("Toggle", R"({"components": [{"type": "Box"}, {"type": "Toggle"}]})");
        Node& n = *Add("T" + std::to_string(i), {float(i) * 100, 0}, {90, 90}).node;
        n.Add<Image>();
        n.SetActive(false);
        auto& toggle = n.Add<Toggle>();
        toggle.SetGroup(&group);
        toggle.changed.Add(nullptr, [&heard, i](bool on) { heard += std::to_string(i) + (on ? "+" : "-"); });
        n.SetActive(true);
        toggles.push_back(&toggle);
    }
    world.Step(0.02f);
    Tap({50, 50});
    Tap({150, 50});
    EXPECT_EQ(heard, "0+0-1+");
    Tap({150, 50});                                   // one stays on
    EXPECT_EQ(heard, "0+0-1+");
    EXPECT_EQ(group.Active(), toggles[1]);
    group.allowNone = true;
    Tap({150, 50});
    EXPECT_EQ(heard, "0+0-1+1-");
    toggles[2]->SetOnSilently(true);
    toggles[0]->SetOn(true);
    EXPECT_EQ(heard, "0+0-1+1-2-0+");
}

TEST_F(Widgets, ASliderTellsOfEveryChangeButSilentOnes) {
    auto& slider = Add<Slider>("Slider", {0, 0}, {200, 50});
    std::vector<float> heard;
    int released = 0;
    slider.changed.Add(nullptr, [&](float v) { heard.push_back(v); });
    slider.released.Add(nullptr, [&] { ++released; });
    FromJson(R"({"max": 10, "wholeNumbers": true})", slider);
    world.Step(0.02f);
    slider.SetValue(7);
    slider.SetValue(7);
    slider.SetValueSilently(3);
    EXPECT_EQ(slider.Value(), 3);
    slider.SetValue(99);
    Press({40, 25});
    Move({80, 25});
    Move({80, 300});                                  // a finger strays
    EXPECT_EQ(slider.Current(), Selectable::State::Pressed);
    Release({80, 25});
    EXPECT_EQ(heard, (std::vector<float>{7, 10, 2, 4}));
    EXPECT_EQ(released, 1);
    EventSystem::Select(slider.node);
    Key("RightArrow");
    Key("RightArrow");
    EXPECT_EQ(slider.Value(), 5);
    slider.SetRange(0, 2);
    EXPECT_EQ(slider.Value(), 2);
    slider.SetValue(NAN);
    EXPECT_EQ(slider.Value(), 0);
}

TEST_F(Widgets, ASliderMayRunTheOtherWayInSteps) {
    auto& slider = Add<Slider>("Slider", {0, 0}, {200, 50});
    FromJson(R"({"max": 10, "steps": 4, "reverse": true})", slider);
    std::string heard;
    slider.pressed.Add(nullptr, [&] { heard += "pressed "; });
    slider.released.Add(nullptr, [&] { heard += "released "; });
    world.Step(0.02f);
    Tap({60, 25});
    EXPECT_EQ(slider.Value(), 7.5f);
    EXPECT_EQ(heard, "pressed released ");
    EventSystem::Select(slider.node);
    Key("RightArrow");
    Key("RightArrow");
    EXPECT_EQ(slider.Value(), 5);
}

TEST_F(ScrollLists, FollowTheFingerAndGlideOn) {
    Press({200, 100});
    for (int i = 1; i <= 10; ++i) Move({200, 100.0f + float(i) * 20});
    EXPECT_NEAR(Scrolled(), 180, 21);                 // one to one, but for the way it took to be a drag
    const float let = Scrolled();
    Release({200, 300});
    EXPECT_EQ(clicks, 0) << "it was no tap on the row";
    Rest(0.1f);
    EXPECT_GT(Scrolled(), let + 50);
    Press({200, 100});                                // a touch stops it
    const float held = Scrolled();
    Rest(0.2f);
    EXPECT_EQ(Scrolled(), held);
    Release({200, 100});
    EXPECT_EQ(clicks, 0) << "and does no more";
    Tap({200, 100});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollLists, StayWithTheHandThatHoldsThem) {
    auto mouse = [&](float y, bool holds, float lines) {
        Input::Events::NewFrame();
        Input::Events::Mouse({200, y}, 0, holds);
        Input::Events::Wheel(lines);
        world.Step(1 / 60.0f);
    };
    mouse(200, true, 0), mouse(250, true, 0), mouse(350, true, -3);
    Rest(0.5f);
    const float held = Scrolled();
    EXPECT_GT(held, 0);
    mouse(350, false, 0);
    Rest(0.5f);
    EXPECT_NEAR(Scrolled(), held, 1);
    mouse(350, false, -3);
    Rest(0.5f);
    EXPECT_GT(Scrolled(), held + 50);
}

TEST_F(ScrollLists, SpringBackFromTheirEnds) {
    Press({200, 300});
    for (int i = 1; i <= 14; ++i) Move({200, 300.0f - float(i) * 20});
    EXPECT_LT(Scrolled(), -50);
    EXPECT_GT(Scrolled(), -200) << "it pulls back";
    Release({200, 20});
    Rest(1);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);

    list->SetNormalizedPosition({0, 0});
    EXPECT_NEAR(Scrolled(), 1600, 0.01f);
    EXPECT_NEAR(list->NormalizedPosition().y, 0, 1e-5f);
    for (int i = 0; i < 15; ++i) rows->Children()[size_t(i)]->Destroy();
    world.Step(0.02f);
    EXPECT_NEAR(Scrolled(), 100, 0.01f) << "the rest is in sight at once";
    rows->Children()[0]->Destroy();
    rows->Children()[1]->Destroy();
    world.Step(0.02f);
    EXPECT_EQ(Scrolled(), 0) << "what fits stays at the top";
    list->SetNormalizedPosition({0, 0});
    EXPECT_EQ(Scrolled(), 0);
}

TEST_F(ScrollLists, KeepTheFocusInSight) {
    EventSystem::Select(rows->Children()[3]->Get<Button>()->node);
    Key("DownArrow");                                 // shows it
    Key("DownArrow");
    Rest(0.5f);
    EXPECT_EQ(EventSystem::Selected(), rows->Children()[4]);
    EXPECT_NEAR(Scrolled(), 116, 0.5f) << "with room for its lip";
    list->ScrollTo(*rows->Children()[0]->Rectangle(), 0);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollLists, ASidewaysRowInAListLeavesItTheOtherDirection) {
    struct Listener : Component, IBeginDrag { int drags = 0; void OnBeginDrag(PointerEvent&) override { ++drags; } };
    Register<Listener>("DragListener");
    auto& listener = list->node->Add<Listener>();
    Node& row = *rows->Children()[1];                 // 200 to 300 from below
    auto& inner = row.Add<ScrollRect>();
    inner.horizontal = true;
    inner.vertical = false;
    Node& wide = Node::Make("Wide", &row);
    RectTransform::Of(wide).SetSizeDelta({1000, 100});
    inner.content = wide.Rectangle();
    world.Step(0.02f);
    Press({200, 250});
    for (int i = 1; i <= 10; ++i) Move({200, 250.0f + float(i) * 10});
    Release({200, 350});
    EXPECT_GT(Scrolled(), 50);
    const float before = wide.Rectangle()->AnchoredPosition().x, stays = Scrolled();
    list->Stop();
    Press({300, 340});                                // where the row is now
    for (int i = 1; i <= 10; ++i) Move({300.0f - float(i) * 10, 340});
    EXPECT_LT(wide.Rectangle()->AnchoredPosition().x, before - 50);
    EXPECT_NEAR(Scrolled(), stays, 1);
    EXPECT_EQ(listener.drags, 1);
}

TEST_F(ScrollLists, ASliderInAListTakesOnlyItsOwnDirection) {
    Node& row = *rows->Children()[1];                 // 200 to 300 from below
    row.Remove(*row.Get<Button>());
    auto& slider = row.Add<Slider>();
    world.Step(0.02f);
    Press({200, 250});
    for (int i = 1; i <= 10; ++i) Move({200, 250.0f + float(i) * 10});
    EXPECT_EQ(slider.Value(), 0);
    EXPECT_NE(slider.Current(), Selectable::State::Pressed);
    Release({200, 350});
    EXPECT_EQ(slider.Value(), 0);
    EXPECT_GT(Scrolled(), 50);
    list->SetNormalizedPosition({0, 1});
    world.Step(0.02f);
    Press({100, 250});
    for (int i = 1; i <= 10; ++i) Move({100.0f + float(i) * 10, 250});
    EXPECT_FLOAT_EQ(slider.Value(), 0.5f);
    Release({200, 250});
    Tap({300, 250});
    EXPECT_FLOAT_EQ(slider.Value(), 0.75f);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(Fields, AreChosenAndSentWithTheSameKey) {
    std::string sent;
    field->submitted.Add(nullptr, [&](const std::string& text) { sent = text; });
    for (auto* key : {"Return", "Space"}) {
        for (int i = 0; i < 2 && !field->Focused(); ++i) Key(key);       // the first press only shows the frame
        ASSERT_TRUE(field->Focused()) << key;
        Type("Hop");
        Key("Return");
        EXPECT_EQ(sent, "Hop") << key;
        EXPECT_FALSE(field->Focused());
        field->SetText("");
        Rest(0.5f);
    }
}

TEST_F(Fields, TakeWhatIsTyped) {
    std::vector<std::string> heard;
    std::string ended, submitted;
    field->changed.Add(nullptr, [&](const std::string& t) { heard.push_back(t); });
    field->ended.Add(nullptr, [&](const std::string& t) { ended = t; });
    field->submitted.Add(nullptr, [&](const std::string& t) { submitted = t; });
    Type("ignored");
    Tap({200, 40});
    EXPECT_TRUE(field->Focused());
    Type("Zürich");
    Key("LeftArrow");
    Key("LeftArrow");
    Key("Backspace");
    Type("7");
    EXPECT_EQ(field->Text(), "Zür7ch");
    Hold("LeftShift", "Home");
    Type("é");
    EXPECT_EQ(field->Text(), "éch");
    field->limit = 4;
    Type("123");
    EXPECT_EQ(field->Text(), "é1ch") << "characters, not bytes";
    Key("Return");
    EXPECT_EQ(submitted, "é1ch");
    EXPECT_EQ(ended, "é1ch");
    EXPECT_FALSE(field->Focused());

    heard.clear();
    field->SetText("é1ch");
    field->SetText("");
    field->SetTextSilently("x");
    EXPECT_EQ(heard, std::vector<std::string>{""});
}

TEST_F(Fields, ALongTextMovesWithTheCaret) {
    auto moved = [&] { return field->node->GetBelow<Label>()->Rectangle()->AnchoredPosition().x; };
    auto shown = [] { size_t parts = 0; for (auto& sheet : UI::Sheets()) parts += sheet.batches.size(); return parts; };
    const float start = moved();
    field->Focus();
    Type("m");
    const size_t parts = shown();
    Type(std::string(200, 'm'));
    EXPECT_LT(moved(), start - 500);
    EXPECT_EQ(shown(), parts) << "its end is in sight, with the caret";
    Key("Home");
    EXPECT_EQ(moved(), start);
    Key("End");
    field->SetText("short");
    EXPECT_EQ(moved(), start) << "nothing is hidden that has room";
}

TEST_F(Fields, AControllerLeadsIntoThemAndOut) {
    constexpr int a = 0, b = 1;
    Input::Events::Plug(
        {.id = 1, .name = "Pad", .guid = "", .axes = std::vector<float>(6), .buttons = std::vector<bool>(15), .pressed = {}});
    auto press = [&](int button) {
        for (bool down : {true, false}) Input::Events::NewFrame(), Input::Events::Button(1, button, down), world.Step(0.02f);
    };
    press(a), press(a);                                // the first one only shows where he is
    EXPECT_TRUE(field->Focused());
    press(b);
    EXPECT_FALSE(field->Focused());
    press(a);
    EXPECT_TRUE(field->Focused());
    Input::Events::Axis(1, 1, 1), world.Step(0.02f);
    EXPECT_FALSE(field->Focused());
    Input::Events::Unplug(1);
}

TEST_F(Fields, NumbersTakeNothingElse) {
    field->contentType = InputField::Content::Decimal;
    field->Focus();
    Type("-1a2.5.7\n");
    EXPECT_EQ(field->Text(), "-12.57");
    field->SetText("");
    field->contentType = InputField::Content::Integer;
    Type("3.5-");
    EXPECT_EQ(field->Text(), "35");
    Tap({1000, 1000});                                // beside it
    EXPECT_FALSE(field->Focused());
}

TEST_F(Widgets, ADropdownOpensItsListAndTakesOneChoice) {
    LoadTemplate("Dropdown",
        R"({"components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "position": [100, 500], "size": [300, 80]}, {"type": "Box"},
        {"type": "Dropdown", "caption": "@Caption", "list": "@List", "item": "@List/Item", "options": [{"text": "Clear"}, {"text": "Rain"}, {"text": "Snow"}]}], "children": [
        {"name": "Caption", "components": [{"type": "RectTransform"}, {"type": "Label"}]},
        {"name": "List", "components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 0], "pivot": [0.5, 1], "size": [0, 0]}, {"type": "Box"},
            {"type": "VerticalLayout", "expandWidth": true}, {"type": "SizeFitter", "height": "Preferred"}], "children": [
            {"name": "Item", "components": [{"type": "Box"}, {"type": "Button"}, {"type": "LayoutElement", "minHeight": 80}], "children": [{"components": [{"type": "Label"}]}]}]}]})");
    auto& choice = Instantiate<Dropdown>("Dropdown", &canvas);
    int heard = -1;
    choice.changed.Add(nullptr, [&](int v) { heard = v; });
    world.Step(0.02f);
    Tap({250, 540});
    Tap({250, 500 - 80 - 40});                        // the second one
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(choice.node->Find("Caption")->Get<Label>()->Text(), "Rain");
    Tap({250, 540});
    Tap({1500, 1000});                                // beside the list: closes it
    EXPECT_FALSE(choice.node->Find("List")->Active());
    Tap({250, 540});
    Key("DownArrow");
    Key("DownArrow");
    Key("Return");
    EXPECT_EQ(heard, 2);
    choice.node->Rectangle()->SetAnchoredPosition({100, 20});            // there is no room below it
    Tap({250, 60});
    EXPECT_GT(choice.node->Find("List")->Position().y, 100);
    for (bool open : {true, false}) {                 // the back key closes it; the next one is for the page
        Input::Events::NewFrame();
        Input::Events::Key("Escape", true);
        world.Step(0.02f);
        EXPECT_EQ(EventSystem::BackPressed(), !open);
        EXPECT_FALSE(choice.node->Find("List")->Active());
        Input::Events::Key("Escape", false);
    }
}

}  // namespace engine
