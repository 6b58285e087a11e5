#pragma once
#include "backend/requests/lootboxes.h"
#include "ui/tooltips/tooltip_content.h"

namespace game {

// What may be in a box, and how likely it is, in a bubble beside whatever shows the box. A tap anywhere closes it.
class LootboxPreviewTooltip : public TooltipContent {
public:
    static void ShowDetailsUI(const std::string& lootboxId, const RectTransform& slot);

    // One line of it, also for those who show it elsewhere.
    struct Line {
        std::string icon, name;
        std::string amount, chance;                   // "3-6" where it is certain, else "60%"
    };
    static std::vector<Line> LinesOf(const LootboxPreviewData& lootbox);

private:
    void ShowPreview(const LootboxPreviewData& lootbox, const Ref<const RectTransform>& slot);
    Ref<Node> m_lines, m_line;                        // m_line: a template
    FIELDS(m_lines, m_line)
};

}  // namespace game
