#pragma once
#include "engine/ui_kit.h"
#include "ui/animators/ui_scene_animator.h"
#include "ui/ui_content.h"

namespace game {

// "Please wait": a throbber, and something that keeps touches away from the page.
class UIActivityIndicator : public UIContent {
public:
    void EnableInput(bool allowInput, std::optional<Vec3> position = {});                // of the throbber, in the world; none: its own
protected:
    void OnCreate() override { m_originalPosition = m_throbber->AnchoredPosition(); }
    void ContentWillAppear() override { node->SetLast(); }
    void ContentDidAppear() override { m_animator->StartAnimation(); }
    void ContentWillDisappear() override { m_animator->StopAnimation(UISceneAnimator::ToBeginning); }
private:
    Ref<UISceneAnimator> m_animator;
    Ref<Node> m_blendImage;
    Ref<RectTransform> m_throbber;
    Vec2 m_originalPosition{0};
    FIELDS(m_animator, m_blendImage, m_throbber)
};

// Cabin windows that light up one after another, and go dark together.
class WindowsAnimator : public UISceneAnimator {
protected:
    void OnAnimationStart() override { Light(0); }
    void OnAnimationUpdate(float progress) override { Light(progress); }
    void OnAnimationStop(bool resetToBeginning) override { Light(resetToBeginning ? 0 : 1); }
    void OnAnimationInvert() override {}
private:
    void Light(float progress);
    std::vector<Ref<Graphic>> m_windows;                                 // the lights in them
    FIELDS(m_windows)
};

}  // namespace game
