#pragma once
#include "world/airfields/plan.h"

namespace game {

// Walls and roofs on a plan, all in one material whose shader draws windows that nobody has modelled: content/Shaders/facade.glsl.
class Site : public Model {
public:
    enum Kind { Windows = 1, Glass = 2, Plain = 3 };
    static Color Paint(std::string_view color, Kind kind = Plain, float shade = 1);

    void Face(std::span<const Vec3> points, Color tint, std::span<const Vec2> uvs = {});         // going round anticlockwise, seen from outside
    void Face(std::initializer_list<Vec3> points, Color tint, std::initializer_list<Vec2> uvs = {}) {
        Face(std::span(points.begin(), points.size()), tint, std::span(uvs.begin(), uvs.size()));
    }
    void Wall(Vec2 a, Vec2 b, float low, float high, Color tint, float start = 0);               // who goes from a to b has the outside at the right
    void House(std::span<const Vec2> corners, float low, float high, Color tint, Color roof);    // corners anticlockwise from above
    void Block(Vec2 p, Vec2 way, float wide, float deep, float low, float high, Color tint, Color roof);
    void Pole(Vec2 p, float low, float high, float radius, Color tint, float top = -1, int segments = 8);
    void Beam(Vec3 a, Vec3 b, float wide, float high, Color tint);
    // A roof that follows (metres towards the airplanes, height) points, between two places along a front.
    void Shell(Vec2 origin, Vec2 along, Vec2 out, std::span<const Vec2> profile, float from, float to, Color tint, Color under, float thick = 0.9f);

    void Terminal(const AirfieldPlan& plan);
    void Cars(const AirfieldPlan& plan);
    void Tower(Vec2 p, float high);
    void Hangar(Vec2 p, Vec2 way, float wide, float deep, float high, std::string_view tint);    // way: along its doors, which look to its right
    void Mast(Vec2 p, float high);
};

}  // namespace game
