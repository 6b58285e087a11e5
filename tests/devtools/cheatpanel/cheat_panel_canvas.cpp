#include "../../ui/ui_test.h"
#include "devtools/cheatpanel/cheat_panel_canvas.h"

namespace game {

struct CheatPanelView : UITest {
    CheatPanelContext cheats;
    int liters = 5, closed = 0;
    bool lights = false;
    std::string color = "red";
    Ref<CheatPanelCanvas> panel = &Instantiate<CheatPanelCanvas>("UI/CheatPanelCanvas", ui->GetParent(true, 0)->node);

    CheatPanelView() {
        cheats.RegisterValue<int>(
            this, [this] { return liters; }, [this](int value) { liters = value; },
            {.Name = "Fuel", .CategoryId = "Truck", .HeightMult = 2, .CloseAfterApply = true});
        cheats.RegisterValue<bool>(
            this, [this] { return lights; }, [this](bool value) { lights = value; },
            {.Name = "Lights", .CategoryId = "Truck", .AutoUpdate = true});
        cheats.RegisterSelectValue<std::string>(
            this,
            [] {
                return std::vector<std::string>{"red", "green"};
            },
            [this](std::string value) { color = value; }, false, {.Name = "Colour", .CategoryId = "Crane"}, {}, [this] { return color; });
        cheats.RegisterButton(this, [] { throw std::runtime_error("out of order"); }, {.Name = "Lift", .CategoryId = "Crane"});
        panel->Init(&cheats, {nullptr, [this] { ++closed; }});
        Frames(1);
    }
    Node& Row(const std::string& name) {
        for (auto& row : panel->node->GetAllBelow<CheatPanelEntry>(Node::ActiveOnly))
            for (auto& label : row->node->GetAllBelow<Label>(Node::ActiveOnly)) if (label->Text() == name) return *row->node;
        throw std::out_of_range(name);
    }
    void Press(const std::string& name) {
        for (auto& key : panel->node->GetAllBelow<Button>(Node::ActiveOnly))
            if (auto caption = key->node->Get<Caption>(); caption && caption->Text() == name) { key->Click(); Frames(1); return; }
        FAIL() << "no key says " << name;
    }
};

TEST_F(CheatPanelView, ValuesAreTypedAndSwitched) {
    auto field = Row("Fuel").Find("Field")->Get<InputField>();
    field->ended(field->Text());
    EXPECT_EQ(closed, 0);                                                // it is as it was
    field->ended("12");
    EXPECT_EQ(liters, 12);
    EXPECT_EQ(closed, 1);
    field->ended("abc");
    EXPECT_TRUE(Logged("Could not convert value 'abc' to 'int'"));
    EXPECT_EQ(field->Text(), "0");
    EXPECT_EQ(liters, 0);
    EXPECT_TRUE(Row("Could not convert value 'abc' to 'int'").Active());

    auto toggle = Row("Lights").Find("Toggle")->Get<Toggle>();
    toggle->SetOn(true);
    EXPECT_TRUE(lights);
    lights = false;                                                      // by somebody else
    Frames(1);
    EXPECT_FALSE(toggle->IsOn());
}

TEST_F(CheatPanelView, TabsUseTheirRowsAgain) {
    EXPECT_NEAR(Row("Fuel").Rectangle()->Size().y, 192, 1);
    const auto views = panel->node->GetAllBelow<CheatPanelEntry>().size();
    Press("Crane");
    EXPECT_EQ(panel->SelectedCategoryId(), "Crane");
    EXPECT_EQ(panel->node->GetAllBelow<CheatPanelEntry>().size(), views);
    EXPECT_NEAR(Row("Colour").Rectangle()->Size().y, 96, 1);

    Press("red");
    Press("green");
    EXPECT_EQ(color, "green");
    EXPECT_FALSE(panel->node->GetBelow<CheatPanelSelectValueCanvas>()->node->ActiveSelf());
    EXPECT_TRUE(Row("Colour").Active());
    Press("Lift");
    EXPECT_TRUE(Logged("out of order"));
    EXPECT_TRUE(Row("Could not perform the click").Active());

    cheats.UnregisterRequestor(this);
    Frames(1);
    EXPECT_FALSE(panel->node->GetBelow<CheatPanelEntry>(Node::ActiveOnly));
    EXPECT_EQ(panel->SelectedCategoryId(), "");
}

}  // namespace game
