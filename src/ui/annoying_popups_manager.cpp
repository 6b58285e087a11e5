/*
 * Builds one provider per joined feature and hands out turns. Makers are kept by turn, GreetAgain
 * makes providers from them and queues them in the order of the enum, and Dequeue shows the next
 * one when MayGreet allows it. A refused call leaves the queue as it is, so a later DequeuePopup
 * tries again.
 */
#include "ui/annoying_popups_manager.h"

#include "ui/application_context.h"
#include "ui/popups/dialogues_content.h"
#include "ui/ui_manager.h"

namespace game {

// Features join from static initialisers, whose order across source files is not fixed, so the map
// is created on first use.
static std::map<AnnoyingPopupsManager::Turn, AnnoyingPopupsManager::Maker>& Makers() {
    static std::map<AnnoyingPopupsManager::Turn, AnnoyingPopupsManager::Maker> makers;
    return makers;
}
AnnoyingPopupsManager::Maker AnnoyingPopupsManager::Join(Turn turn, Maker maker) { return std::exchange(Makers()[turn], maker); }
void AnnoyingPopupsManager::GreetAgain() {
    // The queue and this pointer do not own their providers, so both are cleared before the
    // assignments below destroy the old ones.
    m_currentProvider = nullptr;
    m_popupQueue.clear();
    m_greeted.clear();
    for (auto& [turn, maker] : Makers()) if (maker) m_popupQueue.push_back((m_providers[turn] = maker()).get());
}
void AnnoyingPopupsManager::TakeAnotherTurn(Turn turn) {
    auto provider = m_providers.find(turn);
    if (provider == m_providers.end() || std::ranges::find(m_popupQueue, provider->second.get()) != m_popupQueue.end()) return;
    m_popupQueue.push_front(provider->second.get());
    if (!m_currentProvider) Dequeue();
}

bool AnnoyingPopupsManager::MayGreet() {
    auto context = ApplicationContext::current();
    if (!context || !context->ui() || context->IsTutorialInProgress) return false;
    // The hooks may be unset, and calling an empty std::function throws.
    for (auto* isShown : {&IsRewardPopupVisible, &IsOpeningBox, &IsCelebrating}) if (*isShown && (*isShown)()) return false;
    bool isHome = false;
    for (auto& content : context->ui()->GetVisibleContents()) {
        if (!content || content->currentTargetState() != UIContent::TargetState::VISIBLE) continue;
        if (dynamic_cast<DialoguesContent*>(content.Get())) return false;               // a colleague speaks
        // No early return, since a dialogue may come later in the list.
        isHome |= content->contentName() == "HomeContent";
    }
    return isHome;
}
void AnnoyingPopupsManager::Dequeue() {
    if (!MayGreet()) return;
    // A provider that can still show something keeps its turn.
    if (!m_currentProvider || !m_currentProvider->CanShowPopup()) {
        m_currentProvider = m_popupQueue.empty() ? nullptr : m_popupQueue.front();
        if (m_currentProvider) m_popupQueue.pop_front();
    }
    for (auto& [turn, provider] : m_providers)
        if (provider.get() == m_currentProvider && provider->CanShowPopup()) m_greeted.insert(turn);
    // One with nothing to show calls back into Dequeue at once, which takes the next until the
    // queue is empty.
    if (m_currentProvider) m_currentProvider->TryShowPopup({nullptr, &AnnoyingPopupsManager::DequeuePopup});
}

}  // namespace game
