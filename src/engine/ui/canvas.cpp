#include "engine/ui/canvas.h"

#include "engine/platform/app.h"
#include "engine/ui/ui.h"
#include "engine/ui/widgets.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(Canvas)
COMPONENT(Raycaster)
COMPONENT(CanvasGroup)
COMPONENT(RectMask)

// ---- Canvas ---------------------------------------------------------------------------------------------------------------
static std::vector<Canvas*> canvases;
const std::vector<Canvas*>& Canvas::All() { return canvases; }

void Canvas::OnCreate() { RectTransform::Of(*node); }
void Canvas::OnEnable() {
    canvases.push_back(this);
    UI::Changed();
    Fit();
}
void Canvas::OnDisable() {
    std::erase(canvases, this);
    UI::Changed();
}
Canvas& Canvas::Root() const {
    const Canvas* root = this;
    while (Node* above = root->node->Parent()) {
        auto next = above->GetAbove<Canvas>();
        if (!next) break;
        root = next.Get();
    }
    return const_cast<Canvas&>(*root);
}
void Canvas::UpdateAll() { UI::LayOut(); }

Rect Canvas::Pixels() const {
    const Canvas& root = Root();
    if (root.mode == Mode::Overlay || !root.camera) return {{0, 0}, {Screen::width, Screen::height}};
    auto& target = root.camera->target;
    const Vec2 size = target ? Vec2(target->Width(), target->Height()) : Vec2(Screen::width, Screen::height);
    return {root.camera->viewport.min * size, root.camera->viewport.max * size};
}
float Canvas::ScaleFactor() const {
    const Canvas& root = Root();
    if (root.reference.x <= 0 || root.reference.y <= 0) return 1;
    const Vec2 fit = root.Pixels().Size() / root.reference;
    if (root.match < 0) return std::min(fit.x, fit.y);
    return std::exp2(Lerp(std::log2(fit.x), std::log2(fit.y), Clamp01(root.match)));
}
void Canvas::Fit() {
    const std::array<int, 3> order{int(mode), overrideSorting, sortingOrder};
    if (std::exchange(shown_, order) != order) UI::Changed();
    if (&Root() != this) return;
    const Rect pixels = Pixels();
    const float scale = ScaleFactor();
    if (!(scale > 0)) return;                         // a window without a surface
    RectTransform& rect = *node->Rectangle();
    rect.SetAnchors(Vec2(0), Vec2(0));
    rect.SetPivot(Vec2(0.5f));
    rect.SetSizeDelta(pixels.Size() / scale);
    rect.SetAnchoredPosition(pixels.Center());
    if (node->LocalScale() != Vec3(scale, scale, 1)) node->SetLocalScale({scale, scale, 1});
}

void Raycaster::OnEnable() { UI::Changed(); }
void Raycaster::OnDisable() { UI::Changed(); }

// ---- Groups ---------------------------------------------------------------------------------------------------------------
void CanvasGroup::SetAlpha(float a) { if (std::exchange(alpha_, a) != a) UI::Changed(); }
void CanvasGroup::SetBlocksRaycasts(bool on) { if (std::exchange(blocksRaycasts_, on) != on) UI::Changed(); }
void CanvasGroup::SetInteractable(bool on) { if (std::exchange(interactable_, on) != on) Selectable::RefreshBelow(*node); }
void CanvasGroup::OnEnable() {
    UI::Changed();
    if (!interactable_) Selectable::RefreshBelow(*node);
}
void CanvasGroup::OnDisable() { OnEnable(); }
bool CanvasGroup::Allows(const Node& node) {
    for (const Node* n = &node; n; n = n->Parent()) {
        for (Component* c : n->Components()) {
            auto* group = c->Enabled() ? As<CanvasGroup>(c) : nullptr;
            if (group && !group->interactable_) return false;
            if (group && group->ignoreParentGroups_) return true;
        }
    }
    return true;
}

void RectMask::SetBeyond(Vec4 hidden) {
    const Vec4 before = Fades();
    beyond_ = glm::max(hidden, Vec4(0));
    if (Fades() != before) UI::Changed();
}
void RectMask::OnEnable() { UI::Changed(); }
void RectMask::OnDisable() { UI::Changed(); }

}  // namespace engine
