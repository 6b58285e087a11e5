#include "world/map/map_pin.h"

namespace game {

std::string MapPin::ToString() const { return Format("[MapPin:{1} Coordinate=({0:0.0}, {2:0.0})]", Longitude, Id, Latitude); }

SceneObjectPool* MapPinPool::GetOrCreatePool(const std::string& resourceName) {
    if (auto known = m_pools.find(resourceName); known != m_pools.end()) return known->second.get();
    const int size = resourceName == "PinCity" ? 150 : resourceName == "PinAirport" ? 256 : kDefaultMapPoolSize;
    auto view = FindTemplate("rworld/pins/" + resourceName);
    if (!view) LogError("A map asks for the pin rworld/pins/" + resourceName + ", and there is no such template");
    return (m_pools[resourceName] = view ? std::make_unique<SceneObjectPool>(view, m_pinsHolder, size) : nullptr).get();
}

Ref<Node> MapPinPool::GetMapPinSceneObject(const std::string& resourceName) {
    auto* pool = GetOrCreatePool(resourceName);
    auto view = pool ? pool->Get() : nullptr;
    if (view && view->Parent() != m_pinsHolder.Get()) view->SetParent(m_pinsHolder.Get());
    return view;
}

void MapPinPool::ReleaseMapPinSceneObject(MapPin& pin) {
    auto pool = m_pools.find(pin.ResourceName);
    if (auto view = std::exchange(pin.PinSceneObject, nullptr); view && pool != m_pools.end() && pool->second) pool->second->Free(*view);
}

}  // namespace game
