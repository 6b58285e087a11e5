#include "../draw/picture.h"
#include "ui_test.h"

namespace engine {

struct UIPictures : CanvasTest { Unseen window; };

// Every widget in every state, in several scripts.
TEST_F(UIPictures, TheBoardOfAllParts) {
    Instantiate("UI/PartsBoard", &canvas);
    Frames(3);
    EXPECT_TRUE(LooksLike("parts"));
    EXPECT_LE(Renderer::Get()->counts.drawCalls, 2);
}

TEST_F(UIPictures, EffectsChangeTheFaceOfAKey) {
    LoadTemplate("Keys",
        R"({"components": [{"type": "RectTransform", "size": [1600, 800]}, {"type": "GridLayout", "cellSize": [700, 300], "spacing": [100, 100]}], "children": [
        {"components": [{"type": "Box", "look": "key.blue"}, {"type": "GradientEffect", "style": {"kind": "Horizontal", "gradient": {"colorKeys": [
            {"color": "red", "time": 0}, {"color": "amber", "time": 0.3}, {"color": "green", "time": 1}]}}}]},
        {"components": [{"type": "Box", "look": "key.yellow"}, {"type": "ShineEffect", "pause": 0, "seconds": 1}]},
        {"components": [{"type": "Label", "text": "Velocity", "style": "giant"}, {"type": "GradientEffect", "style": {"gradient": {"colorKeys": [
            {"color": "cyan", "time": 0.3}, {"color": "text", "time": 0.7}]}}}]},
        {"components": [{"type": "Image", "color": "green", "kind": "Filled", "fillWay": "Clockwise", "fillAmount": 0.7}]}]})");
    Instantiate("Keys", &canvas);
    Frames(25);                                       // the light is in the middle
    EXPECT_TRUE(LooksLike("effects"));
}

// A white square covers a red one. Half faded, the blue ground shines through, but never the red.
TEST_F(UIPictures, AGroupFadesAsOnePicture) {
    LoadTemplate("Squares",
        R"({"components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, {"type": "Image", "color": "#0000FF"}], "children": [
        {"name": "Group", "components": [{"type": "RectTransform"}, {"type": "CanvasGroup", "alpha": 0.5}], "children": [
            {"components": [{"type": "RectTransform", "size": [400, 400]}, {"type": "Image", "color": "#FF0000"}]},
            {"name": "Inner", "components": [{"type": "RectTransform", "size": [200, 200]}, {"type": "CanvasGroup", "alpha": 0.5}], "children": [
                {"components": [{"type": "RectTransform", "size": [200, 200]}, {"type": "Image", "color": "#000000"}]},
                {"components": [{"type": "RectTransform", "size": [100, 200]}, {"type": "Image"}]}]}]}]})");
    Node& squares = Instantiate("Squares", &canvas);
    auto color = [&](int x) { Frames(1); return Renderer::Get()->Picture()->Pixel(960 + x, 540); };
    auto near = [](Color a, Color b) { return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 0.03f; };
    EXPECT_TRUE(near(color(500), {0, 0, 1}));
    EXPECT_TRUE(near(color(150), {0.5f, 0, 0.5f}));
    EXPECT_TRUE(near(color(75), {0.25f, 0, 0.5f}));                      // black, half faded over red, and both over blue
    EXPECT_TRUE(near(color(0), {0.5f, 0.25f, 0.75f}));
    squares.Find("Group/Inner")->Get<CanvasGroup>()->SetAlpha(1);
    EXPECT_TRUE(near(color(0), {0.5f, 0.5f, 1}));
    squares.Find("Group")->Get<CanvasGroup>()->SetAlpha(0);
    EXPECT_TRUE(near(color(0), {0, 0, 1}));
}

}  // namespace engine
