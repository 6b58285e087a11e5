#include "ui_test.h"

namespace engine {

struct Blocks : CanvasTest {};

TEST_F(Blocks, ShowTheirValues) {
    auto text = [](const Node& n) { return n.GetBelow<Label>()->Text(); };
    Node& badge = Instantiate("UI/Blocks/Badge", &canvas);
    auto shown = badge.Find("Shown");
    for (auto [count, words] : {std::pair(0, ""), {7, "7"}, {99, "99"}, {100, "99+"}}) {
        badge.Get<CountBadge>()->SetCount(count);
        EXPECT_EQ(shown->ActiveSelf(), count > 0);
        if (count) EXPECT_EQ(text(*shown), words);
    }
    Node& timer = Instantiate("UI/Blocks/TimerText", &canvas);
    FromJson(R"({"ready": "Ready"})", *timer.Get<TimerText>());
    for (auto [seconds, words, color] : {std::tuple(9600.0, "2:40:00", "text"), {300.0, "05:00", "amber"}, {59.2, "01:00", "red"},
             {0.3, "00:01", "red"}, {0.0, "Ready", "green"}, {-5.0, "Ready", "green"}}) {
        timer.Get<TimerText>()->SetSeconds(seconds);
        EXPECT_EQ(text(timer), words);
        UI::Sheets();                                 // here it learns what it is written on
        EXPECT_EQ(timer.GetBelow<Label>()->Color(), Color(color)) << seconds;
    }
    Node& score = Instantiate("UI/Blocks/ScoreBar", &canvas);
    auto bar = score.Get<ProgressBar>();
    for (auto [value, look] : {std::pair(59.0f, "bar.amber"), {60.0f, "bar"}, {85.0f, "bar.green"}}) {
        bar->SetValue(value);
        EXPECT_EQ(score.Find("Bar/Fill")->Get<Box>()->Look(), look);
    }
    bar->SetValue(0);
    bar->SetValue(100, 0.6f);
    Rest(0.3f);
    EXPECT_NE(score.Find("Number")->Get<Label>()->Text(), "100") << "it counts";
    Rest(0.4f);
    EXPECT_EQ(score.Find("Number")->Get<Label>()->Text(), "100");

    auto& selector = Instantiate<Selector>("UI/Blocks/Selector", &canvas);
    selector.SetOptions({"Clear", "Rain"});
    int heard = -1;
    selector.changed.Add(nullptr, [&](int v) { heard = v; });
    auto next = selector.node->Find("Next")->Get<Button>();
    next->Click();
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(next->Interactable());
}

}  // namespace engine
