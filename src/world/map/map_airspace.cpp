#include "world/map/map_airspace.h"

namespace game {

COMPONENT(MapAirspace)

std::string MapAirspace::MeshOf(int quadroX, int quadroY) { return Format("rworld/airspaces/Airspaces_{0:00}_{1:00}", quadroX, quadroY); }

void MapAirspace::MapChanged() {
    if (!m_mapMove || !m_mapMove->refCamera || !Running()) return;
    std::pair wanted{m_mapMove->Quadro4X, m_mapMove->Quadro4Y};
    const bool isFar = m_mapMove->IsWorld && m_mapMove->refCamera->orthographicSize >= Near;
    if (isFar || m_mapMove->Polar) wanted = {-1, -1};  // around a pole their shapes would be wrong
    if (wanted == m_airspace_quadro) return;
    m_airspace_quadro = wanted;
    if (!m_mapMove->IsWorld && m_mapDetail)
        m_mapDetail->SetLocalPosition(Vec3(31 - wanted.first, 20 - wanted.second, 0) * (0.5f * m_mapMove->scaleFactor));
    StopRoutines();
    StartRoutine(UpdateAirspace());
}

Routine MapAirspace::UpdateAirspace() {
    const auto [x, y] = m_airspace_quadro;
    const std::pair<Ref<MeshRenderer>, std::string> holders[] = {
        {m_Airspace00, MeshOf(x, y)}, {m_Airspace10, MeshOf(x + 1, y)},
        {m_Airspace01, MeshOf(x, y + 1)}, {m_Airspace11, MeshOf(x + 1, y + 1)}};
    for (auto& [holder, path] : holders) if (holder) holder->mesh = nullptr;
    if (x < 0 || y < 0) co_return;
    for (auto& [holder, path] : holders) {
        auto mesh = co_await Resources::LoadAsync<Mesh>(path);
        if (holder) holder->mesh = mesh;
    }
}

}  // namespace game
