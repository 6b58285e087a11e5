#pragma once
#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/motion/curve.h"

#include <functional>
#include <memory>

namespace engine {

class CanvasGroup;
class Graphic;
class Node;
class RectTransform;

// The first four are the style guide's own curves.
ENUM(Ease, Out, InOut, In, Overshoot, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InBack, OutBack, InOutBack, InElastic, OutElastic, InBounce, OutBounce)
float Evaluate(Ease ease, float t);                   // 0 to 1 in; out, too, but for overshoots

// Something that changes over time. Starts by itself, runs on real time unless told otherwise, and ends silently with its target.
//     Tweens::Fade(group, 1, 0.24f).SetEase(Ease::InOut).OnComplete(this, &Popup::Shown);
class Tween {
public:
    Tween() = default;

    Tween& SetEase(Ease ease);                        // Ease::Out when nobody says
    Tween& SetEase(Curve curve);
    Tween& SetDelay(float seconds);
    static constexpr bool ThereAndBack = true;
    Tween& SetLoops(int count, bool yoyo = false);    // -1: until killed, but once as a part of a sequence
    Tween& SetGameTime(bool on = true);               // stands still with the game
    Tween& OnStart(Callback<> call);
    Tween& OnStep(Callback<float> call);              // after each change, with the progress 0 to 1
    Tween& OnComplete(Callback<> call);
    template<class T, class F> Tween& OnComplete(T owner, F f) { return OnComplete(Callback<>(owner, std::move(f))); }

    bool Running() const;                             // started or about to, and not yet over
    void Pause();
    void Resume();
    void Complete();                                  // jumps to the end and reports it
    void Kill();                                      // stops where it is and reports nothing
    float Duration() const;                           // seconds, with delay and loops; infinite for -1

    struct State;
private:
    friend struct Tweens;
    friend class Sequence;
    explicit Tween(std::shared_ptr<State> s) : state_(std::move(s)) {}
    std::shared_ptr<State> state_;
};

// Tweens one after another and side by side. Ends silently when all their targets are gone.
class Sequence {
public:
    Sequence();
    Sequence& Append(Tween tween);                    // after all that is there
    Sequence& Append(Sequence other);
    Sequence& Join(Tween tween);                      // beside the one appended last
    Sequence& Insert(float at, Tween tween);          // seconds from the start
    Sequence& Wait(float seconds);
    Sequence& Call(Callback<> call);                  // in each pass forwards
    Tween& Play();                                    // starts it; the whole is a tween like any other
private:
    Tween whole_;
};

struct Tweens {
    // `set` gets every value on the way; `target` ends the tween with its life.
    static Tween Value(Ref<Object> target, float from, float to, float seconds, std::function<void(float)> set);
    static Tween Move(Ref<RectTransform> target, Vec2 anchoredPosition, float seconds);
    static Tween Size(Ref<RectTransform> target, Vec2 sizeDelta, float seconds);
    static Tween Scale(Ref<Node> target, Vec3 scale, float seconds);
    static Tween Rotate(Ref<Node> target, Vec3 byDegrees, float seconds);            // adds: a full turn is 360
    static Tween Position(Ref<Node> target, Vec3 localPosition, float seconds);
    static Tween Fade(Ref<CanvasGroup> target, float alpha, float seconds);
    static Tween Fade(Ref<Graphic> target, float alpha, float seconds);
    static Tween Tint(Ref<Graphic> target, Color color, float seconds);
    // Units, changes of direction a second, and by how many degrees they stray from there and back.
    static Tween Shake(Ref<RectTransform> target, float seconds, float strength, int vibrato = 10, float randomness = 90,
                       bool fadeOut = true);
    static Tween Delay(Ref<Object> target, float seconds, Callback<> call);

    static int Kill(const Object* target, bool complete = false);                     // all of one target; how many there were
    static void Step();                                                              // the world calls this once a frame
};

}  // namespace engine
