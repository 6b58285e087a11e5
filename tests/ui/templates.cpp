#include "../engine/patience.h"
#include "faults.h"
#include "ui_test.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "ui/screen/rect_transform_extensions.h"

#include <thread>

namespace game {

// Looks after every template there is, and so after those of tomorrow.
struct Templates : UITest {
    Templates() {                                                        // with the words that players read
        Localization::Instance().ChangeToLanguage(SystemLanguage::English);
        Await([] { return Localization::Instance().IsInitialized(); }, [this] { Frames(1); });
    }
    ~Templates() override { Master::Replay = false; }  // one of them shows one
    // The contents of content/UI, without the blocks that they are made of.
    static std::vector<std::string> Contents() {
        std::vector<std::string> names;
        for (auto& path : Resources::List("UI")) {
            auto found = FindTemplate(path);
            if (found && found->GetBelow<UIContent>()) names.push_back(path.substr(3));
        }
        return names;
    }
};

TEST_F(Templates, EachOneOpensShowsHidesAndGoes) {
    ASSERT_FALSE(Contents().empty());
    for (auto& name : Contents()) {
        SCOPED_TRACE(name);
        auto content = ui->LoadContentExtraFromTemplate(name);
        for (int time = 0; time < 2; ++time) {
            ASSERT_TRUE(content);
            content->ShowImmediately();
            content->SkipTransition();
            Run(0.2f);
            EXPECT_EQ(content->transitionState(), UIContent::TransitionState::VISIBLE);
            if (time == 0) content->OnHideCompleted.Remove(ui, &UIManager::UnloadContent);
            else content->OnHideCompleted.Add(ui, &UIManager::UnloadContent);
            content->Hide();
            Run(2);
        }
        EXPECT_FALSE(content);
        Await([this] { return !world.Corpses(); }, [this] { Frames(1); });               // what it asked for may still be on its way
        EXPECT_EQ(world.Corpses(), 0u);
    }
}

// Somebody plays without a finger: he sees what he has chosen, unless a tap anywhere would do the same.
TEST_F(Templates, WhateverCanBeChosenShowsIt) {
    auto isAnywhere = [](const Node& key) {
        auto area = key.Get<RectTransform>();
        return area && area->AnchorMin() == Vec2(0) && area->AnchorMax() == Vec2(1);
    };
    for (auto* folder : {"UI", "UI/Blocks", "UI/Clubs", "UI/Events", "UI/InFlight", "UI/News", "UI/Inbox", "UI/Services", "UIViews", "rworld/pins"})
        for (auto& path : Resources::List(folder)) {
            const auto found = FindTemplate(path);
            if (!found) continue;
            for (auto& key : found->GetAllBelow<Selectable>())
                if (ToJson(*key).find("\"navigate\":false") == std::string::npos && !isAnywhere(*key->node))
                    EXPECT_TRUE(key->OwnBox()) << path << ": nothing shows that " << key->node->name << " is chosen. See UI/Blocks/FocusRim";
        }
}

// On any screen, and in a language whose words are half as long again.
TEST_F(Templates, WordsHaveRoomOnEveryScreen) {
    const Vec2 screens[] = {{1920, 1080}, {1600, 1200}, {2520, 1080}};
    for (auto& name : Contents()) for (Vec2 screen : screens) for (bool longer : {false, true}) {
        if (name == "TestPage1Content") continue;                        // a board of samples, drawn smaller and full to the brim
        SCOPED_TRACE(Format("{0} at {1} x {2}{3}", name, screen.x, screen.y, longer ? ", longer words" : ""));
        SetScreen(int(screen.x), int(screen.y));
        auto content = ui->LoadContentExtraFromTemplate(name);
        content->ShowImmediately();
        content->SkipTransition();
        Run(0.4f);
        if (longer) for (auto& label : content->node->GetAllBelow<Label>()) {
            std::string text = label->Text();
            if (label->ResolvedStyle().font == "Words" && Length(text) > 2) label->SetText(text + Part(text, 0, Length(text) / 2));
        }
        Run(0.2f);
        EXPECT_EQ(Faults::In({content->node}), "");
        ui->UnloadContent(*content);
        Run(0.1f);
    }
}

TEST_F(Templates, BlocksHaveRoomForLongWords) {
    LoadTemplate(
        "Column", R"({"components": [{"type": "RectTransform", "size": [840, 1000]}, {"type": "VerticalLayout", "expandWidth": true}]})");
    Node& middle = Node::Make("Middle", MakeCanvas("Blocks")->node);
    middle.Add<RectTransform>().SetSizeDelta({900, 900});
    for (auto& path : Resources::List("UI/Blocks")) for (bool grouped : {false, true}) {
        if (!FindTemplate(path)->Get<Caption>()) continue;
        for (const char* text : {"Fly", "Wartung verlängern", "Изменить маршрут сейчас", "航班准备就绪可以起飞"}) {
            SCOPED_TRACE(path + (grouped ? " in a group: " : " alone: ") + text);
            Node& parent = grouped ? Instantiate("Column", &middle) : middle;
            Node& block = Instantiate(path, &parent);
            if (block.GetBelow<Label>(Node::ActiveOnly)) block.Get<Caption>()->SetText(text);       // not where only an icon is wanted
            Run(0.2f);
            EXPECT_EQ(Faults::In({&block}), "");
            (grouped ? parent : block).DestroyNow();
        }
    }
}

// It would look like one whose rows are scrolled away.
TEST_F(Templates, AListWithoutRoomIsSeen) {
    Node& canvas = *MakeCanvas("Page")->node;
    for (const std::string panel : {"Panel", "FixedPanel"}) {
        LoadTemplate(panel, R"({"template": "UI/Blocks/)" + panel + R"(", "components": [{"type": "RectTransform", "size": [664, 500]}],
            "children": [{"template": "UI/Blocks/List", "children": [{"name": "Rows", "children": [{"components": [{"type": "Label", "text": "Oslo"}]}]}]}]})");
        Node& shown = Instantiate(panel, &canvas);
        Run(0.2f);
        EXPECT_EQ(Faults::In({&shown}).find("has no room") != std::string::npos, panel == "Panel") << panel;
        shown.DestroyNow();
    }
}

// A finger needs 72 x 72 units.
TEST_F(Templates, FingersHitEveryWidget) {
    for (auto& canvas : Node::FindAll<Canvas>()) canvas->node->Add<Raycaster>();
    auto check = [&](const std::string& path, Node& shown) {
        Run(0.4f);
        for (auto& widget : shown.GetAllBelow<Selectable>(Node::ActiveOnly)) {
            const Vec2 center = GetWorldRect(*widget->node->Rectangle()).Center();
            auto hits = [&](Vec2 away) {
                auto hit = EventSystem::Raycast(center + away);
                return !hit.empty() && hit[0]->GetAbove<Selectable>() == widget;
            };
            if (!hits(Vec2(0)) || widget->node->GetAbove<ScrollRect>()) continue;        // behind a panel, or perhaps to be scrolled to
            for (Vec2 away : {Vec2(35, 0), {-35, 0}, {0, 35}, {0, -35}}) EXPECT_TRUE(hits(away)) << path << ": " << widget->node->name;
        }
        shown.DestroyNow();
    };
    Node& middle = Node::Make("Middle", ui->GetParent(true, 0)->node);
    middle.Add<RectTransform>().SetSizeDelta({900, 900});
    for (auto& path : Resources::List("UI/Blocks")) check(path, Instantiate(path, &middle));
    for (auto& name : Contents()) {
        if (name == "TestPage1Content") continue;                        // its board is drawn smaller
        auto content = ui->LoadContentExtraFromTemplate(name);
        content->ShowImmediately();
        content->SkipTransition();
        check(name, *content->node);
    }
}

}  // namespace game
