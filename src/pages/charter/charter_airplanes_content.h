#pragma once
#include "pages/charter/charter_views.h"
#include "ui/effects/image_arc_filler.h"
#include "ui/ui_content.h"
#include "ui/widgets/scroll_rect_focus.h"
#include "ui/widgets/status_view.h"

namespace game {

class CharterFleetAirplaneStatusView : public StatusViewBase<AirplaneStatus> {};
class CharterFleetLicenceStatusView : public StatusViewBase<LicenseStatus> {};

// The card of one charter airplane: its tank, its seats and its exams, and the way to fly it or to get it.
class CharterFleetAirplaneSlot : public Component, public ISetupable<CharterFleetManager::CharterPlane> {
public:
    void Setup(const CharterFleetManager::CharterPlane& airplane) override;
    const CharterFleetManager::CharterPlane& Airplane() const { return m_airplane; }

private:
    void ShowCards();                                  // that events give for it
    CharterFleetManager::CharterPlane m_airplane;
    Ref<Image> m_picture;
    Ref<Node> m_locked, m_seats;
    Ref<Label> m_name, m_fuelText, m_seatsText, m_cards, m_cardCount, m_cardCost;
    Ref<CharterFleetAirplaneStatusView> m_status;
    Ref<CharterFleetLicenceStatusView> m_licenseStatus;
    Ref<LicensesLettersIndicator> m_letters;
    Ref<ImageArcFiller> m_cardRing;
    Ref<UIBaseButton> m_airplaneButton, m_freeFlightButton, m_charterFlightButton, m_purchaseButton;
    std::vector<Ref<UIBaseButton>> m_eventButtons;
    FIELDS(m_picture, m_locked, m_seats, m_name, m_fuelText, m_seatsText, m_cards, m_cardCount, m_cardCost, m_status, m_licenseStatus,
        m_letters, m_cardRing, m_airplaneButton, m_freeFlightButton, m_charterFlightButton, m_purchaseButton, m_eventButtons)
};

// The hangar of the charter fleet: all that can fly for it, side by side.
class CharterFleetAirplanesContent : public UIContent {
public:
    static void Open(UIContent& from, const std::string& centerOn = {});             // the back key leads there
    void CenterOnPlane(const std::string& airplaneId);                   // an unknown one: what he flies with, else what he can get

    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

    // What its cards ask for.
    void HandleCharterClick(const std::string& airplaneId);
    void HandleFreeFlightClick(const std::string& airplaneId);
    void HandleAirplaneClick(const std::string& airplaneId);

protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;

private:
    void RefreshAirplanes();
    Ref<UIContent> m_previousPage;
    Ref<ScrollRectFocus> m_scrollRectFocus;
    Ref<Node> m_airplanes;
    Ref<CharterFleetAirplaneSlot> m_slot;              // a template
    FIELDS(m_scrollRectFocus, m_airplanes, m_slot)
};

}  // namespace game
