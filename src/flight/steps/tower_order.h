#pragma once
#include "engine/ui_kit.h"
#include "ui/update_every_base.h"

namespace game {

// What the tower has ordered, in numbers, until it is done: nobody has to remember it.
class TowerOrder : public UpdateEveryBase {
protected:
    void UpdateEvery() override;
private:
    Ref<Node> m_pill;
    Ref<Label> m_order;
    FIELDS(m_pill, m_order)
};

}  // namespace game
