#pragma once
#include "engine/engine.h"

namespace game {

// A child's own cell size, in place of the grid's.
class UIGridItemSize : public Component {
public:
    float width = 0, height = 0;
    FIELDS(width, height)
};

// Puts children into rows or columns, by their local positions. Does so when it starts and when it is asked to.
class UIGridCustom : public Component {
public:
    INNER_ENUM(Arrangement, Horizontal, Vertical)                        // rows to the right and down; columns down and to the left
    Arrangement arrangement = Arrangement::Horizontal;
    int maxPerLine = 0;                                                  // 0: no limit
    float cellWidth = 200, cellHeight = 200;
    bool animateSmoothly = false, sorted = false, hideInactive = true;   // sorted: by name
    bool keepWithinPanel = false;                                        // moves the grid into the masked area or canvas that it is in
    Event<> onReposition;

    void repositionNow() { m_mReposition = true; SetEnabled(true); }     // in the next frame
    virtual void Reposition();
    static int SortByName(const Node& a, const Node& b) { return Compare(a.name, b.name, Culture::Device()); }

protected:
    virtual void Sort(std::vector<Node*>& list) const;
    void OnStart() override;
    void OnUpdate() override;

private:
    void KeepWithinPanel(const Rect& cells);
    bool m_mReposition = false, m_mInitDone = false;
    std::vector<Tween> m_mMoves;
    FIELDS(arrangement, maxPerLine, cellWidth, cellHeight, animateSmoothly, sorted, hideInactive, keepWithinPanel)
};

}  // namespace game
