#include "../../engine/world_test.h"
#include "devtools/cheatpanel/cheat_panel_service.h"
#include "devtools/cheatpanel/cheat_table.h"

namespace game {

// ---- What there is to register ----------------------------------------------------------------------------------------------------------
ENUM(Brakes, Released, Set, Worn = -1)

struct TruckCheats {
    static inline int liters = 40, refills = 0;
    static inline bool lights = false;
    static inline float load = 0.5f;
    static inline Brakes brakes = Brakes::Released;
    static inline std::string driver = "Ann";
    static int Tires() { return 6; }
    static void Refill() { ++refills; }
    static void Paint(int colour) {}
    static bool HasFuel() { return liters > 0; }
    static int Wheels() { return 6; }
    static std::vector<Boxed> Drivers() { return {"Ann", "Bo"}; }
    static std::string InCapitals(Boxed name) { return Upper(name.Text()); }
};
CHEATS(TruckCheats, "Trucks") {
    Category({.Id = "Truck", .SortOrder = 2});
    Value(MEMBER(liters), {.Name = "Fuel"});
    Value(MEMBER(lights));
    Value(MEMBER(brakes));
    Value(MEMBER(driver), {.GetValuesFunctionName = "Drivers", .GetValueNameFunctionName = "InCapitals"});
    Value(MEMBER(Tires));
    Button(MEMBER(Refill), {.ActivityFunctionName = "HasFuel", .Hotkey = "F5", .HotkeyModifiers = {"LeftShift"}});
    Button(MEMBER(Paint)).In(CheatGroupAttribute{.Id = "Looks"});
    Function(MEMBER(HasFuel));
    Function(MEMBER(Drivers));
    Function(MEMBER(InCapitals));
}
struct WrongCheats {
    static inline int a = 0, b = 0;
    static int Five() { return 5; }
};
CHEATS(WrongCheats, "Wrong") {
    Value(MEMBER(a), {.ActivityFunctionName = "Five"});
    Value(MEMBER(b), {.ActivityFunctionName = "Six"});
    Function(MEMBER(Five));
}
struct Crane : Object {
    int height = 3;
};
CHEATS(Crane, "Cranes") { Value(MEMBER(height)); }

struct CheatPanel : WorldTest {
    CheatPanelContext cheats;
    int changes = 0;
    CheatPanel() { cheats.OnChanged.Add(nullptr, [this] { ++changes; }); }
    ~CheatPanel() override { CheatPanelService::Enabled = true; }

    template<class T> T& Entry(const std::string& name) {
        for (auto& entry : cheats.Entries()) if (entry->Options.Name.starts_with(name)) return dynamic_cast<T&>(*entry);
        throw std::out_of_range(name);
    }
    // "Truck(Fuel brakes) ..." of the whole panel.
    std::string Tree(std::string selected = "") {
        std::string text;
        for (auto& category : *cheats.GetGroupedEntries(selected).ItemsByCategory) {
            text += category.Definition->Name + "{";
            for (auto& group : category.Groups) {
                text += group.Definition->Name + "[";
                for (auto& entry : group.Entries) text += entry->Options.Name + " ";
                text += "]";
            }
            text += "}";
        }
        return text;
    }
    void Press(const char* name, CheatOptions options) { options.Name = name; cheats.RegisterButton(this, [] {}, options); }
};

TEST_F(CheatPanel, SortsEntriesIntoGroupsAndCategories) {
    cheats.DefineCategory({"A", "First", "", 1});
    cheats.DefineGroup("A", {"engine", "Engine", "", 5});
    Press("late", {.GroupId = "engine", .SortOrder = 2});
    Press("early", {.GroupId = "engine", .SortOrder = 1});
    Press("elsewhere", {.CategoryId = "B", .GroupId = "engine"});
    Press("loose", {});
    Press("top", {.CategoryId = "A", .GroupId = "wings"});
    EXPECT_EQ(Tree(), "B{engine[elsewhere ]}(Auto){(Auto)[loose ]}First{wings[top ]Engine[early late ]}");

    std::string selected = "gone";
    EXPECT_EQ(cheats.GetGroupedEntries(selected).SelectedCategoryItemsByGroup.size(), 1u);
    EXPECT_EQ(selected, "B");

    const int version = cheats.Version();
    changes = 0;
    cheats.UnregisterRequestor(this);
    EXPECT_EQ(changes, 5);
    EXPECT_EQ(cheats.Version(), version + 5);
    EXPECT_EQ(Tree(), "");
    cheats.GetGroupedEntries(selected);
    EXPECT_EQ(selected, "");
}

TEST_F(CheatPanel, TakesWhatIsTyped) {
    int number = 5;
    double real = 0;
    bool flag = false;
    uint8_t byte = 0;
    Brakes brakes{};
    auto entry = [&](auto& value, const char* name) -> CheatEntryValue& {
        using T = std::remove_reference_t<decltype(value)>;
        cheats.RegisterValue<T>(this, [&value] { return value; }, [&value](T typed) { value = typed; }, {.Name = name});
        return Entry<CheatEntryValue>(name);
    };
    auto& typed = entry(number, "number");
    EXPECT_FALSE(typed.TrySetValue("5"));
    EXPECT_TRUE(typed.TrySetValue("-12"));
    EXPECT_EQ(number, -12);
    for (const char* wrong : {"abc", "1.5", "", "3000000000"}) EXPECT_THROW(typed.TrySetValue(wrong), std::invalid_argument) << wrong;

    EXPECT_TRUE(entry(flag, "flag").TrySetValue("TRUE"));
    EXPECT_TRUE(flag);
    EXPECT_THROW(entry(byte, "byte").TrySetValue("256"), std::invalid_argument);
    EXPECT_THROW(entry(brakes, "brakes").TrySetValue("Set"), std::invalid_argument);
    Culture::SetDevice("de");
    EXPECT_TRUE(entry(real, "real").TrySetValue("2,5"));
    EXPECT_EQ(real, 2.5);
}

TEST_F(CheatPanel, RemembersWhatWasChosen) {
    int chosen = -1;
    cheats.RegisterSelectValue<int>(this, [] { return std::vector{3, 4}; }, [&](int value) { chosen = value; }, true, {.Name = "gear"});
    auto& gear = Entry<CheatEntrySelectValue>("gear");
    ASSERT_EQ(gear.Values().size(), 3u);
    EXPECT_EQ(gear.SelectedValue()->Name, "0");                          // what an int is by itself
    gear.OnValueSelected(gear.Values()[2]);
    EXPECT_EQ(chosen, 4);
    EXPECT_EQ(gear.SelectedValue()->Name, "4");
}

TEST_F(CheatPanel, DoesNothingWhileItIsSwitchedOff) {
    CheatPanelService::Enabled = false;
    EXPECT_EQ(cheats.RegisterButton(this, [] {}, {}), CheatPanelContext::CheatIdentifierEmpty);
    CheatPanelService::InitAttributedCheats({{"Trucks"}}, &cheats);
    EXPECT_FALSE(CheatPanelService::SubscribeHotkeys({}, &cheats));
    cheats.AddValuesSource<bool>([] { return std::vector{true}; });
    EXPECT_TRUE(cheats.ValuesSources.empty());
    EXPECT_TRUE(cheats.Entries().empty());
    EXPECT_EQ(changes, 0);
}

TEST_F(CheatPanel, MakesEntriesOfAClass) {
    CheatPanelService::InitAttributedCheats({{"Trucks"}}, &cheats);
    EXPECT_TRUE(Logged("Member 'Paint' is expected to have no parameters"));
    EXPECT_EQ(Tree(), "Truck{(Auto)[Refill   <color=#888888>(LeftShift+F5)</color> Tires Fuel lights brakes driver ]Looks[Paint ]}");

    Entry<CheatEntryButton>("Paint").InvokeAction();
    EXPECT_TRUE(Logged("No action was registered to this button"));
    EXPECT_FALSE(Entry<CheatEntryValue>("Tires").IsEnabled());           // nobody can write it

    std::string names;
    for (auto& value : Entry<CheatEntrySelectValue>("brakes").Values()) names += value.Name + " ";
    EXPECT_EQ(names, "Released Set Worn ");
    auto& driver = Entry<CheatEntrySelectValue>("driver");
    driver.OnValueSelected(driver.Values()[1]);
    EXPECT_EQ(TruckCheats::driver, "Bo");
    EXPECT_EQ(driver.SelectedValue()->Name, "BO");
    TruckCheats::driver = "Ann";
}

TEST_F(CheatPanel, AWrongTableIsTold) {
    CheatPanelService::InitAttributedCheats({{"Wrong"}}, &cheats);
    EXPECT_TRUE(Logged("Return type 'bool' is expected for member 'Five'"));
    EXPECT_TRUE(Logged("Specified member 'Six' was not found"));
    EXPECT_FALSE(Entry<CheatEntryValue>("a").IsEnabled());
    EXPECT_TRUE(Entry<CheatEntryValue>("b").IsEnabled());
}

TEST_F(CheatPanel, TypesCanBeShownAsSomethingElse) {
    cheats.AddValueAdapter<int, std::string>([](int liters) { return std::to_string(liters) + " l"; },
        [](int, std::string text) { TruckCheats::liters = std::atoi(text.c_str()); });
    cheats.AddValuesSource<bool>([] { return std::vector{true}; });
    EXPECT_THROW(cheats.AddValuesSource<bool>([] { return std::vector{true}; }), std::invalid_argument);
    CheatPanelService::InitAttributedCheats({{"Trucks"}}, &cheats);
    EXPECT_TRUE(Logged("Member 'Paint'"));
    EXPECT_EQ(Entry<CheatEntryValue>("Fuel").GetValue().Text(), "40 l");
    EXPECT_TRUE(Entry<CheatEntryValue>("Fuel").TrySetValue("40 liters"));
    EXPECT_EQ(Entry<CheatEntrySelectValue>("lights").Values()[0].Name, "<null>");
}

TEST_F(CheatPanel, AnObjectBringsItsOwnAndTakesThemAlong) {
    Crane one, other;
    CheatPanelService::RegisterInstanceCheats(one, &cheats);
    CheatPanelService::RegisterInstanceCheats(other, &cheats);
    ASSERT_EQ(cheats.Entries().size(), 2u);
    EXPECT_EQ(cheats.Entries()[1]->Options.Name, Format("height<color=#888888> #{0}</color>", int(other.Id())));
    dynamic_cast<CheatEntryValue&>(*cheats.Entries()[1]).TrySetValue("7");
    EXPECT_EQ(other.height, 7);
    CheatPanelService::UnregisterInstanceCheats(one, &cheats);
    EXPECT_EQ(cheats.Entries().size(), 1u);
}

TEST_F(CheatPanel, HotkeysPressButtons) {
    CheatPanelService::InitAttributedCheats({{"Trucks"}}, &cheats);
    EXPECT_TRUE(Logged("Member 'Paint'"));
    auto hotkeys = CheatPanelService::SubscribeHotkeys({}, &cheats);
    hotkeys->RegisterContext(cheats);                                    // it is there already
    TruckCheats::refills = 0;
    auto press = [&](std::vector<std::string> keys) {
        for (auto& key : keys) Input::Events::Key(key, true);
        Frames(1);
        for (auto& key : keys) Input::Events::Key(key, false);
        Input::Events::NewFrame();
        return std::exchange(TruckCheats::refills, 0);
    };
    Frames(1);
    EXPECT_EQ(press({"F5"}), 0);
    EXPECT_EQ(press({"LeftShift", "A", "F5"}), 1);
    TruckCheats::liters = 0;
    EXPECT_EQ(press({"LeftShift", "F5"}), 0);
    TruckCheats::liters = 40;
    hotkeys->Dispose();
    EXPECT_EQ(press({"LeftShift", "F5"}), 0);
    EXPECT_THROW(hotkeys->RegisterContext(cheats), std::logic_error);
}

}  // namespace game
