#pragma once
#include "pages/charter/charter_flights_content.h"
#include "pages/hub/world_map_content_base.h"
#include "ui/widgets/scroll_rect_focus.h"

namespace game {

// A charter airplane to choose: its exams and its tank, or the way to get it.
class CharterAirplaneCard : public Component, public ISetupable<CharterFleetManager::CharterPlane> {
public:
    void Setup(const CharterFleetManager::CharterPlane& airplane) override;
    const CharterFleetManager::CharterPlane& Airplane() const { return m_airplane; }

private:
    CharterFleetManager::CharterPlane m_airplane;
    Ref<Image> m_picture;
    Ref<Label> m_name;
    Ref<LicensesLettersIndicator> m_letters;
    Ref<EnergyDisplay> m_tank;
    Ref<CharterFleetRefuelButton> m_refuel;
    Ref<UIBaseButton> m_get;
    FIELDS(m_picture, m_name, m_letters, m_tank, m_refuel, m_get)
};

// The charter airplanes that carry passengers, side by side over the map.
class CharterFleetAircraftSelectionContent : public UIContent {
public:
    void SetMap(CharterFleetWorldMapContent& map) { m_map = &map; }
    void Choose(const std::string& airplaneId);        // one that is not his yet: leads to where he gets it
    void Close();                                      // and back to the flights
    void ContentDidLoad() override;

protected:
    void ContentWillAppear() override;

private:
    void Refresh();
    void OnHangar();
    Ref<CharterFleetWorldMapContent> m_map;
    Ref<ScrollRectFocus> m_scrollRectFocus;
    Ref<Node> m_cards;
    Ref<CharterAirplaneCard> m_card;                   // a template
    FIELDS(m_scrollRectFocus, m_cards, m_card)
    METHODS(OnHangar, Close)
};

// The map of the charter fleet: the airports where the chosen airplane has something to fly. The first of them is open already.
class CharterFleetWorldMapContent : public WorldMapContentBase {
public:
    static void Open(UIContent& from, const std::string& airplaneId = {});           // none named: as before, else his first
    void SelectAircraft(const std::string& airplaneId);
    void OpenFirstAirport();                           // that has something to fly
    void LookAtWay(const CharterActivityData& flight);
    void LookAtPlaces(const std::vector<RW_Coordinate>& places);         // where no bar and no panel covers them
    void GoToHangar();

    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
    void ContentWillUnload() override { UnloadMap(); }

private:
    void ToggleAirplanes();
    void ShowExams();                                  // on the key to the hangar: home counts them, too
    std::shared_ptr<RW_Airport> m_openedUnasked;       // whose flights the map showed by itself: back doesn't end there
    Ref<CharterFlightsContent> m_flights;
    Ref<CharterFleetAircraftSelectionContent> m_selection;
    Ref<CanvasGroup> m_more;                           // gives way to the row of airplanes
    Ref<CharterFlightActivityPlaneInfoView> m_airplane;
    Ref<CountBadge> m_exams;
    FIELDS(m_more, m_airplane, m_exams)
    METHODS(GoToHangar, ToggleAirplanes)
};

}  // namespace game
