#include "ui/screen/force_last_child_index.h"

namespace game {

COMPONENT(ForceLastChildIndex)

void ForceLastChildIndex::OnUpdate() {
    Node* parent = node->Parent();
    if (parent && parent->Children().back() != node) node->SetLast();
}

}  // namespace game
