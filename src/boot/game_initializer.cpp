#include "boot/game_initializer.h"

#include "app/audio_manager.h"
#include "app/quality.h"
#include "foundation/boot_timer.h"
#include "foundation/date_time_extensions.h"
#include "foundation/jobs/common_jobs.h"
#include "services/r_analytics.h"
#include "services/social_network.h"
#include "foundation/logger.h"
#include "ui/animators/ui_scene_animator.h"
#include "ui/application_context.h"
#include "ui/tooltips/tooltip_manager.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(GameInitializer)

void GameInitializer::OnCreate() {
    BootTimer::Checkpoint("intro_load");
    BootTimer::BeginSpan("ui_gap_awake_to_start");
    RAnalytics::SendFabricSceneChangedEvent();
    if (!verboseLog) Logger::Level = Logs::Level::Info;
}
void GameInitializer::OnStart() {
    BootTimer::EndSpan("ui_gap_awake_to_start");
    RAnalytics::SendFabricEventAttributeOnlyFirstTime(FabricEvents::InitEvents, "0 GAMEINITIALIZER START");
    BootTimer::BeginSpan("ui_gap_start_to_initialize");
    NextFrameExecutionJob::Start({this, &GameInitializer::Initialize});  // the scene's own picture comes first
}
// It takes a moment to be there, and somebody may sign in with it soon. Who he is it learns only once he has agreed.
static void StartSocialNetwork() {
    auto timed = BootTimer::Scope("FB.Init");
    auto& network = SocialNetwork::Get();
    if (network.IsInitialized()) return;
    network.CollectAdvertiserId(false);
    network.Initialize({});
}
void GameInitializer::Initialize() {
    BootTimer::EndSpan("ui_gap_start_to_initialize");
    StartSocialNetwork();
    {
        auto timed = BootTimer::Scope("ui_quality_init");
        QualityController::Init();
    }
    ApplicationContext::SetCurrent(std::make_shared<ApplicationContext>(ApplicationContext::Managers{
        m_uiManager, m_sceneAnimatorManager, m_audioManager, m_assetBundleManager, m_notificationsManager}));
    {
        auto timed = BootTimer::Scope("ui_manager_init");
        m_uiManager->Init();
        TooltipManager::Instance().Initialize(m_uiManager);
    }
    auto timed = BootTimer::Scope("ui_push_initcontent");
    m_uiManager->PushNewPageFromTemplate("InitContent");
}

// Who comes back on another evening is greeted. This object is gone as soon as the menu opens, long before he leaves.
static void RememberEndOfSession() {
    auto context = ApplicationContext::current();
    if (!context || !context->server() || context->server()->isTutorial) return;
    StoreTimeStamp("end_session_ts", context->server()->ServerTimeStamp());
}
ENGINE_AT_START((App::quitting.Add(nullptr, &RememberEndOfSession), true))

}  // namespace game
