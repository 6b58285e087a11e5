#pragma once
#include "backend/titledata/license_data.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// The speeds that a pilot of an airplane knows by heart; below them what a flight pays with his licence, and what the next one brings.
class AirplaneInfoContent : public UIContent {
public:
    struct Licence { std::string name, pay, nextName, gain; };           // no name: none yet; no next name: he has them all
    static std::string Knots(float speed);             // from metres per second
    void Init(const AirplaneData& airplane, const Licence& licence);

    void ContentDidLoad() override;
    void ContentDidDisappear() override;
    bool ContentBackNavigation() override { return Hide(), true; }

private:
    std::string m_airplaneID;
    Ref<Label> m_vrValue, m_vrefValue, m_vloValue, m_vsValue, m_licenseName, m_pay, m_nextName, m_gain;
    Ref<Node> m_license, m_next;
    std::vector<Ref<UIBaseButton>> m_closeButtons;
    FIELDS(m_vrValue, m_vrefValue, m_vloValue, m_vsValue, m_licenseName, m_pay, m_nextName, m_gain, m_license, m_next, m_closeButtons)
};

}  // namespace game
