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

    std::vector<Step> steps;                          // before its time a step shows `from`
    int loops = 1;                                    // -1: for ever
    bool playOnEnable = false, gameTime = false;
    Event<> completed;

    void Play(Callback<> done = {});
    void PlayForward(bool reset = true, Callback<> done = {});           // without reset it goes on from where it is
    void PlayBackwards(bool reset = true, Callback<> done = {});
    void Pause() { tween_.Pause(); }
    void Resume() { tween_.Resume(); }
    void Complete() { tween_.Complete(); }            // jumps to the end state and reports it
    void Kill() { tween_.Kill(); }                    // stops where it is
    void JumpToEnd();                                 // shows the end state without playing or reporting
    bool Playing() const { return tween_.Running(); }
    float Duration() const { return Duration(steps); }                   // seconds of one pass
    Tween AsTween();                                  // one pass, to be appended to another sequence

    static float Duration(const std::vector<Step>& steps);
    // Any moment of an animation. `starts` is empty at its beginning, and notes where the targets stood.
    static void Show(Node& self, std::vector<Step>& steps, std::vector<Vec4>& starts, float time);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Tween Run(float from, float to);
    Tween tween_;
    std::vector<Vec4> starts_;
    float time_ = 0;                                  // what it shows now
    FIELDS(steps, loops, playOnEnable, gameTime)
    METHODS(PlayOnce, Pause, Resume, Complete, Kill)
    void PlayOnce() { Play(); }
};

// Named states, each an authored animation; triggers lead from one to the next. Starts anew whenever it is enabled.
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
    void SetTrigger(std::string name) { set_.emplace(std::move(name), false); }
    void SetBool(std::string name, bool on);          // a trigger that stays set
    float Length(const std::string& state) const;     // seconds, 0 when unknown
    const std::string& State() const { return state_; }

protected:
    void OnEnable() override { Play(start); }
    void OnUpdate() override;

private:
    std::string state_;
    std::map<std::string, bool> set_;                 // what is set, and whether it stays
    std::vector<Vec4> starts_;
    float time_ = 0;
    FIELDS(states, transitions, start, speed, gameTime)
    METHODS(Play, SetTrigger)
};

}  // namespace engine
