#pragma once
#include "world/map/map_move.h"

namespace game {

// Draws controlled airspaces, those of the four squares of the map nearest to the middle of the view. On the world's map only from near.
class MapAirspace : public Component, public MapListener {
public:
    static constexpr float Near = 18;                  // the camera's size below which the world's map has them
    static std::string MeshOf(int quadroX, int quadroY);                 // "rworld/airspaces/Airspaces_33_29"; few squares have one

    void MapChanged() override;
    void Map_EndMove() override { MapChanged(); }

protected:
    void OnEnable() override { MapChanged(); }
    void OnDisable() override { m_airspace_quadro = {-1, -1}; }         // which ends what was loading

private:
    Routine UpdateAirspace();
    Ref<MeshRenderer> m_Airspace00, m_Airspace10, m_Airspace01, m_Airspace11;
    Ref<MapMove> m_mapMove;
    Ref<Node> m_mapDetail;                             // they stand below it
    std::pair<int, int> m_airspace_quadro{-1, -1};     // the south-western square of those that are there
    FIELDS(m_Airspace00, m_Airspace10, m_Airspace01, m_Airspace11, m_mapMove, m_mapDetail)
};

}  // namespace game
