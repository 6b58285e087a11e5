#include "pages/tutorial/tutorial_step.h"

#include "app/master.h"
#include "app/static_conf.h"
#include "career/player_licenses.h"
#include "career/player_standing.h"
#include "features/activities/contracts_generator.h"
#include "foundation/feature_manager.h"
#include "pages/flights/flights_content.h"
#include "pages/hub/aircraft_selection_content.h"
#include "pages/tutorial/pointing_steps.h"
#include "pages/tutorial/tutorial_content.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(TutorialStep)
COMPONENT(TutorialStepCustom, TutorialStep)
COMPONENT(TutorialMultiStep, TutorialStep)
COMPONENT(TutorialSubSteps, TutorialStep)
COMPONENT(TutorialStepABTestable)

void TutorialStep::Execute(TutorialContent& content, Callback<> completed) {
    if (!m_stepName.empty()) RAnalytics::DesignEvents("Debug", "Tutorial", "StepExecute", m_stepName);
    m_tutorial = &content;
    m_completed = std::move(completed);
    if (m_freezeTimeDuringStep) PauseTime();
    ExecuteCustomLogic();

    CancelCall(&TutorialStep::OnExecute);
    After(m_executeAfterSecs, &TutorialStep::OnExecute, Clock::Real);
}
void TutorialStep::Complete() {
    if (m_freezeTimeDuringStep) RestoreTime();
    m_completed();
}
void TutorialStep::OnDestroy() { RestoreTime(); }      // who skips it must not stay in a still world

void TutorialStep::PauseTime() {
    if (!std::exchange(m_timeStopped, true)) Tweens::Value(this, 1, 0, 1, [this](float scale) { if (m_timeStopped) Time::scale = scale; });
}
void TutorialStep::RestoreTime() { if (std::exchange(m_timeStopped, false)) Time::scale = 1; }

void TutorialStep::LoadMainMenu(Callback<> there) {
    m_inMenu = std::move(there);
    if (!Master::IsInMenu()) Master::PlaySceneLevel(StaticConf::MainMenuSceneName, true);
    CheckMenu();
}
void TutorialStep::CheckMenu() {
    constexpr float soon = 0.1f;                       // seconds
    if (Master::IsInMenu() && ApplicationContext::current()->ui()->GetContentByName("HomeContent")) m_inMenu();
    else After(soon, &TutorialStep::CheckMenu, Clock::Real);
}

// ---- Custom logic -----------------------------------------------------------------------------------------------------------------------

void TutorialStep::ExecuteCustomLogic() {
    switch (m_customLogicID) {
    case LogicID::NONE: return;
    case LogicID::GET_AIRPLANE_WITH_WORKER: {
        ContractsGenerator::Instance().UpdateWorkerContracts();
        auto* click = dynamic_cast<TutorialStepButtonClick*>(this);
        const auto offer = ContractsGenerator::OfferForFreeAirplane();
        if (!offer || !click) return;
        if (auto row = ApplicationContext::current()->ui()->GetContentByName("AircraftSelectionContent")) {
            auto& airplanes = dynamic_cast<AircraftSelectionContent&>(*row);
            airplanes.CenterOnAircraft(offer->AirplaneID);
            airplanes.Refresh();
        }
        click->buttonName = "AircraftSelectionContent/Selection_AirplaneLicensesItemView_" + offer->AirplaneID;
        return;
    }
    case LogicID::GET_AIRPORT_WITH_WORKER: {
        auto* pin = dynamic_cast<TutorialStepWorldMapPinClick*>(this);
        const auto offer = ContractsGenerator::OfferForFreeAirplane();
        auto hub = offer ? RW_Main::GetAirport(offer->AirportHubID) : PlayerStanding::Current()->userAirports.at(0);
        if (pin && hub) {
            pin->latitude = hub->Latitude;
            pin->longitude = hub->Longitude;
        }
        return;
    }
    case LogicID::WAIT_WORKER_ACTIVATE: return FlightsContent::WorkerActivated.Once(this, &TutorialStep::Complete);
    case LogicID::WAIT_WORKER_SKIP: return FlightsContent::WorkerSkipped.Once(this, &TutorialStep::Complete);
    case LogicID::WAIT_EXAM: return After(0, &TutorialStep::CheckExam, Clock::Real);
    }
}
// Once he has studied long enough, a key that ended the wait sells the exam itself.
void TutorialStep::CheckExam() {
    constexpr float soon = 0.1f;                       // seconds
    const auto exam = PlayerLicenses::Current()->GetInProgressLicense("");
    if (exam && exam->GetLicenseStatus() == LicenseStatus::EXAM) Complete();
    else After(soon, &TutorialStep::CheckExam, Clock::Real);
}

// ---- Made of others ---------------------------------------------------------------------------------------------------------------------

void TutorialMultiStep::Init() { for (auto& step : m_steps) step->Init(); }
void TutorialMultiStep::OnExecute() { for (auto& step : m_steps) step->Execute(*m_tutorial, {this, [this] { Complete(); }}); }

void TutorialSubSteps::Init() {
    m_subSteps = m_substepsObj->GetAll<TutorialStep>();
    std::erase(m_subSteps, this);                      // it may stand beside them
    for (auto& step : m_subSteps) step->Init();
    m_currSubstepIdx = 0;
}
void TutorialSubSteps::OnExecute() {
    if (m_currSubstepIdx >= m_subSteps.size()) return Complete();
    auto& step = *m_subSteps[m_currSubstepIdx];
    if (m_tutorial) m_tutorial->SetBackground(step);
    step.Execute(*m_tutorial, {this, [this, index = m_currSubstepIdx] { OnSubStepCompleted(index); }});
}
void TutorialSubSteps::OnSubStepCompleted(size_t index) {
    if (index != m_currSubstepIdx) return;             // it was done twice
    if (++m_currSubstepIdx < m_subSteps.size()) OnExecute();
    else if (m_completeStepWithLastStepEnd) Complete();
}

bool TutorialStepABTestable::ShouldBeEnabled() const { return FeatureManager::GetFeatureValue(m_featureName); }

}  // namespace game
