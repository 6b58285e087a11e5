/*
 * Shows lists of timed steps at any given moment: Show works out the value of each step and passes
 * it to Write, and Read supplies the starts that are taken from the node itself. Sequencer drives
 * Show with a tween whose value is the time, while Animator advances its own clock in OnUpdate and
 * changes state by triggers. Both clear `starts_` to begin anew, which makes Show prepare the
 * steps again.
 */
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/graphic.h"

#include <algorithm>

namespace engine {

COMPONENT(Sequencer)
COMPONENT(Animator)

using Change = Sequencer::Change;

// What a step changes, as it is now.
static Vec4 Read(Node& node, Change change) {
    RectTransform* rect = node.Rectangle();
    switch (change) {
        case Change::Move: return rect ? Vec4(rect->AnchoredPosition(), 0, 0) : Vec4(node.LocalPosition(), 0);
        case Change::Scale: return Vec4(node.LocalScale(), 0);
        case Change::Rotate: return Vec4(node.LocalEuler(), 0);
        case Change::Size: return rect ? Vec4(rect->SizeDelta(), 0, 0) : Vec4(0);
        case Change::Active: return Vec4(node.ActiveSelf());
        case Change::Fade:
            // The group comes before the graphic, as in Write, so that a fade starts from the
            // value it will change.
            if (auto group = node.Get<CanvasGroup>()) return Vec4(group->Alpha());
            if (auto graphic = node.Get<Graphic>()) return Vec4(graphic->Color().a);
            return Vec4(1);
        case Change::Tint:
            if (auto graphic = node.Get<Graphic>()) { Color c = graphic->Color(); return {c.r, c.g, c.b, c.a}; }
            return Vec4(1);
        case Change::Fill:
            if (auto image = node.Get<Image>()) return Vec4(image->FillAmount());
            return Vec4(0);
    }
    return Vec4(0);
}

static void Write(Node& node, Change change, Vec4 v) {
    RectTransform* rect = node.Rectangle();
    switch (change) {
        case Change::Move: if (rect) rect->SetAnchoredPosition({v.x, v.y}); else node.SetLocalPosition(Vec3(v)); break;
        case Change::Scale: node.SetLocalScale({v.x, v.y, rect ? 1 : v.z}); break;
        case Change::Rotate: node.SetLocalEuler(Vec3(v)); break;
        case Change::Size: if (rect) rect->SetSizeDelta({v.x, v.y}); break;
        case Change::Active: node.SetActive(v.x > 0.5f); break;
        case Change::Fade: {                          // all below it, unless it is a single picture or text
            auto graphic = node.Get<Graphic>();
            if (graphic && !node.Get<CanvasGroup>()) graphic->SetAlpha(v.x); else node.GetOrAdd<CanvasGroup>().SetAlpha(v.x);
            break;
        }
        case Change::Tint: if (auto graphic = node.Get<Graphic>()) graphic->SetColor({v.x, v.y, v.z, v.w}); break;
        case Change::Fill: if (auto image = node.Get<Image>()) image->SetFillAmount(v.x); break;
    }
}

float Sequencer::Duration(const std::vector<Step>& steps) {
    float end = 0;
    // Steps may overlap, so the latest end counts, not the sum: 0 to 1 and 0.5 to 0.7 last 1
    // second.
    for (const Step& s : steps) end = std::max(end, s.at + s.seconds);
    return end;
}

void Sequencer::Show(Node& self, std::vector<Step>& steps, std::vector<Vec4>& starts, float time) {
    constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();
    // Sorting lets the loops below stop at the first step on the other side of `time`; being
    // stable, it keeps the authored order of steps that start together. NaN marks a start not yet
    // read. A changed number of steps also leads here and loses the starts noted so far.
    if (starts.size() != steps.size()) {
        std::stable_sort(steps.begin(), steps.end(), [](const Step& a, const Step& b) { return a.at < b.at; });
        starts.clear();
        for (const Step& s : steps) starts.push_back(s.fromCurrent ? Vec4(Unknown) : s.from);
    }
    // Only a reference that was left empty means the own node; one that was set but yields nothing
    // skips its step.
    auto target = [&](const Step& s) { return s.target.Key() == Ref<Node>().Key() ? &self : s.target.Get(); };
    // Steps to come go first, the next one last, so that what is under way has the last word.
    for (size_t i = steps.size(); i-- && steps[i].at > time;)
        if (Node* node = target(steps[i]); node && starts[i].x == starts[i].x) Write(*node, steps[i].change, starts[i]);
    for (size_t i = 0; i < steps.size() && steps[i].at <= time; ++i) {
        const Step& s = steps[i];
        Node* node = target(s);
        if (!node) continue;
        // NaN differs from itself, so this reads a start once, when its step is first due. Earlier
        // steps have written by then, so it takes over where they left the node, even when time
        // jumps.
        if (starts[i].x != starts[i].x) starts[i] = Read(*node, s.change);
        // Active and steps without length have nothing in between and go straight to `to`.
        float part = s.seconds > 0 && s.change != Change::Active ? Clamp01((time - s.at) / s.seconds) : 1;
        Write(*node, s.change, part == 1 ? s.to : Lerp(starts[i], s.to, Evaluate(s.ease, part)));
    }
}

// ---- Sequencer ------------------------------------------------------------------------------------------------------------
Tween Sequencer::Run(float from, float to) {
    auto show = [this](float time) { Show(*node, steps, starts_, time_ = time); };
    // The value is the time itself: from 0.5 to 2 it takes 1.5 seconds. It runs linearly because
    // each step has its own ease.
    return Tweens::Value(this, from, to, std::abs(to - from), show).SetEase(Ease::Linear).SetGameTime(gameTime);
}
Tween Sequencer::AsTween() {
    starts_.clear();
    return Run(0, Duration());
}
void Sequencer::Play(Callback<> done) { PlayForward(true, std::move(done)); }
void Sequencer::PlayForward(bool reset, Callback<> done) {
    Kill();
    // Loops apply only to full passes; one that goes on from `time_` runs to the end once.
    tween_ = reset ? AsTween().SetLoops(loops) : Run(time_, Duration());
    tween_.OnComplete(this, [this, done] { done(); completed(); });
}
void Sequencer::PlayBackwards(bool reset, Callback<> done) {
    Kill();
    // `starts_` is kept, so the way back leads to the values noted on the way forward.
    tween_ = Run(reset ? Duration() : time_, 0);
    tween_.OnComplete(this, [this, done] { done(); completed(); });
}
void Sequencer::JumpToEnd() {
    Kill();
    Show(*node, steps, starts_, time_ = Duration());
}
void Sequencer::OnEnable() { if (playOnEnable) Play(); }
void Sequencer::OnDisable() { if (loops < 0) Kill(); }                   // others end and report, also when they hide their own node

// ---- Animator ---------------------------------------------------------------------------------------------------------------
void Animator::Play(std::string state) {
    auto it = states.find(state);
    if (it == states.end()) return;
    state_ = std::move(state);
    time_ = 0;
    // Lets steps with `fromCurrent` read their nodes anew, which a looping clip doesn't do between
    // rounds.
    starts_.clear();
    Sequencer::Show(*node, it->second.steps, starts_, 0);
}
void Animator::SetBool(std::string name, bool on) { if (on) set_[std::move(name)] = true; else set_.erase(name); }
float Animator::Length(const std::string& state) const {
    auto it = states.find(state);
    return it == states.end() ? 0 : Sequencer::Duration(it->second.steps);
}
void Animator::OnUpdate() {
    for (const Transition& t : transitions) {
        auto trigger = set_.find(t.trigger);
        // The first transition that fits wins. Skipping the current state keeps a trigger that
        // stays set from restarting it every frame; a trigger that fits nowhere waits.
        if (trigger == set_.end() || t.to == state_ || (!t.from.empty() && t.from != state_)) continue;
        if (!trigger->second) set_.erase(trigger);
        Play(t.to);
        break;
    }
    auto it = states.find(state_);
    if (it == states.end()) return;
    Clip& clip = it->second;
    float length = Sequencer::Duration(clip.steps), before = time_;
    time_ += speed * (gameTime ? Time::dt : Time::unscaledDt);
    // Carries the excess over: with a length of 1, 1.05 becomes 0.05. Time so stays below the
    // length, and such a clip doesn't reach `next`.
    if (time_ >= length && clip.loop && length > 0) time_ = std::fmod(time_, length);
    if (before < length) Sequencer::Show(*node, clip.steps, starts_, time_);         // what is over leaves its targets alone
    if (time_ >= length && !clip.next.empty()) Play(std::string(clip.next));
}

}  // namespace engine
