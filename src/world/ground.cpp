#include "world/ground.h"

#include "world/terrain/earth.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

static constexpr Vec3 kDown{0, -1, 0};
static constexpr float kTop = 10'000, kDeep = 15'000;                    // metres: above all mountains; as far as a ray looks

std::optional<float> Ground::At(Vec3 place) {
    const auto ground = Physics::Raycast({place.x, kTop, place.z}, kDown, kDeep, OnLayers(Layer::Land, Layer::Asphalt));
    return ground ? std::optional(ground->point.y) : std::nullopt;
}
float Ground::Known(Vec3 place) {
    if (auto ground = At(place)) return *ground;
    const auto world = RW_WorldManager::instance;
    const auto there = world ? world->CoordsFromWorldPosition(place) : std::nullopt;
    return there ? Earth::Get().HeightAt(there->Latitude, there->Longitude) : 0;
}
std::optional<float> Ground::HeightOver(Vec3 place) {
    const auto ground = Physics::Raycast(place, kDown, kDeep, OnLayers(Layer::Land));
    return ground ? std::optional(place.y - std::max(ground->point.y, 0.f)) : std::nullopt;
}
bool Ground::IsPaved(Vec3 point) { return Physics::Raycast(point + Vec3(0, 10, 0), kDown, 20, OnLayers(Layer::Asphalt)).has_value(); }

}  // namespace game
