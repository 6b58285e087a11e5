/*
 * Keeps a child dot for each page, trimming the row without destroying the selected dot, and marks
 * the current page by moving that dot among its siblings.
 */
#include "ui/widgets/content_shifter_dots.h"

namespace game {

COMPONENT(ContentShifterDots)

void ContentShifterDots::SetCount(int count) {
    node->SetActive(count > 1);
    while (int(node->Children().size()) > std::max(1, count))
        (node->Children()[0] == m_selectedDot.Get() ? node->Children()[1] : node->Children()[0])->DestroyNow();
    while (int(node->Children().size()) < count) Instantiate(*m_dotTemplate, node);
}
void ContentShifterDots::SetCurrent(int page) { m_selectedDot->SetSiblingIndex(page); }

}  // namespace game
