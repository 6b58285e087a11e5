#pragma once
#include "flight/traffic/cross_path.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/levels/level.h"
#include "flight/traffic/rw_other_airplane.h"
#include "world/airfields/model.h"

namespace game {

// Looks at all airplanes on the ground: how near they came to each other, and how long one stood on its way.
class GroundWatch {
public:
    float nearest = 1e6f, longest = 0;                 // metres between two; below 0 they touch. Seconds
    std::string who, stood;
    std::string Report() const { return Format("nearest {0:0.0} m: {1}; longest stand {2:0} s: {3}", nearest, who, longest, stood); }

    void Look(float seconds) {                         // since the last look
        auto& level = *Level::ActiveLevel;
        std::vector<Shape> all;
        if (auto player = level.ActiveAircraft; player && !player->Flies()) all.emplace_back(*player->node, "the player");
        for (auto& other : level.OtherAirplanes) {
            if (!other || other->Removed || !other->IsActive || other->status() == RW_OtherAirplane::Status::INFLIGHT ||
                other->status() == RW_OtherAirplane::Status::GO_AROUND)
                continue;
            auto agent = other->node->Get<AircraftAgent>();
            const bool drives = agent->Enabled() && agent->Drive().Drives();         // not at its gate
            all.emplace_back(*other->node,
                other->node->name +
                    (drives                     ? agent->status() == AircraftAgent::Status::LANDING ? " to its gate" : " to the runway"
                            : agent->lockedgate ? " at its gate"
                                                : Format(" on the runway, {0}, {1:0} m/s", Name(other->status()), other->currentSpeed)));
            float& stands = m_stands[other->node];
            const Vec3 moved = other->node->Position() - std::exchange(m_places[other->node], other->node->Position());
            stands = drives && glm::length(moved) < 0.05f * seconds ? stands + seconds : 0;
            if (stands > longest) {
                longest = stands;
                stood = all.back().Tell();
            }
        }
        auto crossings = TaxiwayManager::instance ? TaxiwayManager::instance->crossPathManager() : nullptr;
        if (crossings)
            for (auto& one : crossings->m_crossPath)
                if (one && one->AircraftTransform()) all.emplace_back(*one->AircraftTransform(), "who crosses");
        for (size_t i = 0; i < all.size(); ++i)
            for (size_t j = 0; j < i; ++j)
                if (const float gap = all[i].Gap(all[j]); gap < nearest) {
                    nearest = gap;
                    who = all[i].Tell() + " and " + all[j].Tell();
                }
    }

private:
    struct Shape {                                     // from above: a body and wings, as two bars
        std::string name;
        Vec2 middle, nose, tail, right, left;
        float high;
        Shape(const Node& airplane, std::string name) : name(std::move(name)) {
            const Vec3 size = airplane.Get<Body>()->size, at = airplane.Position(), ahead = airplane.Forward();
            const Vec2 way = glm::normalize(Vec2(ahead.x, ahead.z)), side(way.y, -way.x);
            middle = {at.x, at.z};
            high = at.y;
            nose = middle + way * (size.z / 2);
            tail = middle - way * (size.z / 2);
            right = middle + side * (size.x / 2);
            left = middle - side * (size.x / 2);
        }
        float Gap(const Shape& o) const {
            if (std::abs(high - o.high) > 15 || glm::distance(middle, o.middle) > 160) return 1e6f;
            float gap = 1e6f;
            for (auto [a, b] : {std::pair(nose, tail), {left, right}})
                for (auto [c, d] : {std::pair(o.nose, o.tail), {o.left, o.right}})
                    gap = Crossing(a, b, c, d) ? 0
                                               : std::min({gap, FarFrom(a, c, d), FarFrom(b, c, d), FarFrom(c, a, b), FarFrom(d, a, b)});
            return gap - 3;                            // half of a body, or of a wing's end
        }
        std::string Tell() const { return Format("{0} ({1:0}, {2:0})", name, middle.x, middle.y); }
    };
    std::map<const Node*, float> m_stands;
    std::map<const Node*, Vec3> m_places;
};

}  // namespace game
