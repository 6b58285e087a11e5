/*
 * Runs tweens: each is a shared State that a Tween handle, the list in Playing() and perhaps a
 * sequence hold together. The functions of Tweens build a State and put it into the list at once;
 * Step() adds the frame's time to it, and Show() turns that time into pass and progress, eases it
 * and hands it to Set(). A sequence is a State too, a Group whose Set() shows its parts at their
 * own local times. Parts leave the list and are driven by their Group alone. Settings are read
 * when a tween is shown, so they can be chained after it has been put into the list.
 */
#include "engine/motion/tween.h"
#include "engine/core/random.h"
#include "engine/scene/world.h"
#include "engine/ui/graphic.h"

#include <algorithm>

namespace engine {

FRAME_STAGE(Motion, Tweens::Step)

constexpr double Forever = std::numeric_limits<double>::infinity();

// Base of all tweens. Derived types override Begin() to note a start value and Set() to apply an
// eased value; the timing stays here.
struct Tween::State {
    Ref<Object> target;
    bool free = false;                                // needs no target
    float delay = 0, seconds = 0;                     // seconds of one pass
    int loops = 1;
    bool yoyo = false, gameTime = false;
    Ease ease = Ease::Out;
    std::unique_ptr<Curve> curve;
    Callback<> onStart, onComplete;
    Callback<float> onStep;

    double time = 0;
    int pass = 0;
    uint64_t since = Time::frame;                     // what begins in a frame shows its start in it
    bool part = false, begun = false, paused = false, over = false, killed = false;

    virtual ~State() = default;
    virtual void Begin() {}                           // notes where the target stands
    virtual void Set(float eased) {}
    virtual bool Alive() const { return !killed && (free || target); }
    // Returns how many tweens it ended. One that is over or killed already counts as none, so that
    // a second call does not report it again.
    virtual int Kill(const Object* of, bool complete) {
        if (over || killed || target != of) return 0;
        if (complete) Complete();
        killed = true;
        return 1;
    }

    // Without the delay, which Show() takes off first.
    double Length() const { return loops < 0 ? Forever : double(seconds) * loops; }
    void Complete() {
        // An endless tween gets the pass it is in as its last; otherwise Length() would stay
        // infinite and there would be no last pass to show.
        if (loops < 0) loops = pass + 1;
        Show(Forever);
    }
    // What it looks like after so many seconds. A part of a sequence may also be wound back, even to before its start.
    void Show(double at) {
        at -= delay;
        if (at < 0 && !begun) return;
        // Happens once in a State's life. Winding back or playing again keeps the start value
        // noted here.
        if (!begun) {
            begun = true;
            Begin();
            onStart();
        }
        const bool end = at >= Length(), was = std::exchange(over, end); // before the callbacks, which may complete it, too
        at = std::max(at, 0.0);
        // With seconds = 2, loops = 3 and yoyo, at = 2.5 is pass 1 with progress 0.25. Coming from
        // pass 0, Apply(1) runs first, and then Apply(0.75), as odd passes run backwards. A tween
        // of 0 seconds goes straight to its end.
        int now = end ? loops - 1 : seconds > 0 ? ToInt(at / seconds) : 0;
        if (now > pass) Apply(yoyo && pass % 2 ? 0 : 1);                 // what a sequence does at the end of a pass is not to be missed
        pass = now;
        float progress = end ? 1 : seconds > 0 ? float(at / seconds - now) : 0;
        Apply(yoyo && now % 2 ? 1 - progress : progress);
        // Only the step from not over to over reports. Winding a part back clears over, so it can
        // report again in the next pass.
        if (end && !was && !killed) onComplete();
    }
    void Apply(float progress) {
        if (killed) return;
        // A curve of one's own is read over 0 to 1, not over seconds, so its keys should span that
        // range.
        Set(curve ? curve->Evaluate(progress) : Evaluate(ease, progress));
        onStep(progress);
    }
};

namespace {
// The list is made on first use and never freed, so no tween is destroyed during static
// destruction. The end of a world empties it.
std::vector<std::shared_ptr<Tween::State>>& Playing() {
    static auto* playing = [] {
        auto* list = new std::vector<std::shared_ptr<Tween::State>>;
        World::ended.Add(nullptr, [list] { list->clear(); });
        return list;
    }();
    return *playing;
}

// From where the target stands when it begins, to a value.
template<class T, class V> struct Changing : Tween::State {
    using Get = V (*)(T&);
    using Put = void (*)(T&, const V&);
    // A plain pointer, good for only as long as target lives: Step(), Tween::Complete() and
    // Group::Set() ask Alive() before they show a tween.
    T* object;
    V from{}, to;
    Get get;
    Put put;
    Changing(const Ref<T>& t, float length, V goal, Get g, Put p) : object(t.Get()), to(goal), get(g), put(p) {
        target = t;
        seconds = length;
    }
    void Begin() override { from = get(*object); }
    // At 1 the goal itself is put, free of rounding. Overshooting eases pass values beyond 1 on to
    // Lerp.
    void Set(float t) override { put(*object, t == 1 ? to : Lerp(from, to, t)); }
};

struct Turn : Changing<Node, Vec3> {                    // by angles, so that a full turn is one
    using Changing::Changing;
    // The goal arrives as an amount to add: from 90 degrees, a turn by 360 goes to 450. Begin()
    // runs only once, so the amount is not added twice.
    void Begin() override { Changing::Begin(); to += from; }
};

struct Values : Tween::State {
    float from, to;
    std::function<void(float)> set;
    void Set(float t) override { if (set) set(t == 1 ? to : Lerp(from, to, t)); }
};

struct Shaking : Tween::State {
    Ref<RectTransform> rect;
    Vec2 center{0};
    std::vector<Vec2> offsets;                        // from one to the next, and back to none
    void Begin() override { center = rect->AnchoredPosition(); }
    // The offsets split the time evenly. With 5 of them, t = 0.3 gives at = 1.5, halfway between
    // offsets 1 and 2. Index 0 and those past the end count as no offset, so the shake starts and
    // ends at center.
    void Set(float t) override {
        float at = t * float(offsets.size());
        size_t i = size_t(at);
        auto offset = [&](size_t n) { return n > 0 && n < offsets.size() ? offsets[n] : Vec2(0); };
        rect->SetAnchoredPosition(center + Lerp(offset(i), offset(i + 1), at - float(i)));
    }
};

// The state behind a Sequence. Its seconds are one pass over all parts, and its eased progress is
// the place on that time line.
struct Group : Tween::State {
    struct Part { double at; std::shared_ptr<Tween::State> tween; double shown = -1; };
    std::vector<Part> parts;                          // in order of their starts
    double last = 0, shown = -1;                      // where the part appended last begins

    // The part's delay and loops are read here for the length of the whole, so they must be set
    // before it is added. At 1, with a delay of 0.5 and 2 seconds, it makes the whole at least 3.5
    // seconds long.
    void Add(double at, std::shared_ptr<Tween::State> tween) {
        tween->part = true;
        if (tween->loops < 0) tween->loops = 1;
        seconds = std::max(seconds, float(at + tween->delay + tween->Length()));
        // Looks for a strictly later start, so parts that start together keep the order in which
        // they were added.
        auto place = std::find_if(parts.begin(), parts.end(), [&](const Part& p) { return p.at > at; });
        parts.insert(place, {at, std::move(tween)});
    }
    // Backwards the later parts go first, so that the earlier ones have the last word on what both change.
    void Set(float t) override {
        // At the end the time is infinite rather than seconds, so that rounding cannot leave a
        // last part just short of its end.
        double now = t >= 1 ? Forever : double(t) * seconds;
        bool back = now < std::exchange(shown, now);
        for (size_t i = 0; i < parts.size() && !killed; ++i) {
            Part& p = parts[back ? parts.size() - 1 - i : i];
            // -1 stands for not yet begun, and the value stops growing at the part's end. For a
            // part at 1 that lasts 0.5 seconds, now = 0.5, 1.2, 2 and 3 give -1, 0.2, 0.5 and 0.5:
            // the first and last are skipped as unchanged.
            double local = now < p.at ? -1 : std::min(now - p.at, p.tween->delay + p.tween->Length());
            if (!p.tween->Alive() || std::exchange(p.shown, local) == local) continue;   // what is over leaves its target alone
            p.tween->Show(now - p.at);
        }
    }
    // Parts without a target, such as pauses, do not keep a sequence alive once all bound targets
    // are gone. One made up of such parts alone runs on.
    bool Alive() const override {
        if (killed) return false;
        auto bound = [](const Part& p) { return !p.tween->free; };
        return std::none_of(parts.begin(), parts.end(), bound) ||
               std::any_of(parts.begin(), parts.end(), [&](const Part& p) { return bound(p) && p.tween->Alive(); });
    }
    // Ends the parts that belong to the target, not the Group. The others go on, and the count is
    // one of parts.
    int Kill(const Object* of, bool complete) override {
        int count = 0;
        for (size_t i = 0; i < parts.size(); ++i) count += parts[i].tween->Kill(of, complete);
        return count;
    }
};
}  // namespace

// ---- Tween ------------------------------------------------------------------------------------------------------------
Tween& Tween::SetEase(Ease ease) { state_->ease = ease; state_->curve = nullptr; return *this; }
Tween& Tween::SetEase(Curve curve) { state_->curve = std::make_unique<Curve>(std::move(curve)); return *this; }
// Like the other setters it reaches straight into state_, so it needs a tween made by Tweens or
// Sequence. The calls from Running() to Duration() also accept an empty Tween.
Tween& Tween::SetDelay(float seconds) { state_->delay = seconds; return *this; }
// A count of 0 is taken as 1, since Show() needs a last pass.
Tween& Tween::SetLoops(int count, bool yoyo) { state_->loops = count ? count : 1; state_->yoyo = yoyo; return *this; }
Tween& Tween::SetGameTime(bool on) { state_->gameTime = on; return *this; }
Tween& Tween::OnStart(Callback<> call) { state_->onStart = std::move(call); return *this; }
Tween& Tween::OnStep(Callback<float> call) { state_->onStep = std::move(call); return *this; }
Tween& Tween::OnComplete(Callback<> call) { state_->onComplete = std::move(call); return *this; }
// A paused tween still counts as running.
bool Tween::Running() const { return state_ && !state_->over && state_->Alive(); }
void Tween::Pause() { if (state_) state_->paused = true; }
void Tween::Resume() { if (state_) state_->paused = false; }
void Tween::Complete() { if (Running()) state_->Complete(); }
void Tween::Kill() { if (state_) state_->killed = true; }
float Tween::Duration() const { return state_ ? float(state_->delay + state_->Length()) : 0; }

// ---- Sequence -----------------------------------------------------------------------------------------------------------
Sequence::Sequence() : whole_(std::make_shared<Group>()) { whole_.SetEase(Ease::Linear); }
// The cast holds because the constructor gives whole_ a Group. Copies of a Sequence share that
// Group.
static Group& In(const std::shared_ptr<Tween::State>& whole) { return static_cast<Group&>(*whole); }
Sequence& Sequence::Append(Tween tween) {
    Group& g = In(whole_.state_);
    // Begins where the longest part so far ends, not where the last appended one does: after
    // Append of 1 second and Join of 2 seconds, the next Append starts at 2.
    g.last = g.seconds;
    g.Add(g.last, tween.state_);
    return *this;
}
Sequence& Sequence::Append(Sequence other) { return Append(other.whole_); }
Sequence& Sequence::Join(Tween tween) { In(whole_.state_).Add(In(whole_.state_).last, tween.state_); return *this; }
Sequence& Sequence::Insert(float at, Tween tween) { In(whole_.state_).Add(at, tween.state_); return *this; }
Sequence& Sequence::Wait(float seconds) {
    auto pause = std::make_shared<Tween::State>();
    pause->free = true;
    pause->seconds = seconds;
    return Append(Tween(pause));
}
Sequence& Sequence::Call(Callback<> call) {
    Wait(0);
    // The pause of 0 seconds was just appended at the very end, behind parts with the same start,
    // so it is the back of the list.
    In(whole_.state_).parts.back().tween->onComplete = std::move(call);
    return *this;
}
// Until this call nothing drives the whole. It may be called again: the time starts over, the
// state is not listed twice, and parts already shown are wound back to the start values they first
// noted.
Tween& Sequence::Play() {
    Tween::State& s = *whole_.state_;
    s.time = 0;
    s.since = Time::frame;
    s.over = s.killed = false;
    auto& playing = Playing();
    if (std::find(playing.begin(), playing.end(), whole_.state_) == playing.end()) playing.push_back(whole_.state_);
    return whole_;
}

// ---- Tweens ---------------------------------------------------------------------------------------------------------------
static std::shared_ptr<Tween::State> Start(std::shared_ptr<Tween::State> s) { return Playing().emplace_back(std::move(s)); }
// C is the kind of state to make, Changing unless given. Callers must name T and V, as these
// cannot be deduced from a lambda, and the lambdas may capture nothing because they become plain
// function pointers.
template<class T, class V, class C = Changing<T, V>>
static std::shared_ptr<Tween::State> To(const Ref<T>& t, float seconds, V goal, V (*get)(T&), void (*put)(T&, const V&)) {
    return Start(std::make_shared<C>(t, seconds, goal, get, put));
}

// The target must be alive: without one Alive() is false, and Step() drops the tween before set
// has been called.
Tween Tweens::Value(Ref<Object> target, float from, float to, float seconds, std::function<void(float)> set) {
    auto s = std::make_shared<Values>();
    s->target = target;
    s->seconds = seconds;
    s->from = from;
    s->to = to;
    s->set = std::move(set);
    return Tween(Start(std::move(s)));
}
Tween Tweens::Delay(Ref<Object> target, float seconds, Callback<> call) {
    // Runs from 0 to 0 with an empty function, which Values::Set() skips; only the time passes.
    return Value(target, 0, 0, seconds, {}).OnComplete(std::move(call));
}

Tween Tweens::Move(Ref<RectTransform> t, Vec2 position, float seconds) {
    return Tween(To<RectTransform, Vec2>(t, seconds, position,
        [](auto& r) { return r.AnchoredPosition(); }, [](auto& r, auto& v) { r.SetAnchoredPosition(v); }));
}
Tween Tweens::Size(Ref<RectTransform> t, Vec2 size, float seconds) {
    return Tween(To<RectTransform, Vec2>(t, seconds, size,
        [](auto& r) { return r.SizeDelta(); }, [](auto& r, auto& v) { r.SetSizeDelta(v); }));
}
Tween Tweens::Scale(Ref<Node> t, Vec3 scale, float seconds) {
    return Tween(To<Node, Vec3>(t, seconds, scale, [](auto& n) { return n.LocalScale(); }, [](auto& n, auto& v) { n.SetLocalScale(v); }));
}
Tween Tweens::Position(Ref<Node> t, Vec3 position, float seconds) {
    return Tween(To<Node, Vec3>(t, seconds, position,
        [](auto& n) { return n.LocalPosition(); }, [](auto& n, auto& v) { n.SetLocalPosition(v); }));
}
Tween Tweens::Fade(Ref<CanvasGroup> t, float alpha, float seconds) {
    return Tween(To<CanvasGroup, float>(t, seconds, alpha, [](auto& g) { return g.Alpha(); }, [](auto& g, auto& v) { g.SetAlpha(v); }));
}
Tween Tweens::Fade(Ref<Graphic> t, float alpha, float seconds) {
    return Tween(To<Graphic, float>(t, seconds, alpha, [](auto& g) { return g.Color().a; }, [](auto& g, auto& v) { g.SetAlpha(v); }));
}
Tween Tweens::Tint(Ref<Graphic> t, Color color, float seconds) {
    return Tween(To<Graphic, Color>(t, seconds, color, [](auto& g) { return g.Color(); }, [](auto& g, auto& v) { g.SetColor(v); }));
}
Tween Tweens::Rotate(Ref<Node> t, Vec3 by, float seconds) {
    return Tween(To<Node, Vec3, Turn>(t, seconds, by,
        [](auto& n) { return n.LocalEuler(); }, [](auto& n, auto& v) { n.SetLocalEuler(v); }));
}
Tween Tweens::Shake(Ref<RectTransform> t, float seconds, float strength, int vibrato, float randomness, bool fadeOut) {
    auto s = std::make_shared<Shaking>();
    s->target = s->rect = t;
    s->seconds = seconds;
    s->ease = Ease::Linear;
    // One offset per change of direction and the unused first one, at least 3 in all: 0.5 seconds
    // at 10 a second make 6.
    s->offsets.resize(std::max(3, ToInt(seconds * float(vibrato)) + 1));
    static Random random(1);                          // of its own: the game's draws keep their order
    float angle = random.Range(0.0f, 360.0f);
    for (size_t i = 1; i < s->offsets.size(); ++i) {
        // Of 6 offsets the first that is used has full strength and the last 1 - 4 / 5 = 0.2 of
        // it.
        float fade = fadeOut ? 1 - float(i - 1) / float(s->offsets.size() - 1) : 1;
        s->offsets[i] = Vec2(std::cos(Radians(angle)), std::sin(Radians(angle))) * (strength * fade);
        // Swings to the opposite side, give or take randomness: after 30 degrees with 90, the next
        // lies between 120 and 300.
        angle += 180 + random.Range(-randomness, randomness);
    }
    return Tween(Start(std::move(s)));
}

int Tweens::Kill(const Object* target, bool complete) {
    int count = 0;
    auto& playing = Playing();
    // Completing may run callbacks that start tweens and so move the list: hence the index and the
    // copied pointer. Parts are left to their sequence, or they would count twice. Step() removes
    // the killed ones later.
    for (size_t i = 0; i < playing.size(); ++i) if (auto s = playing[i]; target && !s->part) count += s->Kill(target, complete);
    return count;
}

void Tweens::Step() {
    auto& playing = Playing();
    for (size_t i = 0, n = playing.size(); i < n; ++i) {                 // what begins in a callback waits for the next frame
        Tween::State& s = *playing[i];
        if (s.part || s.over || s.paused || !s.Alive()) continue;
        if (s.since != Time::frame) s.time += s.gameTime ? Time::dt : Time::unscaledDt;
        bool fine = false;
        Guard("tween", [&] { s.Show(s.time); fine = true; });
        // When Show() does not get to its end, as when a callback throws, the tween is killed
        // instead of failing again every frame.
        s.killed |= !fine;
    }
    // Parts go from the list here but live on in their Group, which holds them as well.
    std::erase_if(playing, [](const auto& s) { return s->part || s->over || !s->Alive(); });
}

}  // namespace engine
