#include "world/airfields/model.h"

namespace game {

float FarFrom(Vec2 p, Vec2 a, Vec2 b, float* where) {
    const Vec2 way = b - a;
    const float t = Clamp01(glm::dot(p - a, way) / std::max(glm::dot(way, way), 1e-6f));
    if (where) *where = t;
    return glm::distance(p, a + way * t);
}
std::vector<Vec2> Hull(std::vector<Vec2> points) {
    std::vector<Vec2> hull;
    std::ranges::sort(points, [](Vec2 a, Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    for (int half = 0; half < 2; ++half, std::ranges::reverse(points)) {                                 // above, then below
        const size_t first = hull.size();
        for (Vec2 p : points) {
            while (hull.size() >= first + 2 && Side(hull.back() - hull[hull.size() - 2], p - hull.back()) >= 0) hull.pop_back();
            hull.push_back(p);
        }
        hull.pop_back();
    }
    return hull;
}
float Within(Vec2 p, std::span<const Vec2> hull) {
    float away = 1e6f;
    bool inside = true;
    for (size_t i = 0; i < hull.size(); ++i) {
        const Vec2 a = hull[i], b = hull[(i + 1) % hull.size()];
        inside &= Side(b - a, p - a) <= 0;
        away = std::min(away, FarFrom(p, a, b));
    }
    return inside ? away : -away;
}
std::optional<Vec2> Crossing(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const Vec2 r = b - a, s = d - c;
    const float turn = Side(r, s);
    if (std::abs(turn) < 1e-6f * glm::length(r) * glm::length(s)) return {};
    const float t = Side(c - a, s) / turn, v = Side(c - a, r) / turn;
    constexpr float little = 1e-5f;
    if (t < -little || t > 1 + little || v < -little || v > 1 + little) return {};
    return Vec2(t, v);
}

uint32_t Model::Vertex(Vec3 at, Vec3 normal, Color tint, Vec2 uv) {
    m_vertices.push_back({at, glm::normalize(normal), uv, tint.Bytes()});
    return uint32_t(m_vertices.size() - 1);
}
std::vector<uint32_t>& Model::Part(std::string_view material) {
    auto part = m_parts.find(material);
    return part != m_parts.end() ? part->second : m_parts[std::string(material)];
}
void Model::Triangle(std::string_view material, uint32_t a, uint32_t b, uint32_t c) {
    const auto &va = m_vertices[a], &vb = m_vertices[b], &vc = m_vertices[c];
    const Vec3 front = glm::cross(vb.position - va.position, vc.position - va.position);
    if (glm::dot(front, front) < 1e-14f) return;
    if (glm::dot(front, va.normal + vb.normal + vc.normal) < 0) std::swap(b, c);
    auto& part = Part(material);
    part.insert(part.end(), {a, b, c});
}
void Model::Flat(std::string_view material, std::span<const Vec3> corners, Vec3 normal, Color tint) {
    const uint32_t first = uint32_t(m_vertices.size());
    for (Vec3 corner : corners) Vertex(corner, normal, tint);
    for (uint32_t i = 1; i + 1 < corners.size(); ++i) Triangle(material, first, first + i, first + i + 1);
}
void Model::Box(std::string_view material, Vec3 low, Vec3 high, Color tint) {
    for (int axis = 0; axis < 3; ++axis) {
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        for (int side = 0; side < 2; ++side) {
            Vec3 corners[4], normal(0);
            for (int k = 0; k < 4; ++k) {
                corners[k][axis] = side ? high[axis] : low[axis];
                corners[k][u] = k == 1 || k == 2 ? high[u] : low[u];
                corners[k][v] = k > 1 ? high[v] : low[v];
            }
            normal[axis] = side ? 1.0f : -1.0f;
            Flat(material, corners, normal, tint);
        }
    }
}
void Model::Lamp(Vec3 at, Vec3 look, Color tint) {
    const uint32_t first = uint32_t(m_vertices.size()), color = tint.Bytes();
    // A triangle around its glow.
    for (Vec2 corner : {Vec2(0.5f, 1.5f), Vec2(1.366f, 0), Vec2(-0.366f, 0)}) m_vertices.push_back({at, look, corner, color});
    auto& part = Part("Light");
    part.insert(part.end(), {first, first + 1, first + 2});
}

std::shared_ptr<Mesh> Model::Make(std::initializer_list<const char*> materials, std::vector<std::string>& used) {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = std::move(m_vertices);
    for (const char* material : materials) {
        auto part = m_parts.find(material);
        if (part == m_parts.end()) continue;
        used.push_back(material);
        mesh->parts.push_back({uint32_t(mesh->indices.size()), uint32_t(part->second.size())});
        mesh->indices.insert(mesh->indices.end(), part->second.begin(), part->second.end());
    }
    mesh->Changed();
    mesh->keepsCopy = false;
    return mesh;
}

std::vector<std::shared_ptr<Mesh>> Model::Squares(const char* material, float size) const {
    std::map<std::pair<int, int>, std::shared_ptr<Mesh>> squares;
    auto part = m_parts.find(material);
    for (size_t i = 0; part != m_parts.end() && i < part->second.size(); i += 3) {
        const Vec3 at = m_vertices[part->second[i]].position / size;
        auto& mesh = squares[{int(std::floor(at.x)), int(std::floor(at.z))}];
        if (!mesh) mesh = std::make_shared<Mesh>();
        for (size_t k = i; k < i + 3; ++k)
            mesh->indices.push_back(uint32_t(mesh->vertices.size())), mesh->vertices.push_back(m_vertices[part->second[k]]);
    }
    std::vector<std::shared_ptr<Mesh>> all;
    for (auto& [place, mesh] : squares) {
        mesh->parts = {{0, uint32_t(mesh->indices.size())}};
        mesh->Changed();
        mesh->keepsCopy = false;
        all.push_back(mesh);
    }
    return all;
}

}  // namespace game
