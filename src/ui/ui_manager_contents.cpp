// The ready-made contents: popups, overlays, toasts, indicators, the loading page, tooltips, dialogues, and the back key.
#include "ui/input_observable.h"
#include "ui/popups/dialogues_content.h"
#include "ui/popups/toast_message_content.h"
#include "ui/popups/tool_tip_content.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/popups/ui_overlay_message.h"
#include "ui/popups/ui_popup_content.h"
#include "ui/ui_manager.h"
#include "ui/widgets/ui_activity_indicator.h"

namespace game {

// A fresh content for one showing. None when its template is missing, which is in the log by then.
template<class T, class M> Ref<T> UIManager::ShowExtra(const std::string& name, const M& message, void (T::*fill)(M)) {
    // Goes through load, buffer id, filling and showing in that order for popups and overlays
    // alike, with the method that reads the message passed in as fill.
    auto content = LoadContentExtraFromTemplate<T>(name);
    if (!content) return {};
    // EnqueueShow picks the queue by this id, so it has to be set before the content is shown.
    content->m_queueBufferId = message.queueBufferId;
    (content.Get()->*fill)(message);
    content->Show(message.queuePushMode);
    return content;
}

// ---- Popups and overlays ------------------------------------------------------------------------------------------------
Ref<UIPopupContent> UIManager::ShowPopupContentKey(const PopupMessage& message) {
    return ShowExtra(m_popupContentTemplateName, message, &UIPopupContent::InitWithParamsKey);
}
Ref<UIPopupContent> UIManager::ShowPopupContentStrings(const PopupMessage& message) {
    return ShowExtra(m_popupContentTemplateName, message, &UIPopupContent::InitWithParamsStrings);
}
// Clears the way for one popup that does not queue. The buffers and the running queue are emptied
// before it comes and once more when it has hidden, so whatever was enqueued in the meantime goes
// as well.
void UIManager::ShowCriticalPopupContentKey(const PopupMessage& message) {
    auto discard = [this] {
        // A buffer without a stored status counts as UNLOCKED in EnqueueShow, so locks end here,
        // too.
        m_queueBuffersEnabled.Clear();
        FlushAllQueues();
    };
    // This comes before the flush because a queued overlay is found at the head of
    // m_enqueuedForShow, which the flush empties.
    DismissCurrentVisibleOverlayMessage();
    // The queues are emptied even if the popup's template turns out to be missing.
    discard();
    auto popup = LoadContentExtraFromTemplate<UIPopupContent>(m_popupContentTemplateName);
    if (!popup) return;
    popup->InitWithParamsKey(message);
    popup->OnHideCompletedOneShot.Once(this, discard);
    popup->ShowImmediately();
}
// Keeps to the order of ShowExtra, with buffer and mode as arguments: the id and the content have
// to be in place before Show.
Ref<UIGenericPopup> UIManager::ShowGenericPopup(std::shared_ptr<GenericPopupContext> context, QueuePushMode mode, QueueBufferId buffer) {
    auto popup = LoadContentExtraFromTemplate<UIGenericPopup>(m_genericPopupTemplateName);
    if (!popup) return {};
    popup->m_queueBufferId = buffer;
    popup->InitContent(std::move(context));
    popup->Show(mode);
    return popup;
}
Ref<UIOverlayMessage> UIManager::ShowOverlayMessage(const OverlayMessage& message) {
    return ShowExtra(m_overlayMessageTemplateName, message, &UIOverlayMessage::InitWithParamsString);
}
Ref<UIOverlayMessage> UIManager::ShowOverlayMessageKey(const OverlayMessage& message) {
    return ShowExtra(m_overlayMessageTemplateName, message, &UIOverlayMessage::InitWithParamsKey);
}
// While a queued content is on screen, only that one is considered: it goes if it is an overlay
// and its buffer is listed. An empty list stands for any buffer, while {LOW_PRI} leaves an overlay
// of DEFAULT alone.
void UIManager::DismissCurrentVisibleOverlayMessage(const std::vector<QueueBufferId>& buffers) {
    auto queued = VisibleQueuedContent();
    if (!queued) {
        // With nothing queued on screen, overlays shown outside the queue are hidden whatever
        // buffers were asked for. The loop runs over a copy, so m_visibleContents may change
        // meanwhile.
        for (auto& c : Contents(m_visibleContents)) if (As<UIOverlayMessage>(c)) c->Hide();
        return;
    }
    auto overlay = As<UIOverlayMessage>(queued);
    bool meant = buffers.empty() || std::find(buffers.begin(), buffers.end(), queued->m_queueBufferId) != buffers.end();
    if (overlay && meant) overlay->DismissButtonPressed();
}

// ---- Toasts -------------------------------------------------------------------------------------------------------------
void UIManager::ShowToastMessage(const std::string& iconName, const std::string& message, int priority) {
    auto toast = LoadContentExtraFromTemplate<ToastMessageContent>(m_toastMessageContentTemplateName);
    if (!toast) return;
    toast->InitMessage(iconName, message);
    // Icon and text are kept beside the content because ShowNextToast needs them to build the
    // toast anew after sending it back.
    m_prioritizedQueue.push_back({toast, priority, iconName, message});
    ShowNextToast();
}
// A popup is read first, and one that comes over a toast sends it back. What has failed is told at once: it may have been tapped there.
void UIManager::ShowNextToast() {
    // The target state counts, not the present look: a popup that is still coming in holds toasts
    // back already, and one on its way out no longer does.
    auto isPopup = [](auto& c) {
        return c && c->category() == UIContent::Category::POPUP && c->currentTargetState() == UIContent::TargetState::VISIBLE;
    };
    const bool popup = std::ranges::any_of(m_visibleContents, isPopup) || std::ranges::any_of(m_transitioningContents, isPopup);
    auto waits = [&](const Toast& toast) { return popup && !toast.icon.starts_with("close"); };
    if (m_toast.content) {
        // A running toast blocks the next one. It is sent back only if it has to wait for a popup
        // and is not leaving already.
        if (!waits(m_toast) || m_toast.content->currentTargetState() != UIContent::TargetState::VISIBLE) return;
        m_toast.content->Hide();
        // m_toast must be empty before ShowToastMessage, which calls this method again and could
        // otherwise not pick another toast.
        const Toast later = std::exchange(m_toast, {});
        // A fresh content is loaded, as the old one is still hiding. It joins the end of the
        // queue, behind others of equal priority.
        return ShowToastMessage(later.icon, later.message, later.priority);
    }
    // Being allowed now outweighs priority. With a popup up, a "close" toast of priority 1 gives
    // (true, 1) and beats another of priority 5 with (false, 5).
    auto less = [&](auto& a, auto& b) { return std::pair(!waits(a), a.priority) < std::pair(!waits(b), b.priority); };
    auto next = std::max_element(m_prioritizedQueue.begin(), m_prioritizedQueue.end(), less);        // the first of the highest
    // If even the best one waits, they all do, since any that may show would have ranked above it.
    if (next == m_prioritizedQueue.end() || waits(*next)) return;
    m_toast = *next;
    // m_toast holds its own copy by now, because erasing does away with the element that next
    // points to.
    m_prioritizedQueue.erase(next);
    m_toast.content->Show();
}

// ---- Indicators ---------------------------------------------------------------------------------------------------------
void UIManager::ShowFullScreenActivityIndicator(bool allowInput, std::optional<Vec3> position) {
    // Done before the check for an indicator, since HideFullScreenActivityIndicator binds the key
    // again without one, too.
    BindBackKey(false);
    if (!m_fullscreenActivityIndicator) return;
    // ShowFullScreenActivityIndicatorImmediately may have left its linear curve behind.
    m_fullscreenActivityIndicator->RestoreAnimationCurve();
    m_fullscreenActivityIndicator->ShowImmediately();
    m_fullscreenActivityIndicator->EnableInput(allowInput, position);
}
void UIManager::ShowFullScreenActivityIndicatorImmediately(bool allowInput) {
    ShowFullScreenActivityIndicator(allowInput);
    // The curve is set after the call, which would otherwise put the usual one back.
    if (m_fullscreenActivityIndicator) m_fullscreenActivityIndicator->SetAnimationCurve(Curve::Linear(0, 0, 1, 1));
}
// Without an indicator nothing happens, and completed is not called. The callback is registered
// before the hide begins so that it cannot miss the end.
static void HideThen(const Ref<UIActivityIndicator>& indicator, const Callback<>& completed) {
    if (!indicator) return;
    if (completed) indicator->OnHideCompletedOneShot.Once(completed);
    indicator->Hide();
}
void UIManager::HideFullScreenActivityIndicator(const Callback<>& completed) {
    HideThen(m_fullscreenActivityIndicator, completed);
    // The key works again as soon as the hide is asked for, not when it has ended.
    BindBackKey(true);
}
void UIManager::ShowActivityIndicator() { if (m_activityIndicator) m_activityIndicator->ShowImmediately(); }
void UIManager::HideActivityIndicator(const Callback<>& completed) { HideThen(m_activityIndicator, completed); }
void UIManager::ShowNotification() { if (m_notificationContent) m_notificationContent->ShowImmediately(); }

// ---- Loading page, tooltips, dialogues ----------------------------------------------------------------------------------
Ref<UIContent> UIManager::ShowLoading(Callback<> onLoadingAppeared) {
    auto loading = GetOrLoadContentForCurrentPageFromTemplate("LoadingContent");
    if (!loading) return {};
    BindBackKey(false);
    loading->OnHideStarted.Once(this, [this](auto&) { BindBackKey(true); });             // whoever hides it
    // A page that is already up has no transition left to complete, so the callback is run
    // directly.
    if (loading->transitionState() == UIContent::TransitionState::VISIBLE) {
        onLoadingAppeared();
        return loading;
    }
    // The page may have been loaded earlier and lie below siblings that came after it.
    loading->node->SetLast();
    loading->OnTransitionCompletedOneShot.Once(std::move(onLoadingAppeared));
    loading->ShowImmediately();
    return loading;
}
// The back key needs no care here: the handler that ShowLoading put on OnHideStarted binds it
// again.
void UIManager::HideLoading() {
    if (auto loading = GetContentByName("LoadingContent")) loading->Hide();
}
Ref<ToolTipContent> UIManager::ShowToolTip(RectTransform& target, const ToolTipMessage& message) {
    auto tip = GetOrLoadContentForCurrentPageFromTemplate<ToolTipContent>();
    if (!tip) return {};
    // This has to be asked before Init, which gives the tip its new target.
    bool again = tip->Target() == &target;
    tip->Hide();
    tip->Init(target, message);
    // Asking again for the target whose tip is up works as a switch: the tip hides and stays away.
    // For another target, or once it is fully hidden, it is shown.
    if (!again || tip->transitionState() == UIContent::TransitionState::HIDDEN) tip->Show();
    return tip;
}
void UIManager::HideToolTip() { if (auto tip = GetContentByName("ToolTipContent")) tip->Hide(); }
Ref<DialoguesContent> UIManager::ShowDialogues(const Dialogue& dialogue) {
    auto dialogues = LoadContentExtraFromTemplate<DialoguesContent>(m_dialoguesTemplateName);
    if (!dialogues) return {};
    dialogues->InitWith(dialogue);
    dialogues->ShowImmediately();
    return dialogues;
}

UIManager::Contents UIManager::VisibleFromTop() const {
    Contents all = GetVisibleContents();
    std::ranges::reverse(all);                        // of two in one place the later one is on top
    // The sort is stable, so equal keys keep the reversed order: A with key 1, then B and C with
    // key 2, come out as C, B, A.
    std::ranges::stable_sort(all, std::greater(), [](auto& content) { return content->SortKey(); });
    return all;
}

// ---- The back key -------------------------------------------------------------------------------------------------------
void UIManager::BindBackKey(bool on) {
    // Forgets the answer to an earlier press, whether the key is being bound or released.
    BackTaken = false;
    if (!m_navigationInputObservable) return;
    auto& pressed = m_navigationInputObservable->CancelPressed;
    if (on) pressed.Add(this, &UIManager::OnCancelPressed); else pressed.Remove(this, &UIManager::OnCancelPressed);
}
// Offers the press to the visible contents from the top down until one takes it. BackTaken stays
// false if the key is switched off, the manager is not idle or no content wants it.
void UIManager::OnCancelPressed() {
    BackTaken = false;
    if (!BackButtonEnabled || state() != State::IDLING) return;
    for (auto& content : VisibleFromTop()) if (content && content->ContentBackNavigation()) { BackTaken = true; return; }
}

}  // namespace game
