#pragma once
#include "world/airfields/lamps.h"
#include "world/airfields/plan.h"

namespace game {

// Ground on which nothing grows: along lines on a plan, so many metres wide.
class Clearing : public Component {
public:
    struct Strip { Vec2 a, b; float wide; };
    static std::vector<Strip> All();                                     // of the scene, as it stands now
    static int Came() { return came_; }                                  // how many there were so far
    std::vector<Vec4> lines;                                             // from x, z to x, z
    std::vector<float> widths;
    FIELDS(lines, widths)
private:
    void OnEnable() override { all_.push_back(this), ++came_; }
    void OnDisable() override { std::erase(all_, this); }
    static inline std::vector<Clearing*> all_;
    static inline int came_ = 0;
};

// The top of an airport's tower, from which one sees everything.
class ControlTower : public Component {
public:
    static ControlTower* Nearest(Vec3 to, float metres);                 // of the scene; null: none is so near
    Vec3 Gallery(Vec3 towards) const;                                    // where one stands around its top to see that past the roof
private:
    void OnEnable() override { all_.push_back(this); }
    void OnDisable() override { std::erase(all_, this); }
    static inline std::vector<ControlTower*> all_;
};

// Lets the windsocks of an airport show the wind of the moment.
class Windsocks : public Component {
    void OnUpdate() override;
    Vec2 m_wind{0};                                    // m/s, to the east and north; it turns and grows slowly
    std::shared_ptr<Material> m_cloth;
};

// An airport with all that stands on it, made by rule. Building it is work for another thread; standing it up is quick.
class Airfield {
public:
    Airfield(const Airfields::Airport& airport, const AirfieldPlan::ToPlan& place);
    static std::shared_ptr<const Airfield> Build(const Airfields::Airport& airport, const AirfieldPlan::ToPlan& place) {
        return std::make_shared<Airfield>(airport, place);
    }

    // The airport's node, with all of it below: "Ground_Asphalt" with the group "Templates", which names what else stands where, a box
    // "over_runway" on each runway with its RW_ILS markers, and "Buildings". Nothing runs before the node is active.
    // `movingBridges`: the gates in full detail come with the taxi network, with bridges that reach out, and airplanes that come and go.
    Node& Stand(Node& parent, bool movingBridges = false) const;
    // The same, `beside` a flight: a little in each frame. Null if the parent went meanwhile. Keep the airfield until it has ended.
    // What is solid sleeps then: it is of no use to who is far away. WakeSolids() comes later, and for who flies away TakeSolids().
    Task<Ref<Node>> StandUp(Ref<Node> parent, bool movingBridges, bool beside) const;
    static Task<> WakeSolids(Ref<Node> airport);
    static Task<> TakeSolids(Ref<Node> airport);
    // The same ground seen from above in the colours of a map, flat, in metres from the plan's middle.
    Node& Chart(Node& parent) const;
    std::vector<std::shared_ptr<Asset>> Meshes() const;                  // for Resources::Prepare
    // Instantiates what "Templates" names, and puts lamps along the runways, so many metres apart and none nearer to the middle than that.
    static void Furnish(Node& airport, float spacing, float nearest);

    const AirfieldPlan plan;
    const float elevation;                                               // metres
private:
    struct Part { std::string name; std::shared_ptr<Mesh> mesh; std::vector<std::string> materials; };
    struct Thing { const char* name; Vec2 at, way; float high = 0; };
    struct Construction;                               // while it stands up
    void AddThings();
    Part m_ground, m_buildings;
    std::vector<AirfieldPiece> m_pieces;               // lights, signs, thin lines, cars
    AirfieldLamps::Pool m_pool;
    std::vector<Thing> m_things;
    std::vector<Clearing::Strip> m_clear;
};

}  // namespace game
