/*
 * Turns a plan into named gates and, for either end of a runway, one tree of segments for takeoff
 * and one for landing, then writes them as a JSON template. The constructor names the gates first,
 * because the trees refer to them. Template builds such a network and puts holding points,
 * crossings and moving bridges beside it. The parts refer to one another by name or by paths that
 * start with '@', so names have to agree on both sides.
 */
#include "world/airfields/taxi_network.h"

#include <set>

namespace game {

static constexpr float kGate = 18;                     // metres from the terminal's wall to the first door of an airplane

TaxiNetwork::TaxiNetwork(const AirfieldPlan& plan, float elevation) {
    // Rounds to a tenth of a metre, 12.34 to 12.3; the plan's y becomes z.
    auto at = [&](Vec2 p) { return Vec3(std::round(p.x * 10) / 10, elevation, std::round(p.y * 10) / 10); };
    const Quat inwards = FromEuler({0, Heading(-plan.out), 0});
    std::map<int, std::string> names;                  // of the points that are gates
    for (size_t i = 0; i < plan.stands.size(); ++i) {
        const std::string name = Format("Gate{0}", i + 1);
        names[plan.Nearest(plan.stands[i] + plan.out * AirfieldPlan::Parked)] = name;
        // Pushed in the order of the stands and before the two null gates, so TaxiGates[i] belongs
        // to stand i. Template relies on that.
        TaxiGates.push_back({name, IsDetailed(i) ? GateHD : Gate, at(plan.stands[i] + plan.out * kGate), inwards});
    }
    // The kind also picks the lane point, 0 for NullLanding and 1 for NullTakeoff, so the two must
    // stay neighbours in the enum.
    for (auto [name, kind] : {std::pair("NullLanding", NullLanding), {"NullTakeoff", NullTakeoff}})
        TaxiGates.push_back({name, kind, at(plan.lane[kind - NullLanding]), inwards});

    auto tree = [&](std::string id, bool landing, Vec2 lane, int root, const std::vector<int>& ends) {
        // For each point the next one on its way to the root, negative where the way stops.
        const auto before = plan.Ways(root, landing ? AirfieldPlan::In : AirfieldPlan::Out, lane);
        std::set<std::pair<int, int>> segments;
        // The ends go in at once, since follow adds only the points after the one it starts from.
        // Sets keep a stretch that several ways share from being listed twice.
        std::set<int> used(ends.begin(), ends.end());
        auto follow = [&](int i) {
            for (; before[size_t(i)] >= 0; i = before[size_t(i)]) segments.insert({i, before[size_t(i)]}), used.insert(before[size_t(i)]);
        };
        for (int end : ends) follow(end);
        for (auto& gate : names) follow(gate.first);
        // Segments and points get their names here alike, so they match: "Gate3" for a gate, "P12"
        // for another point.
        auto name = [&](int i) { auto gate = names.find(i); return gate == names.end() ? Format("P{0}", i) : gate->second; };
        Way way{std::move(id), landing, {}, {}};
        // A segment runs from a point to the next one towards the root, in landing trees as well.
        for (auto [a, b] : segments) way.TaxiSegments.push_back({name(a), name(b)});
        for (int i : used) {
            if (names.contains(i)) continue;
            const bool isEnd = std::ranges::count(ends, i);
            Vec2 place = plan.points[size_t(i)];
            // Only the place moves to the nearest hold, if that is less than 120 m off; the name
            // stays that of the plan's point, so the segments still lead there. Without holds
            // min_element gives end, which is tested before it is used.
            if (isEnd && !landing)                     // there one waits for leave to go onto the runway
                if (auto hold = std::ranges::min_element(plan.holds, {}, [&](auto& hold) { return glm::distance(hold.at, place); });
                    hold != plan.holds.end() && glm::distance(hold->at, place) < 120)
                    place = hold->at;
            way.TaxiPoints.push_back({name(i), isEnd ? (landing ? Landing : Takeoff) : Normal, at(place)});
        }
        Taxiways.push_back(std::move(way));
    };
    for (auto& runway : plan.runways) {
        for (auto& end : runway.ways) {
            const int entry = plan.Nearest(end.from + end.way * 15.0f);
            // All drive one way along the apron: against the way in which they land, so that those who come and those who go don't meet
            // behind it either.
            const bool towards1 = glm::dot(end.way, plan.along) < 0;
            const Vec2 flow = towards1 ? plan.along : -plan.along;
            tree("Takeoff " + end.ident, false, flow, entry, {entry});
            // Points less than 10 m from the runway and past 40 percent of its length: with 3000
            // m, more than 1200 m from where the landing begins. If there are none, the tree has
            // gates but no Landing point.
            std::vector<int> exits;                    // not before an airplane can have slowed down
            for (size_t i = 0; i < plan.points.size(); ++i)
                if (FarFrom(plan.points[i], runway.a, runway.b) < 10 && glm::dot(plan.points[i] - end.from, end.way) > runway.length * 0.4f)
                    exits.push_back(int(i));
            tree("Landing " + end.ident, true, -flow, plan.Nearest(plan.lane[towards1 ? 0 : 1]), exits);
        }
    }
    // Runways are found by a part of the name, so "27" has to come before "27L".
    std::ranges::stable_sort(Taxiways, {}, [](const Way& way) { return way.ID.size(); });
}

namespace {
// Children are kept as Json, not as Things, so a node has to be complete before it goes into its
// parent.
struct Thing {
    std::string name;
    Vec3 position{0}, rotation{0};
    std::vector<Json> components;
    std::vector<Json> children;
    std::string tag;
    FIELDS(name, position, rotation, components, children, tag)
};
template<class T> Json Typed(const char* type, const T& fields) {
    // Puts the type in front of the fields: {"a":1} with type T becomes {"type":"T","a":1}. An
    // empty {} is 2 characters long and gets no comma.
    const std::string text = ToJson(fields);
    return Json::Of(std::string("{\"type\":\"") + type + '"' + (text.size() > 2 ? "," : "") + text.substr(1));
}
struct Nothing { bool enabled = true; FIELDS(enabled) };
struct Trigger { bool isTrigger = true; Vec3 size{1}, center{0}; FIELDS(isTrigger, size, center) };
struct Bridge {                                        // its parts, as content/Airports/things.py names them
    std::string m_taxiwayPointID;
    std::vector<std::string> m_armParts;
    std::string m_door, m_wheel, m_wheelSupport, m_doorNull, m_wheelSupportNull, m_wheelNull, m_movingArm;
    FIELDS(m_taxiwayPointID, m_armParts, m_door, m_wheel, m_wheelSupport, m_doorNull, m_wheelSupportNull, m_wheelNull, m_movingArm)

    explicit Bridge(const std::string& gate = {}) : m_taxiwayPointID(gate) {
        // For Gate2 the door is "@Gate2/Cab" and the sliding part "@Gate2/Rotunda/Turn/Arm/Slide".
        // The bridge's node must therefore carry the gate's ID as its name, as Template gives it.
        const std::string root = '@' + gate + '/', turn = root + "Rotunda/Turn", arm = turn + "/Arm", slide = arm + "/Slide";
        m_armParts = {turn, arm, slide + "/End"};
        m_door = root + "Cab";
        m_wheel = root + "Wheel";
        m_wheelSupport = root + "Leg";
        m_doorNull = slide + "/End/DoorNull";
        m_wheelSupportNull = slide + "/LegNull";
        m_wheelNull = slide + "/WheelNull";
        m_movingArm = slide;
    }
};
struct Route { std::vector<Vec3> m_positions; FIELDS(m_positions) };
struct Crosser { std::string m_crossPath; FIELDS(m_crossPath) };
struct Crossers { std::string m_CrossPathAircraftRootObj; FIELDS(m_CrossPathAircraftRootObj) };
}  // namespace

std::string TaxiNetwork::Template(const AirfieldPlan& plan, float elevation) {
    const TaxiNetwork network(plan, elevation);
    Thing root{.name = "Terrain01"};
    root.components.push_back(Typed("TaxiwayManager", network));
    // The FIELDS of the network leave out Taxiways, so they follow as components of their own, in
    // the sorted order that the search by name needs.
    for (auto& way : network.Taxiways) root.components.push_back(Typed("Taxiway", way));

    for (auto& hold : plan.holds) {                    // its z axis lies across the way, its x axis towards who comes
        Thing box{"Hold", At(hold.at, elevation), {0, Heading(-hold.way) - 90, 0}, {}, {}};
        box.components = {Typed("BoxCollider", Trigger{true, {90, 30, 70}, {0, 10, 0}}), Typed("TakeOffProcedure", Nothing{})};
        root.children.emplace_back(box);
    }
    Thing all{.name = "Crossings"};
    for (auto& crossing : plan.crossings) {
        const std::string name = Format("Crossing{0}", all.children.size() + 1);
        // whoever comes along the taxiway sets it off
        Thing start{name, At(crossing.at, elevation), {0, Heading(crossing.taxiway), 0}, {}, {}};
        // The zone reaches Ahead metres along the taxiway to both sides of the crossing. The path
        // must spell the names "Crossings" and "Route" as the nodes below have them.
        start.components = {Typed("BoxCollider", Trigger{true, {60, 30, 2 * AirfieldPlan::CrossWay::Ahead}, {0, 10, 0}}),
            Typed("CrossPathAINav", Crosser{"@Crossings/" + name + "/Route"})};
        start.tag = "Radar";                           // nothing that one could run into
        Thing route{.name = "Route"};
        Route way;
        // The middle point lies 40 m past the crossing, towards the far end.
        for (Vec2 p : {crossing.from, crossing.at + glm::normalize(crossing.to - crossing.from) * 40.0f, crossing.to})
            way.m_positions.push_back(At(p, elevation));
        route.components.push_back(Typed("CrossPath", way));
        start.children.emplace_back(route);
        all.children.emplace_back(start);
    }
    root.components.push_back(Typed("CrossPathManager", Crossers{"@Crossings"}));
    // Only after the loop, when all crossings are in it.
    root.children.emplace_back(all);
    for (size_t i = 0; i < plan.stands.size(); ++i) {
        // Stands 1, 2, 4 and 5 get a moving bridge, named Gate2, Gate3, Gate5 and Gate6;
        // StandThings leaves out the still ones by the same rule.
        if (!IsDetailed(i)) continue;
        root.children.push_back(Json::Of(Format(
            "{{\"template\":\"rworld/templates/JetBridgeArm\",\"name\":\"{0}\",\"position\":{1},\"rotation\":{2},\"components\":[{3}]}}",
            network.TaxiGates[i].ID, ToJson(At(plan.stands[i], elevation)), ToJson(Vec3(0, Heading(plan.out), 0)),
            Typed("AirportArmIk", Bridge{network.TaxiGates[i].ID}).Text())));
    }
    return ToJson(root);
}

}  // namespace game
