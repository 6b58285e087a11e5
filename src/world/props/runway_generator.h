#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

namespace game {

// An airport described in metres around its middle, for scenes that build one of their own.
struct World_runway {
    std::string Name, HEIdent, LEIdent;                // idents of its high and its low end
    float Lenght = 0, Heading = 0;                     // metres; degrees
    Vec3 Offset{0};                                    // its middle
    bool Platform = false;
    std::string Type = "1";
    FIELDS(Name, HEIdent, LEIdent, Lenght, Heading, Offset, Platform, Type)
};
struct World_building {
    std::string Name;
    Vec3 Offset{0};
    float Heading = 0;
    FIELDS(Name, Offset, Heading)
};
struct World_airport {
    int id = 0;
    std::string Ident, Name;
    float Latitude = 0, Longitude = 0;
    std::string Continent, Country, City, BaseType = "0";
    float Heading = 0;
    Vec3 Offset{0};
    std::vector<World_runway> Runways;
    std::vector<World_building> Buildings;
    FIELDS(id, Ident, Name, Latitude, Longitude, Continent, Country, City, BaseType, Heading, Offset, Runways, Buildings)
};
struct World_element {
    std::string Id, ResourceName, Description;
    float Latitude = 0, Longitude = 0, heading = 0;
    FIELDS(Id, ResourceName, Description, Latitude, Longitude, heading)
};

// Strips of asphalt over the middle half of each runway, all in one mesh. What is built later is added.
class RunwayGenerator : public Component {
public:
    struct RunwayLine {
        Vec3 linePoint, lineVect;                      // where it begins; from there to its end
        float runwayWidth;
        RunwayLine(Vec3 point, Vec3 vect, float width) : linePoint(point), lineVect(vect), runwayWidth(width) {}
    };
    std::vector<RunwayLine> lines;
    std::vector<Ref<MeshRenderer>> RunwaysMeshes;      // show the result
    std::vector<Vec3> vertices;
    std::vector<Vec2> uv;
    std::vector<int> triangles;
    FIELDS(RunwaysMeshes)

    void BuildRunway(const std::vector<World_runway>& runways);
    std::shared_ptr<Mesh> BuildMesh() const;
private:
    void AddRunwayLine(Vec3 start, Vec3 direction, float runwayLenght, float runwayWidth);
};

}  // namespace game
