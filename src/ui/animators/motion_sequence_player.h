#pragma once
#include "engine/engine.h"

namespace game {

// Lets buttons and events of a template play the authored animation on the same node.
class MotionSequencePlayer : public Component {
public:
    const Ref<Sequencer>& Controller() const { return m_controller; }
    void Play() { m_controller->Play(); }
    void PlayForward() { m_controller->PlayForward(); }
    void PlayBackwards() { m_controller->PlayBackwards(); }
    void Pause() { m_controller->Pause(); }
    void Resume() { m_controller->Resume(); }
protected:
    void OnCreate() override { if (!m_controller) m_controller = node->Get<Sequencer>(); }
private:
    Ref<Sequencer> m_controller;
    FIELDS(m_controller)
    METHODS(Play, PlayForward, PlayBackwards, Pause, Resume)
};

}  // namespace game
