#pragma once
#include "engine/engine.h"

namespace game {

class UIManager;
class UISceneAnimatorManager;

// Starts the game proper, in the intro scene: makes the application context and opens the boot page, which goes on from there. What
// has to be ready before the first page begins with ApplicationContext::OnEnteringContext.
class GameInitializer : public Component {
protected:
    void OnCreate() override;
    void OnStart() override;
private:
    void Initialize();
    Ref<UIManager> m_uiManager;
    Ref<UISceneAnimatorManager> m_sceneAnimatorManager;
    Ref<Component> m_audioManager, m_assetBundleManager, m_notificationsManager;
    FIELDS(m_uiManager, m_sceneAnimatorManager, m_audioManager, m_assetBundleManager, m_notificationsManager)
};

}  // namespace game
