#include "ui/small_components.h"

#include "app/master.h"
#include "foundation/scroll_view_helper.h"
#include "ui/ui_content.h"

namespace game {

COMPONENT(ScrollRectFocus)
COMPONENT(ForceLastChildIndex)
COMPONENT(LoadingIndicator)
COMPONENT(TabletCanvasScaler)
COMPONENT(CheatVisibility)
COMPONENT(MotionSequencePlayer)
COMPONENT(ShowHideAnimatorPlayer)
COMPONENT(ImageArcFiller)
COMPONENT(MaterialsApplyer)
COMPONENT(Throbber)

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

void ImageArcFiller::Fill(float amount) { node->Get<Image>()->SetArc(_arcBegin / 360, Lerp(_arcBegin, _arcEnd, amount) / 360); }

void MaterialsApplyer::Apply() {
    _before.clear();
    for (auto& renderer : node->GetAllBelow<MeshRenderer>(false)) {
        _before[renderer] = renderer->materials;
        for (auto& material : renderer->materials) material = material1;
    }
}
void MaterialsApplyer::Revert() {
    for (auto& renderer : node->GetAllBelow<MeshRenderer>(false))
        if (auto before = _before.find(renderer); before != _before.end()) renderer->materials = before->second;
}

void Throbber::OnStart() {
    if (!_contentParent) return;
    _contentParent->OnShowCompleted.Add(this, &Throbber::StartTimeout);
    _contentParent->OnHideStarted.Add(this, &Throbber::Cancel);
}
void Throbber::StartTimeout(UIContent& content) {
    Cancel(content);
    if (Timeout >= 0) After(Timeout, &Throbber::Hide);
}
void Throbber::Hide() { if (_contentParent) _contentParent->Hide(); }

}  // namespace game
