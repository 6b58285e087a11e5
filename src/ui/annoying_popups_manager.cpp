#include "ui/annoying_popups_manager.h"

#include "ui/application_context.h"
#include "ui/ui_manager.h"

#include <deque>

namespace game {

static std::map<AnnoyingPopupsManager::Turn, AnnoyingPopupsManager::Maker>& Makers() { static std::map<AnnoyingPopupsManager::Turn, AnnoyingPopupsManager::Maker> makers; return makers; }
static std::optional<std::deque<std::unique_ptr<AnnoyingPopupProviderBase>>> queue;          // none: not built yet
static std::unique_ptr<AnnoyingPopupProviderBase> current;

bool AnnoyingPopupsManager::Join(Turn turn, Maker maker) {
    Makers()[turn] = maker;
    return true;
}
void AnnoyingPopupsManager::Reset() {
    queue.reset();
    current.reset();
}

static bool MayGreet() {
    auto context = ApplicationContext::current();
    if (!context || !context->ui() || context->IsTutorialInProgress) return false;
    if (AnnoyingPopupsManager::IsRewardPopupVisible && AnnoyingPopupsManager::IsRewardPopupVisible()) return false;
    for (auto& content : context->ui()->GetVisibleContents())
        if (content && content->contentName() == "HomeContent") return content->currentTargetState() == UIContent::TargetState::VISIBLE;
    return false;
}

void AnnoyingPopupsManager::DequeuePopup() {
    if (!queue) {
        queue.emplace();
        for (auto& [turn, maker] : Makers()) queue->push_back(maker());
    }
    if (!MayGreet()) return;
    if (!current || !current->CanShowPopup()) {
        auto done = std::move(current);                                  // it may be what called us
        if (queue->empty()) return;
        current = std::move(queue->front());
        queue->pop_front();
        if (done) World::Post([done = std::shared_ptr(std::move(done))] {});
    }
    current->TryShowPopup(&AnnoyingPopupsManager::DequeuePopup);
}

}  // namespace game
