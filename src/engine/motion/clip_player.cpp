/*
 * Binds the moves of a ClipSet, which name nodes by path, to the nodes below this one and plays
 * them through Sequencer::Show. Find builds a clip on first use and keeps it in `known_`;
 * `playing_` and `queue_` only point to those. Blend adds a clip to what plays, Play replaces it,
 * and Queue waits until nothing plays. OnUpdate moves the clips on, drops the finished ones and
 * then starts the next in the queue.
 */
#include "engine/motion/clip_player.h"

#include "engine/scene/world.h"

#include <algorithm>

namespace engine {

COMPONENT(ClipPlayer)
DATA_ASSET(ClipSet)

constexpr float SoftSeconds = 0.3f;                   // to go over from one clip into the next

void ClipSet::OnLoaded() {
    for (auto& [name, notch] : notches) {
        size_t count = 0;
        for (auto& part : notch.parts) count = std::max(count, part.places.size());
        // Makes a clip between two places. A notch "Flap" with three places and 0.5 seconds gives
        // Flap0, Flap1 and Flap2, which hold a place, Flap01, Flap12 and Flap02, the last taking 1
        // second, and Flap from first to last. Parts with too few places are left out.
        auto way = [&](std::string clip, size_t from, size_t to) {
            for (auto& part : notch.parts)
                if (to < part.places.size())
                    clips[clip].push_back(
                        {part.nodes, notch.change, part.places[from], part.places[to], 0, notch.seconds * float(to - from)});
        };
        for (size_t i = 0; i < count; ++i)
            for (size_t k = i; k < count; ++k) way(name + std::to_string(i) + (k > i ? std::to_string(k) : ""), i, k);
        if (count > 1) way(name, 0, count - 1);
    }
    // Comes after the notches, so that their clips get groups replaced too. Names inside a group
    // aren't looked up again.
    for (auto& [name, moves] : clips) {
        for (Move& m : moves) {
            std::vector<std::string> nodes;
            for (std::string& n : m.nodes) {
                if (auto group = groups.find(n); group != groups.end())
                    nodes.insert(nodes.end(), group->second.begin(), group->second.end());
                else nodes.push_back(std::move(n));
            }
            m.nodes = std::move(nodes);
        }
    }
}

ClipPlayer::Clip* ClipPlayer::Find(std::string_view name) {
    for (auto& clip : known_) if (clip->name == name) return clip.get();
    if (!clips) return nullptr;
    const auto moves = clips->clips.find(name);
    if (moves == clips->clips.end()) return nullptr;
    auto clip = std::make_unique<Clip>();
    clip->name = name;
    for (const ClipSet::Move& m : moves->second) {
        clip->length = std::max(clip->length, m.at + m.seconds);         // the same for a model that lacks a part
        for (const std::string& path : m.nodes) {
            Ref<Node> target = path.empty() ? Ref<Node>(node) : node->Find(path);
            if (!target) continue;
            // A relative place is an offset along the target's own axes from where it stands now.
            // As the clip is kept, the first use of its name fixes that spot, even if it was only
            // Length that asked.
            auto place = [&](Vec4 v) { return m.relative ? Vec4(target->LocalPosition() + target->LocalRotation() * Vec3(v), 0) : v; };
            clip->steps.push_back({.target = target,
                .change = m.change,
                .from = place(m.from),
                .to = place(m.to),
                .at = m.at,
                .seconds = m.seconds,
                .ease = m.ease});
        }
    }
    return known_.emplace_back(std::move(clip)).get();
}

void ClipPlayer::Show(Clip& clip) {
    Sequencer::Show(*node, clip.steps, clip.starts, clip.time);
    if (clip.soft <= 0) return;
    // Falls from 1 to 0: with 0.15 seconds left, nodes are halfway between the old pose and the
    // clip's, which was written just above.
    const float left = clip.soft / SoftSeconds;
    for (Pose& p : clip.before) {
        if (!p.node) continue;
        p.node->SetLocalPosition(Lerp(p.node->LocalPosition(), p.position, left));
        p.node->SetLocalScale(Lerp(p.node->LocalScale(), p.scale, left));
        p.node->SetLocalRotation(glm::slerp(p.node->LocalRotation(), p.rotation, left));
    }
}

void ClipPlayer::Begin(Clip& clip, float speed, bool softly) {
    clip.speed = speed;
    clip.time = speed < 0 ? clip.length : 0;
    clip.soft = softly ? SoftSeconds : 0;
    clip.before.clear();
    // The old pose must be noted before Show overwrites it.
    if (softly)
        for (auto& s : clip.steps)
            if (Node* n = s.target.Get()) clip.before.push_back({n, n->LocalPosition(), n->LocalScale(), n->LocalRotation()});
    // Keeps a clip from being in the list twice and advancing at double speed. At the end of the
    // list it is shown last and wins over others on the same node.
    std::erase(playing_, &clip);
    playing_.push_back(&clip);
    Show(clip);
}

float ClipPlayer::Length(std::string_view name) const {
    auto* clip = const_cast<ClipPlayer*>(this)->Find(name);
    return clip ? clip->length : 0;
}
void ClipPlayer::Sample(std::string_view name, float seconds) {
    Clip* clip = Find(name);
    if (!clip) return;
    // Otherwise the next update would move it on from the sampled time.
    std::erase(playing_, clip);
    clip->time = std::clamp(seconds, 0.0f, clip->length);
    clip->soft = 0;
    Show(*clip);
}
void ClipPlayer::Blend(std::string_view name, float speed) { if (Clip* clip = Find(name)) Begin(*clip, speed); }
void ClipPlayer::Play(std::string_view name, float speed) {
    Clip* clip = Find(name);
    if (!clip) return;
    // Comes after the lookup, so an unknown name leaves what plays alone.
    Stop();
    Begin(*clip, speed);
}
void ClipPlayer::Queue(std::string_view name, float speed) { if (Clip* clip = Find(name)) queue_.emplace_back(clip, speed); }
bool ClipPlayer::Playing(std::string_view name) const {
    return std::any_of(playing_.begin(), playing_.end(), [&](Clip* c) { return name.empty() || c->name == name; });
}
void ClipPlayer::Stop() {
    playing_.clear();
    queue_.clear();
}

void ClipPlayer::OnEnable() { if (!start.empty()) Play(start); }
void ClipPlayer::OnUpdate() {
    for (Clip* clip : playing_) {
        // Clamping shows the exact end before the clip is dropped below: 0.95 plus 0.1 becomes 1
        // for a length of 1.
        clip->time = std::clamp(clip->time + clip->speed * Time::dt, 0.0f, clip->length);
        clip->soft -= Time::dt;
        Show(*clip);
    }
    std::erase_if(playing_, [](Clip* c) { return c->speed < 0 ? c->time <= 0 : c->time >= c->length; });
    if (!playing_.empty() || queue_.empty()) return;
    // A copy, since the entry is erased before it is used.
    auto [next, speed] = queue_.front();
    queue_.erase(queue_.begin());
    Begin(*next, speed, true);
}

}  // namespace engine
