#pragma once
#include "foundation/singleton.h"
#include "model/server.h"

#include <deque>

namespace game {

class BaseNotificationModel;
class UIManager;

// A manager with something to tell the player: the notification manager takes it from here, one by one.
template<class T> class NotificationsHolderSingleton : public Singleton<T> {
public:
    bool HasNotificationsToShow() const { return !NotificationQueue.empty(); }
    std::shared_ptr<BaseNotificationModel> GetNextNotification() {       // the oldest; null when there is none
        if (NotificationQueue.empty()) return nullptr;
        auto next = std::move(NotificationQueue.front());
        NotificationQueue.pop_front();
        return next;
    }
protected:
    std::deque<std::shared_ptr<BaseNotificationModel>> NotificationQueue;
};

// The manager of a feature: knows the player's data and the UI and, where it says so, its API client and its view settings.
//     class InboxManager : public ManagerBase<InboxManager>
template<class TSelf, class TApi = void, class TConfig = void> class ManagerBase;

template<class TSelf> class ManagerBase<TSelf> : public Singleton<TSelf> {
public:
    virtual bool IsEnabled() const = 0;               // is the feature switched on?

    // Without player data it takes those of each later login.
    void Initialize(Ref<PlayerData> playerData, Ref<UIManager> uiManager) {
        m_uiManager = std::move(uiManager);
        if (playerData) m_playerData = std::move(playerData);
        else PlayFabPlayerData::OnCreatePlayerData.Add(this, &ManagerBase::UpdatePlayerData);
    }
    void UpdatePlayerData(Ref<PlayerData> playerData) { m_playerData = std::move(playerData); }

protected:
    Ref<PlayerData> m_playerData;
    Ref<UIManager> m_uiManager;
};

template<class TSelf, class TApi> class ManagerBase<TSelf, TApi> : public ManagerBase<TSelf> {
public:
    using ManagerBase<TSelf>::Initialize;
    void Initialize(Ref<PlayerData> playerData, Ref<UIManager> uiManager, std::shared_ptr<TApi> api) {
        m_api = std::move(api);
        ManagerBase<TSelf>::Initialize(std::move(playerData), std::move(uiManager));
    }
protected:
    std::shared_ptr<TApi> m_api;
};

template<class TSelf, class TApi, class TConfig> class ManagerBase : public ManagerBase<TSelf, TApi> {
public:
    using ManagerBase<TSelf, TApi>::Initialize;
    void Initialize(Ref<PlayerData> playerData, Ref<UIManager> uiManager, std::shared_ptr<TConfig> config) {
        m_config = std::move(config);
        ManagerBase<TSelf>::Initialize(std::move(playerData), std::move(uiManager));
    }
    void Initialize(Ref<PlayerData> playerData, Ref<UIManager> uiManager, std::shared_ptr<TApi> api, std::shared_ptr<TConfig> config) {
        this->m_api = std::move(api);
        Initialize(std::move(playerData), std::move(uiManager), std::move(config));
    }
protected:
    std::shared_ptr<TConfig> m_config;
};

}  // namespace game
