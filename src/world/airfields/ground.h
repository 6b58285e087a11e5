#pragma once
#include "world/airfields/plan.h"

namespace game {

// What lies flat at an airport: grass, ways, runways and their paint. Higher materials cover lower ones.
class AirfieldGround {
public:
    static constexpr std::initializer_list<const char*> Materials{
        "Grass", "Under", "Concrete", "Asphalt", "RunwayConcrete", "RunwayAsphalt", "Marks"};
    // The apron, in metres from the terminal's front, and beyond its ends.
    static constexpr float ApronBegins = -14, ApronEnds = AirfieldPlan::Lane + 32, ApronBeside = 75;

    explicit AirfieldGround(const AirfieldPlan& plan);
    Model model;                                       // with "Lines" as well: paint that is too thin to be seen from afar

    struct Meadow {                                    // along a line, so wide to each side
        Vec2 a, b;
        float half;
        float Edge() const { return half > 100 ? 420 : half > 60 ? 140 : 45; }           // metres around it in which it frays out
    };
    static std::vector<Meadow> Meadows(const AirfieldPlan& plan);
    struct Cover { Vec2 a, b; float wide; };
    std::vector<Cover> covers;                         // lines along which grass hides the land

private:
    struct Paint { Color tint; float margin = 3; };    // it stops where a runway begins
    float Dry(Vec2 p) const;
    void Grass(const std::vector<Meadow>& meadows);
    void NarrowMeadow(const Meadow& m);
    static constexpr float kSquare = 200;              // metres
    using Squares = std::map<std::pair<int, int>, float>;                // how much grass grows at their corners: 0 to 1
    Vec2 SquareAt(int x, int y) const;                 // its corner
    void WideMeadow(const Meadow& m, Squares& grown) const;
    void WonLand(Squares& grown) const;
    void ShowSquares(const Squares& grown);
    void Apron(float wide);
    void Area(const char* material, Vec2 a, Vec2 b, Vec2 d, Color tint, float step);
    void Strip(const char* material, Vec2 a, Vec2 b, float wide, Color tint = {}, float step = 250);
    void Block(Vec2 p, Vec2 way, float wide, float lengthwise, Color tint);
    void Disc(const char* material, Vec2 p, float radius, Color tint);
    void Fan(Vec2 middle, std::span<const Vec2> points);
    void Line(Vec2 a, Vec2 b, float wide, Paint paint);
    void Path(std::span<const Vec2> points, float wide, Paint paint);
    void Corner(int point);
    float Curves(int point, Vec2 way) const;
    void Runway(const AirfieldPlan::Runway& r);
    void Stand(Vec2 p, int number);
    void Text(std::string_view words, Vec2 p, Vec2 way, float high, Color tint);
    const AirfieldPlan& m_plan;
};

// Strokes of letters and numbers in a box of 1 x 1, wide enough for painters.
const std::vector<std::vector<Vec2>>& Letter(char letter);

}  // namespace game
