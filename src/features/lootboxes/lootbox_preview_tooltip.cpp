#include "features/lootboxes/lootbox_preview_tooltip.h"

#include "app/texts/localization.h"
#include "features/economy/resource_views.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "foundation/app_utils.h"
#include "foundation/maths/float_extension.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(LootboxPreviewTooltip, TooltipContent)

void LootboxPreviewTooltip::ShowDetailsUI(const std::string& lootboxId, const RectTransform& slot) {
    auto bubble = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate<LootboxPreviewTooltip>(
        "LootboxPreviewTooltip");
    if (!bubble) return;
    LootboxesManager::Instance().FetchLootboxDetails(lootboxId,
        {bubble, [bubble, slot = Ref(&slot)](const LootboxPreviewData& lootbox) { if (slot) bubble->ShowPreview(lootbox, slot); }});
}

std::vector<LootboxPreviewTooltip::Line> LootboxPreviewTooltip::LinesOf(const LootboxPreviewData& lootbox) {
    int weights = 0;
    for (auto& group : lootbox.groups) if (!group.IsGuaranteed()) weights += group.weight;

    std::vector<Line> lines;
    for (auto& group : lootbox.groups) {
        if (group.items.empty()) continue;
        Line line;
        for (auto& item : group.items) {
            const auto view = ResourceViewManager::GetRewardViewData({group.clientRewardType, float(item.value), item.itemId});
            if (!view || line.name.find(view->Name) != line.name.npos) continue;
            if (line.name.empty()) line.icon = view->Icon;
            line.name += (line.name.empty() ? "" : ", ") + view->Name;
        }
        const auto [least, most] = std::ranges::minmax(group.items, {}, &LootBoxGroupItemPreviewData::value);
        const std::string from = AppUtils::FormatPrettyCurrencies(least.value), to = AppUtils::FormatPrettyCurrencies(most.value);
        // A single thing has its "1", too: that stands for "certainly".
        if (group.IsGuaranteed()) line.amount = from == to ? from : from + "-" + to;
        else {
            const int percent = std::clamp(CeilToPercent(float(group.weight) / float(std::max(1, weights))), 1, 100);
            line.chance = Format(Culture::Device(), "{0:P0}", percent / 100.f);
        }
        lines.push_back(std::move(line));
    }
    return lines;
}

void LootboxPreviewTooltip::ShowPreview(const LootboxPreviewData& lootbox, const Ref<const RectTransform>& slot) {
    m_lines->Clear();
    for (auto& line : LinesOf(lootbox)) {
        Node& view = Instantiate(*m_line, m_lines.Get());
        view.Find("Icon")->Get<Icon>()->SetName(line.icon);
        view.Find("Name")->Get<Label>()->SetText(line.name);
        view.Find("Chance")->SetActive(line.amount.empty());
        view.Find("Chance")->Get<Label>()->SetText(line.chance);
        view.Find("Sure")->SetActive(!line.amount.empty());
        view.Find("Sure/Label")->Get<Label>()->SetText(line.amount);
    }
    Vec3 corners[4];
    slot->WorldCorners(corners);
    ShowBeside({corners[0], corners[2]});
    Show();
}

}  // namespace game
