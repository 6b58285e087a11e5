#include "pages/tutorial/waiting_steps.h"

#include "app/notifications_manager.h"
#include "backend/titledata/datasets.h"
#include "flight/overlay/flight_pages.h"
#include "pages/debrief/mission_end_content_base.h"
#include "pages/flights/flights_content.h"
#include "pages/hangar_stand.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(TutorialStepWaitSeconds, TutorialStep)
COMPONENT(TutorialStepWaitForUIIdle, TutorialStep)
COMPONENT(TutorialStepWaitForContentTransition, TutorialStep)
COMPONENT(TutorialStepWaitForOperation, TutorialStep)
COMPONENT(TutorialStepWaitExpandEnd, TutorialStep)
COMPONENT(TutorialStepWaitAirportSelection, TutorialStep)
COMPONENT(TutorialStepWairForAircraftLoad, TutorialStep)
COMPONENT(TutorialStepWaitDebriefAnimation, TutorialStep)


void TutorialStepWaitSeconds::OnExecute() { After(m_secondsToWait, &TutorialStepWaitSeconds::Complete, Clock::Real); }

void TutorialStepWaitForUIIdle::OnExecute() {
    if (UI()->state() == UIManager::State::IDLING) Complete();
    else UI()->OnAllTransitionsCompleted.Once(this, [this] { Complete(); });
}

void TutorialStepWaitForContentTransition::OnExecute() {
    auto content = UI()->GetOrLoadContentForCurrentPageFromTemplate(m_contentName);
    if (content) content->OnTransitionCompletedOneShot.Once(this, [this] { Complete(); });
    else Complete();                                   // there is no such page
}

void TutorialStepWaitForOperation::OnExecute() {
    auto notifications = ApplicationContext::current()->notificationsManager();
    if (notifications) notifications->inAppNotificationsManager().NotificationReceived.Once(this, [this](auto&) { Complete(); });
    else Complete();
}

void TutorialStepWaitExpandEnd::OnExecute() { FlightsContent::CellViewExpanded.Once(this, [this] { Complete(); }); }

void TutorialStepWaitAirportSelection::OnExecute() {
    FlightsContent::AirportSelected.Add(this, &TutorialStepWaitAirportSelection::Selected);
}
void TutorialStepWaitAirportSelection::Selected(const std::shared_ptr<RW_Airport>& airport) {
    auto airplane = RW_Main::Chosen();
    if (!airplane || !airport || std::ranges::find(airplane->AirportIds, airport->Ident) == airplane->AirportIds.end()) return;
    FlightsContent::AirportSelected.Remove(this, &TutorialStepWaitAirportSelection::Selected);
    Complete();
}

void TutorialStepWairForAircraftLoad::OnExecute() { HangarStand::AircraftReady.Once(this, [this] { Complete(); }); }

void TutorialStepWaitDebriefAnimation::OnExecute() {
    auto page = RW_Main::Activity ? MissionEndContentFactory::CreateMissionEndContent(*RW_Main::Activity) : Ref<UIContent>();
    if (auto* debrief = dynamic_cast<MissionEndContentBase*>(page.Get()))
        debrief->ActivitySuccessAnimationEnded.Once(this, [this] { Complete(); });
    else Complete();
}

}  // namespace game
