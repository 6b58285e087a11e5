#include "world/terrain/ground_manager.h"

#include "engine/core/spare_time.h"
#include "engine/draw/renderer.h"
#include "world/terrain/rw_world_manager.h"
#include "world/weather/rw_sky_dome.h"

namespace game {

void GroundManager::OnCreate() {
    Node& land = Node::Make("Land", node);
    m_land = &land.Add<Land>();
}

float GroundManager::North(const RW_Coordinate& at) const {
    const Vec3 way = WorldPositionFromCoords(at.Latitude + 0.05f, at.Longitude) -
        WorldPositionFromCoords(at.Latitude - 0.05f, at.Longitude);
    return std::atan2(way.x, way.z);
}

// Fields and folds stay where they are below the airplane, though the scene's axes may lie otherwise from now on.
void GroundManager::Begin(Land::Frame frame, const RW_Coordinate& around) {
    auto world = RW_WorldManager::instance;
    if (auto shown = world ? world->Manager() : Ref<GroundManager>(); shown && shown->Loaded && shown != this) {
        const Vec3 was = shown->WorldPositionFromCoords(around.Latitude, around.Longitude),
                   is = WorldPositionFromCoords(around.Latitude, around.Longitude);
        const LandPattern& old = LandPattern::current;
        frame.pattern.turn = old.turn + North(around) - shown->North(around);
        frame.pattern.offset = old.At({was.x, was.z}) - frame.pattern.At({is.x, is.z});
    }
    m_land->Begin(std::move(frame));
    m_land->Show(false);
    m_prepared = true;
    m_index = 0;
}

void GroundManager::LoadWorld(Ref<IUpdateProgress> updateProgress) {
    const bool prepared = Prepared();
    node->SetActive(true);
    SetEnabled(true);
    Loaded = false;
    IsLoading = true;
    m_progress = updateProgress;
    if (!m_prepared) Prepare(*RW_WorldManager::instance->CurrentCoord);
    m_prepared = false;
    if (m_progress) m_progress->UpdateProgress(Progress(0));
    if (prepared) while (IsLoading) OnUpdate();
}

void GroundManager::OnUpdate() {
    if (m_prepared && !IsLoading && m_index < Steps && SpareTime::Left()) LoadStep(m_index++);           // while another ground is shown
    if (!IsLoading || Loaded) return;
    if (auto* card = Renderer::Get()) card->CompileNext();               // for what comes into view later
    if (m_index < Steps) LoadStep(m_index++);
    if (m_progress) m_progress->UpdateProgress(Progress(Done()));
    if (m_index < Steps || !m_land->Ready() || !ElementsReady()) return;
    m_land->Show(true);
    Loaded = true;
    IsLoading = false;
    Complete();
    auto progress = std::exchange(m_progress, {});     // it is done with once it was told so
    if (auto world = RW_WorldManager::instance) world->LoadWorldEnded();
    if (auto dome = RW_SkyDome::instance) dome->refreshSkyboxCube();
    [](Ref<GroundManager> self, Ref<IUpdateProgress> progress) -> Task<> {
        co_await Resources::ReleaseUnused();
        while (self && !self->AllStands()) co_await NextFrame();
        for (auto* card = Renderer::Get(); card && card->CompileNext();) co_await NextFrame();
        if (progress) progress->UpdateProgress(1), progress->Completed();
    }(this, progress);
}

float GroundManager::Done() const {
    const float steps = float(m_index) / Steps, elements = ElementsReady();
    return 0.1f * steps + 0.6f * m_land->Done() + 0.2f * elements;       // the rest comes after the land
}

void GroundManager::Finish() {
    m_hurries = true;
    m_land->Finish();
    FinishElements();
    while (IsLoading && m_index < Steps) OnUpdate();
    OnUpdate();
    m_hurries = false;
}

void GroundManager::Unload() {
    m_land->Clear();
    m_prepared = false;
    Loaded = IsLoading = false;
}

}  // namespace game
