#include "flight/steps/tower_order.h"

#include "flight/base_level.h"
#include "flight/steps/level_script.h"
#include "flight/steps/level_step.h"

namespace game {

COMPONENT(TowerOrder, UpdateEveryBase)

void TowerOrder::UpdateEvery() {
    const auto level = FlownLevel();
    const auto step = level && !Master::Replay ? level->script.CurrentStep : nullptr;
    const std::string now = step ? step->Order() : "";
    if (m_pill && m_pill->ActiveSelf() == now.empty()) m_pill->SetActive(!now.empty());
    if (m_order && m_order->Text() != now) m_order->SetText(now);
}

}  // namespace game
