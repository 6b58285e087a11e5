/*
 * Walks a tree of nodes to a given depth and sets one colour or one material on what it finds,
 * leaving out branches with a blocker. The value last applied is kept, and tells whether the tree
 * is switched.
 */
#include "ui/effects/switchers.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(ColorSwitcherBlocker)
COMPONENT(MaterialSwitcherBlocker)
COMPONENT(ColorSwitcher)
COMPONENT(MaterialSwitcher)

// The nodes of a tree down to a depth, parents first.
template<class Blocker> static void ForTree(Node& node, int depth, const std::function<void(Node&)>& change) {
    // Depth 0 changes this node alone and 1 adds its children; a negative depth never reaches 0,
    // so it goes to the leaves. The starting node is not checked for a blocker.
    change(node);
    if (depth) for (Node* child : node.Children()) if (!child->Get<Blocker>()) ForTree<Blocker>(*child, depth - 1, change);
}

void ColorSwitcher::OnCreate() {
    std::optional<Color> own;
    ForTree<ColorSwitcherBlocker>(*node, m_depth, [&](Node& n) {
        // Parents come first, so the topmost graphic gives the colour.
        if (auto graphic = n.Get<Graphic>(); graphic && !own) own = graphic->Color();
    });
    for (auto* color : {&m_original, &m_switched}) if (!*color) *color = own.value_or(Color());
    Clear();
}
void ColorSwitcher::Apply(Color color) {
    m_current = color;
    ForTree<ColorSwitcherBlocker>(*node, m_depth, [&](Node& n) { if (auto graphic = n.Get<Graphic>()) graphic->SetColor(color); });
}

void MaterialSwitcher::Apply(const std::shared_ptr<Material>& material) {
    m_current = material;
    Reapply();
}
void MaterialSwitcher::Reapply(Node* target) {
    ForTree<MaterialSwitcherBlocker>(target ? *target : *node, m_depth, [&](Node& n) {
        if (auto graphic = n.Get<Graphic>()) graphic->SetMaterial(m_current);
        if (auto renderer = n.Get<MeshRenderer>()) {
            // A renderer without materials gets a slot first, as only slot 0 is replaced.
            if (renderer->materials.empty()) renderer->materials.emplace_back();
            renderer->materials[0] = m_current;
        }
    });
}

}  // namespace game
