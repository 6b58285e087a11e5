/*
 * Shrinks a recording by keeping, per object, the moments that a straight line between two others
 * can't give back, and later works out the rest from those kept. Tracks first sorts the frames by
 * object name. EachNumber walks the floats of a record in the order of its fields, so two records
 * of one class and equal list lengths give numbers that match by index. ThinOut and FillIn both go
 * through Between, so what is measured while thinning is what filling in yields, apart from the
 * rounding.
 */
#include "flight/replay/replay_packing.h"

#include "aircraft/systems/wheel.h"

namespace game {

using engine::Field;
using engine::Kind;
using engine::ValueType;

// What lies between two frames may be so wrong: metres, degrees, and parts of anything else.
static constexpr float kMetres = 0.02f, kDegrees = 0.2f, kShare = 0.02f;
static constexpr float kLargest = 1e7f, kFarthest = 2e5f;              // of any number; metres, from the middle of the scene

static bool IsAngle(std::string_view field) { return field.ends_with("EulerAngles"); }
static bool IsPlace(std::string_view field) { return field == "Position" || field == "RotationCenter"; }
static float Tolerance(const Field& field) { return IsAngle(field.name) ? kDegrees : IsPlace(field.name) ? kMetres : kShare; }
template <class P>
static P* At(P* record, const Field& field) {
    return reinterpret_cast<P*>(reinterpret_cast<std::conditional_t<std::is_const_v<P>, const char, char>*>(record) + field.offset);
}

static const engine::Type& TypeOf(const ObjectFrame& frame) {
    std::string_view name;
    auto* type = FamilyType(frame, &name);
    if (!type) throw std::logic_error("a frame's class is not registered");
    return *type;
}
static bool SameClass(const ObjectFrame& a, const ObjectFrame& b) { return typeid(a) == typeid(b); }
// Casting to void gives the address of the most derived object, from which the offsets of the
// fields count.
static const void* Start(const ObjectFrame& frame) { return dynamic_cast<const void*>(&frame); }
static void* Start(ObjectFrame& frame) { return dynamic_cast<void*>(&frame); }

static std::shared_ptr<ObjectFrame> Copy(const ObjectFrame& frame) {
    std::string_view name;
    // Both callers have run Numbers on this frame before, which throws for a class without a type,
    // so type is not null here.
    auto* type = FamilyType(frame, &name);
    std::shared_ptr<ObjectFrame> copy(dynamic_cast<ObjectFrame*>(engine::MakeRecord(name)));
    for (const Field& f : type->fields) engine::Copy(At(Start(*copy), f), At(Start(frame), f), *f.type);
    return copy;
}

// ---- Each number of a record ------------------------------------------------------------------------------------------------------------
// f(number, field) for each float of it, also in what it consists of.
template<class F> static void EachNumber(void* value, const ValueType& type, const Field& field, F& f) {
    switch (type.kind) {
        case Kind::Real: f(*static_cast<float*>(value), field); break;
        case Kind::Vector: for (size_t i = 0; i < type.size / sizeof(float); ++i) f(static_cast<float*>(value)[i], field); break;
        case Kind::Record: for (const Field& inner : type.record().fields) EachNumber(At(value, inner), *inner.type, inner, f); break;
        case Kind::List: {
            size_t count;
            auto* items = static_cast<char*>(type.data(value, &count));
            for (; count--; items += type.size) EachNumber(items, *type.element(), field, f);
            break;
        }
        default: break;
    }
}
template <class F>
static void EachNumber(ObjectFrame& frame, F f) {
    for (const Field& field : TypeOf(frame).fields) EachNumber(At(Start(frame), field), *field.type, field, f);
}

static std::vector<float> Numbers(const ObjectFrame& frame) {
    std::vector<float> all;
    EachNumber(const_cast<ObjectFrame&>(frame), [&](float& number, const Field&) { all.push_back(number); });
    return all;
}
// Switches and states are the same, and nothing has happened.
static bool SameState(const void* a, const void* b, const ValueType& type) {
    switch (type.kind) {
        // A text that isn't empty differs even from its equal, so straight refuses to reach over
        // it. Floats pass here, because straight measures them by tolerance instead.
        case Kind::Text: return static_cast<const std::string*>(a)->empty() && static_cast<const std::string*>(b)->empty();
        case Kind::Bool: case Kind::Int: case Kind::Enum: return !std::memcmp(a, b, type.size);
        case Kind::Record:
            return std::ranges::all_of(type.record().fields, [&](const Field& f) { return SameState(At(a, f), At(b, f), *f.type); });
        default: return true;
    }
}
static bool SameState(const ObjectFrame& a, const ObjectFrame& b) {
    return std::ranges::all_of(TypeOf(a).fields, [&](const Field& f) { return SameState(At(Start(a), f), At(Start(b), f), *f.type); });
}
// An angle takes the short way round: from 350 to 10 is +20, not -340, and half of it gives 360.
// The result may leave the usual range, so straight wraps the difference again.
static float Between(float a, float b, float t, bool angle) { return a + (angle ? WrapAngle(b - a) : b - a) * t; }

bool ReplayPacking::IsSound(const ObjectFrame& frame) {
    bool sound = true;
    // A number that is NaN or infinite fails too, for the comparison with the limit is then false.
    EachNumber(const_cast<ObjectFrame&>(frame),
        [&](float& number, const Field& f) { sound = sound && std::abs(number) < (IsPlace(f.name) ? kFarthest : kLargest); });
    for (const Field& f : TypeOf(frame).fields)
        if (f.type->kind == Kind::Enum && f.type->names && f.type->names().Name(*static_cast<const int*>(At(Start(frame), f))).empty())
            sound = false;
    return sound;
}

// ---- Leaving out, and filling in --------------------------------------------------------------------------------------------------------
// One object's way through the recording.
struct Track {
    struct Moment { int frame; std::shared_ptr<ObjectFrame> was; std::vector<float> numbers; };
    std::vector<Moment> moments;
};
static OrderedMap<std::string, Track> Tracks(const std::vector<ReplayFrame_Ser>& replay) {
    OrderedMap<std::string, Track> tracks;
    for (int i = 0; i < int(replay.size()); ++i)
        for (auto& object : replay[size_t(i)].replayFrame)
            if (object.frame) tracks[object.objName].moments.push_back({i, object.frame, {}});
    return tracks;
}

std::vector<ReplayFrame_Ser> ReplayPacking::ThinOut(const std::vector<ReplayFrame_Ser>& replay) {
    // Frames stay in place, even empty ones, because the index is the time by which FillIn counts
    // its gaps.
    std::vector<ReplayFrame_Ser> thin(replay.size());
    for (auto& [name, track] : Tracks(replay)) {
        auto& moments = track.moments;
        for (auto& moment : moments) moment.numbers = Numbers(*moment.was);
        // How far off each number may be. A wheel that spins can't be followed anyway.
        struct Limit { float tolerance; bool angle; };
        std::vector<Limit> limits;
        const bool wheel = dynamic_cast<const WheelObjectFrame*>(moments.front().was.get());
        EachNumber(*moments.front().was, [&](float&, const Field& f) {
            // The limits stand in the order of EachNumber. 360 is more than a wrapped difference
            // can reach, so a wheel's angles never end a stretch.
            limits.push_back({wheel && IsAngle(f.name) ? 360 : Tolerance(f), IsAngle(f.name)});
        });

        // Tells whether the moments between from and to may go. No frame may be missing: moments
        // in frames 10, 11 and 14 are two steps but four frames apart, so the middle one stays.
        auto straight = [&](size_t from, size_t to) {
            const auto &a = moments[from], &b = moments[to];
            if (!SameClass(*a.was, *b.was) || a.numbers.size() != b.numbers.size() || b.frame - a.frame != int(to - from))
                return false;
            if (a.numbers.size() != limits.size()) return false;         // of another class than the first
            for (size_t i = from + 1; i < to; ++i) {
                const auto& m = moments[i];
                // Compared with a, whose switches FillIn copies into the gap; b may differ, for it
                // is kept itself.
                if (!SameClass(*a.was, *m.was) || a.numbers.size() != m.numbers.size() || !SameState(*a.was, *m.was)) return false;
                const float t = float(i - from) / float(to - from);
                for (size_t n = 0; n < m.numbers.size(); ++n) {
                    // With a at 10, b at 12 and t at 0.25 the line gives 10.5; a Position of 10.53
                    // is 0.03 off, more than 0.02, and the stretch fails.
                    const float off = m.numbers[n] - Between(a.numbers[n], b.numbers[n], t, limits[n].angle);
                    if (std::abs(limits[n].angle ? WrapAngle(off) : off) > limits[n].tolerance) return false;
                }
            }
            return true;
        };
        auto keep = [&](size_t i) {
            // Rounds a copy, since the frame is shared with the recording. A place filled in later
            // may be off by 0.02 from the line and another 0.005 from rounding its ends.
            auto rounded = Copy(*moments[i].was);
            EachNumber(*rounded, [](float& number, const Field& f) {
                const float step = IsAngle(f.name) ? 10.f : 100.f;
                number = std::round(number * step) / step;
            });
            thin[size_t(moments[i].frame)].replayFrame.push_back({name, std::move(rounded)});
        };
        keep(0);
        // Reaches from one kept moment as far as straight allows, at most 15 frames, so up to 14
        // in a row are left out. If the first try fails, the very next moment is kept, and the
        // last one is kept in the end.
        for (size_t at = 0; at + 1 < moments.size();) {
            size_t next = at + 1;
            while (next + 1 < moments.size() && next + 1 - at <= size_t(LongestGap) && straight(at, next + 1)) ++next;
            keep(at = next);
        }
    }
    return thin;
}

void ReplayPacking::FillIn(std::vector<ReplayFrame_Ser>& replay) {
    for (auto& [name, track] : Tracks(replay))
        for (size_t i = 0; i + 1 < track.moments.size(); ++i) {
            const auto &a = track.moments[i], &b = track.moments[i + 1];
            const int gap = b.frame - a.frame;
            if (gap < 2 || gap > LongestGap) continue;                   // it really was away
            const bool same = SameClass(*a.was, *b.was);
            const std::vector<float> from = Numbers(*a.was), to = Numbers(*b.was);
            for (int k = 1; k < gap; ++k) {
                auto made = Copy(*a.was);
                // The copy keeps the switches of a, but its events happened once, in that frame,
                // and must not be repeated.
                made->Events.clear();
                // Counts along with EachNumber, in the order in which Numbers stored them. With a
                // gap of 4 and k at 1, 10 and 12 give 10.5.
                size_t n = 0;
                if (same && from.size() == to.size())
                    EachNumber(*made, [&](float& number, const Field& f) {
                        number = Between(from[n], to[n], float(k) / float(gap), IsAngle(f.name));
                        ++n;
                    });
                replay[size_t(a.frame + k)].replayFrame.push_back({name, std::move(made)});
            }
        }
}

}  // namespace game
