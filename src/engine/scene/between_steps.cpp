#include "engine/scene/between_steps.h"
#include "engine/scene/node.h"

namespace engine {

void BetweenSteps::Note(Node& node) {
    if (node.way_ < 0) {
        node.way_ = int(ways_.size());
        ways_.emplace_back().node = &node;
    }
    Way& way = ways_[size_t(node.way_)];
    if (!std::exchange(way.noted, true)) {
        way.from = node.position_;
        way.turnedFrom = node.rotation_;
    }
}

static float Length2(Vec3 way) { return glm::dot(way, way); }

void BetweenSteps::End() {
    constexpr float jump = 0.5f, fast = 20;           // metres in a step: nothing gains that much speed at once, or flies like that
    constexpr float turned = 0.966f;                  // 30 degrees
    constexpr int asleep = 5;                         // steps
    stepping_ = nullptr;
    size_t kept = 0;
    for (Way& way : ways_) {
        Node* node = way.node.Get();
        if (!node) continue;
        way.to = node->position_;
        way.turnedTo = node->rotation_;
        if (!std::exchange(way.noted, false) || (way.from == way.to && way.turnedFrom == way.turnedTo)) {
            way.from = way.to;
            way.turnedFrom = way.turnedTo;
            if (++way.rests > asleep) { node->way_ = -1; continue; }
        } else {
            // Somebody has put it elsewhere, or has moved the world below it: it arrives as fast as it was before.
            const Vec3 went = way.to - way.from;
            way.rests = 0;
            if (!std::exchange(way.known, true) || Length2(went - way.pace) > jump * jump ||
                std::abs(glm::dot(way.turnedFrom, way.turnedTo)) < turned) {
                way.from = way.to - way.pace;
                way.turnedFrom = way.turnedTo;
            }
            if (Length2(went) < fast * fast) way.pace = went;
        }
        node->way_ = int(kept);
        if (&ways_[kept] != &way) ways_[kept] = way;
        ++kept;
    }
    ways_.resize(kept);
}

void BetweenSteps::Show(float part) {
    for (Way& way : ways_) {
        if (way.from == way.to && way.turnedFrom == way.turnedTo) continue;
        Node* node = way.node.Get();
        if (!node || node->position_ != way.to || node->rotation_ != way.turnedTo) continue;         // an update knows better
        const float side = glm::dot(way.turnedFrom, way.turnedTo) < 0 ? -part : part;
        node->position_ = way.drawn = way.from + (way.to - way.from) * part;
        node->rotation_ = way.turnedDrawn = glm::normalize(way.turnedFrom * (1 - part) + way.turnedTo * side);
        way.shown = true;
        node->Moved();
    }
}
void BetweenSteps::Restore(Way& way) {
    Node* node = std::exchange(way.shown, false) ? way.node.Get() : nullptr;
    if (!node) return;
    if (node->position_ == way.drawn) node->position_ = way.to;                      // else a late update has moved it
    if (node->rotation_ == way.turnedDrawn) node->rotation_ = way.turnedTo;
    node->Moved();
}
void BetweenSteps::Restore() { for (Way& way : ways_) Restore(way); }

void BetweenSteps::Forget(Node& node) {
    if (node.way_ < 0) return;
    Way& way = ways_[size_t(std::exchange(node.way_, -1))];
    Restore(way);
    way.node = nullptr;
}

}  // namespace engine
