#include "ui/effects/switchers.h"

namespace game {

COMPONENT(ColorSwitcherBlocker)
COMPONENT(MaterialSwitcherBlocker)
COMPONENT(ColorSwitcher)
COMPONENT(MaterialSwitcher)

template<class Blocker, class F> static void ForTree(Node& node, int depth, const F& change) {
    change(node);
    if (depth) for (Node* child : node.Children()) if (!child->Get<Blocker>()) ForTree<Blocker>(*child, depth - 1, change);
}

void ColorSwitcher::Apply(Color color) {
    _current = color;
    ForTree<ColorSwitcherBlocker>(*node, _depth, [&](Node& n) { if (auto graphic = n.Get<Graphic>()) graphic->SetColor(color); });
}

void MaterialSwitcher::Apply(const std::shared_ptr<Material>& material) {
    _current = material;
    Reapply();
}
void MaterialSwitcher::Reapply(Node* target) {
    ForTree<MaterialSwitcherBlocker>(target ? *target : *node, _depth, [&](Node& n) {
        if (auto graphic = n.Get<Graphic>()) graphic->SetMaterial(_current);
        if (auto renderer = n.Get<MeshRenderer>()) renderer->materials.assign(1, _current);
    });
}

}  // namespace game
