#include "world/map/pins.h"

namespace game {

COMPONENT(PinBase)
COMPONENT(PinCity, PinBase)
COMPONENT(PinRouteEnd, PinBase)
COMPONENT(PinSelection, PinBase)
COMPONENT(PinClickable, PinBase)
COMPONENT(PinSelectable, PinClickable)

void PinBase::SetData(const MapPinRef& pin) {
    m_mapPin = pin;
    if (Title) Title->SetText(pin->Title);
    if (Description) Description->SetText(pin->Description);
    if (Main) Main->SetLocalEuler({0, 0, -pin->Angle});
}

void PinBase::MapChanged() {
    if (!m_mapPin || !mapManager) return;
    m_mapPin->Position = mapManager->CalculatePinPosition360(m_mapPin->Latitude, m_mapPin->Longitude);
    node->SetLocalPosition(m_mapPin->Position);
}

void PinRouteEnd::PutNameLeft(bool left) {
    RectTransform& plate = *Plate->Rectangle();
    plate.SetPivot({left, 0.5f});
    plate.SetAnchoredPosition({left ? -18.f : 18.f, 0});
}

void PinSelectable::SetSelected(bool selected) {
    m_selected = selected;
    if (GoSelected) GoSelected->SetActive(selected);
    if (GoNormal) GoNormal->SetActive(!selected);
}

}  // namespace game
