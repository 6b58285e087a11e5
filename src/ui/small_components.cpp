#include "ui/small_components.h"

#include "app/localization.h"
#include "app/master.h"
#include "ui/localization_tuple.h"

namespace game {

COMPONENT(ScrollRectFocus)
COMPONENT(ForceLastChildIndex)
COMPONENT(LoadingIndicator)
COMPONENT(TabletCanvasScaler)
COMPONENT(CheatVisibility)
COMPONENT(MotionSequencePlayer)
COMPONENT(ResetWheelBogie)

std::string LocalizationTuple::GetLocalizedText() const {
    return !_key.empty() && Localization::Instance().Contains(_key) ? Localization::Get(_key) : _fallback;
}

void ScrollRectFocus::CenterOnItem(const Node& target) {
    Canvas::UpdateAll();
    auto content = node->Get<ScrollRect>()->content;
    Mat4 toOwn = glm::inverse(node->ToWorld());
    float contentX = (toOwn * Vec4(content->node->Position(), 1)).x, targetX = (toOwn * Vec4(target.Position(), 1)).x;
    float half = content->SizeDelta().x / 2;
    content->SetAnchoredPosition({std::clamp(contentX - targetX, -half, half), content->AnchoredPosition().y});
}

void ForceLastChildIndex::OnUpdate() {
    Node* parent = node->Parent();
    if (parent && parent->Children().back() != node) node->SetLast();
}

void LoadingIndicator::OnEnable() {
    _tween.Complete();
    _tween = Tweens::Rotate(_image->node, {0, 0, -360}, _duration).SetEase(Ease::Linear).SetLoops(-1);
}
void LoadingIndicator::OnDisable() { _tween.Kill(); }

void TabletCanvasScaler::OnStart() { if (auto canvas = node->Get<Canvas>()) canvas->match = Master::IsTablet ? 0 : 1; }

void ResetWheelBogie::OnStart() { for (auto& bogie : bogies) _bogieInitialRotation.push_back(bogie->LocalRotation()); }
void ResetWheelBogie::Reset() { for (auto& bogie : bogies) bogie->SetLocalRotation(Quat(1, 0, 0, 0)); }
void ResetWheelBogie::SetToInitPosition() { for (size_t i = 0; i < _bogieInitialRotation.size(); ++i) bogies[i]->SetLocalRotation(_bogieInitialRotation[i]); }

Ref<Canvas> GetParentCanvas(const Node& node) {
    if (auto own = node.Get<Canvas>()) return own;
    for (Node* n = node.Parent(); n; n = n->Parent()) if (n->Active()) if (auto canvas = n->Get<Canvas>()) return canvas;
    return {};
}
Ref<Canvas> GetRootCanvas(const Node& node) {
    Ref<Canvas> root;
    for (const Node* n = &node; n && n->Rectangle(); n = n->Parent()) if (auto canvas = n->Get<Canvas>()) root = canvas;
    return root;
}
Rect GetWorldRect(const RectTransform& rect) {
    Vec3 corners[4];
    rect.WorldCorners(corners);
    return {Vec2(corners[0]), Vec2(corners[2])};
}
void SetTextOrDisable(Label& label, const std::string& text) {
    if (!text.empty()) label.SetText(text);
    label.node->SetActive(!text.empty());
}

}  // namespace game
