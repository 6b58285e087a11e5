#pragma once
#include "engine/ui_kit.h"
#include "ui/ui_messages.h"

namespace game {

class UIBaseButton;

// A bubble that points at something, with a text and up to two buttons. Ask for it through the UI manager.
class ToolTipContent : public UIContent {
public:
    void Init(RectTransform& target, const ToolTipMessage& message);
    void AddHeader(Node& header, Node& reparentToOnDisappear);           // lends it a node until it disappears
    const Ref<RectTransform>& Target() const { return m_target; }

protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;
    void ContentWillDisappear() override;
    void ContentDidDisappear() override { RemoveHeader(); }

private:
    void DrawTooltip();
    void RemoveHeader();
    Ref<RectTransform> m_toolTip, m_arrow, m_screenSize;                 // the bubble, its arrow, the usable screen around both
    Ref<Node> m_headerContainerTransf, m_buttons;
    Ref<Label> m_text, m_button2value;
    Ref<UIBaseButton> m_button1, m_button2;
    bool m_autoHide = true;
    float m_autoHideDelay = 2;                                           // seconds after it has appeared
    FIELDS(m_toolTip, m_arrow, m_screenSize, m_headerContainerTransf, m_text, m_buttons, m_button1, m_button2, m_button2value, m_autoHide,
           m_autoHideDelay)
    Ref<RectTransform> m_target;
    Ref<Node> m_headerTransf, m_reparentToOnDisappear;
};

}  // namespace game
