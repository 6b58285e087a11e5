#include "features/inbox/notification.h"

namespace game {

COMPONENT(BaseNotificationView)

void BaseNotificationView::ShowNotification(const BaseNotificationModel& model, Callback<> gone) {
    UpdateViewData(model);
    node->SetActive(true);
    StartRoutine(ShowAnimation(std::move(gone)));
}
Routine BaseNotificationView::ShowAnimation(Callback<> gone) {
    m_showAnimation->Play();
    co_await RealSeconds(m_showAnimation->Duration() + m_pause);
    m_hideAnimation->Play();
    co_await RealSeconds(m_hideAnimation->Duration());
    gone();
}

}  // namespace game
