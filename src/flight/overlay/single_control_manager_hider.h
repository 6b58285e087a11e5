#pragma once
#include "engine/engine.h"

namespace engine { class CanvasGroup; }

namespace game {

// What is as large as it takes on the screen, wherever its own rectangle ends.
struct ISized {
    virtual ~ISized() = default;
    virtual Vec2 SizeOnScreen() = 0;
};

// Slides its object out of the picture and in again, on real time. Its components hear "Hided" or "Showed" when it is there.
class SingleControlManager_Hider : public Component {
public:
    INNER_ENUM(HideDirection, Up, Down, Left, Right)
    static constexpr float showDuration = 0.33f, hideDuration = 0.33f;   // seconds
    bool isHide() const { return targetPosition == 1; }
    void SetIsHide(bool hide) { targetPosition = hide ? 1 : 0; }
    bool isMoving() const { return currentPosition != targetPosition; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    void ShowAtStart();
    void Place();
    // how far it goes: as large as this one is; null: as its own rectangle
    Ref<ISized> target;
    HideDirection hideDirection = HideDirection::Up;
    Ref<CanvasGroup> panelForFade;
    bool startOut = true, showAtStart = false;
    float showAtStartAfter = 1;                                          // seconds
    float margin = 60;                                                   // units beyond its own size
    float animationTime = 0, currentPosition = 1, targetPosition = 1;    // 0 shown, 1 hidden
    Vec2 showCoordinate{0}, way{0};                                      // from its anchor, which the window moves
    FIELDS(target, hideDirection, panelForFade, startOut, showAtStart, showAtStartAfter, margin)
};

}  // namespace game
