#pragma once
#include "engine/motion/tween.h"
#include "engine/scene/node.h"

#include <map>

namespace engine {

// An authored animation: steps that change nodes below it, played forwards or backwards.
class Sequencer : public Component {
public:
    INNER_ENUM(Change, Move, Scale, Rotate, Size, Fade, Tint, Fill, Active)
    struct Step {
        Ref<Node> target;                             // the sequencer's own node when empty
        Change change = Change::Move;
        Vec4 from{0}, to{0};                          // x, y, z; r, g, b, a; or only x
        bool fromCurrent = false;                     // `from` is where the target stands when the step starts
        float at = 0, seconds = 0.2f;                 // from the sequence's start
        Ease ease = Ease::Out;
        FIELDS(target, change, from, to, fromCurrent, at, seconds, ease)
    };

    std::vector<Step> steps;
    int loops = 1;                                    // -1: for ever
    bool playOnEnable = false, gameTime = false;
    Event<> completed;

    void Play(Callback<> done = {});
    void PlayForward(bool reset = true, Callback<> done = {});
    void PlayBackwards(bool reset = true, Callback<> done = {});
    void Pause();
    void Resume();
    void Complete();                                  // jumps to the end state and reports it
    void Kill();                                      // stops where it is
    void JumpToEnd();                                 // shows the end state without playing or reporting
    bool Playing() const;
    float Duration() const;                           // seconds of one pass
    Tween AsTween();                                  // to be appended to another sequence

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Tween tween_;
    FIELDS(steps, loops, playOnEnable, gameTime)
    METHODS(PlayOnce, Pause, Resume, Complete, Kill)
    void PlayOnce() { Play(); }
};

// Named states, each an authored animation; triggers lead from one to the next.
class Animator : public Component {
public:
    struct Clip {
        std::vector<Sequencer::Step> steps;
        bool loop = false;
        std::string next;                             // the state that follows when it has ended
        FIELDS(steps, loop, next)
    };
    struct Transition { std::string from, to, trigger; FIELDS(from, to, trigger) };   // an empty `from` is any state

    std::map<std::string, Clip> states;
    std::vector<Transition> transitions;
    std::string start;
    float speed = 1;
    bool gameTime = true;

    void Play(std::string state);                     // from its beginning; unknown names are ignored
    void SetTrigger(std::string name);
    void SetBool(std::string name, bool on);          // a trigger that stays set
    float Length(const std::string& state) const;     // seconds, 0 when unknown
    const std::string& State() const { return state_; }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    std::string state_;
    std::map<std::string, bool> bools_;
    float time_ = 0;
    FIELDS(states, transitions, start, speed, gameTime)
};

}  // namespace engine
