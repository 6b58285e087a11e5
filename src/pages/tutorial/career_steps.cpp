#include "pages/tutorial/career_steps.h"

#include "app/notifications_manager.h"
#include "app/texts/localization_keys.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab.h"
#include "backend/login/social_login_check.h"
#include "career/player_data.h"
#include "career/player_reset.h"
#include "career/session_menu_value.h"
#include "features/activities/grind_activities_manager.h"
#include "foundation/date_time_extensions.h"
#include "pages/flights/flights_content.h"
#include "pages/hub/world_map_content.h"
#include "pages/tutorial/tutorial_content.h"
#include "ui/popups/dialogues_content.h"
#include "ui/try_quit.h"
#include "ui/ui_manager.h"
#include "world/flights/mission_helper.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(TutorialStepAddFakeContract, TutorialStep)
COMPONENT(TutorialStepAddFakeCurrency, TutorialStep)
COMPONENT(TutorialStepAddFakeFlight, TutorialStep)
COMPONENT(TutorialStepAddFakeSlot, TutorialStep)
COMPONENT(TutorialStepSelectAircraft, TutorialStep)
COMPONENT(TutorialStepSelectAirport, TutorialStep)
COMPONENT(TutorialStepUnlockLicense, TutorialStep)
COMPONENT(TutorialStepClearMenuValues, TutorialStep)
COMPONENT(TutorialStepCancelNotification, TutorialStep)
COMPONENT(TutorialStepSocialLogin, TutorialStep)
COMPONENT(TutorialStepActivateUser, TutorialStep)

template<class Page> static Ref<Page> Open(std::string_view name) {                      // only if it is loaded
    auto page = UI()->GetContentByName(name);
    return Ref<Page>(dynamic_cast<Page*>(page.Get()));
}

// ---- A contract -------------------------------------------------------------------------------------------------------------------------

static void ShowSessionExpired() {
    UI()->ShowPopupContentKey({.title = "popup_session_expired_title", .message = "popup_session_expired_message",
                               .positive = "popup_session_expired_button", .negative = "popup_apierror_quit_button",
                               .positiveCallback = {nullptr, [] { ApplicationContext::current()->Restart(); }},
                               .negativeCallback = {nullptr, [] { App::Quit(); }},
                               .clickableOnBG = false});
}

void TutorialStepAddFakeContract::OnExecute() {
    AddContract();
    if (m_completeStepWhenCreated) Complete();
}
// Best of that on the same route, which would be offered twice.
static void TakePlace(const std::shared_ptr<RW_Contract>& contract) {
    auto& offers = RW_Main::Contracts;
    auto isAlike = [&](auto& offer) { return offer->AirplaneID == contract->AirplaneID && offer->AirportHubID == contract->AirportHubID; };
    auto isSame = [&](auto& offer) { return isAlike(offer) && offer->AirportOthersID == contract->AirportOthersID; };
    auto other = std::ranges::find_if(offers, isSame);
    if (other == offers.end()) other = std::ranges::find_if(offers, isAlike);
    if (other != offers.end()) offers.erase(other);
    offers.insert(offers.begin(), contract);
}
void TutorialStepAddFakeContract::AddContract() {
    auto player = PlayerData::Current();
    auto kind = Datasets::current()->GetContractDetail(m_TemplateID);
    auto license = player ? player->GetLastLicenseCompleted(m_AirplaneID) : nullptr;
    if (!kind || !license) {
        LogError("TutorialStepAddFakeContract.AddContract Error: can't find " + m_TemplateID);
        return ShowSessionExpired();
    }

    ContractDetailData detail = *kind;                 // the player's next contracts are dealt as before
    detail.Action_TO = m_Action_TO;
    detail.Action_TOC = m_Action_TOC;
    detail.Action_LD = m_Action_LD;
    detail.Action_LDC = m_Action_LDC;
    detail.Action_FC = m_Action_FC;
    detail.Action_CLN = m_Action_CLN;
    auto contract = std::make_shared<RW_Contract>(*license, detail, m_AirplaneID, m_AirportID, m_OtherAirportIDs);
    if (contract->Activities.empty()) LogError("TutorialStepAddFakeContract.AddContract Error: first activity is null");
    else if (m_ForceHubActivity) contract->Activities[0].AirportID = m_AirportID;

    if (m_resetPrevious) RW_Main::Contracts.clear();
    if (m_takesPlace) TakePlace(contract);
    else RW_Main::Contracts.push_back(contract);

    if (m_contractState != ContractState::READY) {
        if (m_resetPrevious) player->userContracts.clear();
        auto accepted = std::make_shared<UserContractData>(*contract, ToTimeStamp(RW_Main::TimeUtc));
        if (m_contractState == ContractState::EXPIRED) accepted->StartTS -= 2 * accepted->Duration;
        if (m_contractState == ContractState::COMPLETED) for (auto& slot : accepted->SlotActivities()) slot->Completed = true;
        player->userContracts.push_back(accepted);
    }
    if (auto map = Open<WorldMapContent>("WorldMapContent")) map->RefreshAll();
}

// ---- Money and flights ------------------------------------------------------------------------------------------------------------------

void TutorialStepAddFakeCurrency::OnExecute() {
    PlayerData::Current()->AddCurrency(CurrencyType::SC, m_softCurrencyToAdd);
    if (m_completeStepOnEnd) Complete();
}

void TutorialStepAddFakeFlight::OnExecute() {
    AddFlight();
    if (m_completeStepWhenCreated) Complete();
}
void TutorialStepAddFakeFlight::AddFlight() {
    const DateTime when = DateTime::FromUnix(RW_Main::TimeUtc.Unix() + int64_t(m_utcMinutesOffset * 60));
    auto flight = MissionHelper::CreateFlight(m_aircraftID, m_departure, m_arrival, when, m_timeLanding);
    if (!flight) return LogError("there is no flight from " + m_departure + " to " + m_arrival);
    auto activity = RW_FlightActivity::Create(flight, m_timeLanding ? RW_FlightActivityType::LANDING : RW_FlightActivityType::TAKEOFF);
    activity->LicenseData = Datasets::current()->GetLicenseData(m_requiredLiceseID);
    activity->State = m_activityState;

    RW_Main::Flights.push_back(flight);
    RW_Main::SelectedActivitiesList.insert(RW_Main::SelectedActivitiesList.begin(), activity);
    RW_Main::ActivitiesList.insert(RW_Main::ActivitiesList.begin(), activity);
    if (auto list = m_refreshOnAdd ? Open<FlightsContent>("FlightsContent") : Ref<FlightsContent>()) list->Show(), list->RefreshView();
}

void TutorialStepAddFakeSlot::OnExecute() {
    AddFlight();
    if (m_completeStepWhenCreated) Complete();
}
void TutorialStepAddFakeSlot::AddFlight() {
    auto player = PlayerData::Current();
    auto slot = std::make_shared<UserSlotData>();
    slot->AirplaneID = m_AirplaneID;
    slot->FlightID = m_FlightID;
    slot->ActivityType = m_ActivityType;
    slot->FlightNumber = m_FlightNumber;
    slot->CarrierID = m_CarrierID;
    slot->ExpireDate = ServerPlayFab::current()->ServerTimeStamp() + m_ExpireDateOffset;
    slot->AirportID = m_AirportID;
    slot->OtherAirportID = m_OtherAirportID;
    slot->SlotID = m_SlotID;
    if (auto here = RW_Main::GetAirport(m_AirportID)) slot->AirportTZOffset = UserSlotData::LocalOffset(*here);
    if (auto there = RW_Main::GetAirport(m_OtherAirportID)) slot->OtherAirportTZOffset = UserSlotData::LocalOffset(*there);
    if (m_resetPrevious) player->userSlots.clear();
    player->userSlots.push_back(slot);

    auto list = m_refreshOnAdd ? Open<FlightsContent>("FlightsContent") : Ref<FlightsContent>();
    if (!list) return;
    GrindActivitiesManager::Instance().InitActivities();
    if (m_overrideActivityState && slot->Activity) slot->Activity->State = m_overrideState;
    list->Show();
    list->RefreshView();                               // it may have been open
}

// ---- What is chosen ---------------------------------------------------------------------------------------------------------------------

void TutorialStepSelectAircraft::OnExecute() {
    RW_Main::SetFlightAirplane(Datasets::current()->GetAirplane(m_airplaneID), RW_Main::ProgressionType::Main);
    if (m_completeStepWhenSelected) Complete();
}
void TutorialStepSelectAirport::OnExecute() {
    RW_Main::Airport = m_airportID.empty() ? nullptr : RW_Main::GetAirport(m_airportID);
    if (auto map = Open<WorldMapContent>("WorldMapContent")) map->ShowAirportActivities(RW_Main::Airport);
    if (m_completeStepWhenSelected) Complete();
}

void TutorialStepUnlockLicense::OnExecute() {
    auto player = PlayerData::Current();
    auto license = Datasets::current()->GetLicenseData(m_licenceID);
    if (license && !player->FindLicense(m_licenceID)) {
        player->LocalStartUserLicense(*license);
        player->LocalFinishUserLicense(m_licenceID);
    }
    ServerPlayFab::current()->licenseAPI->EnableLicense(m_licenceID, false);
    if (m_completeStepWhenUnlocked) Complete();
}
void TutorialStepClearMenuValues::OnExecute() {
    SessionMenuValue::MenuExitAirportSelected.reset();
    if (m_completeStepWhenUnlocked) Complete();
}
void TutorialStepCancelNotification::OnExecute() {
    if (auto notifications = ApplicationContext::current()->notificationsManager())
        notifications->CancelInAppNotificationAndLocalNotification(m_notifIDToCancel);
}
void TutorialStepSocialLogin::OnExecute() {
    SocialLoginCheck::CheckSocialLogin();
    Complete();
}

// ---- The end ----------------------------------------------------------------------------------------------------------------------------

void TutorialStepActivateUser::OnExecute() {
    m_dialoguesContent = Ref<UIContent>(UI()->ShowDialogues({
        .lines = LocalizationKeys::Tutorial::GetDialoguesForKey(m_dialogueKey),
        .character = Dialogue::CharacterID(m_characterID),
        .side = m_side,
        .endCallback = {this, [this] { m_dialogueEnded = true, EndWithBoth(); }}}));
    ServerPlayFab::current()->isTutorialCompleted = true;
    Activate();
}
Task<> TutorialStepActivateUser::Activate() {
    const Ref<TutorialStepActivateUser> self = this;
    const Ref<TutorialContent> tutorial = m_tutorial;
    const bool done = co_await PlayerReset::TutorialCompletedLogin();
    if (self && done) self->m_activated = true, self->EndWithBoth();
    if (!done && tutorial) tutorial->HideAndUnload();  // he has been asked to try again: that starts the game anew
}
void TutorialStepActivateUser::EndWithBoth() {
    if (!m_activated || !m_dialogueEnded) return;
    TutorialContent::ClearPPrefs();
    Complete();
}
void TutorialStepActivateUser::OnDestroy() {
    TutorialStep::OnDestroy();
    if (m_dialoguesContent && m_dialoguesContent->uiManager() && !m_dialoguesContent->destroyCalled()) m_dialoguesContent->HideAndUnload();
}

}  // namespace game
