#include "../draw/picture.h"
#include "ui_test.h"

namespace engine {

struct UIPictures : UITest { Unseen window; };

// Every widget in every state, in several scripts.
TEST_F(UIPictures, TheBoardOfAllParts) {
    Instantiate("UI/PartsBoard", &canvas);
    Frames(3);
    EXPECT_TRUE(LooksLike("parts"));
    EXPECT_LE(Renderer::Get()->counts.drawCalls, 2);
}

TEST_F(UIPictures, EffectsChangeTheFaceOfAKey) {
    LoadTemplate("Keys", R"({"components": [{"type": "RectTransform", "size": [1600, 800]}, {"type": "GridLayout", "cellSize": [700, 300], "spacing": [100, 100]}], "children": [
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

}  // namespace engine
