#pragma once
#include "engine/draw/mesh.h"
#include "engine/engine.h"

namespace game {

// Plans are drawn from above: x east and y north, in metres.
inline Vec2 Left(Vec2 v) { return {-v.y, v.x}; }
inline Vec2 Right(Vec2 v) { return {v.y, -v.x}; }
inline float Side(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }      // above 0: b is to the left of a
inline Vec3 At(Vec2 p, float high = 0) { return {p.x, high, p.y}; }
inline float Heading(Vec2 way) { return Degrees(std::atan2(way.x, way.y)); }
float FarFrom(Vec2 p, Vec2 a, Vec2 b, float* where = nullptr);           // metres from a line; where on it, 0 to 1
std::vector<Vec2> Hull(std::vector<Vec2> points);                        // a line around them all, clockwise
float Within(Vec2 p, std::span<const Vec2> hull);                        // metres that a place lies inside of it; below 0 outside
std::optional<Vec2> Crossing(Vec2 a, Vec2 b, Vec2 c, Vec2 d);            // where two lines meet, as shares of both

// Collects triangles by material and makes a mesh of them. Which way round one is follows from its normals.
class Model {
public:
    uint32_t Vertex(Vec3 at, Vec3 normal, Color tint = {}, Vec2 uv = Vec2(0));
    void Triangle(std::string_view material, uint32_t a, uint32_t b, uint32_t c);
    void Quad(std::string_view material, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        Triangle(material, a, b, c), Triangle(material, a, c, d);
    }
    void Flat(std::string_view material, std::span<const Vec3> corners, Vec3 normal, Color tint = {});               // a convex face
    void Flat(std::string_view material, std::initializer_list<Vec3> corners, Vec3 normal, Color tint = {}) {
        Flat(material, std::span(corners.begin(), corners.size()), normal, tint);
    }
    void Box(std::string_view material, Vec3 low, Vec3 high, Color tint);
    void Lamp(Vec3 at, Vec3 look, Color tint);                           // a point of light, see content/Shaders/light.glsl

    // One part for each material, in this order; `used` lists those that there are.
    std::shared_ptr<Mesh> Make(std::initializer_list<const char*> materials, std::vector<std::string>& used);
    // One mesh for each square with so many metres along a side: what is small need not be drawn from afar.
    std::vector<std::shared_ptr<Mesh>> Squares(const char* material, float size) const;
    bool Empty() const { return m_parts.empty(); }

private:
    std::vector<uint32_t>& Part(std::string_view material);
    std::vector<Mesh::Vertex> m_vertices;
    std::map<std::string, std::vector<uint32_t>, std::less<>> m_parts;
};

}  // namespace game
