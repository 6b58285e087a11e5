#pragma once
#include "engine/ui_kit.h"
#include "world/map/map_manager.h"

namespace game {

class RW_Airport;

// The card beside the flight that was tapped on the map, when it is one that the player can't take over: what flies there, where from and
// where to.
class PinSelectedInfo : public Component, public MapListener {
public:
    void AirplanesChanged() override { Repaint(); }
    void MapChanged() override { Repaint(); }
protected:
    void OnCreate() override { Show(false); }
private:
    void Repaint();
    void Show(bool on);
    Ref<MapManager> m_mapManager;
    Ref<CanvasGroup> m_canvasgroup;
    Ref<Image> m_airplaneImage;
    Ref<Label> m_airplaneName, m_flightNumber, m_speed, m_altitude;
    Ref<Label> m_departureAirportCode, m_departureAirportLocation, m_departureAirportTime, m_arrivalAirportCode, m_arrivalAirportLocation,
        m_arrivalAirportTime;
    FIELDS(m_mapManager, m_canvasgroup, m_airplaneImage, m_airplaneName, m_flightNumber, m_speed, m_altitude, m_departureAirportCode,
        m_departureAirportLocation, m_departureAirportTime, m_arrivalAirportCode, m_arrivalAirportLocation, m_arrivalAirportTime)
};

}  // namespace game
