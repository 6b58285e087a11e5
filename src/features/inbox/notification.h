#pragma once
#include "engine/engine.h"

namespace game {

// The smaller value is shown first.
enum class NotificationType { Mission = 1, AirplaneUpgrades = 2, SpendingEvents = 3 };

// Something good to tell. A feature derives its own, with what its toast shows, and puts it into its queue.
// Money that the toast brings may be held back for it (PlayerWallet::HideFromCurrencyBar): it is revealed once the toast has gone.
class BaseNotificationModel : public Object {
public:
    virtual NotificationType GetNotificationType() const = 0;
};

// The toast of one kind, on a template made of "UI/News/Toast". Most only fill in their words.
class BaseNotificationView : public Component {
public:
    void ShowNotification(const BaseNotificationModel& model, Callback<> gone);

protected:
    virtual void UpdateViewData(const BaseNotificationModel& model) = 0;
    virtual Routine ShowAnimation(Callback<> gone);   // calls back exactly once: in, a pause to read, out
    Ref<Sequencer> m_showAnimation, m_hideAnimation;
    float m_pause = 1;                                // seconds
    FIELDS(m_showAnimation, m_hideAnimation, m_pause)
};

}  // namespace game
