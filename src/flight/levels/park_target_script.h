#pragma once
#include "engine/engine.h"

namespace game {

// The box of light at the gate: yellow, and green while the airplane is in it.
class ParkTargetScript : public Component {
public:
    static constexpr float CYLINDER_HEIGHT = 8, POSITION_HEIGHT_OFFSET = 0.3f;       // metres

    void Init(Vec3 position, float positionTolerance, Vec3 direction);
    void SetReached(bool reached);
    void DisableBox();
    void EnableBox();                                                    // he is still to come

private:
    Ref<Node> m_mesh, m_box;
    Ref<MeshRenderer> m_base, m_walls;
    Color m_baseGreen{0.37f, 0.87f, 0.63f}, m_baseYellow{1, 0.75f, 0.27f};
    Color m_wallsGreen{0.37f, 0.87f, 0.63f}, m_wallsYellow{1, 0.75f, 0.27f};
    float m_positionTolerance = 0;
    FIELDS(m_mesh, m_box, m_base, m_walls, m_baseGreen, m_baseYellow, m_wallsGreen, m_wallsYellow)
};

}  // namespace game
