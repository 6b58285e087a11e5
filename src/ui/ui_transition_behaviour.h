#pragma once
#include "ui/ui_content.h"

namespace game {

// Moves one content between its hidden and its visible look, on real time, and tells it when it has begun and ended. What the looks
// are and how long it takes belongs to the content.
class UITransitionBehaviour : public Object {
public:
    explicit UITransitionBehaviour(UIContent& content) : m_contentRef(content) {}
    void OnShowRequest();                                                // begins once the UI manager is idle
    void OnShowImmediatelyRequest() { Start(true); }
    void OnHideRequest();
    void OnInterruptTransitionRequest();                                 // ends where it stands; a fade goes on from there
    void OnSkipTransitionRequest();                                      // jumps to the end
    void OnBehaviourUpdateRequest();                                     // once a frame while it runs

private:
    bool IsInstant() const;
    void Start(bool show);
    void DequeueShow();
    void ApplyAt(float part);                                            // of the way, 0 to 1
    static constexpr float fadeOfOldPage = 0.1f;                         // seconds, before a new page comes in

    UIContent& m_contentRef;
    UIContent::AnimationType m_type = UIContent::AnimationType::FADE;
    bool m_isShowEnqueued = false, m_running = false, m_showing = false;
    Vec3 m_starting{0}, m_target{0};                                     // alpha (as x), scale or position
    float m_timer = 0;                                                   // seconds since it began; below 0 the old page goes
};

}  // namespace game
