/*
 * Switches between application contexts and keeps IServer::current in step with the current one.
 * MakeSureOfCurrent builds a context from the UI template when there is none with a UI, and
 * Restart leads the running one back to its first page. Listeners are told through events around
 * these steps, so the order matters.
 */
#include "ui/application_context.h"

#include "ui/animators/ui_scene_animator.h"
#include "ui/tooltips/tooltip_manager.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(AppContextReferences)

void ApplicationContext::SetCurrent(std::shared_ptr<ApplicationContext> context) {
    if (!context || context == m_current) return;
    if (m_current) OnLeavingContext(*m_current);
    m_current = std::move(context);
    // Set before OnEnteringContext, so that its listeners already find the new server.
    IServer::current = m_current->server();
    OnEnteringContext(*m_current);
}
void ApplicationContext::MakeSureOfCurrent() {
    auto context = current();
    if (context && context->ui()) {
        if (!context->ui()->IsInitialized()) context->ui()->InitWith({}, {}, {});
        return;
    }
    Node& managers = Instantiate("UI/UIManager");
    auto ui = managers.GetBelow<UIManager>();
    Managers all{.ui = ui, .animators = managers.GetBelow<UISceneAnimatorManager>()};
    OnMakingFallback(all);
    SetCurrent(std::make_shared<ApplicationContext>(all));
    // The context is made current first, so code run by Init can reach it.
    ui->Init();
    TooltipManager::Instance().Initialize(ui);
}
void ApplicationContext::SetContextReferences(const Node& references) {
    auto r = references.Get<AppContextReferences>();
    m_m.ui->InitWith(r->scaledCanvases, r->nonScaledCanvases, r->fullHdCanvas);
}
void ApplicationContext::SetServerPlayFab(std::shared_ptr<IServer> server) {
    m_serverPlayFab = std::move(server);
    // Another context's server must not replace the one in use; SetCurrent picks it up when that
    // context becomes current.
    if (this == m_current.get()) IServer::current = m_serverPlayFab.get();
    OnServerPlayFabSet();
}
void ApplicationContext::Restart() {
    OnApplicationRestart();
    if (m_serverPlayFab) m_serverPlayFab->Dispose();
    m_m.ui->FlushAllQueues();
    // Cleared before the event, so that listeners read the new state.
    IsTutorialInProgress = false;
    OnTutorialUpdate();
    m_m.ui->PushNewPageFromTemplate("InitContent", Duplicates::Accept);  // takes the place of an older one
}

}  // namespace game
