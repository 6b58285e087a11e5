#pragma once
#include "engine/engine.h"

// Small helpers that templates put on their nodes.
namespace game {

class UIContent;

// Scrolls a row sideways until an item is in its middle.
class ScrollRectFocus : public Component {
public:
    Ref<engine::ScrollRect> ScrollRect() const { return node->Get<engine::ScrollRect>(); }
    void CenterOnItem(const RectTransform& target);
};

// Stays in front of its siblings.
class ForceLastChildIndex : public Component {
protected:
    void OnUpdate() override;
};

// A picture that turns while something loads.
class LoadingIndicator : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override { _tween.Kill(); }
private:
    float _duration = 2;                                                 // seconds a turn
    Ref<Graphic> _image;
    Tween _tween;
    FIELDS(_duration, _image)
};

// Fits a canvas to the width on tablets and to the height elsewhere.
class TabletCanvasScaler : public Component {
protected:
    void OnStart() override;
};

// Developers' widgets: players never see them.
class CheatVisibility : public Component {
protected:
    void OnCreate() override { node->SetActive(false); }
};

// Lets buttons and events of a template play the authored animation on the same node.
class MotionSequencePlayer : public Component {
public:
    const Ref<Sequencer>& Controller() const { return _controller; }
    void Play() { _controller->Play(); }
    void PlayForward() { _controller->PlayForward(); }
    void PlayBackwards() { _controller->PlayBackwards(); }
    void Pause() { _controller->Pause(); }
    void Resume() { _controller->Resume(); }
protected:
    void OnCreate() override { if (!_controller) _controller = node->Get<Sequencer>(); }
private:
    Ref<Sequencer> _controller;
    FIELDS(_controller)
    METHODS(Play, PlayForward, PlayBackwards, Pause, Resume)
};

// Fires the triggers of an animator that show and hide something.
class ShowHideAnimatorPlayer : public Component {
public:
    void StartAnimation() { if (_animator) _animator->SetTrigger(_showTriggerName); }
    void FinishAnimation() { if (_animator) _animator->SetTrigger(_hideTriggerName); }
protected:
    void OnCreate() override { if (!_animator) _animator = node->Get<Animator>(); }
private:
    Ref<Animator> _animator;                                             // its own node's when none is named
    std::string _showTriggerName = "Show", _hideTriggerName = "Hide";
    FIELDS(_animator, _showTriggerName, _hideTriggerName)
    METHODS(StartAnimation, FinishAnimation)
};

// Makes the picture on its node a part of a ring that fills up.
class ImageArcFiller : public Component {
public:
    void Fill(float amount);                                             // 0 to 1
private:
    float _arcBegin = 0, _arcEnd = 360;                                  // degrees from the top
    FIELDS(_arcBegin, _arcEnd)
};

// Paints a whole model with one material, and back.
class MaterialsApplyer : public Component {
public:
    void Apply();
    void Revert();                                                       // to what they were when it was last applied
private:
    std::shared_ptr<Material> material1;
    std::map<Ref<MeshRenderer>, std::vector<std::shared_ptr<Material>>> _before;
    FIELDS(material1)
    METHODS(Apply, Revert)
};

// A content that only says that something is being done: it hides by itself when that takes too long.
class Throbber : public Component {
public:
    static inline float Timeout = -1;                                    // seconds of game time, as the server's data say; below 0: none
    void Hide();
protected:
    void OnStart() override;
private:
    void StartTimeout(UIContent&);
    void Cancel(UIContent&) { CancelCall(&Throbber::Hide); }
    Ref<UIContent> _contentParent;
    FIELDS(_contentParent)
    METHODS(Hide)
};

}  // namespace game
