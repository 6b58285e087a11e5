#pragma once
#include "model/career.h"
#include "pages/hangar/airplane_licenses_item_view.h"
#include "ui/ui_content.h"
#include "ui/widgets/scroll_rect_focus.h"

namespace game {

// All airplanes side by side over the map: a tap on one chooses what to fly with. One that is not the player's yet, and what a card says of
// its exams, lead to that airplane's own page. Who may not open routes with the chosen one yet is told so where he would close the row.
class AircraftSelectionContent : public UIContent {
public:
    void Init(Callback<> onSelectionChange, Callback<> onHangar);
    void Refresh();
    void CenterOnAircraft(const std::string& aircraftID);
    void SelectAircraft(const std::string& aircraftID);
    void Exit();

    void ContentDidLoad() override;
    void ContentWillBeUnloaded() override;

protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;

private:
    void GoToHangar();
    static LicenseStatus NextExam();                   // of the chosen airplane; LOCKED: it has them all
    void HandleAirplaneStatusClick(const AirplaneData& airplane);
    void CheckDailyRewardReplacedPopup();              // the daily income of early players ends when they hire pilots

    Callback<> m_selectionChanged, m_hangarClicked;
    std::vector<Ref<AirplaneLicensesItemView>> m_aircraftItems;
    bool m_seen = false;
    Ref<Node> m_aircraftItemContainer, m_aircraftMenuItemTemplate;
    Ref<ScrollRectFocus> m_scrollRect;
    Ref<UIBaseButton> m_ExitButton;                    // says what is missing
    FIELDS(m_aircraftItemContainer, m_aircraftMenuItemTemplate, m_scrollRect, m_ExitButton)
    METHODS(Exit, GoToHangar)
};

}  // namespace game
