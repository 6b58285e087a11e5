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
}

void ToolTipContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    World::Get().BeforeDraw.Once(this, &ToolTipContent::DrawTooltip);    // by then the bubble has its size
}
void ToolTipContent::ContentDidAppear() { if (m_autoHide) After(m_autoHideDelay, &ToolTipContent::Hide); }
void ToolTipContent::ContentWillDisappear() { World::Get().BeforeDraw.Remove(this, &ToolTipContent::DrawTooltip); }

// Pixels from the lower left corner of the screen.
static Rect OnScreen(const RectTransform& rect) {
    Vec3 corners[4];
    rect.WorldCorners(corners);
    auto canvas = rect.node->GetAbove<Canvas>();
    auto pixel = [&](Vec3 at) -> Vec2 {
        if (!canvas || (canvas->Root().mode == Canvas::Mode::Camera && canvas->Root().camera)) {
            auto camera = canvas ? canvas->Root().camera : Camera::Main();
            return Vec2(camera->WorldToScreen(at));
        }
        Canvas& root = canvas->Root();
        Vec2 local(glm::inverse(root.node->ToWorld()) * Vec4(at, 1));
        return (local - root.Rectangle()->LocalRect().min) * root.ScaleFactor();
    };
    return {pixel(corners[0]), pixel(corners[2])};
}

void ToolTipContent::DrawTooltip() {
    if (!m_target) return;
    constexpr float border = 11;                                         // kept free between bubble and screen edge
    Rect target = OnScreen(*m_target), screen = m_screenSize->LocalRect();
    bool below = target.Center().y > 0.75f * float(Screen::height);      // there is no room above it
    Vec2 aim;
    m_screenSize->ScreenToLocal({target.Center().x, below ? target.min.y : target.max.y}, aim);

    Vec2 size = m_toolTip->Size();
    float away = (m_arrow->Size().y + size.y / 2) * (below ? -1.f : 1.f), room = std::max(0.f, (screen.Width() - size.x) / 2 - border);
    float x = std::clamp(aim.x, screen.Center().x - room, screen.Center().x + room);
    m_toolTip->node->SetLocalPosition({x, aim.y + away, 0});
    float edge = below ? 1.f : 0.f;                                      // the arrow sits on the side of the target
    m_arrow->SetAnchors({0.5f, edge}, {0.5f, edge});
    m_arrow->SetAnchoredPosition({aim.x - x, 0});
    m_arrow->node->SetLocalEuler({0, 0, below ? 180.f : 0.f});
}

void ToolTipContent::AddHeader(Node& header, Node& reparentToOnDisappear) {
    m_headerContainerTransf->SetActive(true);
    m_headerTransf = &header;
    m_reparentToOnDisappear = &reparentToOnDisappear;
    header.SetParent(m_headerContainerTransf.Get());
}
void ToolTipContent::RemoveHeader() {
    if (m_headerTransf && m_reparentToOnDisappear) m_headerTransf->SetParent(m_reparentToOnDisappear.Get());
    m_headerTransf = nullptr;
    m_headerContainerTransf->SetActive(false);
}

}  // namespace game
