/*
 * Walks a cursor over the children and gives each a cell, starting at the grid's own origin.
 * Requests for the next frame set a flag and enable the component, which disables itself after the
 * pass, so an idle grid has no update. A pass may sort, animate and shift the whole grid into its
 * panel, and ends with onReposition.
 */
#include "ui/widgets/ui_grid_custom.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(UIGridItemSize)
COMPONENT(UIGridCustom)

void UIGridCustom::OnStart() {
    m_mInitDone = true;
    const bool smooth = std::exchange(animateSmoothly, false);           // no motion when the page appears
    Reposition();
    animateSmoothly = smooth;
    SetEnabled(false);
}
void UIGridCustom::OnUpdate() {
    if (m_mReposition) Reposition();
    SetEnabled(false);
}
void UIGridCustom::Sort(std::vector<Node*>& list) const {
    std::stable_sort(list.begin(), list.end(), [](Node* a, Node* b) { return SortByName(*a, *b) < 0; });
}

void UIGridCustom::Reposition() {
    // A running grid that has not started only notes the request, since OnStart() lays it out
    // anyway. One that is not running is laid out at once.
    if (!m_mInitDone && Running()) { m_mReposition = true; return; }     // it starts in a moment
    m_mReposition = false;
    // Moves still under way would pull children back to their former places.
    for (auto& move : m_mMoves) move.Kill();
    m_mMoves.clear();

    std::vector<Node*> children;
    for (Node* child : node->Children()) if (!hideInactive || child->ActiveSelf()) children.push_back(child);
    if (sorted) Sort(children);
    const bool rows = arrangement == Arrangement::Horizontal;
    Vec2 at(0);
    Rect cells;                                                          // all of them together
    int inLine = 0;
    for (Node* child : children) {
        auto own = child->Get<UIGridItemSize>();
        const Vec2 cell = own ? Vec2(own->width, own->height) : Vec2(cellWidth, cellHeight);
        const Vec3 place(at, child->LocalPosition().z);
        if (animateSmoothly) m_mMoves.push_back(Tweens::Position(child, place, 0.25f)); else child->SetLocalPosition(place);
        // Positions are the middles of cells: two cells 200 wide at 0 and 200 reach from -100 to
        // 300. The target places count here, even while children are still moving there.
        cells = {glm::min(cells.min, at - cell * 0.5f), glm::max(cells.max, at + cell * 0.5f)};
        if (rows) at.x += cell.x; else at.y -= cell.y;
        // With a limit of 3 the third child ends the line. The step to the next line takes the
        // size of that last cell.
        if (maxPerLine <= 0 || ++inLine < maxPerLine) continue;
        inLine = 0;
        at = rows ? Vec2(0, at.y - cell.y) : Vec2(at.x - cell.x, 0);
    }
    if (keepWithinPanel) KeepWithinPanel(cells);
    onReposition();
}

// What is too large for it begins at its upper left corner.
void UIGridCustom::KeepWithinPanel(const Rect& cells) {
    auto mask = node->GetAbove<RectMask>();
    const Node& panel = mask ? *mask->node : *node->GetAbove<Canvas>()->node;
    const Rect& room = panel.Rectangle()->LocalRect();
    const Mat4 toPanel = glm::inverse(panel.ToWorld()) * node->ToWorld();
    const Vec2 first = room.min - Vec2(toPanel * Vec4(cells.min, 0, 1)), last = room.max - Vec2(toPanel * Vec4(cells.max, 0, 1));
    // Moves only as far as needed: in a room from 0 to 100, cells from -20 to 50 give first.x = 20
    // and last.x = 50, so the grid goes 20 to the right. The outer comparison wins when both sides
    // stick out: left for x, top for y.
    const Vec2 move(std::max(std::min(last.x, 0.0f), first.x), std::min(std::max(first.y, 0.0f), last.y));
    node->SetPosition(node->Position() + Vec3(panel.ToWorld() * Vec4(move, 0, 0)));
}

}  // namespace game
