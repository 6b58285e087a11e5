#include "ui/widgets/ui_grid_custom.h"

namespace game {

COMPONENT(UIGridItemSize)
COMPONENT(UIGridCustom)

void UIGridCustom::OnStart() {
    mInitDone = true;
    bool smooth = std::exchange(animateSmoothly, false);                 // no motion when the page appears
    Reposition();
    animateSmoothly = smooth;
    SetEnabled(false);
}
void UIGridCustom::OnUpdate() {
    if (mReposition) Reposition();
    SetEnabled(false);
}
void UIGridCustom::Sort(std::vector<Node*>& list) const {
    std::stable_sort(list.begin(), list.end(), [](Node* a, Node* b) { return SortByName(*a, *b) < 0; });
}

void UIGridCustom::Reposition() {
    if (!mInitDone && Running()) { mReposition = true; return; }
    mReposition = false;
    std::vector<Node*> children;
    for (Node* child : node->Children()) if (!hideInactive || child->ActiveSelf()) children.push_back(child);
    if (sorted) Sort(children);

    Vec2 at(0);
    int inLine = 0;
    for (Node* child : children) {
        auto own = child->Get<UIGridItemSize>();
        Vec2 cell = own ? Vec2(own->width, own->height) : Vec2(cellWidth, cellHeight);
        Vec3 place(at, child->LocalPosition().z);
        Tweens::Kill(child);
        if (animateSmoothly && mInitDone) Tweens::Position(child, place, 0.25f); else child->SetLocalPosition(place);
        bool rows = arrangement == Arrangement::Horizontal, full = maxPerLine > 0 && ++inLine >= maxPerLine;
        if (rows) at.x += cell.x; else at.y -= cell.y;
        if (!full) continue;
        inLine = 0;
        at = rows ? Vec2(0, at.y - cell.y) : Vec2(at.x - cell.x, 0);
    }
    if (keepWithinPanel) KeepInside();
    onReposition();
}

// Moves the grid so that its own rectangle lies inside its parent's.
void UIGridCustom::KeepInside() {
    auto *own = node->Rectangle(), *panel = node->Parent() ? node->Parent()->Rectangle() : nullptr;
    if (!own || !panel) return;
    Rect inner = own->LocalRect(), outer = panel->LocalRect();
    Vec2 here = Vec2(node->LocalPosition()), low = outer.min - inner.min, high = outer.max - inner.max;
    Vec2 inside = glm::max(glm::min(here, high), low);
    node->SetLocalPosition(Vec3(inside, node->LocalPosition().z));
}

}  // namespace game
