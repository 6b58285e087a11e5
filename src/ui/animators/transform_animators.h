#pragma once
#include "engine/ui_kit.h"
#include "ui/animators/value_animator.h"

// Animators of where a node is and how large.
namespace game {

// Swells from the scale that the element has at that moment.
class PulseAnimator : public ValueAnimator<Vec3> {
protected:
    void OnAnimationStart() override;
    void Apply(const Vec3& scale) override { m_rectTransform->node->SetLocalScale(scale); }
private:
    Ref<RectTransform> m_rectTransform;
    Vec2 m_pulseOffset{0};                                               // added to the scale
    FIELDS(m_rectTransform, m_pulseOffset)
};

class RectSizeAnimator : public ValueAnimator<Vec2> {
public:
    using ValueAnimator::Set;
    void Set(Vec2 targetSize) { Set(m_rectTransf->Size(), targetSize); }
    void Set(Vec2 targetSize, float seconds) { Set(m_rectTransf->Size(), targetSize, seconds); }
    void SetRectSize(Vec2 size) { Apply(size); }
protected:
    void Apply(const Vec2& size) override { for (int axis : {0, 1}) m_rectTransf->SetSize(axis, size[axis]); }
private:
    Ref<RectTransform> m_rectTransf;
    FIELDS(m_rectTransf, m_starting, m_target)
};

// Turns by angles in degrees, each on its own: 0 to 720 is two turns.
class RotateAnimator : public CurvedAnimator<Vec3> {
protected:
    void Apply(const Vec3& degrees) override { m_targetTransform->SetLocalEuler(degrees); }
private:
    Ref<Node> m_targetTransform;
    FIELDS(m_targetTransform, m_starting, m_target)
};

// Slides by an offset, to or from where the element stands when it starts.
class SlideRelativeAnimator : public CurvedAnimator<Vec3> {
public:
    INNER_ENUM(Direction, FROM_TARGET_TO_CURRENT, FROM_CURRENT_TO_TARGET)
    void Set(Vec3 slideOffset) { m_slideOffset = slideOffset; }
    void SlideFrom(Vec3 offset);                                         // one that still slides is there first
protected:
    void OnAnimationStart() override;
    void Apply(const Vec3& position) override { m_transform->SetLocalPosition(position); }
private:
    Ref<Node> m_transform;
    Vec3 m_slideOffset{0};
    Direction m_direction = Direction::FROM_TARGET_TO_CURRENT;
    FIELDS(m_transform, m_slideOffset, m_direction)
};

// Grows out of its place and flies to another one: a reward on its way to the counter.
class UIElementPopInAnimator : public UISceneAnimator {
public:
    void SetCurrentTarget(const Node& target);
protected:
    void OnAnimationStart() override { OnAnimationUpdate(Eased(0)); }
    void OnAnimationUpdate(float progress) override;
    void OnAnimationStop(bool resetToBeginning) override { OnAnimationUpdate(resetToBeginning ? 0 : 1); }
    void OnAnimationInvert() override;
private:
    Vec3 m_startingScale{0}, m_targetScale{0}, m_startingPosition{0}, m_targetPosition{0};           // positions in the world
    FIELDS(m_startingScale, m_targetScale, m_startingPosition, m_targetPosition)
};

// Turns without end.
class RotationAnimation : public Component {
public:
    void StartAnimation() { SetEnabled(true); }
    void StopAnimation();
protected:
    void OnCreate() override { SetEnabled(m_autoStart); }
    void OnUpdate() override { m_transform->SetLocalRotation(m_transform->LocalRotation() * FromEuler(m_rotatingSpeed)); }
private:
    Vec3 m_rotatingSpeed{0};                                             // degrees a frame
    bool m_autoStart = false;
    Ref<Node> m_transform;
    FIELDS(m_rotatingSpeed, m_autoStart, m_transform)
};

}  // namespace game
