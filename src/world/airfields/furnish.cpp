#include "app/master.h"
#include "world/airfields/airfield.h"
#include "world/scenery/mesh_builders.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

// The things that its group "Templates" names, and the lamps along the edges of its runways.
void Airfield::Furnish(Node& airport, float spacing, float nearest) {
    if (auto group = Master::FindGO(&airport, "Templates")) {
        for (Node* place : group->Children()) {
            auto thing = FindTemplate("rworld/templates/" + place->name);
            if (!thing) { LogWarning(Format("{0} wants rworld/templates/{1}, which is not there", airport.name, place->name)); continue; }
            Node& made = Instantiate(*thing, group->Parent());
            made.SetPosition(place->Position());
            made.SetRotation(place->Rotation());
        }
        group->Destroy();
    }
    std::vector<KavrinHaloGenerator::KavrinHaloDef> lamps;
    for (Node* over : airport.Children()) {
        auto box = over->name == "over_runway" ? over->Get<BoxCollider>() : Ref<BoxCollider>();
        if (!box) continue;
        const Vec3 middle = over->LocalPosition() + Vec3(0, 1, 0), along = over->LocalRotation() * Vec3(0, 0, 1),
                   side = over->LocalRotation() * Vec3(1, 0, 0);
        const float half = float(int(box->Size().x) / 2);
        for (float far = box->Size().z / 1.01f * 0.5f - spacing; far >= nearest; far -= spacing)
            for (float a : {far, -far}) for (float b : {half, -half}) lamps.push_back({middle + along * a + side * b, 1, {}});
    }
    auto world = RW_WorldManager::instance;
    Node& halos = KavrinHaloGenerator().CreateHaloSceneObject(lamps, world ? world->HaloMaterial : nullptr);
    halos.name = "Runway_Light";
    auto ground = airport.Find("Ground_Asphalt");
    halos.SetParent(&airport);
    if (ground) halos.SetParent(ground.Get(), Node::KeepWorld);
}

}  // namespace game
