/*
 * Finds an element by counting matches from the front: number 1 gives the second.
 */
#include "layouts/adapters/adapter.h"

namespace game {

int AdapterHelper::GetPositionWithItemValue(const Adapter& adapter, const std::string& key, int number) {
    for (int i = 0; i < adapter.Count(); ++i) if (adapter.HasElementValue(i, key) && number-- == 0) return i;
    return -1;
}

}  // namespace game
