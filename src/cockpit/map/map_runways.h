#pragma once
#include "ui/update_every_base.h"

namespace game {

class MapMove;
class RW_Airport;

// The runways at both ends of the flight, on the cockpit's map, and ten miles of the way to each end: where they lie tells how to come to
// them. A hub near by has its whole chart there.
class MapRunways : public UpdateEveryBase {
protected:
    void UpdateEvery() override;

private:
    struct Field { std::shared_ptr<RW_Airport> airport; Ref<Node> strips; };
    void Build(Field& field);
    void Place(const Field& field);

    Ref<MapMove> m_mapMove;
    std::shared_ptr<Material> m_material, m_approachMaterial;
    FIELDS(m_mapMove, m_material, m_approachMaterial)
    Field m_fields[2];                                                   // where the flight begins, and where it ends
};

}  // namespace game
