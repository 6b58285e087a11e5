#pragma once
#include "engine/engine.h"

namespace game {

// Paints a whole model with one material, and back.
class MaterialsApplyer : public Component {
public:
    void Apply();
    void Revert();                                                       // to what they were when it was last applied
    std::shared_ptr<Material> material1;
private:
    std::map<Ref<MeshRenderer>, std::vector<std::shared_ptr<Material>>> m_before;
    FIELDS(material1)
    METHODS(Apply, Revert)
};

}  // namespace game
