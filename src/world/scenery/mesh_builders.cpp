#include "world/scenery/mesh_builders.h"

namespace game {

COMPONENT(MeshBuilder)
COMPONENT(RLineRender, MeshBuilder)
COMPONENT(RPointsRender, MeshBuilder)
COMPONENT(RQuadsRender, MeshBuilder)

void MeshBuilder::OnCreate() {
    m_renderer = &node->GetOrAdd<MeshRenderer>();
    m_renderer->visible = false;
    Clear();
}
void MeshBuilder::BuildMesh() {
    m_renderer->visible = !vertices.empty();
    if (vertices.empty()) return;
    if (!m_renderer->mesh || !m_renderer->mesh->path.empty()) m_renderer->mesh = std::make_shared<Mesh>();
    Mesh& mesh = *m_renderer->mesh;
    mesh.vertices = vertices;
    mesh.indices = triangles;
    mesh.ComputeNormals();
    mesh.Changed();
}

void RLineRender::AddLine(Vec3 start, Vec3 end, float lineWidth, bool fineConnect) {
    const float length = glm::distance(start, end);
    const Vec3 way = length > 0.00001f ? (end - start) / length : Vec3(0),
               side = glm::angleAxis(Pi / 2, glm::normalize(lookAt)) * way * (lineWidth / 2);
    const uint32_t n = uint32_t(vertices.size());
    vertices.push_back({start + side, {0, 1, 0}, {1, 1}}), vertices.push_back({start - side, {0, 1, 0}, {1, 0}});
    vertices.push_back({end + side, {0, 1, 0}, {0, 1}}), vertices.push_back({end - side, {0, 1, 0}, {0, 0}});
    const bool joined = fineConnect && n > 0;
    if (frontFace) {
        if (joined) Add(n - 2, n - 1, n), Add(n, n - 1, n + 1);
        Add(n, n + 1, n + 2), Add(n + 2, n + 1, n + 3);
    }
    if (backFace) {
        if (joined) Add(n, n - 1, n - 2), Add(n + 1, n - 1, n);
        Add(n + 2, n + 1, n), Add(n + 3, n + 1, n + 2);
    }
}
void RLineRender::UpdateVertex() {
    if (!m_renderer->mesh) return;
    m_renderer->mesh->vertices = vertices;
    m_renderer->mesh->Changed();
}

void RPointsRender::AddPoint(Vec3 point) {
    const uint32_t n = uint32_t(vertices.size());
    for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) vertices.push_back({point, {0, 0.5f, 0}, corner});
    Add(n, n + 1, n + 2), Add(n, n + 2, n + 3);
    if (!m_renderer->mesh) m_renderer->mesh = std::make_shared<Mesh>();
    m_renderer->mesh->vertices = vertices;
    m_renderer->mesh->indices = triangles;
    m_renderer->mesh->Changed();
    m_renderer->visible = true;
}

void RQuadsRender::AddQuad(Vec3 center, Vec3 side, Vec3 upper, bool doubleFace, Vec2 uvStart, Vec2 uvEnd) {
    const uint32_t n = uint32_t(vertices.size());
    vertices.push_back({center - side - upper, {0, 1, 0}, {uvEnd.x, uvStart.y}});
    vertices.push_back({center + side - upper, {0, 1, 0}, {uvStart.x, uvStart.y}});
    vertices.push_back({center - side + upper, {0, 1, 0}, {uvEnd.x, uvEnd.y}});
    vertices.push_back({center + side + upper, {0, 1, 0}, {uvStart.x, uvEnd.y}});
    Add(n, n + 1, n + 2), Add(n + 2, n + 1, n + 3);
    if (doubleFace) Add(n + 2, n + 1, n), Add(n + 3, n + 1, n + 2);
}

// The shader "light" pushes the corners apart; it finds the size in the normal.
Node& KavrinHaloGenerator::CreateHaloSceneObject(std::span<const KavrinHaloDef> halos, std::shared_ptr<Material> material) {
    auto mesh = std::make_shared<Mesh>();
    for (auto& halo : halos) {
        const uint32_t n = uint32_t(mesh->vertices.size()), color = halo.color.Bytes();
        for (Vec2 corner : {Vec2(1, 0), Vec2(0, 0), Vec2(0, 1), Vec2(1, 1)})
            mesh->vertices.push_back({halo.position, {0, halo.size, 0}, corner, color});
        mesh->indices.insert(mesh->indices.end(), {n, n + 1, n + 2, n + 2, n + 3, n});
        minY = std::min(minY, halo.position.y - halo.size);
        maxY = std::max(maxY, halo.position.y + halo.size);
    }
    mesh->parts.push_back({0, uint32_t(mesh->indices.size())});
    mesh->Changed();
    if (!halos.empty()) {
        mesh->boundsMin.y = minY;
        mesh->boundsMax.y = maxY;
    }
    mesh->keepsCopy = false;
    Node& node = Node::Make("KavrinHalo");
    auto& renderer = node.Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.materials = {std::move(material)};
    renderer.castsShadow = false;
    return node;
}

}  // namespace game
