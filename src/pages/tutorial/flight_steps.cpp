#include "pages/tutorial/flight_steps.h"

#include "app/master.h"
#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "assets/asset_loaders.h"
#include "backend/titledata/datasets.h"
#include "engagement/ads/ad_controller.h"
#include "features/ads/ads_between_pages.h"
#include "flight/controls/input_manager.h"
#include "flight/overlay/flight_pages.h"
#include "flight/levels/level.h"
#include "foundation/feature_manager.h"
#include "pages/debrief/mission_end_content_base.h"
#include "pages/tutorial/tutorial_content.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/flights/mission_helper.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(TutorialStepWaitMissionEnd, TutorialStep)
COMPONENT(TutorialStepMission, TutorialStep)

static Ref<MissionEndContentBase> Debrief() {
    auto page = RW_Main::Activity ? MissionEndContentFactory::CreateMissionEndContent(*RW_Main::Activity) : Ref<UIContent>();
    return Ref<MissionEndContentBase>(dynamic_cast<MissionEndContentBase*>(page.Get()));
}

// ---- A flight of his own ----------------------------------------------------------------------------------------------------------------

void TutorialStepWaitMissionEnd::Init() { for (auto& each : {m_succesSubSteps, m_failureSubSteps}) if (each) each->Init(); }
void TutorialStepWaitMissionEnd::OnExecute() {
    m_tutorial->MoveTo(TutorialContent::Canvas::OverAll);
    m_waiting = true;
    m_inMenuSince = Time::real;
    Level::OnMissionSuccess.Add(this, [this] { OnMissionEnd(true); });
    Level::OnMissionFail.Add(this, [this] { OnMissionEnd(false); });
}

// He may be back without a flight: it could not begin, or he has left it. Then he goes on where the server knows him to be.
void TutorialStepWaitMissionEnd::OnUpdate() {
    constexpr double longest = 20;                     // seconds that a flight may take to begin
    if (!m_waiting) return;
    if (!Master::IsInMenu() || UI()->state() != UIManager::State::IDLING) m_inMenuSince = Time::real;
    if (Time::real - m_inMenuSince < longest) return;
    m_waiting = false;
    m_tutorial->Resume();
}

void TutorialStepWaitMissionEnd::OnMissionEnd(bool success) {
    if (!std::exchange(m_waiting, false)) return;
    if (!success && Localization::Instance().TryGetKey(Level::ActiveLevel->EndMessage) == "mission_fail_giveup") return Leave();
    ShowAd(!success);
    if (auto page = Debrief()) page->canvasGroup()->SetBlocksRaycasts(false);            // it has the tutorial over it
    auto& steps = success ? m_succesSubSteps : m_failureSubSteps;
    const Callback<> next{this, [this, again = !success && m_restartOnFailure] { again ? Restart() : End(); }};
    if (!steps) return next();
    steps->Init();                                     // he may have failed before
    steps->Execute(*m_tutorial, next);
}
void TutorialStepWaitMissionEnd::ShowAd(bool failure) const {
    if (failure && FeatureManager::IsNoAdsOnFailureFtueEnabled) return;
    using Step = StaticConf::Tutorial::StepNames;
    AdsBetweenPages::TryShow(stepName() == Step::WaitA1L1ExamEnd   ? AdPlacements::AFTER_TUTORIAL_FLIGHT_1
                             : stepName() == Step::WaitA1L2ExamEnd ? AdPlacements::AFTER_TUTORIAL_FLIGHT_2
                             : stepName() == Step::WaitActivityEnd ? AdPlacements::AFTER_TUTORIAL_FLIGHT_3
                                                                   : AdPlacements::END_TUTORIAL_FLIGHT);
}

// He wanted to: nobody makes him fly again. In the menu he goes on whenever he likes.
void TutorialStepWaitMissionEnd::Leave() {
    SessionMenuValue::LastComingFromScene = ComingFromScene::MENU;
    LoadMainMenu({m_tutorial.Get(), &TutorialContent::Resume});
}
void TutorialStepWaitMissionEnd::Restart() {
    m_waiting = true;
    m_inMenuSince = Time::real;
    m_tutorial->SetBackground(*this);
    if (auto page = Debrief()) return page->Restart();
    UI()->HideAndUnloadAllContents();
    Master::PlaySceneLevel(StaticConf::GameSceneName, true, true);
}
void TutorialStepWaitMissionEnd::End() {
    m_tutorial->SetBackground(*this);
    SessionMenuValue::LastComingFromScene = m_destinationPage;
    LoadMainMenuAndCompleteStep();
}

// ---- A mission --------------------------------------------------------------------------------------------------------------------------

void TutorialStepMission::OnExecute() {
    m_tutorial->MoveTo(TutorialContent::Canvas::OverAll);
    auto license = std::make_shared<LicenseData>();
    license->TutorialID = m_tutorialID;
    license->AirplaneID = m_aircraftID;
    RW_Main::Activity = MissionHelper::CreateLicenseActivity(license);
    if (!RW_Main::Activity) {
        LogError("there is no mission " + std::to_string(m_tutorialID));
        return Complete();
    }
    if (!RW_Main::Activity->ExamLicense) RW_Main::Activity->SetAsExam(std::make_shared<LicenseData>());
    RW_Main::TimeUtc = RW_Main::Activity->ExpireDate;
    RW_Main::Airport = RW_Main::Activity->ActivtyAirport();
    RW_Main::Flight = RW_Main::Activity->Flight;

    constexpr int landings = 0, takeOffs = 7, blocks = 3;                // in each ten minutes; so many times ten minutes
    if (RW_Main::Airport)
        RW_Main::Flights = MissionHelper::CreateAirportTraffic(RW_Main::Airport->Ident, RW_Main::TimeUtc, landings, takeOffs, blocks);
    RW_Main::Flight->Initialize();
    RW_Main::Flights.push_back(RW_Main::Flight);
    RW_Main::Flight->RefreshFlightStatus();
    if (auto& hands = InputManager::ActiveInputManager) hands->SetCalibration();

    UI()->OnHideAllCompleted.Once(this, [this] { Fly(); });
    UI()->HideAndUnloadAllContents();
}
// The airplane first: the scene takes it from there.
Task<> TutorialStepMission::Fly() {
    const Ref<TutorialStepMission> self = this;
    auto airplane = co_await AssetLoaderFactory::GetAirplaneLoader(*node)->LoadAirplane(m_aircraftID);
    if (!self) co_return;
    if (!airplane) {
        LogError("there is no airplane " + m_aircraftID);
        co_return LoadMainMenuAndCompleteStep();
    }
    RW_Main::AirplaneAssetResult = airplane;
    Master::PlaySceneLevel(StaticConf::GameSceneName, true);
    Level::OnMissionSuccess.Once(this, [this] { OnMissionEnd(m_successDebriefDialogueKey); });
    Level::OnMissionFail.Once(this, [this] { OnMissionEnd(m_failDebriefDialogueKey); });
}
void TutorialStepMission::OnMissionEnd(const std::string& words) {
    PauseTime();
    UI()->ShowDialogues({.lines = LocalizationKeys::Tutorial::GetDialoguesForKey(words),
        .character = Dialogue::CharacterID(m_debriefCharID),
        .side = Dialogue::CharacterSide::RIGHT,
        .endCallback = {this, [this] {
                            RestoreTime();
                            LoadMainMenuAndCompleteStep();
                        }}});
}

}  // namespace game
