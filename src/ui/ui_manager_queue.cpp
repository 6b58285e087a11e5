#include "ui/ui_manager.h"

#include "foundation/collections/queue_extension.h"

namespace game {

void UIManager::ManageMutexConflictsFromContent(UIContent& caller) {
    for (auto list : {m_tempContents, m_currentContents})
        for (auto& c : list) if (c && c != &caller) c->HandleConflictWithOtherContent(caller);
}

void UIManager::EnqueueShow(UIContent& content, QueuePushMode mode) {
    Buffer& buffer = m_queueBuffers[content.m_queueBufferId];
    Contents& queue = buffer.locked ? buffer.waiting : m_enqueuedForShow;
    Contents replaced;
    size_t at = queue.size();
    if (mode == QueuePushMode::FRONT) at = std::min<size_t>(1, at);      // behind the one on screen
    if (mode == QueuePushMode::REPLACE_SAME_ID) {
        auto same = [&](UIContent& c) { return c.m_replaceID == content.m_replaceID; };
        at = std::find_if(queue.begin(), queue.end(), [&](auto& c) { return c && same(*c); }) - queue.begin();
        replaced = TakeOut(queue, same);
    }
    queue.insert(queue.begin() + std::min(at, queue.size()), &content);
    Discard(replaced);
    ShowNextQueued();
}
// Each frame, too, since the one before may have gone in any way, perhaps together with all that wait.
void UIManager::ShowNextQueued() {
    std::erase(m_enqueuedForShow, nullptr);
    if (!m_enqueuedForShow.empty()) m_enqueuedForShow[0]->ConflictResolved();            // nothing new when it is on screen already
}
void UIManager::LeaveQueues(UIContent& content) {
    auto self = [&](UIContent& c) { return &c == &content; };
    TakeOut(m_enqueuedForShow, self);
    for (auto& [id, buffer] : m_queueBuffers) TakeOut(buffer.waiting, self);
    std::erase_if(m_prioritizedQueue, [&](auto& q) { return !q.content || q.content == &content; });
    if (m_toast.content == &content) m_toast = {};
}
Ref<UIContent> UIManager::VisibleQueuedContent() const {
    Ref<UIContent> first = m_enqueuedForShow.empty() ? nullptr : m_enqueuedForShow[0];
    return first && first->transitionState() != UIContent::TransitionState::HIDDEN ? first : nullptr;
}

void UIManager::SetQueueBufferStatus(QueueBufferId id, BufferQueueStatus status, BufferQueueLockMode mode) {
    Buffer& buffer = m_queueBuffers[id];
    buffer.locked = status == BufferQueueStatus::LOCKED;
    auto own = [&](UIContent& c) { return c.m_queueBufferId == id; };
    if (buffer.locked) {
        if (mode == BufferQueueLockMode::FLUSH_RUNNING) Discard(TakeOut(m_enqueuedForShow, own));
        bool front = mode == BufferQueueLockMode::TRANSFER_FRONT_RUNNING;
        if (front || mode == BufferQueueLockMode::TRANSFER_BACK_RUNNING) {
            auto moved = TakeOut(m_enqueuedForShow, [&](UIContent& c) { return own(c) && c.m_isWaiting; });      // not the one on screen
            buffer.waiting.insert(front ? buffer.waiting.begin() : buffer.waiting.end(), moved.begin(), moved.end());
        }
        DismissCurrentVisibleOverlayMessage({id});
    } else {
        auto waiting = std::exchange(buffer.waiting, {});
        m_enqueuedForShow.insert(m_enqueuedForShow.end(), waiting.begin(), waiting.end());
    }
}
void UIManager::SetAllQueueBuffersStatus(BufferQueueStatus status, BufferQueueLockMode mode, const std::vector<QueueBufferId>& ignore) {
    for (auto id : {QueueBufferId::DEFAULT, QueueBufferId::LOW_PRI})
        if (std::find(ignore.begin(), ignore.end(), id) == ignore.end()) SetQueueBufferStatus(id, status, mode);
}
void UIManager::FlushQueueBuffer(QueueBufferId id, bool flushRunning) {
    Discard(std::exchange(m_queueBuffers[id].waiting, {}));
    if (flushRunning) Discard(TakeOut(m_enqueuedForShow, [&](UIContent& c) { return c.m_queueBufferId == id; }));
}
void UIManager::FlushAllQueues() {                                       // at once, so that nothing comes up in between
    Contents all = std::exchange(m_enqueuedForShow, {});
    for (auto& [id, buffer] : m_queueBuffers) {
        all.insert(all.end(), buffer.waiting.begin(), buffer.waiting.end());
        buffer.waiting.clear();
    }
    Discard(all);
}

}  // namespace game
