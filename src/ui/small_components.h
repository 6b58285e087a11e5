#pragma once
#include "engine/engine.h"

// Small helpers that templates put on their nodes.
namespace game {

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

}  // namespace game
