#include "flight/levels/flight_pages.h"

#include "app/master.h"
#include "app/static_conf.h"
#include "model/server.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

IReplayContent* IReplayContent::Current() {
    auto context = ApplicationContext::current();
    auto page = context && context->ui() ? context->ui()->GetContentByName("ReplayContent") : Ref<UIContent>();
    return dynamic_cast<IReplayContent*>(page.Get());
}

static void FlyAgain() { Master::PlaySceneLevel(StaticConf::GameSceneName, false, true); }
// Who never logged in has no menu.
static void GoHome() { if (IServer::current) Master::PlaySceneLevel(StaticConf::MainMenuSceneName, true); else App::Quit(); }
void MissionEndContentFactory::ShowPlainEnd(bool completed, const std::string& message) {
    auto context = ApplicationContext::current();
    if (!context || !context->ui()) return;
    context->ui()->ShowPopupContentKey({.title = completed ? "mission_end_ok_title" : "mission_end_ko_title",
        .message = message,
        .positive = "mission_end_continue",
        .negative = "mission_end_restart",
        .positiveCallback = {nullptr, GoHome},
        .negativeCallback = {nullptr, FlyAgain},
        .clickableOnBG = false});
}

const char* MissionEndContentFactory::PageOf(const RW_FlightActivity& activity) {
    if (activity.IsCargoActivity) return "MissionEndContentCargo";
    if (activity.isExam()) return "MissionEndContentExam";
    if (activity.isChallenge()) return "MissionEndContentChallenge";
    if (activity.IsCharterActivity) return "CharterFleetMissionEndContent";
    if (activity.IsFreeFlightActivity) return "MissionEndContentFreeFlight";
    if (activity.IsLiveOpsEventFlightActivity) return "MissionEndContentLiveOps";
    return "MissionEndContentActivity";
}

void MissionEndContentFactory::ShowCannotBegin() {
    Time::scale = 1;
    auto context = ApplicationContext::current();
    if (context && context->ui()) context->ui()->HideLoading();
    ShowPlainEnd(false, "mission_fail_cannotbegin");
}

}  // namespace game
