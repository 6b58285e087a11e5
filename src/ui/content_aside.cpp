/*
 * Hides a named content only when it is meant to be visible, and remembers it, so that Return
 * shows just what Take hid.
 */
#include "ui/content_aside.h"

#include "ui/ui_manager.h"

namespace game {

void ContentAside::Take(const UIContent& instead, std::string_view name) {
    auto content = instead.uiManager()->GetContentByName(name);
    if (!content || content->currentTargetState() != UIContent::TargetState::VISIBLE) return;
    m_content = content;
    m_content->Hide();
}
void ContentAside::Return() {
    if (m_content) m_content->ShowImmediately();
    m_content = nullptr;
}

}  // namespace game
