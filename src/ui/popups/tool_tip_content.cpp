#include "ui/popups/tool_tip_content.h"

#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(ToolTipContent, UIContent)

void ToolTipContent::Init(RectTransform& target, const ToolTipMessage& m) {
    RemoveHeader();
    m_target = &target;
    m_text->SetText(m.text);
    m_text->node->SetActive(!m.text.empty());
    auto bind = [](UIBaseButton& button, const std::string& label, const Callback<>& action) {
        button.SetLabelString(label);
        button.Init(action);
        button.node->SetActive(!label.empty());
    };
    bind(*m_button1, m.button1Label, m.button1Action);
    bind(*m_button2, m.button2Label, m.button2Action);
    m_button2value->SetText(m.button2Value);
    m_buttons->SetActive(!m.button1Label.empty() || !m.button2Label.empty());
}

void ToolTipContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    World::Get().BeforeDraw.Once(this, &ToolTipContent::DrawTooltip);    // by then the bubble has its size
}
void ToolTipContent::ContentDidAppear() {
    constexpr float toChoose = 4;                                        // seconds more, where there is something to press
    if (m_autoHide) After(m_autoHideDelay + (m_buttons->ActiveSelf() ? toChoose : 0), &ToolTipContent::Hide, Clock::Real);
}
void ToolTipContent::ContentWillDisappear() { World::Get().BeforeDraw.Remove(this, &ToolTipContent::DrawTooltip); }

void ToolTipContent::DrawTooltip() {
    if (!m_target) return;
    constexpr float border = 11;                                         // kept free between bubble and screen edge
    Vec3 corners[4];                                                     // pixels, on any canvas
    m_target->WorldCorners(corners);
    Vec2 low(corners[0]), high(corners[2]), aim;
    bool below = (low.y + high.y) / 2 > 0.75f * float(Screen::height);   // there is no room above it
    m_screenSize->ScreenToLocal({(low.x + high.x) / 2, below ? low.y : high.y}, aim);

    const Rect& screen = m_screenSize->LocalRect();
    Vec2 size = m_toolTip->Size();
    float away = (24 + size.y / 2) * (below ? -1.f : 1.f), room = std::max(0.f, (screen.Width() - size.x) / 2 - border);
    float x = std::clamp(aim.x, screen.Center().x - room, screen.Center().x + room);
    m_toolTip->node->SetLocalPosition({x, aim.y + away, 0});
    float edge = below ? 1.f : 0.f;                                      // the arrow sits on the side of the target
    m_arrow->SetAnchors({0.5f, edge}, {0.5f, edge});
    m_arrow->node->Get<Box>()->SetLook(below ? "bubble.upperTip" : "bubble.tip");        // as that edge of the bubble
    m_arrow->SetAnchoredPosition({aim.x - x, 0});
}

void ToolTipContent::AddHeader(Node& header, Node& reparentToOnDisappear) {
    m_headerContainerTransf->SetActive(true);
    m_headerTransf = &header;
    m_reparentToOnDisappear = &reparentToOnDisappear;
    header.SetParent(m_headerContainerTransf.Get());
}
void ToolTipContent::RemoveHeader() {
    if (m_headerTransf && m_reparentToOnDisappear) m_headerTransf->SetParent(m_reparentToOnDisappear.Get());
    else if (m_headerTransf) m_headerTransf->Destroy();                  // whoever has lent it is gone
    m_headerTransf = nullptr;
    m_headerContainerTransf->SetActive(false);
}

}  // namespace game
