#pragma once
#include "ui/ui_content.h"

namespace game {

class UIBaseButton;

// The whole screen as one unseen button, behind another content: who taps beside that, wants to go on.
class BackgroundButtonContent : public UIContent {
public:
    void Init(Callback<> onClick, const Ref<UIContent>& refContent = {});            // with a content, it comes once that is there
private:
    void ShowWithContent(UIContent&) { Show(); }
    Ref<UIBaseButton> m_backgroundButton;
    Ref<UIContent> m_refContent;
    FIELDS(m_backgroundButton)
};

}  // namespace game
