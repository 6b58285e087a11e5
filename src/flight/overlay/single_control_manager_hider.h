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
    bool isHide() const { return m_targetPosition == 1; }
    void SetIsHide(bool hide) { m_targetPosition = hide ? 1 : 0; }
    bool isMoving() const { return m_currentPosition != m_targetPosition; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    void ShowAtStart();
    void Place();
    // how far it goes: as large as this one is; null: as its own rectangle
    Ref<ISized> m_target;
    HideDirection m_hideDirection = HideDirection::Up;
    Ref<CanvasGroup> m_panelForFade;
    bool m_startOut = true, m_showAtStart = false;
    float m_showAtStartAfter = 1;                                        // seconds
    float m_margin = 60;                                                 // units beyond its own size
    float m_animationTime = 0, m_currentPosition = 1, m_targetPosition = 1; // 0 shown, 1 hidden
    Vec2 m_showCoordinate{0}, m_way{0};                                  // from its anchor, which the window moves
    FIELDS(m_target, m_hideDirection, m_panelForFade, m_startOut, m_showAtStart, m_showAtStartAfter, m_margin)
};

}  // namespace game
