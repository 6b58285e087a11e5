#include "features/tickets/consumable_amount_view.h"

#include "engine/ui/widgets.h"

namespace game {

COMPONENT(ConsumableAmountView)

void ConsumableAmountView::OnCreate() {
    ConsumablesManager::RefreshConsumables.Add(this, &ConsumableAmountView::Refresh);
    Refresh();
}
void ConsumableAmountView::Refresh() { m_counterLabel->SetText(std::to_string(ConsumablesManager::Amount(m_consumable))); }

}  // namespace game
