/*
 * Decides which content waits and which comes up next. The head of m_enqueuedForShow is the one on
 * screen or the next to appear, while m_queueBuffers hold back what was enqueued for a locked
 * buffer until it is unlocked. EnqueueShow chooses between the two by the buffer's status and then
 * has ShowNextQueued nudge the head. Locking can also drop the running contents of a buffer or
 * move its waiting ones back.
 */
#include "ui/ui_manager.h"

#include "foundation/collections/queue_extension.h"

namespace game {

void UIManager::ManageMutexConflictsFromContent(UIContent& caller) {
    // The loop copies both lists, so a content may leave them while it answers the conflict.
    for (auto list : {m_tempContents, m_currentContents})
        for (auto& c : list) if (c && c != &caller) c->HandleConflictWithOtherContent(caller);
}

void UIManager::EnqueueShow(UIContent& content, QueuePushMode mode) {
    const auto status = m_queueBuffersEnabled.Get(content.m_queueBufferId, BufferQueueStatus::UNLOCKED);
    Contents& queue = status == BufferQueueStatus::LOCKED ? m_queueBuffers[content.m_queueBufferId] : m_enqueuedForShow;
    Contents replaced;
    size_t at = queue.size();
    if (mode == QueuePushMode::FRONT) at = std::min<size_t>(1, at);      // behind the one on screen
    if (mode == QueuePushMode::REPLACE_SAME_ID) {
        auto same = [&](UIContent& c) { return c.m_replaceID == content.m_replaceID; };
        // The place is looked up before TakeOut shrinks the queue. With matches at 1 and 2 of
        // three, the new content goes in at 1; without a match it goes to the end.
        at = std::find_if(queue.begin(), queue.end(), [&](auto& c) { return c && same(*c); }) - queue.begin();
        replaced = TakeOut(queue, same);
    }
    InsertAt(queue, int(std::min(at, queue.size())), &content);
    // The new content is already in its place when the replaced ones go, in case their going
    // brings up the next in line.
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
    for (auto& [id, waiting] : m_queueBuffers) TakeOut(waiting, self);
    std::erase_if(m_prioritizedQueue, [&](auto& q) { return !q.content || q.content == &content; });
    // An empty m_toast lets ShowNextToast pick another.
    if (m_toast.content == &content) m_toast = {};
}
// A head that is still coming in or going out counts as visible; one that has not begun does not.
Ref<UIContent> UIManager::VisibleQueuedContent() const {
    Ref<UIContent> first = m_enqueuedForShow.empty() ? nullptr : m_enqueuedForShow[0];
    return first && first->transitionState() != UIContent::TransitionState::HIDDEN ? first : nullptr;
}

void UIManager::SetQueueBufferStatus(QueueBufferId id, BufferQueueStatus status, BufferQueueLockMode mode) {
    m_queueBuffersEnabled.Set(id, status);
    Contents& waiting = m_queueBuffers[id];
    // Unlocking ignores mode: whatever waited moves to the running queue.
    if (status == BufferQueueStatus::UNLOCKED) return Transfer(m_enqueuedForShow, waiting);

    if (mode == BufferQueueLockMode::FLUSH_RUNNING) FlushRunning(id);
    const bool front = mode == BufferQueueLockMode::TRANSFER_FRONT_RUNNING;
    if (front || mode == BufferQueueLockMode::TRANSFER_BACK_RUNNING) {
        auto fits = [&](UIContent& c) { return c.m_queueBufferId == id && c.m_isWaiting; };              // not the one on screen
        const Contents moved = TakeOut(m_enqueuedForShow, fits);
        // With C waiting and A, B moved, the front mode gives A, B, C and the back mode C, A, B.
        waiting.insert(front ? waiting.begin() : waiting.end(), moved.begin(), moved.end());
    }
    DismissCurrentVisibleOverlayMessage({id});
}
void UIManager::SetAllQueueBuffersStatus(BufferQueueStatus status, BufferQueueLockMode mode, const std::vector<QueueBufferId>& ignore) {
    for (auto id : {QueueBufferId::DEFAULT, QueueBufferId::LOW_PRI})
        if (std::find(ignore.begin(), ignore.end(), id) == ignore.end()) SetQueueBufferStatus(id, status, mode);
}
void UIManager::FlushQueueBuffer(QueueBufferId id, bool flushRunning) {
    Discard(std::exchange(m_queueBuffers[id], {}));
    if (flushRunning) FlushRunning(id);
}
void UIManager::FlushRunning(QueueBufferId id) {
    RemoveAllWithID(m_enqueuedForShow, id, [this](auto& content) { if (content) UnloadContent(*content); });
}
void UIManager::FlushAllQueues() {                                       // at once, so that nothing comes up in between
    Contents all = std::exchange(m_enqueuedForShow, {});
    for (auto& [id, waiting] : m_queueBuffers) Transfer(all, waiting);
    Discard(all);
}

}  // namespace game
