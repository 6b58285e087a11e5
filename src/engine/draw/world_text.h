#pragma once
#include "engine/draw/camera.h"
#include "engine/text/layout.h"

namespace engine {

// Words in the 3D world: on a sign, over a gate, on a compass. They stand in their node's x-y plane, around its place, and are read by
// whoever looks along its z axis. What should keep its size on the screen is a Label that is Pinned.
class WorldText : public Component {
public:
    const std::string& Text() const { return text_; }
    void SetText(std::string text);
    engine::Color Color() const { return color_; }
    void SetColor(engine::Color color);
protected:
    void OnCreate() override { Write(); }
private:
    void Write();
    std::string text_, font_ = "Words";
    int weight_ = 700;
    float height_ = 1;                                                   // of a letter's square, metres
    TextAlign align_ = TextAlign::Center;                                // of the lines; its node is at that side
    engine::Color color_;
    bool lit_ = false;                                                   // painted on something; else it glows
    std::shared_ptr<Material> paint_;
    FIELDS(text_, font_, weight_, height_, align_, color_, lit_)
};

}  // namespace engine
