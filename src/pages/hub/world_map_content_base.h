#pragma once
#include "features/world_map/rw_flight_manager.h"
#include "ui/ui_content.h"

namespace game {

// What the map of the career and that of the charter fleet have in common: the world behind the page, with the day's flights and the routes
// that the page draws on it, and an airport in 3D in its place.
class WorldMapContentBase : public UIContent {
public:
    MapManager& Map() const { return *m_flightManager->mapManager; }
    void DrawRoutes(const std::string& airplaneID, const std::string& hub, const std::vector<std::string>& others);
    void RefreshPins();                                // those of drawn routes stay
    void LookAtFlight(const RW_Coordinate& flight);    // from as far as now, with room for its card
    // flies to where that part of the screen shows all of them
    void LookAt(const std::vector<RW_Coordinate>& places, const Rect& pixels);

    // The chosen hub as it is at this hour, in the place of the map. The back key brings the map again.
    void Handle3DClick();
    void OnReplayClosed() { CloseAirportView(); }      // of another player's flight, which was shown there
    // ends once its name is seen
    Task<> LoadUnlockedAirport(std::shared_ptr<RW_Airport> airport, Callback<> onAirportViewClosed);
    void LeadOnFromNewHub();                           // by a key: he has heard all about it

protected:
    void LoadMap(Ref<IMapFlightList> list);            // hidden
    void UnloadMap();
    void LookAt(const RW_Coordinate& hub, Animate animate);
    Task<> OpenAirportView();
    Task<> CloseAirportView();
    Ref<RW_FlightManager> m_flightManager;
    bool m_comesFromNewHub = false;                    // and whoever has shown it goes on talking

private:
    void ShowNewHub(const RW_Airport& airport);
    Callback<> m_onAirportViewClosed;
    Ref<Node> m_newHub;                                // its name over the view, for as long as that is open
};

}  // namespace game
