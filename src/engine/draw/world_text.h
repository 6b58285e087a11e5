#pragma once
#include "engine/draw/camera.h"
#include "engine/text/layout.h"

namespace engine {

// Words in the 3D world: on a sign, over a gate, on a compass. They stand in their node's x-y plane, around its place, and are read by
// whoever looks along its z axis. What should keep its size on the screen is a Label that is Pinned.
class WorldText : public Component {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string text);
    engine::Color Color() const { return color; }
    void SetColor(engine::Color color);
protected:
    void OnCreate() override { Write(); }
private:
    void Write();
    std::string text, font = "Words";
    int weight = 700;
    float height = 1;                                                    // of a letter's square, metres
    TextAlign align = TextAlign::Center;                                 // of the lines; its node is at that side
    engine::Color color;
    bool lit = false;                                                    // painted on something; else it glows
    std::shared_ptr<Material> paint_;
    FIELDS(text, font, weight, height, align, color, lit)
};

}  // namespace engine
