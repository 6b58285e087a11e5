/*
 * Puts one material into every slot of the active mesh renderers below a node, keeping the former
 * lists by renderer; Revert skips a renderer that Apply did not meet.
 */
#include "ui/effects/materials_applyer.h"

namespace game {

COMPONENT(MaterialsApplyer)

void MaterialsApplyer::Apply() {
    m_before.clear();
    for (auto& renderer : node->GetAllBelow<MeshRenderer>(Node::ActiveOnly)) {
        m_before[renderer] = renderer->materials;
        for (auto& material : renderer->materials) material = material1;
    }
}
void MaterialsApplyer::Revert() {
    for (auto& renderer : node->GetAllBelow<MeshRenderer>(Node::ActiveOnly))
        if (auto before = m_before.find(renderer); before != m_before.end()) renderer->materials = before->second;
}

}  // namespace game
