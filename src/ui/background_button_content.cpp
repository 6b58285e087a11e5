/*
 * Wires a tap to a callback and, given another content, shows itself each time that one has
 * finished showing.
 */
#include "ui/background_button_content.h"

#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(BackgroundButtonContent, UIContent)

void BackgroundButtonContent::Init(Callback<> onClick, const Ref<UIContent>& refContent) {
    m_backgroundButton->Init(std::move(onClick));
    // Otherwise a content from an earlier call would still bring the button up.
    if (m_refContent) m_refContent->OnShowCompleted.Remove(this, &BackgroundButtonContent::ShowWithContent);
    m_refContent = refContent;
    if (refContent) refContent->OnShowCompleted.Add(this, &BackgroundButtonContent::ShowWithContent);
}

}  // namespace game
