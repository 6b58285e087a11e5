#include "cockpit/map/pin_airplane.h"

#include "cockpit/flown.h"
#include "cockpit/map/map_in_game.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(PinAirplane, PinBase)
COMPONENT(MapCustomTargetLine, Graphic)

static float Turn(float degrees) { return std::fmod(std::fmod(degrees, 360.f) + 360, 360.f); }

void PinAirplane::OnUpdate() {
    const auto plane = FlownAircraft();
    const auto state = FlownState();
    const auto map = MapInGame::instance;
    if (!plane || !state || !map || !m_mapPin || !mapManager) return;
    const bool flies = plane->AtterratoIn.empty();
    for (auto& part : {compass, targetLine}) if (part && part->ActiveSelf() != flies) part->SetActive(flies);
    if ((valueUpdate += Time::unscaledDt) > 0.5f) UpdateTexts(), valueUpdate = 0;

    const RW_Coordinate at = map->CurrentCoordFixedForMap();
    m_mapPin->SetCoordinate({at.Longitude, at.Latitude});
    m_mapPin->Angle = state->AircraftEulerAngles.y - (RW_WorldManager::instance ? RW_WorldManager::instance->PoleHeading : 0);
    m_mapPin->Position = mapManager->CalculatePinPosition360(at.Latitude, at.Longitude);
    node->SetLocalPosition(m_mapPin->Position);

    const bool polar = map->mapMove->Polar;
    const float heading = Navigation() ? Navigation()->Heading : 0;
    if (compass) compass->SetLocalEuler({0, 0, polar ? at.Longitude : 0});
    if (targetHeading) {
        const float now = targetHeading->LocalEuler().z, wanted = polar ? m_mapPin->Angle - heading : -heading;
        targetHeading->SetLocalEuler({0, 0, polar ? wanted : now + Clamp01(4 * Time::unscaledDt) * WrapAngle(wanted - now)});
    }
    if (Main) Main->SetLocalEuler({0, 0, polar ? at.Longitude - m_mapPin->Angle : -m_mapPin->Angle});
    if (!mapManager->FirstMoved) mapManager->ZoomImmediate(at);
    if (radardFailureRendered || !plane->damageManager.radar.isCurrentyDamaged) return;
    radardFailureRendered = true;
    for (auto& part : {Main, targetHeading}) if (part) part->SetActive(false);
}
void PinAirplane::UpdateTexts() {
    if (compassText) compassText->SetText(Format("{0:000}", Turn(m_mapPin->Angle)));
    if (targetHeadingText && Navigation()) targetHeadingText->SetText(Format("{0:000}", Turn(Navigation()->Heading)));
    if (std::exchange(colored, true) && missionSelected == FlownState()->missionTargetSelected) return;
    missionSelected = FlownState()->missionTargetSelected;
    const Color color = missionSelected ? missionTargetColor : customTargetColor;
    if (targetHeadingText) targetHeadingText->SetColor(color);
    if (auto line = targetLine ? targetLine->Get<Graphic>() : nullptr) line->SetColor(color);
}

void MapCustomTargetLine::Build(Paint& paint) {
    const auto state = FlownState();
    if (!state || !state->CustomTarget || state->CustomTarget == state->MissionTarget || !MapInGame::instance || !mapManager) return;
    const RW_Coordinate here = MapInGame::instance->CurrentCoordFixedForMap();
    const Vec2 from = Vec2(mapManager->CalculatePinPosition360(here.Latitude, here.Longitude)),
               to = Vec2(mapManager->CalculatePinPosition360(state->CustomTarget->Latitude, state->CustomTarget->Longitude));
    const float length = std::min(glm::distance(from, to), 2000.f);
    if (length < 1) return;
    const Vec2 way = (to - from) / glm::distance(from, to);
    for (float at = 14; at < length - 8; at += 9) {    // dashes
        const Vec2 dash[] = {from + way * at, from + way * (at + 4)};
        paint.Line(dash, 2.5f, {});
    }
}

}  // namespace game
