#include "ui/annoying_popups_manager.h"

#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

static std::map<AnnoyingPopupsManager::Turn, AnnoyingPopupsManager::Maker>& Makers() {
    static std::map<AnnoyingPopupsManager::Turn, AnnoyingPopupsManager::Maker> makers;
    return makers;
}
AnnoyingPopupsManager::Maker AnnoyingPopupsManager::Join(Turn turn, Maker maker) { return std::exchange(Makers()[turn], maker); }
AnnoyingPopupsManager::AnnoyingPopupsManager() { for (auto& [turn, maker] : Makers()) if (maker) m_popupQueue.push_back(maker()); }

bool AnnoyingPopupsManager::MayGreet() {
    auto context = ApplicationContext::current();
    if (!context || !context->ui() || context->IsTutorialInProgress || (IsRewardPopupVisible && IsRewardPopupVisible())) return false;
    for (auto& content : context->ui()->GetVisibleContents())
        if (content && content->contentName() == "HomeContent") return content->currentTargetState() == UIContent::TargetState::VISIBLE;
    return false;
}
void AnnoyingPopupsManager::Dequeue() {
    if (!MayGreet()) return;
    if (!m_currentProvider || !m_currentProvider->CanShowPopup())
        m_currentProvider = m_next < m_popupQueue.size() ? m_popupQueue[m_next++].get() : nullptr;
    if (m_currentProvider) m_currentProvider->TryShowPopup({nullptr, &AnnoyingPopupsManager::DequeuePopup});
}

}  // namespace game
