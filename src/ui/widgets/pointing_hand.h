#pragma once
#include "engine/ui_kit.h"

namespace game {

// The hand of a pointer. It lies where it hides the fewest words: it comes from a corner of the key, or from one side.
class PointingHand : public Component {
protected:
    void OnEnable() override;
private:
    struct Way { float degrees; Vec2 corner; };        // to where the hand reaches, counted from the right; the part of the key it touches
    void Choose();
    void Lie(const Way& way);
    float Hidden(const Way& way, const std::vector<Rect>& words) const;
    Vec2 Tip(const Way& way) const;                    // units from the key's middle
    const Way* m_way = nullptr;
};

}  // namespace game
