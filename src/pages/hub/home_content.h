#pragma once
#include "engine/ui/blocks.h"
#include "pages/hub/home_tiles.h"
#include "pages/hub/quick_flight_manager.h"

namespace game {

class RW_Airport;

// The first page of the menu, over the hangar: ways to all that the airline does, and one key that leads to its best next flight. After a
// flight it decides where the player finds himself.
class HomeContent : public UIContent {
public:
    enum class Flights { Own, OfOthers };

    void GoToWorldMap(Flights flights = Flights::Own);                   // with an airplane that has something to fly
    void GoToWorldMap(const std::shared_ptr<RW_Airport>& showAirport);   // with the chosen one
    void GoToAirplanes();
    void LookAround();                                 // at the hangar, without the keys

    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;
    void ContentWillDisappear() override;

private:
    void EndStudies();                                 // once he has waited long enough for his exam
    void ShowMap(Flights flights);
    Task<> ReadAhead();
    std::vector<std::shared_ptr<Asset>> m_readAhead;
    void ShowNextFlight();
    void ShowKey(const std::optional<QuickFlightManager::Next>& next);
    std::optional<QuickFlightManager::Next> m_shown;   // what the yellow key promises
    std::vector<std::string> m_ranOut;                 // contracts
    size_t m_toldLate = 0;                             // of them
    int m_uncovered = 0;                               // how often in a row nothing lay over the page
    void OnFly();
    void ComeBack();
    void OnTapped();                                   // anywhere, while he looks around

    Ref<Label> m_nextAirplane, m_nextFlight, m_nextFlightNote;           // what the yellow key leads to
    Ref<Label> m_nextFlightTime;
    Ref<Node> m_next, m_comeBack;
    Ref<CanvasGroup> m_all;
    Ref<Button> m_fly;
    FIELDS(m_next, m_nextAirplane, m_nextFlight, m_nextFlightNote, m_nextFlightTime, m_comeBack, m_all, m_fly)
    METHODS(OnFly, ComeBack, OnTapped)
};

}  // namespace game
