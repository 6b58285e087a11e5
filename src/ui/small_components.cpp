#include "ui/small_components.h"

#include "app/master.h"
#include "foundation/scroll_view_helper.h"

namespace game {

COMPONENT(ScrollRectFocus)
COMPONENT(ForceLastChildIndex)
COMPONENT(LoadingIndicator)
COMPONENT(TabletCanvasScaler)
COMPONENT(CheatVisibility)
COMPONENT(MotionSequencePlayer)

void ScrollRectFocus::CenterOnItem(const RectTransform& target) {
    Canvas::UpdateAll();                                                 // a row that was just filled has no size yet
    auto scroll = ScrollRect();
    scroll->SetNormalizedPosition({ScrollViewHelper::CalculateFocusedScrollPosition(*scroll, target).x, scroll->NormalizedPosition().y});
}

void ForceLastChildIndex::OnUpdate() {
    Node* parent = node->Parent();
    if (parent && parent->Children().back() != node) node->SetLast();
}

void LoadingIndicator::OnEnable() { _tween = Tweens::Rotate(_image->node, {0, 0, -360}, _duration).SetEase(Ease::Linear).SetLoops(-1); }

void TabletCanvasScaler::OnStart() { node->Get<Canvas>()->match = Master::IsTablet ? 0 : 1; }

}  // namespace game
