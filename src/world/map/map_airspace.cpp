#include "world/map/map_airspace.h"

namespace game {

COMPONENT(MapAirspace)

std::string MapAirspace::MeshOf(int quadroX, int quadroY) { return Format("rworld/airspaces/Airspaces_{0:00}_{1:00}", quadroX, quadroY); }

void MapAirspace::MapChanged() {
    if (!mapMove || !mapMove->refCamera || !Running()) return;
    std::pair wanted{mapMove->Quadro4X, mapMove->Quadro4Y};
    const bool isFar = mapMove->IsWorld && mapMove->refCamera->orthographicSize >= Near;
    if (isFar || mapMove->Polar) wanted = {-1, -1};    // around a pole their shapes would be wrong
    if (wanted == m_airspace_quadro) return;
    m_airspace_quadro = wanted;
    if (!mapMove->IsWorld && mapDetail)
        mapDetail->SetLocalPosition(Vec3(31 - wanted.first, 20 - wanted.second, 0) * (0.5f * mapMove->scaleFactor));
    StopRoutines();
    StartRoutine(UpdateAirspace());
}

Routine MapAirspace::UpdateAirspace() {
    const auto [x, y] = m_airspace_quadro;
    const std::pair<Ref<MeshRenderer>, std::string> holders[] = {
        {Airspace00, MeshOf(x, y)}, {Airspace10, MeshOf(x + 1, y)}, {Airspace01, MeshOf(x, y + 1)}, {Airspace11, MeshOf(x + 1, y + 1)}};
    for (auto& [holder, path] : holders) if (holder) holder->mesh = nullptr;
    if (x < 0 || y < 0) co_return;
    for (auto& [holder, path] : holders) {
        auto mesh = co_await Resources::LoadAsync<Mesh>(path);
        if (holder) holder->mesh = mesh;
    }
}

}  // namespace game
