#include "flight/overlay/flight_pages.h"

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
// The yellow key is the next step.
static void Ask(const char* title, const std::string& message, bool tryAgain) {
    auto context = ApplicationContext::current();
    if (!context || !context->ui()) return;
    const Callback<> home{nullptr, GoHome}, again{nullptr, FlyAgain};
    context->ui()->ShowPopupContentKey({.title = title,
        .message = message,
        .positive = tryAgain ? "mission_end_restart" : "mission_end_continue",
        .negative = tryAgain ? "mission_end_continue" : "mission_end_restart",
        .positiveCallback = tryAgain ? again : home,
        .negativeCallback = tryAgain ? home : again,
        .clickableOnBG = false});
}
void MissionEndContentFactory::ShowPlainEnd(const char* title, const std::string& message, bool completed) {
    Ask(title, message, !completed);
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
    Ask("mission_end_ko_title", "mission_fail_cannotbegin", false);
}

}  // namespace game
