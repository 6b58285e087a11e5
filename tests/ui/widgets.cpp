/*
 * Tries out single widgets: trees are built from JSON or in code, frames are stepped, and labels,
 * scales, positions or styles are read back. Handlers made by Note append to one string of the
 * fixture, so the order and number of events are compared in one go. Where a test clears that
 * string or adds a handler late, only what follows is meant to count. Expected positions follow
 * from the sizes in the templates.
 */
#include "ui_test.h"
#include "foundation/feature_manager.h"
#include "foundation/jobs/global_timer.h"
#include "ui/widgets/scroll_rect_focus.h"
#include "ui/update_every_base.h"
#include "ui/view_pools.h"
#include "ui/widgets/button_behaviours.h"
#include "ui/widgets/button_styles.h"
#include "ui/widgets/scrollers.h"
#include "ui/widgets/tabs.h"
#include "ui/widgets/timers.h"
#include "ui/widgets/ui_base_button.h"
#include "ui/widgets/ui_grid_custom.h"

namespace game {

struct GameWidgets : UITest {
    Node& page = *MakeCanvas("Page")->node;
    std::string heard;
    // Keeps the pointer, not a copy of the text, so pass literals. The caller spells out the
    // argument types to match the event, as in Note<int>("at {0} ").
    template<class... A> auto Note(const char* what) { return [this, what](A... a) { heard += Format(what, a...); }; }
};

// ---- Countdowns ---------------------------------------------------------------------------------------------------------
TEST_F(GameWidgets, ATimerCountsDownToTheServersTime) {
    LoadTemplate(
        "Timer", R"({"components": [{"type": "RectTransform"}, {"type": "Label", "text": "soon"}, {"type": "TimerView", "timerLabel": "@"}],
        "children": [{"components": [{"type": "IntRangeUiTrigger", "maxRange": 2}, {"type": "BlinkingObject", "graphic": "@"}]}]})");
    auto& timer = *Instantiate("Timer", &page).Get<TimerView>();
    auto& label = *timer.node->Get<Label>();
    timer.OnTimerEnd.Add(nullptr, Note<>("end "));
    auto now = [] { return GlobalTimer::Instance().CurrentTimeStamp(); };
    timer.Initialize(0);
    // A time of 0 or one already past leaves the label's own text alone and reports no end.
    timer.Initialize(now() - 1);
    Run(1.2f);
    EXPECT_EQ(label.Text(), "soon");                                     // nothing to count

    timer.Initialize(now() + 4);
    EXPECT_EQ(label.Text(), "4seconds_short");
    Run(1);
    EXPECT_EQ(label.Text(), "3seconds_short");
    EXPECT_EQ(label.Color().a, 1);
    Run(1.5f);
    EXPECT_LT(label.Color().a, 1);                                       // blinks in its last seconds
    timer.Initialize(now() + 100);
    EXPECT_EQ(label.Color().a, 1) << "another countdown begins as it always looks";
    timer.Initialize(now() + 2);
    Run(4);
    EXPECT_EQ(label.Text(), "");
    EXPECT_EQ(heard, "end ");

    timer.Initialize(now() + 3);
    // One step of 100 s jumps over the end, which is still reported, and just once in the 30
    // frames after it.
    world.Step(100);                                                     // the device slept past the end
    Run(3);
    EXPECT_EQ(heard, "end end ");
}

TEST_F(GameWidgets, ATimerOfItsOwnTicksUntilItsSourceIsEmpty) {
    struct Tank : Object, ITimeTracker { int left = 2; int TimeLeftInSeconds() const override { return left; } } tank;
    auto& timer = Node::Make("Timer").Add<TimerComponent>();
    timer.TimePassedEvent.Add(nullptr, Note<float>("{0:0.0} "));
    timer.FinishedEvent.Add(nullptr, Note<>("finished "));
    timer.StartTimer();
    Run(1.5f);
    EXPECT_EQ(heard, "");                                                // it waits for one
    // The timer was started without a source and begins as soon as it has one. The first frame
    // takes 0.1 s, so it tells 2.4, then 1.4 and 0.4 a second apart, even with the game standing
    // still.
    timer.SetTimeLeft(2.5f);
    Time::scale = 0;
    Run(5);
    EXPECT_EQ(heard, "2.4 1.4 0.4 finished ");

    heard.clear();
    timer.SetTimeTracker(&tank);
    timer.StartTimer();
    Run(0.5f);
    // Heard of at the next tick, a second after the first. Anything below zero counts as 0 and
    // finishes the timer.
    tank.left = -7;
    EXPECT_EQ(timer.TimeLeftInSeconds(), 0);
    Run(1);
    EXPECT_EQ(heard, "2.0 finished ");
    timer.node->SetActive(false);
    // Starting on an inactive node has no effect, and switching the node on later does not make up
    // for it.
    timer.StartTimer();
    timer.node->SetActive(true);
    Run(2);
    EXPECT_EQ(heard, "2.0 finished ");
}

TEST_F(GameWidgets, RefreshesTakeTurns) {
    struct Gauge : UpdateEveryBase { std::vector<double> at; void UpdateEvery() override { at.push_back(Time::now); } };
    static const bool registered = Register<Gauge, UpdateEveryBase>("RefreshedGauge");
    ASSERT_TRUE(registered);
    auto& gauge = Node::Make("Gauge").Add<Gauge>();
    Frames(100, 0.01f);
    ASSERT_GE(gauge.at.size(), 4u);
    EXPECT_LE(gauge.at[0], 0.07);
    // Three intervals lie between the first and the fourth refresh, so 0.6 means 0.2 s each, give
    // or take two frames.
    EXPECT_NEAR(gauge.at[3] - gauge.at[0], 0.6, 0.02);
    gauge.SetEnabled(false);
    const size_t before = gauge.at.size();
    Run(1);
    EXPECT_EQ(gauge.at.size(), before);
}

// ---- Tabs and buttons -----------------------------------------------------------------------------------------------------
TEST_F(GameWidgets, OneTabIsOpenAndTabsOfMissingFeaturesAreNotThere) {
    LoadTemplate("Tabs", R"({"components": [{"type": "RectTransform"}, {"type": "TabManager", "tabContent": "@Row", "tabs": [
            {"tabButton": "@Row/A", "content": "@A", "featureKey": "HasClubs"},
            {"tabButton": "@Row/B", "content": "@B"}, {"tabButton": "@Row/C", "content": "@C"}]}],
        "children": [{"name": "Row", "components": [{"type": "RectTransform"}, {"type": "HorizontalLayout"}], "children": [
            {"template": "UI/Blocks/TabHeader", "name": "A"},
            {"template": "UI/Blocks/TabHeader", "name": "B", "components": [{"type": "TabItemButton", "name": {"Key": "none", "Fallback": "Shop"}}]},
            {"template": "UI/Blocks/TabHeader", "name": "C"}]}, {"name": "A"}, {"name": "B"}, {"name": "C"}]})");
    for (bool hasClubs : {true, false}) {
        // Has to be set before the tabs are made, because what is open is checked right after,
        // without a frame in between.
        FeatureManager::UpdateFeatureConfig(hasClubs ? std::vector<std::string>{"HasClubs"} : std::vector<std::string>{});
        Node& tabs = Instantiate("Tabs", &page);
        auto open = [&] {
            std::string names;
            for (auto name : {"A", "B", "C"})
                if (tabs.Find(name)->Active()) names += name;
            return names;
        };
        EXPECT_EQ(open(), hasClubs ? "A" : "");                          // its place stays empty
        EXPECT_EQ(tabs.Find("Row/A")->Active(), hasClubs);
        tabs.Find("Row/C")->Get<Button>()->Click();
        EXPECT_EQ(open(), "C");
        EXPECT_EQ(tabs.Find("Row/C")->Get<Box>()->Look(), "tab.chosen");
        EXPECT_EQ(tabs.Find("Row/B")->Get<Box>()->Look(), "tab");
        EXPECT_EQ(tabs.Find("Row/B")->Get<Caption>()->Text(), "Shop");
        // Added when C is already chosen, so the string stays empty only if clicking an open tab
        // tells nobody.
        tabs.Find("Row/C")->Get<TabItemButton>()->TabSelected.Add(nullptr, Note<int>("again"));
        tabs.Find("Row/C")->Get<Button>()->Click();
        EXPECT_EQ(heard, "");
    }
    // The configuration is static and would otherwise reach later tests.
    FeatureManager::UpdateFeatureConfig({});
}

TEST_F(GameWidgets, ButtonsAreDressedByName) {
    auto& button = *Instantiate("UI/Blocks/Button", &page).Get<UIBaseButton>();
    // A name without a style of its own, such as pink, gets the blue look.
    for (auto [id, look] : {std::pair("yellow", "key.yellow"), {"", "key.blue"}, {"red", "key.red"}, {"pink", "key.blue"}}) {
        ObjectContainer::GetButtonStyle(id).AddStyle(button);
        EXPECT_EQ(button.node->Get<Box>()->Look(), look) << id;
    }
    button.node->Add<ShineEffect>();
    ButtonStyle special{.m_gradient = GradientStyle{}};
    // The style names a gradient but no shine. The missing effect is added, while the one it does
    // not want is switched off and stays on the node.
    special.AddStyle(button);
    EXPECT_TRUE(button.node->Get<GradientEffect>());
    EXPECT_FALSE(button.node->Get<ShineEffect>()->Enabled());
    EXPECT_NE(ObjectContainer::GetSprite("icon_watch_video"), ObjectContainer::GetSprite("icon_stopwatch"));
}

TEST_F(GameWidgets, AButtonShrinksAndBounces) {
    Node& n = Instantiate("UI/Blocks/Button", &page);
    auto& animation = n.Add<DefaultButtonAnimation>();
    n.SetLocalScale(Vec3(2));
    // The scale found here is the base for what follows: 2 * 0.9 = 1.8 when pressed, 2 * 1.1 = 2.2
    // at the top of the bounce, then 2 again.
    Run(0.1f);
    PointerEvent e;
    animation.OnPointerDown(e);
    Run(0.2f);
    EXPECT_FLOAT_EQ(n.LocalScale().x, 1.8f);
    animation.OnPointerUp(e);
    Frames(6, 1 / 60.0f);
    EXPECT_NEAR(n.LocalScale().x, 2.2f, 0.05f);
    Run(0.2f);
    EXPECT_FLOAT_EQ(n.LocalScale().x, 2);
    n.Get<Button>()->SetInteractable(false);
    animation.OnPointerDown(e);
    Run(0.2f);
    EXPECT_FLOAT_EQ(n.LocalScale().x, 2);
}

// ---- Rows that scroll -------------------------------------------------------------------------------------------------------
struct Scrollers : GameWidgets {
    // Five cards of 400 in a window for one.
    Scrollers() {
        LoadTemplate("Cards", R"({"components": [{"type": "RectTransform", "size": [400, 400]}, {"type": "RectMask"},
            {"type": "ScrollRect", "content": "@Row", "horizontal": true, "vertical": false},
            {"type": "ScrollRectFocus"}, {"type": "ScrollRectScroller", "scrollRect": "@"}], "children": [{"name": "Row", "components": [
            {"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0, 1], "pivot": [0, 0.5], "size": [2000, 0]}]}]})");
        Node& n = Instantiate("Cards", &page);
        scroller = n.Get<ScrollRectScroller>();
        scroller->SetItemsNumber(5);
        scroller->CentralItemIdxChanged.Add(nullptr, Note<int>("at {0} "));
        scroller->ScrollEndedOnItemIdx.Add(nullptr, Note<int>("end {0} "));
        Run(0.1f);
    }
    // Five cards have four steps between them, so a normalized position of 0.5 is card 2.
    float Position() const { return scroller->scrollRect()->NormalizedPosition().x * 4; }
    void Swipe(float from, float to, float speed) {                      // in cards; speed in units a second, to the left
        PointerEvent e{.dragged = scroller->node};
        auto& rect = *scroller->scrollRect();
        rect.SetNormalizedPosition({from / 4, 0});
        scroller->OnBeginDrag(e);
        rect.SetNormalizedPosition({to / 4, 0});
        scroller->OnEndDrag(e);
        // Set after the drag has ended, so the scroller has to judge the speed in a later frame.
        // Going to higher cards moves the row left, hence the minus.
        rect.velocity = {-speed, 0};
    }
    Ref<ScrollRectScroller> scroller;
};
TEST_F(Scrollers, AShortSwipeGoesToTheNextCard) {
    struct Case { float from, to, speed, end; };
    // The speed decides before the distance: from 2 to 2.1 with -300 ends at 1, against the way it
    // was dragged. At 300 a swipe moves one card on, at 6000 it runs from 0 to 4, and beyond the
    // last card there is nothing. Without speed the nearest card wins: 1.4 goes back to 1, 1.6 on
    // to 2.
    for (auto& c : {Case{1, 1.2f, 300, 2}, Case{1, 0.8f, -300, 0}, Case{2, 2.1f, -300, 1}, Case{4, 4, 300, 4}, Case{0, 0.1f, 6000, 4},
             Case{1, 1.4f, 0, 1}, Case{1, 1.6f, 0, 2}}) {
        Swipe(c.from, c.to, c.speed);
        Frames(300, 1 / 60.0f);
        EXPECT_NEAR(Position(), c.end, 0.001f) << c.from << " to " << c.to;
    }
}
TEST_F(Scrollers, GlidesOrJumpsAndTells) {
    // Gliding from card 0 tells of each card it passes, but of the end just once.
    scroller->SnapToIndex(2);
    Frames(200, 1 / 60.0f);
    EXPECT_EQ(heard, "at 1 at 2 end 2 ");
    heard.clear();
    // Jumps within the call, so no frame is needed. 0.5 is card 2 again, and it is told although
    // the row stood there already.
    scroller->ScrollTo(0.5f, true);
    EXPECT_EQ(heard, "at 2 end 2 ");
    scroller->SetItemsNumber(1);
    // Index 3 is out of range for one item and must end at 0. With no steps between cards there is
    // also nothing to divide by.
    scroller->SnapToIndex(3);
    Frames(200, 1 / 60.0f);
    EXPECT_NEAR(Position(), 0, 0.001f);
}
TEST_F(Scrollers, BringsAnItemToTheMiddle) {
    Node& card = Node::Make("Card", scroller->scrollRect()->content->node);
    auto& rect = card.Add<RectTransform>();
    // The middle of the row lies at 1000, the window is 400 wide and can move by 1600. For x =
    // -500 the card is at 500 and the window starts at 300: 300 / 1600 * 4 = 0.75. For x = 990 it
    // would start at 1790, which is cut to 1600, card 4.
    for (auto [x, position] : {std::pair(0.0f, 2.0f), {-500.0f, 0.75f}, {990.0f, 4.0f}}) {
        rect.SetAnchoredPosition({x, 0});                                // from the middle of the row
        scroller->node->Get<ScrollRectFocus>()->CenterOnItem(rect);
        EXPECT_NEAR(Position(), position, 0.001f);
    }
    scroller->scrollRect()->horizontal = false;                          // fingers may not move it now, code may
    rect.SetAnchoredPosition({0, 0});
    scroller->node->Get<ScrollRectFocus>()->CenterOnItem(rect);
    EXPECT_NEAR(Position(), 2, 0.001f);
}
TEST_F(GameWidgets, OneItemSlidesOut) {
    auto& selector = Node::Make("Selector").Add<ItemSelector>();
    std::vector<Node*> items;
    for (int i = 0; i < 3; ++i) {
        items.push_back(&Node::Make("Item"));
        auto& slide = items[i]->Add<SlideAnimator>();
        slide.StopAnimation(UISceneAnimator::ToBeginning);
        selector.AddTarget(&slide);
    }
    auto heights = [&] { std::string all; for (Node* item : items) all += std::to_string(int(item->LocalPosition().y)) + " "; return all; };
    selector.Select(1);
    Run(0.5f);
    EXPECT_EQ(heights(), "0 18 0 ");
    selector.Select(2);
    Run(0.2f);
    // Item 1 has to turn round from where it is while item 2 goes back, so that one item is out in
    // the end.
    selector.Select(1);                                                  // while it is still on its way back
    Run(0.5f);
    EXPECT_EQ(heights(), "0 18 0 ");
    selector.Select(-1);
    Run(0.5f);
    EXPECT_EQ(heights(), "0 0 0 ");
}

// ---- Many of a kind ---------------------------------------------------------------------------------------------------------
TEST_F(GameWidgets, AGridFillsRowsOrColumns) {
    LoadTemplate(
        "Grid", R"({"components": [{"type": "RectTransform"}, {"type": "UIGridCustom", "maxPerLine": 2}], "children": [{"name": "d"},
        {"name": "off", "active": false}, {"name": "c", "components": [{"type": "UIGridItemSize", "width": 300, "height": 100}]}, {"name": "b"}, {"name": "a"}]})");
    auto& grid = *Instantiate("Grid", &page).Get<UIGridCustom>();
    auto places = [&] {
        std::string all;
        for (Node* child : grid.node->Children())
            if (Vec3 at = child->LocalPosition(); child->ActiveSelf()) all += Format("{0}:{1},{2} ", child->name, at.x, at.y);
        return all;
    };
    grid.onReposition.Add(nullptr, Note<>("placed "));
    Run(0.1f);
    // The inactive node takes no place. Columns are shared by the lines, so a stands at 200, under
    // the wide c.
    EXPECT_EQ(places(), "d:0,0 c:200,0 b:0,-100 a:200,-100 ");
    grid.arrangement = UIGridCustom::Arrangement::Vertical;
    grid.sorted = true;
    // Only asks for a new layout: nothing is told until a later frame has done it, after which the
    // grid switches itself off.
    grid.repositionNow();
    EXPECT_EQ(heard, "placed ");
    Run(0.3f);
    EXPECT_EQ(heard, "placed placed ");
    // Sorted by name, a and b fill the first line downwards at x 0, and c and d the next at -200.
    // The children keep their own order, which is why d is still listed first.
    EXPECT_EQ(places(), "d:-200,-100 c:-200,0 b:0,-200 a:0,0 ");
    EXPECT_FALSE(grid.Enabled());
    grid.node->SetPosition({1900, 1000, 0});                             // at the edge of a screen of 1920 x 1080
    grid.keepWithinPanel = true;
    // Works at once, although the grid is disabled. It is moved by 80 and 20, which leaves 100
    // units to the right and upper edges: 1920 - 100 = 1820 and 1080 - 100 = 980.
    grid.Reposition();
    EXPECT_EQ(Vec2(grid.node->Position()), Vec2(1820, 980));
}

struct Row : Component { FIELDS() };
// A plain class of its own gives the template instance a name that can be registered and written
// in JSON.
struct RowPool : ViewPoolContainer<Row> {};
struct RowSpawner : ViewSpawnerBase<Row> {};
COMPONENT(Row)
COMPONENT(RowPool)
COMPONENT(RowSpawner)
TEST_F(GameWidgets, ListsUseTheirRowsAgain) {
    LoadTemplate("Row", R"({"name": "Row", "active": false, "components": [{"type": "Row"}]})");
    LoadTemplate("List", R"({"components": [{"type": "RowPool", "viewTemplate": "Row", "viewContainer": "@"}]})");
    LoadTemplate("Spawner", R"({"components": [{"type": "RowSpawner", "itemTemplate": "Row", "container": "@", "prewarmCount": 2}]})");
    auto& list = *Instantiate("List").Get<RowPool>();
    Row &a = list.TakeFromPool(), &b = list.TakeFromPool();
    list.ReleaseToPool(a);
    // If the row were stored twice, the next two callers would share it.
    list.ReleaseToPool(a);                                               // twice is once
    EXPECT_EQ(&list.TakeFromPool(), &a);
    // A row taken again moves behind those in use, so the list shows rows in the order they were
    // taken.
    EXPECT_EQ(a.node->SiblingIndex(), 1);
    list.ReleaseAll();
    EXPECT_FALSE(a.node->Active() || b.node->Active());
    EXPECT_EQ(&list.TakeFromPool(), &b);

    auto& spawner = *Instantiate("Spawner").Get<RowSpawner>();
    ASSERT_EQ(spawner.node->Children().size(), 2u);
    Row *first = spawner.node->Children()[0]->Get<Row>().Get(), *second = spawner.node->Children()[1]->Get<Row>().Get();
    EXPECT_EQ(&spawner.GetInstance(), first);
    EXPECT_EQ(&spawner.GetInstance(false), second);
    EXPECT_FALSE(second->node->Active());
    EXPECT_EQ(&spawner.GetInstance(false), spawner.node->Children()[2]->Get<Row>().Get());
    spawner.ReleaseInstance(*second);
    EXPECT_EQ(spawner.SpawnedObjects.size(), 2u);
    spawner.Clear();
    // Rows come back in the order of their release: second was given back before Clear released
    // the others.
    EXPECT_EQ(&spawner.GetInstance(), second);
}

ENUM(Cargo, Mail, Food, Cars)
struct CargoLook { std::string name; int size = 1; FIELDS(name, size) };
struct CargoLooks : ViewConfigBase<CargoLook, Cargo> {};
struct CargoPictures : ViewConfigBase<std::shared_ptr<Sprite>, Cargo> {};
DATA_ASSET(CargoLooks)
DATA_ASSET(CargoPictures)
TEST_F(GameWidgets, WhatHasNoLookOfItsOwnGetsTheDefault) {
    static const bool once = (Resources::AddFolder(Files::Path("content")), true);       // the same for every test of this process
    EXPECT_TRUE(once);
    // Mail stands here twice. The first entry is kept and the second is logged and dropped, so it
    // stays "letter". Food has no entry and gets the default box.
    Files::Write("content/Cargo.json",
        R"({"default": {"name": "box"}, "views": {"Mail": {"name": "letter", "size": 3}, "Mail": {"name": "parcel"}}})");
    // An entry of null counts as no picture, so Food gets the default here too.
    Files::Write("content/CargoPictures.json", R"({"default": "Pictures/icon_stopwatch", "views": {"Food": null}})");
    auto looks = Resources::Load<CargoLooks>("Cargo");
    EXPECT_TRUE(Logged("An item with the same key (Mail) has already been added."));
    EXPECT_EQ(looks->GetViewData(Cargo::Mail).name, "letter");
    EXPECT_EQ(looks->GetViewData(Cargo::Food).name, "box");
    EXPECT_TRUE(Resources::Load<CargoPictures>("CargoPictures")->GetViewData(Cargo::Food));
}

}  // namespace game
