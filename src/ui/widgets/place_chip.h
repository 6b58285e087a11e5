#pragma once
#include "engine/ui_kit.h"

namespace game {

// A place in a ranking. The first three wear gold, silver and bronze.
class PlaceChip : public Component {
public:
    void Show(int position);                           // from 0
private:
    Ref<Label> m_number;
    FIELDS(m_number)
};

}  // namespace game
