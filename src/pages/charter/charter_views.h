#pragma once
#include "features/charter/charter_fleet_manager.h"
#include "layouts/fill.h"
#include "ui/widgets/ui_base_button.h"

// What several pages of the charter fleet show of an airplane.
namespace game {

// How one gets it, and what the first of these ways costs: "Free", "60,000" and a coin.
std::vector<CharterFleetAirplanePurchaseOptionTitleData> WaysToBuy(const CharterAirplaneData& airplane);
std::string PriceOf(const CharterAirplaneData& airplane);

// A key that fills its tank, for diamonds. A full one has none.
class CharterFleetRefuelButton : public Component {
public:
    void SetData(const CharterFleetManager::CharterPlane& airplane);

private:
    void Refuel();
    void Refresh(AirplaneEnergyState& tank);
    CharterFleetManager::CharterPlane m_airplane;
    Ref<UIBaseButton> m_button;
    Ref<Node> m_parent;                                // is there while something is missing
    Ref<Label> m_priceText;
    std::string m_format = "-{0}";
    FIELDS(m_button, m_parent, m_priceText, m_format)
};

// Its name and its tank, and the key that fills it.
class CharterFlightActivityPlaneInfoView : public Component {
public:
    void SetInfo(const CharterFleetManager::CharterPlane& airplane);
private:
    Ref<Label> m_airplaneNameText;
    Ref<EnergyDisplay> m_energyDisplay;
    Ref<CharterFleetRefuelButton> m_refuelButton;
    FIELDS(m_airplaneNameText, m_energyDisplay, m_refuelButton)
};

// A letter for each of its exams: passed, the next one, and those to come.
class LicensesLettersIndicator : public Component {
public:
    void Init(const CharterFleetManager::CharterPlane& airplane);
private:
    Ref<Node> m_letter;                                // a template
    FIELDS(m_letter)
};

}  // namespace game
