#include "aircraft/collisione.h"
#include "aircraft/aircraft.h"
#include "app/master.h"
#include "world/navigation/rw_ils.h"

namespace game {

COMPONENT(Collisione)
COMPONENT(Gate)

static bool IsZone(const Collider& c) { return c.node->name.find("over_") != std::string::npos; }
static void SetBusy(const Collider& zone, bool busy) {
    if (zone.node->name == "over_runway") for (auto& end : zone.node->GetAllBelow<RW_ILS>()) end->IsRunwayBusy = busy;
}

bool Collisione::Counts(const Collider& other) const {
    const Node& o = *other.node;
    return o.tag != "Trajectory" && o.tag != "Radar" && IgnoreColliders.find(o.name) == std::string::npos && Aircraft::Active &&
           !Aircraft::Active->IsWreck();
}
void Collisione::OnTriggerEnter(Collider& other) {
    if (!Counts(other)) return;
    if (!IsZone(other)) return CollisionEvent(other);
    SetBusy(other, true);
    if (Aircraft::Active->AircraftOverList.try_emplace(other.node->Id(), &other).second) ChooseZone();
}
void Collisione::OnTriggerExit(Collider& other) {
    if (Master::GameState != eGameState::PLAYING || !Counts(other) || !IsZone(other)) return;
    SetBusy(other, false);
    if (Aircraft::Active->AircraftOverList.erase(other.node->Id())) ChooseZone();
}
void Collisione::ChooseZone() {
    Ref<Collider>& over = Aircraft::Active->AircraftOver;
    over = nullptr;
    for (auto& [id, zone] : Aircraft::Active->AircraftOverList) {
        if (!zone) continue;
        if (zone->node->name == "over_runway") over = zone;
        else if (zone->node->name == "over_street" && (!over || over->node->name != "over_runway")) over = zone;
    }
}

void Gate::OnTriggerEnter(Collider& other) {
    if (Master::GameState != eGameState::PLAYING || Master::Paused() || other.node->name != "FuseCollider") return;
    if (other.node->Parent() && other.node->Parent()->Get<Aircraft>()) Passed(*node);
}

}  // namespace game
