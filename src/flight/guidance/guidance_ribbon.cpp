#include "flight/guidance/guidance_ribbon.h"

#include "app/master.h"
#include "flight/levels/level.h"
#include "flight/steps/text_message_entity.h"

namespace game {

COMPONENT(GuidanceRibbon)

void GuidanceRibbon::OnCreate() {
    _renderer = node->Get<MeshRenderer>();
    if (_renderer) _renderer->visible = false;
}

void GuidanceRibbon::Start(std::vector<Vec3> points, int firstIndex) {
    indexOffset = firstIndex, nextPoint = -1;          // that of the way before means nothing here
    Build(std::move(points));
    Rebuild();
    IsActive = true;
    CancelCall(&GuidanceRibbon::Look);
    Every(0, 1, &GuidanceRibbon::Look);
}
void GuidanceRibbon::Rebuild() {
    taxiwayMesh = CurvedRoll::GetMesh(way.curvedPoints, m_pathWidth);
    if (_renderer) _renderer->mesh = taxiwayMesh;
}
void GuidanceRibbon::Hide() {
    IsActive = false;
    way.Clear();
    taxiwayMesh = nullptr;
    CancelCall(&GuidanceRibbon::Look);
    if (_renderer) _renderer->visible = false, _renderer->mesh = nullptr;
    Hidden();
}
void GuidanceRibbon::Look() {
    if (IsActive && Master::GameState == eGameState::PLAYING && !Master::Replay && Level::ActiveLevel) Check();
}
void GuidanceRibbon::Show(bool on, bool onWay) {
    if (!_renderer) return;
    _renderer->visible = on && (!Master::SimulationMode || (!onWay && alertLevel > 0));
    for (auto& material : _renderer->OwnMaterials()) if (material) material->SetColor("_Color", onWay ? ColorOK : ColorKO);
}

bool GuidanceRibbon::StayedAway(const float (&seconds)[4]) {
    ++alertLevelTime;
    if (alertLevel >= 4 || float(alertLevelTime) <= seconds[alertLevel]) return false;
    ++alertLevel;
    return true;
}
void GuidanceRibbon::ShowAlert(const char* key) {
    if (alertLevelShowed >= alertLevel) return;
    alertLevelShowed = alertLevel;
    if (alertLevel > 3) return;
    using Urgency = TextMessageEntity::MessageUrgency;
    TextMessageEntity::CreateLocalized(key + std::to_string(alertLevel), {.character = TextMessageEntity::Character::CoPilot,
                                       .urgency = alertLevel == 3 ? Urgency::Priority : Urgency::Moderate, .duration = 6})->Show();
}

}  // namespace game
