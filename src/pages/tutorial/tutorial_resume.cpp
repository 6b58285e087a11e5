#include "app/static_conf.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab.h"
#include "career/player_data.h"
#include "career/session_menu_value.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hub/home_content.h"
#include "pages/hub/world_map_content.h"
#include "pages/tutorial/tutorial_content.h"
#include "services/r_analytics.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

// Where a newcomer goes on who has left the tutorial: what he has passed, accepted and flown decides, as the server knows it.
namespace game {

static constexpr const char *FirstAirplane = "S340", *FirstHub = "SBSP";

static const TutorialStatus* FindStatus(const std::vector<TutorialStatus>& all) {
    auto status = std::ranges::find(all, TutorialContent::Legacy, &TutorialStatus::TutorialCode);
    return status == all.end() ? nullptr : &*status;
}
TutorialContent::ServerProgress TutorialContent::GetServerProgress() {
    auto player = PlayerData::Current();
    if (!player) return {};
    auto* first = player->FindLicense(CHECKPOINT1_NAME);
    auto* second = player->FindLicense(CHECKPOINT2_NAME);
    auto exam = Datasets::current()->GetLicenseData(CHECKPOINT2_NAME);
    auto contract = player->GetContractInProgress(FirstAirplane);
    auto* status = player->TutorialStatuses ? FindStatus(*player->TutorialStatuses) : nullptr;
    const bool reported = status && std::ranges::find(status->CompletedSteps, CHECKPOINT3_NAME) != status->CompletedSteps.end();
    return {.A1L1Completed = first && first->Passed(),
            .A1L2Bought = bool(second),
            .A1L2Waiting = second && second->TimeStatus && (!exam || player->GetRemainingTime(*exam) > 0),
            .A1L2Completed = second && second->Passed(),
            .FirstContractActive = bool(contract),
            .FirstContractFlown = contract && contract->IsCompleted(),
            .FirstActivityReached = reported || player->Routes() > 0};   // he may have gone before the step was reported
}
TutorialContent::ResumePoint TutorialContent::GetResumePoint(const ServerProgress& p) {
    if (p.FirstContractActive) return p.FirstContractFlown ? ResumePoint::FirstContractFlown : ResumePoint::FirstContractActive;
    if (p.FirstActivityReached) return ResumePoint::FirstContractCollected;
    if (p.A1L2Completed) return ResumePoint::AfterA1L2Exam;
    if (p.A1L2Bought) return p.A1L2Waiting ? ResumePoint::A1L2Waiting : ResumePoint::A1L2Exam;
    return p.A1L1Completed ? ResumePoint::AfterA1L1Exam : ResumePoint::Start;
}

// The server has this contract already. He accepts it once more, and nothing is paid twice.
static void HoldContract(PlayerData& player) {
    auto contract = player.GetContractInProgress(FirstAirplane);
    HeldContract held{.ContractID = contract->ContractID};
    for (auto& slot : contract->SlotActivities()) held.Activities.push_back(*slot);
    player.RemoveContract(contract->ContractID);
    ServerPlayFab::current()->flightActivityAPI->SetTutorialContractActiveOnServer(held);
}

void TutorialContent::CheckStartingCheckpoint() {
    auto player = PlayerData::Current();
    if (!player) return;
    const ResumePoint point = GetResumePoint(GetServerProgress());
    const std::string checkpoint = Preferences::GetString(CHECKPOINT_ID);
    auto stored = [](const char* key) { return Preferences::GetInt(key, -1); };
    LogInfo("[Tutorial] resume point " + std::string(Name(point)) + ", local checkpoint '" + checkpoint +
        "'; currencies soft/premium/pilot " +
        Format("server {0}/{1}/{2}, checkpoint snapshot {3}/{4}/{5}", player->Balance(CurrencyType::SC), player->Balance(CurrencyType::HC),
            player->Balance(CurrencyType::PP), stored(CHECHPOINT_SOFT_CURR), stored(CHECHPOINT_PREM_CURR),
            stored(CHECHPOINT_FLIGHTPOINTS)));
    if (point == ResumePoint::Start && checkpoint.empty()) return;
    RAnalytics::DesignEvents("Debug", "Tutorial", "Resume", std::string(Name(point)), checkpoint.empty() ? "None" : checkpoint);

    using Step = StaticConf::Tutorial::StepNames;
    switch (point) {
    case ResumePoint::Start: return;
    case ResumePoint::AfterA1L1Exam: return ResumeFromCheckpoint(CHECKPOINT1_NAME);
    case ResumePoint::A1L2Waiting: ResumeFromStep(Step::SkipWaitingPremium, 0, CHECKPOINT2_NAME); return;
    case ResumePoint::A1L2Exam: ResumeFromStep(Step::PlayA1L2, 0, CHECKPOINT2_NAME); return;
    case ResumePoint::AfterA1L2Exam: return ResumeFromCheckpoint(CHECKPOINT2_NAME);
    case ResumePoint::FirstContractActive:
        HoldContract(*player);
        return ResumeFromCheckpoint(CHECKPOINT2_NAME);
    case ResumePoint::FirstContractFlown: return ResumeFromCheckpoint(CHECKPOINT3_NAME);
    case ResumePoint::FirstContractCollected:
        if (ResumeFromStep(Step::CollectContract, 1, CHECKPOINT3_NAME)) ApplyFirstActivitySetup();
        return;
    }
}

template<class F> static int FindStep(const std::vector<std::string>& steps, F fits) {
    auto found = std::ranges::find_if(
        steps, [&](const std::string& step) { return std::ranges::any_of(FindTemplate(step)->GetAll<TutorialStep>(), fits); });
    return found == steps.end() ? -1 : int(found - steps.begin());
}
void TutorialContent::ResumeFromCheckpoint(const std::string& checkPointID) {
    const int index = FindStep(m_tutorialSteps, [&](auto& step) { return step->checkPointID() == checkPointID; });
    if (index < 0) return LogError("[Tutorial] checkpoint " + checkPointID + " not found");
    m_stepIdx = index;
    m_lastStepIdx = index - 1;
    InitializeForCheckpoint(checkPointID);
}
bool TutorialContent::ResumeFromStep(const std::string& stepName, int offset, const std::string& checkPointID) {
    const int index = FindStep(m_tutorialSteps, [&](auto& step) { return step->stepName() == stepName; });
    if (index < 0) return LogError("[Tutorial] step " + stepName + " not found"), false;
    m_stepIdx = index + offset;
    m_lastStepIdx = m_stepIdx - 1;
    InitializeForCheckpoint(checkPointID);
    m_waitUIIdleBeforeFirstStep = true;
    return true;
}

// The page from which he goes on.
void TutorialContent::InitializeForCheckpoint(const std::string& checkPointID) {
    auto home = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<HomeContent>();
    auto licenses = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<LicensesContent>();
    auto& map = WorldMapContent::Of(*uiManager());
    if (checkPointID == CHECKPOINT2_NAME) {
        home->Hide();
        licenses->SetData(FirstAirplane);
        licenses->SetPreviousPage(&map);
        licenses->Show();
    } else if (checkPointID == CHECKPOINT3_NAME) home->GoToWorldMap();
}

void TutorialContent::ApplyFirstActivitySetup() {
    auto player = PlayerData::Current();
    for (auto* id : {CHECKPOINT1_NAME, CHECKPOINT2_NAME}) {
        if (!player->FindLicense(id)) {
            LogError(std::string("[Tutorial] resume after collect: license ") + id + " missing on server");
            continue;
        }
        ServerPlayFab::current()->licenseAPI->EnableLicense(id, false, {}, {nullptr, [id](const BackendError& error) {
            LogError(std::string("[Tutorial] EnableLicense ") + id + " failed: " + error.Report());
        }});
    }
    RW_Main::SetFlightAirplane(Datasets::current()->GetAirplane(FirstAirplane), RW_Main::ProgressionType::Main);
    RW_Main::Airport = RW_Main::GetAirport(FirstHub);
    if (auto map = uiManager()->GetContentByName("WorldMapContent"))
        dynamic_cast<WorldMapContent&>(*map).ShowAirportActivities(RW_Main::Airport);
}

void TutorialContent::Resume() {
    for (auto& step : std::exchange(m_currentSteps, {})) if (step) step->node->Destroy();
    m_stepIdx = 0;
    m_lastStepIdx = -1;
    SessionMenuValue::MenuExitAirportSelected.reset(); // the map would begin with its flights, and she shows him the way to them
    CheckStartingCheckpoint();
    StartFirstStep();
}

}  // namespace game
