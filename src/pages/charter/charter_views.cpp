#include "pages/charter/charter_views.h"

#include "app/texts/localization.h"
#include "features/economy/currency_manager.h"
#include "features/economy/resource_views.h"

namespace game {

COMPONENT(CharterFleetRefuelButton)
COMPONENT(CharterFlightActivityPlaneInfoView)
COMPONENT(LicensesLettersIndicator)

// Cards and rewards bring it by themselves: there is no key for that.
std::vector<CharterFleetAirplanePurchaseOptionTitleData> WaysToBuy(const CharterAirplaneData& airplane) {
    auto ways = airplane.purchaseOptions;
    std::erase_if(ways, [](auto& way) {
        return way.paymentType != PurchaseType::HC && way.paymentType != PurchaseType::SC && way.paymentType != PurchaseType::Free;
    });
    return ways;
}
std::string PriceOf(const CharterAirplaneData& airplane) {
    const auto ways = WaysToBuy(airplane);
    if (ways.empty()) return Localization::Get("hangar_obtain_now");
    const auto& first = ways.front();
    if (first.price <= 0) return Localization::Get("charter_fleet_unlock_for_free");
    return ResourceViewManager::Price(first.paymentType == PurchaseType::SC ? CurrencyType::SC : CurrencyType::HC, first.price);
}

void CharterFleetRefuelButton::SetData(const CharterFleetManager::CharterPlane& airplane) {
    for (auto* event : m_airplane ? std::initializer_list{&m_airplane->Tank->EnergyDepletedEvent, &m_airplane->Tank->EnergyRefilledEvent}
                                  : std::initializer_list<Event<AirplaneEnergyState&>*>())
        event->Remove(this, &CharterFleetRefuelButton::Refresh);
    m_airplane = airplane;
    m_button->Init({this, &CharterFleetRefuelButton::Refuel});
    for (auto* event : {&airplane->Tank->EnergyDepletedEvent, &airplane->Tank->EnergyRefilledEvent})
        event->Add(this, &CharterFleetRefuelButton::Refresh);
    Refresh(*airplane->Tank);
}
void CharterFleetRefuelButton::Refresh(AirplaneEnergyState& tank) {
    const bool full = tank.IsEnergyFull();
    if (m_parent) m_parent->SetActive(!full);
    m_button->SetInteractable(!full);
    if (m_priceText) m_priceText->SetText(Format(m_format, tank.RefillPriceHc()));
}
void CharterFleetRefuelButton::Refuel() {
    SpendMoneyContent::CheckStatus(
        m_airplane->Tank->RefillPriceHc(), {this, [this] { CharterFleetManager::Instance().RefuelFullyAirplane(m_airplane->airplaneId); }});
}

void CharterFlightActivityPlaneInfoView::SetInfo(const CharterFleetManager::CharterPlane& airplane) {
    m_airplaneNameText->SetText(airplane->airplaneName);
    m_energyDisplay->InitDisplay(*airplane->Tank);
    m_refuelButton->SetData(airplane);
}

void LicensesLettersIndicator::Init(const CharterFleetManager::CharterPlane& airplane) {
    node->Clear();
    for (auto& license : airplane->licenseData) {
        Node& letter = Instantiate(*m_letter, node);
        const bool now = airplane->IsBought() && !license.Acquired() && license.examStatus != CharterExamStatus::Locked;
        letter.Get<Box>()->SetLook(license.Acquired() ? "letter.done" : now ? "letter.now" : "letter");
        letter.Find("Label")->Get<Label>()->SetText(license.licenseCode);
    }
}

}  // namespace game
