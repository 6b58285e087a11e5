#include "world/scenery/halo.h"

namespace game {

COMPONENT(Halo)

void Halo::OnCreate() {
    if ((m_renderer = node->Get<MeshRenderer>())) return;
    // lamps of one kind are drawn together
    static std::map<std::tuple<uint32_t, float, float, float, float>, std::weak_ptr<Mesh>> meshes;
    auto& kept = meshes[{color.Bytes(), size, way.x, way.y, way.z}];
    auto mesh = kept.lock();
    if (!mesh) {
        kept = mesh = std::make_shared<Mesh>();
        for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
            mesh->vertices.push_back({Vec3(0), glm::normalize(way) * size, corner, color.Bytes()});
        mesh->indices = {0, 1, 2, 0, 2, 3};
        mesh->Changed();
        mesh->boundsMin = Vec3(-size);
        mesh->boundsMax = Vec3(size);
    }
    m_renderer = &node->Add<MeshRenderer>();
    m_renderer->mesh = mesh;
    m_renderer->materials = {material ? material : Resources::Load<Material>("Materials/Airport/Light")};
    m_renderer->castsShadow = false;
}

}  // namespace game
