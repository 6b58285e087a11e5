#pragma once
#include "engine/ui_kit.h"

// What can be put on the node of a button.
namespace game {

// Does something when it is pressed.
class BaseButton : public Component {
public:
    Ref<engine::Button> Button() const { return node->Get<engine::Button>(); }
protected:
    void OnCreate() override { Button()->clicked.Add(this, &BaseButton::OnButtonClicked); }
    virtual void OnButtonClicked() = 0;
};

// Shrinks under the finger, and bounces when it lets go.
class DefaultButtonAnimation : public Component, public IPointerDown, public IPointerUp {
public:
    void OnPointerDown(PointerEvent& e) override;
    void OnPointerUp(PointerEvent& e) override;
    virtual void OnInteractable(bool interactable);
protected:
    void OnStart() override;
    void OnDestroy() override { Tweens::Kill(m_animationTarget.Get()); }
private:
    bool Answers() const;
    Ref<Node> m_animationTarget;                                          // its own node when none is named
    float m_animationStrength = 0.1f;
    Vec3 m_originalScale{1};
    FIELDS(m_animationTarget, m_animationStrength)
};

}  // namespace game
