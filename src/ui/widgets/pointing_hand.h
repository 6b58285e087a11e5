#pragma once
#include "engine/ui_kit.h"

namespace game {

// The hand of a pointer. It lies where it hides the fewest words, above all none that are said beside it.
class PointingHand : public Component {
protected:
    void OnEnable() override;
private:
    struct Way { float degrees; Vec2 corner; };        // to where the hand reaches, counted from the right; the part of the key it touches
    void Choose();
    void Lie(const Way& way);
    std::vector<Rect> Surface(const Way& way) const;
    float Cost(const Way& way, const std::vector<Rect>& all, const std::vector<Rect>& said) const;       // all words, and those beside it
    Vec2 Tip(const Way& way) const;                    // units from the key's middle
    const Way* m_way = nullptr;
};

}  // namespace game
