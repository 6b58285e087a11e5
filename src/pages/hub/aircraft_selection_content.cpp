#include "pages/hub/aircraft_selection_content.h"

#include "app/texts/feature_texts.h"
#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab.h"
#include "career/player_data.h"
#include "pages/flight_words.h"
#include "pages/flights/way_to_work.h"
#include "pages/hangar/licenses_content.h"
#include "pages/tutorial/hints_manager.h"
#include "services/r_analytics.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(AircraftSelectionContent, UIContent)


void AircraftSelectionContent::Init(Callback<> onSelectionChange, Callback<> onHangar) {
    m_selectionChanged = std::move(onSelectionChange);
    m_hangarClicked = std::move(onHangar);
}
void AircraftSelectionContent::ContentDidLoad() {
    if (auto tables = Datasets::current())
        for (auto& airplane : tables->GetAllAirplanes()) {
            auto card = Instantiate(*m_aircraftMenuItemTemplate, m_aircraftItemContainer.Get()).Get<AirplaneLicensesItemView>();
            card->Init(airplane, {this, [this, id = airplane->AirplaneID] { SelectAircraft(id); }});
            card->InitStatus({this, [this, airplane] { HandleAirplaneStatusClick(*airplane); }});
            m_aircraftItems.push_back(card);
        }
    LicenseAPI::LicenseCompleted.Add(this, &AircraftSelectionContent::Refresh);
    Every(1, 1, &AircraftSelectionContent::Refresh, Clock::Real);        // waits go on
}
void AircraftSelectionContent::ContentWillBeUnloaded() { if (m_seen) m_scrollRect->Remember(); }

void AircraftSelectionContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Refresh();

    // Those that have something to do come first.
    auto waits = [player = PlayerData::Current()](auto& card) {
        const std::string& id = card->Airplane()->AirplaneID;
        auto offered = [&](auto& offers) { return std::ranges::any_of(offers, [&](auto& offer) { return offer->AirplaneID == id; }); };
        return player &&
            (player->GetContractInProgress(id) || player->GetWorkerInProgress(id) || offered(RW_Main::Contracts) ||
                offered(RW_Main::WorkerContracts));
    };
    auto cards = m_aircraftItems;
    std::ranges::stable_partition(cards, waits);
    for (auto& card : cards) card->node->SetLast();
}
void AircraftSelectionContent::ContentDidAppear() {
    if (std::exchange(m_seen, true) || !m_scrollRect->Resume()) if (auto chosen = RW_Main::Chosen()) CenterOnAircraft(chosen->AirplaneID);
}
void AircraftSelectionContent::Refresh() {
    if (currentTargetState() != TargetState::VISIBLE || !PlayerData::Current()) return;
    for (auto& card : m_aircraftItems) card->Refresh();
    const auto status = NextExam();
    m_ExitButton->SetLabelString(status == LicenseStatus::EXAM ? Localization::Get("aircrafts_license_uncompleted")
                                 : status == LicenseStatus::IN_PROGRESS ? Localization::Get("aircrafts_license_progress") : "");
}
LicenseStatus AircraftSelectionContent::NextExam() {
    auto exam = RW_Main::Chosen() ? PlayerData::Current()->GetNextLicense(RW_Main::Chosen()->AirplaneID) : nullptr;
    if (!exam) return LicenseStatus::LOCKED;
    return WayToWork::ExamWaits(*exam) ? LicenseStatus::EXAM : exam->GetLicenseStatus();
}
void AircraftSelectionContent::CenterOnAircraft(const std::string& aircraftID) {
    for (auto& card : m_aircraftItems) if (card->Airplane()->AirplaneID == aircraftID) m_scrollRect->CenterOnItem(card->Rectangle());
}

// ---- What the player taps ---------------------------------------------------------------------------------------------------------------

void AircraftSelectionContent::Exit() {
    Hide();
    // His exam comes first: the map's yellow key leads to it.
    if (const auto status = NextExam(); status == LicenseStatus::EXAM || status == LicenseStatus::IN_PROGRESS) return;
    if (auto airplane = RW_Main::Chosen()) HintsManager::Instance().CheckActivitiesAvailable(airplane->AirplaneID);
    CheckDailyRewardReplacedPopup();
}
void AircraftSelectionContent::GoToHangar() {
    Hide();
    m_hangarClicked();
}
void AircraftSelectionContent::SelectAircraft(const std::string& aircraftID) {
    auto airplane = Datasets::current()->GetAirplane(aircraftID);
    if (!airplane) return;
    if (!PlayerData::Current()->IsAirplaneAvailable(aircraftID)) {
        RAnalytics::DesignEvents("MAP", "HangarNewPlane", aircraftID, GAEvents::PlayerLevel());
        return HandleAirplaneStatusClick(*airplane);
    }
    RW_Main::Airport.reset();
    RW_Main::SetFlightAirplane(airplane, RW_Main::ProgressionType::Main);
    RW_Main::FlightlistAllAirplanes = RW_Main::FlightlistOnlyShowGrinds = false;
    Refresh();
    m_selectionChanged();
    Exit();
}
void AircraftSelectionContent::HandleAirplaneStatusClick(const AirplaneData& airplane) {
    Hide();
    for (auto& license : Datasets::current()->GetLicensesOfAirplane(airplane.AirplaneID)) {
        const LicenseStatus status = license->GetLicenseStatus();
        if (status == LicenseStatus::COMPLETED) continue;
        const char* event = GAEvents::GetEventFromStatus(status);
        RAnalytics::DesignEvents("MAP", event, airplane.AirplaneID, license->LicenseID, GAEvents::PlayerLevel());
        break;
    }
    if (auto map = uiManager()->GetContentByName("WorldMapContent")) LicensesContent::Open(*map, airplane.AirplaneID);
}

// ---- The daily reward -------------------------------------------------------------------------------------------------------------------

void AircraftSelectionContent::CheckDailyRewardReplacedPopup() {
    constexpr int sinceCreation = 61;                  // seconds: a new account has no income to lose
    auto player = PlayerData::Current();
    auto server = ServerPlayFab::current();
    if (!player || !server || player->DailyReward() < 1 || !player->userWorkers.empty()) return;
    if (player->LastDailyCollect() < server->userLoginInfo.CreationDate.Unix() + sinceCreation) return;
    auto& tables = *Datasets::current();
    const int reward = player->GetDailyRewardCollectable();
    const bool pilotsNow = PlayerData::GrindNeeded && PlayerData::GrindNeeded() == 1 && tables.GetWorkersData(player->Routes());
    std::string text = Localization::Get("worldmap_popup_pilot_management_message1");
    if (!pilotsNow) {
        const int routes = tables.workersData.empty() ? 1 : std::max(1, tables.workersData[0]->Route - player->Routes());
        text += "\n\n" + Format(Localization::Get(routes == 1 ? "worldmap_popup_pilot_management_message2_single"
                                                              : "worldmap_popup_pilot_management_message2_multiple"), routes);
    }
    text += "\n\n" +
        Format(
            DialogFormatting::GetCurrencyFormattedTranslatedText("worldmap_popup_pilot_management_message3"), FlightWords::Money(reward));
    uiManager()->ShowPopupContentStrings({.title = Localization::Get("worldmap_popup_pilot_management_title"), .message = text,
                                          .positive = Localization::Get("worldmap_popup_pilot_management_close"),
                                          .positiveCallback = {nullptr, [reward, pilotsNow] {
        auto player = PlayerData::Current();
        auto& api = *ServerPlayFab::current()->flightActivityAPI;
        player->UpdateLastDailyCollect(player->Now());
        if (reward > 0) api.CollectDailyReward(reward);
        if (!pilotsNow) return;
        api.OpenWorkers();
        player->UpdateUserWorkers();
        HintsManager::Instance().CheckWorkersTutorialStart({});
    }}});
}

}  // namespace game
