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
    int m_engine = 1;
    FIELDS(m_engine)
};

// There only on airplanes that have this engine.
class OnlyWithEngine : public Component {
    void OnCreate() override;
    int m_engine = 0;                                                    // from 0
    FIELDS(m_engine)
};

// Makes room for as many engines as the airplane has: with four of them, the outer ones come first, and each plate is half as wide.
class EnginePanel : public Component {
protected:
    void OnCreate() override;
private:
    void MakeNarrow(Node& plate);
    Ref<Node> m_left, m_right, m_display;
    FIELDS(m_left, m_right, m_display)
};

// What the speed should be before a landing, and whether it is.
class GUI_SpeedAdvice : public UpdateEveryBase {
protected:
    void UpdateEvery() override;
private:
    Ref<engine::Label> m_label;
    Ref<engine::Icon> m_icon;
    FIELDS(m_label, m_icon)
};

}  // namespace game
