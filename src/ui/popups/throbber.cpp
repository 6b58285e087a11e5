#include "ui/popups/throbber.h"

#include "ui/ui_content.h"

namespace game {

COMPONENT(Throbber)

void Throbber::OnStart() {
    if (!m_contentParent) return;
    m_contentParent->OnShowCompleted.Add(this, &Throbber::StartTimeout);
    m_contentParent->OnHideStarted.Add(this, &Throbber::Cancel);
}
void Throbber::StartTimeout(UIContent& content) {
    Cancel(content);
    if (Timeout >= 0) After(Timeout, &Throbber::Hide);
}
void Throbber::Hide() { if (m_contentParent) m_contentParent->Hide(); }

}  // namespace game
