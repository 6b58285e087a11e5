#include "flight/traffic/cross_steps.h"

#include "flight/traffic/cross_path.h"
#include "flight/ground/road_signs.h"
#include "flight/ground/taxiway_manager.h"

namespace game {

static Ref<CrossPathManager> Crossings() {
    return TaxiwayManager::instance ? TaxiwayManager::instance->crossPathManager() : Ref<CrossPathManager>();
}

LevelStep_TriggerCrossPath::LevelStep_TriggerCrossPath(Message message, std::string control, std::string verb)
    : LevelStep(std::move(message), std::move(control), std::move(verb)) {
    if (auto crossings = Crossings()) crossings->OnAircraftStart.Add(this, &LevelStep_TriggerCrossPath::TriggeredCrossPath);
}
void LevelStep_TriggerCrossPath::TriggeredCrossPath(CrossPathAINav&) {
    m_aircraftTriggered = true;
    if (auto crossings = Crossings()) crossings->OnAircraftStart.Remove(this, &LevelStep_TriggerCrossPath::TriggeredCrossPath);
}

bool SomebodyCrosses() {
    const auto crossings = Crossings();
    return crossings && std::ranges::any_of(crossings->m_crossPath, [](auto& airplane) { return airplane && airplane->IsInWay(); });
}

void LevelStep_ShowCrossSigns::Init() {
    LevelStep::Init();
    auto signs = RoadSigns::instance;
    if (!signs) return;
    const Node& plane = *Plane().node;
    const Vec3 ahead = plane.Position() + 100.f * plane.Forward() - Vec3(0, Plane().HeightFromTerrainAtStart, 0),
               side = 20.f * plane.Right();
    signs->Place(ahead - side, ahead + side, plane.Forward());
    signs->SignalFade(1);
}
void LevelStep_HideCrossSigns::Init() {
    LevelStep::Init();
    if (auto signs = RoadSigns::instance) signs->SignalFade(0);
}

}  // namespace game
