#include "ui/tooltips/tooltip_manager.h"

#include "ui/small_components.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(TooltipView)
COMPONENT(TooltipOverlayView)
COMPONENT(TooltipContent, UIContent)
COMPONENT(TooltipTriggerView)
COMPONENT(TooltipTrackableTriggerView, TooltipTriggerView)
COMPONENT(TooltipHideOnDrag)

void TooltipManager::Initialize(Ref<UIManager> uiManager) {
    _uiManager = std::move(uiManager);
    ShowTooltip.Add(this, &TooltipManager::OnShowTooltip);
}
void TooltipManager::OnShowTooltip(std::string text, Rect worldRect) {
    auto content = _uiManager ? _uiManager->GetOrLoadContentForCurrentPageFromTemplate<TooltipContent>(TOOLTIP_CONTENT_NAME) : nullptr;
    if (!content) return;
    content->Initialize(text, worldRect);
    content->Show();
}

void TooltipContent::Initialize(const std::string& text, Rect worldRect) {
    if (_tooltipView->IsActive()) _tooltipView->HideTooltip(false);
    _overlayView->node->SetActive(true);
    _tooltipView->ShowTooltip(text, worldRect);
}
void TooltipContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    TooltipManager::Instance().HideTooltip.Add(this, &TooltipContent::OnHide);
}
void TooltipContent::ContentWillDisappear() {
    UIContent::ContentWillDisappear();
    TooltipManager::Instance().HideTooltip.Remove(this, &TooltipContent::OnHide);
}
void TooltipContent::OnHide() {
    _overlayView->node->SetActive(false);
    _tooltipView->HideTooltip(true);
}

// ---- Bubble -------------------------------------------------------------------------------------------------------------
void TooltipView::ShowTooltip(const std::string& text, Rect worldRect) {
    node->SetLocalScale(Vec3(0));
    node->GetOrAdd<CanvasGroup>().SetAlpha(0);
    Show();
    _tooltipText->SetText(text);
    StartRoutine(Place(worldRect));
}
// The bubble's size is known once its new text is laid out.
Routine TooltipView::Place(Rect worldRect) {
    Layout::RebuildNow(*_tooltipRect);
    co_await NextFrame();
    co_await NextFrame();
    FitTooltipOnScreen(worldRect);
}
void TooltipView::FitTooltipOnScreen(Rect worldRect) {
    float halfWidth = worldRect.Width() / 2, pointer = _tooltipStart->Size().y, reach = _tooltipRect->Size().x + pointer;
    node->SetPosition(Vec3(worldRect.Center(), 0));
    Vec2 at = node->Rectangle()->AnchoredPosition();

    bool left = at.x - reach - _margin.x > 0;
    _tooltipStart->node->SetLocalScale({1, left ? 1.0f : -1.0f, 1});
    _tooltipStart->SetAnchoredPosition({left ? -halfWidth : halfWidth, 0});
    float above = at.y + _tooltipRect->Size().y - _offsetY + _margin.y - _tooltipParent->Size().y;      // what would stick out at the top
    _tooltipRect->SetAnchoredPosition({left ? -(halfWidth + reach) : halfWidth + pointer, -_offsetY - (above > 0 ? above + _margin.y : 0)});

    Show();
    Animate(1, 1, _showDuration, Ease::OutBack, {});
}
void TooltipView::HideTooltip(bool animate) {
    if (!node->ActiveSelf()) return;
    if (animate) Animate(0, 0, _hideDuration, Ease::InBack, {this, &TooltipView::Hide}); else Hide();
}
void TooltipView::Animate(float scale, float alpha, float seconds, Ease ease, Callback<> done) {
    _sequence.Complete();
    _sequence = Sequence().Append(Tweens::Scale(node, Vec3(scale), seconds).SetEase(ease))
                          .Join(Tweens::Fade(&node->GetOrAdd<CanvasGroup>(), alpha, seconds)).Play().OnComplete(done);
}

// ---- Triggers -----------------------------------------------------------------------------------------------------------
void TooltipTriggerView::OnPointerDown(PointerEvent&) { TooltipManager::Instance().ShowTooltip(Text(), GetWorldRect(RelativeTo())); }
void TooltipTrackableTriggerView::OnPointerDown(PointerEvent& e) {
    TooltipTriggerView::OnPointerDown(e);
    ItemClicked(_trackId, _scenario);
}
void TooltipHideOnDrag::OnCreate() {
    Hide();
    _overlayButton->clicked.Add(this, &TooltipHideOnDrag::Hide);
}

}  // namespace game
