#include "pages/charter/charter_licenses_content.h"

#include "app/texts/localization.h"
#include "career/session_menu_value.h"
#include "features/economy/currency_manager.h"
#include "pages/briefing/briefing_content_base.h"
#include "pages/charter/charter_airplanes_content.h"
#include "pages/flight_words.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(CharterBuyOption)
COMPONENT(CharterFleetLicensesContent, BaseLicensesContent)

void CharterBuyOption::Setup(const CharterFleetAirplanePurchaseOptionTitleData& option) {
    m_price->SetText(option.price > 0 ? FlightWords::Money(option.price) : Localization::Get("charter_fleet_unlock_for_free"));
    m_icon->SetName(option.price <= 0 ? "gift" : option.paymentType == PurchaseType::SC ? "coin" : "diamond");
    m_licenses->node->SetActive(!option.licenseCodes.empty());
    m_licenses->SetText(Format(Localization::Get("page_charter_licences_included"), int(option.licenseCodes.size())));
}

void CharterFleetLicensesContent::Open(UIContent& from, const std::string& airplaneId) {
    auto licenses = from.uiManager()->GetOrLoadContentForCurrentPageFromTemplate<CharterFleetLicensesContent>(
        "CharterFleetLicensesContent");
    if (!licenses) return;
    // from there only after an exam: back to where he came from
    if (from.contentName() != "HomeContent") licenses->SetPreviousPage(&from);
    licenses->SetData(airplaneId);
    from.Hide();
    licenses->Show();
}
void CharterFleetLicensesContent::ContentDidLoad() {
    BaseLicensesContent::ContentDidLoad();
    Fleet().Changed.Add(this, [this] { if (currentTargetState() == TargetState::VISIBLE) Refresh(); });
}
void CharterFleetLicensesContent::ContentWillAppear() {
    BaseLicensesContent::ContentWillAppear();
    Fleet().SetupInitialData();                        // what a licence pays follows his career
}
Ref<UIContent> CharterFleetLicensesContent::PageBehind() {
    return uiManager()->GetOrLoadContentForCurrentPageFromTemplate("CharterFleetAirplaneContent");
}
void CharterFleetLicensesContent::SelectCurrAircInMap() {
    auto airplane = Fleet().GetCharterAirplane(m_selectedAirplane->AirplaneID);
    if (airplane && !airplane->isCargo) Fleet().SetSelectedAirplane(airplane->airplaneId);
}

void CharterFleetLicensesContent::Refresh() {
    BaseLicensesContent::Refresh();
    auto airplane = m_selectedAirplane ? Fleet().GetCharterAirplane(m_selectedAirplane->AirplaneID) : nullptr;
    if (!airplane) return;
    m_upgrades->UpdateView(airplane->airplaneId, airplane->IsBought(), airplane->isCargo ? airplane->cargoCapacity : 0);
    m_paint->Initialize(airplane->airplaneId);
}
void CharterFleetLicensesContent::ContentWillDisappear() {
    m_paint->TakeOff();
    BaseLicensesContent::ContentWillDisappear();
}

// ---- An airplane for sale ---------------------------------------------------------------------------------------------------------------

void CharterFleetLicensesContent::ShowOffer(const License&) {
    auto airplane = Fleet().GetCharterAirplane(m_selectedAirplane->AirplaneID);
    m_offerTitle->SetText(airplane->airplaneName);
    m_offerText->SetText(Localization::Get(airplane->airplaneId + "_SUBDESCRIPTION"));
    const auto forSale = WaysToBuy(*airplane);
    Fill<CharterFleetAirplanePurchaseOptionTitleData>(*m_options, *m_option, forSale);
    for (size_t i = 0; i < forSale.size(); ++i) {
        auto& key = m_options->Children()[i];
        key->Get<Box>()->SetLook(i ? "key.blue" : "key.yellow");
        key->Get<UIBaseButton>()->Init({this, [this, option = forSale[i]] { Buy(option); }});
    }
}
void CharterFleetLicensesContent::Buy(const CharterFleetAirplanePurchaseOptionTitleData& option) {
    const Callback<> buy{this, [=, this] { Fleet().PurchaseAirplane(option, {this, [=, this] {
        SetData(option.airplaneId);
        if (currentTargetState() == TargetState::VISIBLE) CelebrateAirplane();
    }}); }};
    if (option.paymentType == PurchaseType::SC) {
        const StatusInfo missing = PurchasingUtils::CheckSoftCurrency(option.price);
        SpendMoneyContent::CheckStatus(missing.premiumForBuySoftCurrencyNeeded(), missing, {this, [=] { missing.LaunchGAEvent(), buy(); }});
    } else SpendMoneyContent::CheckStatus(option.paymentType == PurchaseType::HC ? option.price : 0, {m_offerTitle->Text()}, buy);
}

// ---- Its exams --------------------------------------------------------------------------------------------------------------------------

std::string CharterFleetLicensesContent::Purpose(const License& license) const {
    return Localization::GetOrDefault(Lower("charter_fleet_next_license_text_" + license->AirplaneID + "_" + license->LicenseName), "");
}
// Nobody has flown the one that each way to get the airplane brings along.
std::string CharterFleetLicensesContent::Certificate(const LicenseData& license) const {
    const auto airplane = Fleet().GetCharterAirplane(license.AirplaneID);
    return airplane->ComesWithIt(license.LicenseName) ? Localization::Get("page_charter_came_with_airplane")
                                                      : BaseLicensesContent::Certificate(license);
}
void CharterFleetLicensesContent::BuyWithSoft(const License& license, Callback<> buy) {
    const StatusInfo missing = PurchasingUtils::CheckSoftCurrency(license->SofCurrencyCost());
    SpendMoneyContent::CheckStatus(missing.premiumForBuySoftCurrencyNeeded(), missing, {this, [=] { missing.LaunchGAEvent(), buy(); }});
}
void CharterFleetLicensesContent::ShowExam(const License& license) {
    auto briefing = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<BriefingContentBase>("BriefingContentExam");
    if (!briefing) return;
    Fleet().SetSelectedAirplane(license->AirplaneID);
    SessionMenuValue::AirplaneExamPlayed = license->AirplaneID;
    briefing->InitWith(license);
    briefing->SetPreviousPage(this);
    briefing->Show();
}

}  // namespace game
