#pragma once
#include "ui/update_every_base.h"

namespace engine {
class Icon;
class Label;
}

namespace game {

// "Engine 2", or only its number.
class EngineName : public Component {
public:
    bool brief = false;
protected:
    void OnEnable() override;
private:
    int engine = 1;
    FIELDS(engine)
};

// There only on airplanes that have this engine.
class OnlyWithEngine : public Component {
    void OnCreate() override;
    int engine = 0;                                                      // from 0
    FIELDS(engine)
};

// Makes room for as many engines as the airplane has: with four of them, the outer ones come first, and each plate is half as wide.
class EnginePanel : public Component {
protected:
    void OnCreate() override;
private:
    void MakeNarrow(Node& plate);
    Ref<Node> left, right, display;
    FIELDS(left, right, display)
};

// What the speed should be before a landing, and whether it is.
class GUI_SpeedAdvice : public UpdateEveryBase {
protected:
    void UpdateEvery() override;
private:
    Ref<engine::Label> label;
    Ref<engine::Icon> icon;
    FIELDS(label, icon)
};

}  // namespace game
