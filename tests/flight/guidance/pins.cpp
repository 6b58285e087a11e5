#include "../../engine/world_test.h"
#include "engine/ui_kit.h"
#include "flight/guidance/hud_pins.h"

namespace game {

struct FlightPins : WorldTest {
    FlightPins() {
        Screen::width = 1920;
        Screen::height = 1080;
        LoadTemplate("Pin",
            R"({"template": "rworld/hudpins/Pin", "name": "Pin", "components": [{"type": "HudPinBase", "Main": "@Main", "canvasGroup": "@"}]})");
        LoadTemplate("Picture",
            R"({"name": "Picture", "components": [{"type": "Canvas"}, {"type": "HudPinSort", "groups": ["@First", "@Second"], "clearOf": ["@Strip"]}], "children": [
            {"name": "Second", "components": [{"type": "RectTransform"}]}, {"name": "First", "components": [{"type": "RectTransform"}]},
            {"name": "Strip", "components": [{"type": "RectTransform", "anchorMin": [0.5, 1], "anchorMax": [0.5, 1], "pivot": [0.5, 1], "position": [0, -36], "size": [800, 124]}]}]})");
        picture = &Instantiate("Picture");
    }
    Node& Add(const char* group, Vec2 at) {
        Node& pin = Instantiate("Pin", picture->Find(group).Get());
        pin.Get<CanvasGroup>()->SetAlpha(1);
        pin.SetPosition(Vec3(at, 0));
        return pin;
    }
    static Rect Of(const Node& node) {
        Vec3 corners[4];
        node.Rectangle()->WorldCorners(corners);
        return {Vec2(corners[0]), Vec2(corners[2])};
    }
    Ref<Node> picture;
};

// Points of the way stay where they are; other airplanes, and whatever a message would cover, move.
TEST_F(FlightPins, NeverCoverEachOtherNorTheMessage) {
    std::vector<Node*> pins{&Add("First", {960, 500}), &Add("Second", {980, 510}), &Add("Second", {900, 490}), &Add("First", {960, 900}),
        &Add("Second", {940, 1000})};
    Frames(120);
    std::vector<Rect> words{Of(*picture->Find("Strip"))};
    for (Node* pin : pins) {
        if (pin->Find("Main")->Get<CanvasGroup>()->Alpha() == 0) continue;
        const Rect box = Of(*pin->Find("Main/Box"));
        for (auto& other : words) EXPECT_FALSE(box.Overlaps(other)) << pin->Position().x;
        words.push_back(box);
    }
    EXPECT_EQ(words.size(), 4u) << "two are under the message";
    EXPECT_EQ(words[1].min.y, 560) << "the nearest of the first group has its usual stem";
    picture->Find("Strip")->SetActive(false);
    Frames(120);
    EXPECT_EQ(pins[3]->Find("Main")->Get<CanvasGroup>()->Alpha(), 1);
    EXPECT_EQ(Of(*pins[3]->Find("Main/Box")).min.y, 960);
}

}  // namespace game
