#pragma once
#include "career/consumables_manager.h"

namespace engine { class Label; }

namespace game {

// How many tickets or tokens of one kind the player has, wherever a page shows it.
class ConsumableAmountView : public Component {
public:
    void Refresh();
protected:
    void OnCreate() override;
private:
    ConsumablesType m_consumable{};
    Ref<engine::Label> m_counterLabel;
    FIELDS(m_consumable, m_counterLabel)
};

}  // namespace game
