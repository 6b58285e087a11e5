#pragma once
#include "engine/ui_kit.h"

namespace game {

// Scrolls a row sideways until an item is in its middle. With a name for its memory, a row made anew can begin where the last one of that
// name was left.
class ScrollRectFocus : public Component {
public:
    Ref<engine::ScrollRect> ScrollRect() const { return node->Get<engine::ScrollRect>(); }
    void CenterOnItem(const RectTransform& target);
    bool Resume();                                     // once; false: nothing to go on from, or done before
    void Remember();                                   // when the row goes
private:
    void Scroll(const std::function<float()>& to);     // normalised
    std::string m_memory;
    FIELDS(m_memory)
    static inline std::map<std::string, float> Left;   // for as long as the game runs
};

}  // namespace game
