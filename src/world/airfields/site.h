#pragma once
#include "world/airfields/plan.h"

namespace game {

// Walls and roofs on a plan, all in one material whose shader draws windows that nobody has modelled: content/Shaders/facade.glsl.
class Site : public Model {
public:
    enum Kind { Windows = 1, Glass = 2, Plain = 3 };
    static Color Paint(Color color, Kind kind = Plain, float shade = 1);
    static Color Paint(std::string_view color, Kind kind = Plain, float shade = 1) { return Paint(Color(color), kind, shade); }

    // going round anticlockwise, seen from outside
    void Face(std::span<const Vec3> points, Color tint, std::span<const Vec2> uvs = {});
    void Face(std::initializer_list<Vec3> points, Color tint, std::initializer_list<Vec2> uvs = {}) {
        Face(std::span(points.begin(), points.size()), tint, std::span(uvs.begin(), uvs.size()));
    }
    // who goes from a to b has the outside at the right
    void Wall(Vec2 a, Vec2 b, float low, float high, Color tint, float start = 0);
    void House(std::span<const Vec2> corners, float low, float high, Color tint, Color roof);    // corners anticlockwise from above
    void Block(Vec2 p, Vec2 way, float wide, float deep, float low, float high, Color tint, Color roof);
    void Pole(Vec2 p, float low, float high, float radius, Color tint, float top = -1, int segments = 8, float turn = 0);        // radians
    void Beam(Vec3 a, Vec3 b, float wide, float high, Color tint);

    explicit Site(const AirfieldPlan& plan) : m_plan(plan), m_style(plan.style) {}
    void Buildings();
    void Cars();
    void Clutter();
private:
    using Building = AirfieldPlan::Building;
    struct Cover;
    void Hall(const Building& b);
    void Roof(Vec2 front, Vec2 along, const Cover& roof);                // front: the middle of the hall's
    void Road(const Building& b);
    void FlatRoof(const Building& b, Color tint);
    void Depot(const Building& b, Color tint);
    void Tank(const Building& b);
    void Tower(Vec2 p, float high);
    void Hangar(const Building& b, Color tint);
    void Mast(Vec2 p, float high);
    Color Office(size_t which, float shade = 1) const;
    const AirfieldPlan& m_plan;
    const AirfieldStyle& m_style;
};

}  // namespace game
