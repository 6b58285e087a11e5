/*
 * Turns an Airfield whose meshes, lists and plan are ready into nodes below one root, at one go or
 * spread over frames with time to spare. StandUp makes the root and runs the steps of Construction
 * in turn; they share its refs and ask GoesOn as they loop, and once the root is gone the work
 * ends. The root is handed back inactive, so the caller has to switch it on. With beside set, the
 * boxes of walls and pavement are inactive too until WakeSolids; TakeSolids destroys them.
 */
#include "world/airfields/airfield.h"

#include "app/quality.h"
#include "engine/core/spare_time.h"
#include "engine/draw/sky.h"
#include "world/airfields/ground.h"
#include "world/airfields/taxi_network.h"
#include "world/ground.h"
#include "world/navigation/rw_ils.h"
#include "world/scenery/cloud_deck.h"
#include "world/scenery/halo.h"
#include "world/scenery/lights.h"

// Standing an airfield up: nodes of what was built beside the game.

namespace game {

static MeshRenderer& Draw(
    Node& node, const std::shared_ptr<Mesh>& mesh, const std::vector<std::string>& materials, const char* look = "Airport") {
    auto& renderer = node.Add<MeshRenderer>();
    renderer.mesh = mesh;
    // A name with a slash in it brings its own folder and look is left out: "Light" becomes
    // Materials/Airport/Light, but "Chart/Light" becomes Materials/Chart/Light.
    for (auto& name : materials)
        renderer.materials.push_back(
            Resources::Load<Material>("Materials/" + (name.find('/') == std::string::npos ? std::string(look) + '/' : "") + name));
    return renderer;
}

// Shares its two meshes with StandUp but asks for materials of the look "Chart", and adds no
// colliders, lamps or things.
Node& Airfield::Chart(Node& parent) const {
    Node& chart = Node::Make("Chart", &parent);
    Draw(Node::Make("Ground", &chart), m_ground.mesh, m_ground.materials, "Chart");
    Draw(Node::Make("Buildings", &chart), m_buildings.mesh, m_buildings.materials, "Chart");
    return chart;
}

// What is set up, step by step. A step may take many frames, and somebody may take the airport away again meanwhile.
struct Airfield::Construction {
    // The steps keep references into the Airfield across frames, so it has to outlive the task.
    const Airfield& field;
    const AirfieldPlan& plan = field.plan;
    bool movingBridges, beside;
    Ref<Node> root, flat;

    // Waits for spare time. False: the airport is gone.
    Task<bool> GoesOn() {
        while (beside && !SpareTime::Left()) co_await NextFrame();
        // Tested after the wait, because the root may be destroyed during it. A step that gets
        // false has to return without touching its nodes, which hung below that root.
        co_return bool(root);
    }

    // A step that gives up returns just like one that is done; StandUp tells them apart by looking
    // at root afterwards.
    Task<> StandGround();
    Task<> StandThings();
    Task<> StandBuildings();
    Task<> PaveTaxiways();
    Task<> PaveRunways();
    void Solid(const char* name, int layer, Vec2 from, Vec2 to, float wide, float beyond = 0);
    void Street(Vec2 from, Vec2 to, float wide, float beyond = 0) { Solid("street", Layer::Asphalt, from, to, wide, beyond); }
    void MarkRunway(size_t index);
};

// With beside false GoesOn waits for no frame, so the steps run straight through, and the boxes
// are not switched off one by one.
Node& Airfield::Stand(Node& parent, bool movingBridges) const { return **StandUp(&parent, movingBridges, false).Result(); }

Task<Ref<Node>> Airfield::StandUp(Ref<Node> parent, bool movingBridges, bool beside) const {
    Node& root = Node::Make(plan.ident, parent.Get());
    // Off while the steps run, so that nothing half built shows during the frames this may take.
    root.SetActive(false);
    // The root carries the elevation; heights below it count from the level of the field.
    root.SetLocalPosition({0, elevation, 0});

    using Step = Construction;
    // Solids finds this group and "Buildings" by their names, so a new name has to be changed
    // there as well.
    Node& flat = Node::Make("Ground_Asphalt", &root);
    Construction site{.field = *this, .movingBridges = movingBridges, .beside = beside, .root = &root, .flat = &flat};
    for (auto step : {&Step::StandGround, &Step::StandThings, &Step::StandBuildings, &Step::PaveTaxiways, &Step::PaveRunways}) {
        co_await (site.*step)();
        if (!site.root) co_return nullptr;
    }

    auto& clear = root.Add<Clearing>();
    // A width belongs to the line at the same index, so both are pushed together.
    for (auto& c : m_clear) clear.lines.push_back({c.a.x, c.a.y, c.b.x, c.b.y}), clear.widths.push_back(c.wide);
    co_return &root;
}

Task<> Airfield::Construction::StandGround() {
    Node& ground = Node::Make("Ground", flat.Get());
    Draw(ground, field.m_ground.mesh, field.m_ground.materials).castsShadow = false;
    if (QualityController::Current().wetDecals) {
        auto& mirror = ground.Add<Mirror>();           // lamps and buildings in the puddles, but not the land
        mirror.layers = ~(1u << Layer::Land | 1u << CloudDeck::Layer);
        mirror.onlyWhenWet = true;
    }

    for (auto& piece : field.m_pieces) {
        if (!co_await GoesOn()) co_return;
        Node& place = Node::Make(piece.name, flat.Get());
        auto& shown = Draw(place, piece.mesh, {piece.material});
        if (piece.onlyAtNight) place.Add<Halo>(), place.Add<LightsGroup>();
        shown.castsShadow = false;
        shown.reach = piece.reach;
        shown.thins = 900;
        shown.faces = At(piece.faces);

        // Puddles show what shines; a runway's lamps are let into it, and their picture would lie below them.
        if (piece.material != std::string_view("Light") || piece.faces != Vec2(0)) shown.side = MeshRenderer::NotInMirrors;
    }
}

Task<> Airfield::Construction::StandThings() {
    Node& things = Node::Make("Templates", flat.Get());
    size_t bridges = 0;
    for (auto& thing : field.m_things) {
        if (!co_await GoesOn()) co_return;
        const std::string_view name = thing.name;
        // The moving bridges come from TaxiNetwork::Template, for the stands that IsDetailed
        // picks, so their still copies are left out here. The counter goes up at a JetBridge only:
        // numbers 1, 2, 4 and 5 are skipped, 0 and 3 stay. This fits only while m_things lists its
        // bridges in the order of plan.stands.
        if (movingBridges && (name.starts_with("Parked") || (name == "JetBridge" && TaxiNetwork::IsDetailed(bridges++)))) continue;
        Node& place = Node::Make(thing.name, &things);
        place.SetLocalPosition(At(thing.at, thing.high));
        place.SetLocalEuler({0, Heading(thing.way), 0});
    }
}

Task<> Airfield::Construction::StandBuildings() {
    Node& buildings = Node::Make("Buildings", root.Get());
    Draw(buildings, field.m_buildings.mesh, field.m_buildings.materials);
    for (auto& b : plan.buildings) {                   // who touches one has crashed, and no camera looks out of it
        if (!co_await GoesOn()) co_return;
        Node& box = Node::Make("walls", &buildings);
        box.SetActive(!beside);
        box.layer = Layer::Building;
        box.SetLocalPosition(At(b.at));
        // Less 90 degrees, the box has its x axis along b.way, so wide is measured along the way
        // and deep across it.
        box.SetLocalEuler({0, Heading(b.way) - 90, 0});
        if (b.kind != AirfieldPlan::Building::Tower) {
            // Of a road only the top metre is solid, so that one can pass below: with high 6 the
            // box reaches from 5 to 6. Other kinds stand on the ground.
            const float low = b.kind == AirfieldPlan::Building::Road ? b.high - 1 : 0;
            box.Add<BoxCollider>().Set({0, (low + b.high) / 2, 0}, {b.wide, b.high - low, b.deep});
            continue;
        }
        // A tower is three boxes: a base 9 m high over the whole plot, a shaft 8 m square, and a
        // head 14 m square from 6 m below b.high to 1 m above it. With high 60 the head reaches
        // from 54 to 61.
        box.Add<BoxCollider>().Set({0, 4.5f, 0}, {b.wide, 9, b.deep});
        box.Add<BoxCollider>().Set({0, b.high / 2, 0}, {8, b.high, 8});
        box.Add<BoxCollider>().Set({0, b.high - 2.5f, 0}, {14, 7, 14});
    }

    // The root needs no new check here, since nothing has waited after the last one.
    root->Add<Windsocks>();
    Node& tower = Node::Make("Tower", root.Get());
    tower.SetLocalPosition(At(plan.tower, plan.towerHeight - 2));
    tower.Add<ControlTower>();

    Node& lamps = Node::Make("Lamps", root.Get());
    lamps.SetLocalPosition(At(field.m_pool.middle));
    auto& light = lamps.Add<LampLight>();
    light.picture = field.m_pool.picture;
    light.width = field.m_pool.width;
    light.strength = 0.9f;
}

// ---- What wheels roll on ----------------------------------------------------------------------------------------------------------------

// One plane, thick enough for every wheel. Paved parts lie on the layer that wheels ask for.
void Airfield::Construction::Solid(const char* name, int layer, Vec2 from, Vec2 to, float wide, float beyond) {
    Node& box = Node::Make(name, flat.Get());
    box.SetActive(!beside);
    box.layer = layer;
    box.SetLocalPosition(At((from + to) / 2.0f));
    box.SetLocalEuler({0, Heading(to - from), 0});
    const float under = layer == Layer::Land ? 0.01f : 0;                // what is paved is met first where both lie
    // The box is 4 m thick with its top at 0, or at -0.01 for land. What beyond adds is shared by
    // both ends: 100 m with 52 beyond gives 152, 26 more at either end.
    box.Add<BoxCollider>().Set({0, -2 - under, 0}, {wide, 4, glm::distance(from, to) + beyond});
}

Task<> Airfield::Construction::PaveTaxiways() {
    constexpr float taxi = AirfieldPlan::Taxi, shoulder = AirfieldPlan::Shoulder;
    for (auto& m : AirfieldGround::Meadows(plan)) Solid("grass", Layer::Land, m.a, m.b, m.half * 2);
    for (auto& e : plan.edges) {
        if (!co_await GoesOn()) co_return;
        // Half a taxiway's width more at either end lets streets overlap where they meet at a
        // point, so no gap opens in the joint.
        Street(plan.points[size_t(e.a)], plan.points[size_t(e.b)], taxi + 2 * shoulder, taxi);
    }

    for (size_t i = 0; i < plan.points.size(); ++i) {  // inner wheels cut the corner, and a long nose swings out of it
        if (!co_await GoesOn()) co_return;
        for (auto& bend : plan.Bends(int(i))) {
            // The curve is laid as straight pieces, more of them the further it turns: a turn of
            // 1.5 gives 2 and a turn of 2.3 gives 3. From 2 upwards the wedge is added below.
            const int parts = 1 + int(std::abs(bend.turn));
            for (int k = 0; k < parts; ++k)
                Street(bend.At(float(k) / float(parts)), bend.At(float(k + 1) / float(parts)), taxi + 4 * shoulder, taxi / 2);
            // back, almost: a wedge is paved
            if (parts > 2) Street(plan.points[i], bend.At(0.5f), taxi + 2 * shoulder);
        }
    }
    for (auto& c : plan.crossings) Street(c.from, c.to, taxi, 52);

    // A yard is laid as a street along its way, so its depth goes in as the width of the street.
    for (auto& y : plan.yards) Street(y.at - y.way * (y.wide / 2), y.at + y.way * (y.wide / 2), y.deep);

    // The whole apron, as it is seen.
    constexpr float begins = AirfieldGround::ApronBegins, ends = AirfieldGround::ApronEnds;
    // The apron too is one street, running sideways along the front; its depth from begins to ends
    // is the street's width.
    const Vec2 middle = plan.front + plan.out * ((begins + ends) / 2), aside = plan.along * (plan.half + AirfieldGround::ApronBeside);
    Street(middle - aside, middle + aside, ends - begins);
}

Task<> Airfield::Construction::PaveRunways() {
    for (size_t i = 0; i < plan.runways.size(); ++i) {
        if (!co_await GoesOn()) co_return;
        auto& r = plan.runways[i];
        // Solid for 60 m past both ends and 7.5 m past either edge.
        Solid("runway", Layer::Asphalt, r.a - r.u * 60.0f, r.b + r.u * 60.0f, r.width + 15);
        MarkRunway(i);
    }
}

// A zone over it, with the places at its ends to which one comes down.
void Airfield::Construction::MarkRunway(size_t index) {
    auto& runway = plan.runways[index];
    // Hangs below the root and not below flat, so Solids doesn't find it: the zone works without
    // WakeSolids and outlasts TakeSolids.
    Node& over = Node::Make("over_runway", root.Get());
    over.SetLocalPosition(At(runway.Middle()));
    over.SetLocalEuler({0, Heading(runway.u), 0});
    auto& zone = over.Add<BoxCollider>();
    zone.isTrigger = true;
    // Reaches from 2 m below the runway to 18 m above it, and a little past its ends: 3000 m
    // become 3030.
    zone.Set({0, 8, 0}, {runway.width, 20, runway.length * 1.01f});

    for (int end = 0; end < 2; ++end) {
        auto& way = runway.ways[end];
        Node& marker = Node::Make("ILS_" + way.ident, &over);
        // The first end lies at negative z and looks along the runway, the second opposite and
        // turned round. A displaced threshold moves inwards: with 3000 m and 300 displaced the
        // marker is 1200 m from the middle.
        marker.SetLocalPosition({0, 0, (end ? 1 : -1) * (runway.length / 2 - way.displaced)});
        marker.SetLocalEuler({0, end ? 180.0f : 0.0f, 0});
        auto& ils = marker.Add<RW_ILS>();
        ils.runwayIndex = plan.order[index];
        // Two numbers in a row for each runway: order 3 gives its ends 6 and 7.
        ils.runwayOrder = plan.order[index] * 2 + end;
        ils.runwayIdent = way.ident;
        ils.ILS_ID = Format("{0}_{1}_{2}", plan.ident, ils.runwayIndex, way.ident);
    }
}

// ---- Solid only while somebody is near --------------------------------------------------------------------------------------------------

static std::vector<Ref<Node>> Solids(const Ref<Node>& airport) {
    // Takes the children whose first component is a BoxCollider, so a box must get its collider
    // before anything else. The drawn ground starts with a MeshRenderer and is passed over. Refs
    // are kept because the callers wait between nodes. No airport gives an empty list.
    std::vector<Ref<Node>> solids;
    for (auto* group : {"Ground_Asphalt", "Buildings"})
        if (auto place = airport ? airport->Find(group) : Ref<Node>())
            for (Node* node : place->Children())
                if (node->Components().size() && As<BoxCollider>(node->Components().front())) solids.emplace_back(node);
    return solids;
}
Task<> Airfield::WakeSolids(Ref<Node> airport) {
    for (auto& solid : Solids(airport)) {
        while (!SpareTime::Left()) co_await NextFrame();
        // The node may have gone during the wait, so its ref is asked again.
        if (solid) solid->SetActive(true);
    }
}
// Destroys the boxes rather than switching them off, so WakeSolids can't bring them back
// afterwards. Those of the buildings go first, being last in the list.
Task<> Airfield::TakeSolids(Ref<Node> airport) {
    auto solids = Solids(airport);
    for (; !solids.empty(); solids.pop_back()) {       // from the end of each list
        while (!SpareTime::Left()) co_await NextFrame();
        if (solids.back()) solids.back()->DestroyNow();
    }
}

}  // namespace game
