#pragma once
#include "engine/ui_kit.h"
#include "model/server.h"

namespace game {

class AssetBundleManager;
class AudioManager;
class NotificationsManager;
class ServerPlayFab;
class UIManager;
class UISceneAnimatorManager;

// Through this every page and manager reaches the others:
//     ApplicationContext::current()->ui()->ShowToastMessage("airplane", text);
class ApplicationContext : public Object {
public:
    struct Managers {
        Ref<UIManager> ui;
        Ref<UISceneAnimatorManager> animators;
        Ref<Component> audio, assetBundles, notifications;               // of subsystems that stand on this one
    };
    explicit ApplicationContext(Managers managers) : m_m(std::move(managers)) {}

    static Ref<ApplicationContext> current() { return m_current.get(); }
    static void SetCurrent(std::shared_ptr<ApplicationContext> context);
    static void MakeSureOfCurrent();                                     // for a level or a page that was started by itself
    static inline Event<Managers&> OnMakingFallback;                     // then managers that stand on this one bring themselves in
    static inline Event<ApplicationContext&> OnLeavingContext, OnEnteringContext;
    static inline Event<> OnServerPlayFabSet, OnTutorialUpdate, OnTutorialFinish;

    const Ref<UIManager>& ui() const { return m_m.ui; }
    const Ref<UISceneAnimatorManager>& animatorManager() const { return m_m.animators; }

    // To use one of these, include its header. There is no server object until the player has logged in.
    template<class T = AudioManager> Ref<T> audioManager() const { return dynamic_cast<T*>(m_m.audio.Get()); }
    template<class T = AssetBundleManager> Ref<T> assetBundleManager() const { return dynamic_cast<T*>(m_m.assetBundles.Get()); }
    template<class T = NotificationsManager> Ref<T> notificationsManager() const { return dynamic_cast<T*>(m_m.notifications.Get()); }
    template<class T = ServerPlayFab> Ref<T> serverPlayFab() const { return dynamic_cast<T*>(m_serverPlayFab.get()); }
    Ref<IServer> server() const { return m_serverPlayFab.get(); }
    void SetServerPlayFab(std::shared_ptr<IServer> server);
    bool isServerPlayfabInitialized() const { return m_serverPlayFab && m_serverPlayFab->isInitialized(); }

    // Hands the canvases of a scene, in a node with an AppContextReferences, to the UI manager.
    void SetContextReferences(const Node& references);

    Event<> OnApplicationRestart;                                        // managers reset themselves here
    void Restart();                                                      // back to the boot page
    bool forceTutorial = false;                                          // the boot page is to start the tutorial; survives a restart
    bool IsTutorialInProgress = false;

private:
    static inline std::shared_ptr<ApplicationContext> m_current;
    Managers m_m;
    std::shared_ptr<IServer> m_serverPlayFab;
};

// The canvases that a scene offers to the UI manager.
class AppContextReferences : public Component {
public:
    std::vector<Ref<Canvas>> scaledCanvases, nonScaledCanvases;          // one for each layer order
    Ref<Canvas> fullHdCanvas;
    FIELDS(scaledCanvases, nonScaledCanvases, fullHdCanvas)
};

// Null while no page can be shown, as in a level that was started by itself.
inline Ref<UIManager> UI() { return ApplicationContext::current() ? ApplicationContext::current()->ui() : Ref<UIManager>(); }

}  // namespace game
