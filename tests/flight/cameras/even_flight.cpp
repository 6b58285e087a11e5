#include "flight/traffic/rw_other_airplane.h"

#include "../live_flight.h"

namespace game {
namespace {
// How far something jumps from picture to picture, beyond its even way: metres.
struct Evenness {
    Vec3 before{0}, step{0};
    int seen = 0, uneven = 0;                              // pictures; those with a jump that one sees: a stutter has some 20 a second
    float worst = 0;
    void See(Vec3 at) {
        const Vec3 now = at - before;
        if (++seen > 2) {
            worst = std::max(worst, glm::distance(now, step));
            uneven += glm::distance(now, step) > 0.1f;
        }
        before = at;
        step = now;
    }
};
struct EvenFlight : LiveFlight {};
}  // namespace

TEST_F(EvenFlight, EachViewShowsItWithoutStutter) {
    Aircraft& plane = Start("EGLL LFPG A320 landing clear");
    Frames(200);
    for (int view = 0; view < 3 + int(level()->views.additionalCameras.size()); ++view) {
        level()->views.SetView(view);
        Frames(30, 1 / 60.f);
        Evenness flies, stands, looks;                    // the airplane, the camera as that sees it, and what it looks at
        std::map<RW_OtherAirplane*, Evenness> others;
        Node& watcher = Node::Make("watcher");
        World::Get().BeforeDraw.Add(&watcher, [&] {
            const Node &eye = *level()->views.currentMainCamera->node, &body = *plane.node;
            flies.See(body.Position());
            stands.See(eye.Position() - body.Position());
            looks.See(eye.Forward() * 1000.f);
            for (auto& other : level()->OtherAirplanes) if (other && other->IsActive) others[other.Get()].See(other->node->Position());
        });
        Frames(60, 1 / 60.f);
        watcher.DestroyNow();
        EXPECT_LT(flies.worst, 0.02f) << "view " << view;
        EXPECT_LT(stands.worst, 0.02f) << "view " << view;
        EXPECT_LT(looks.worst, view == 3 || view == 4 ? 1 : 0.1f) << "view " << view << "; the wing trembles";
        EXPECT_GT(others.size(), 5u);
        for (auto& [other, way] : others) EXPECT_LT(way.uneven, 9) << "view " << view << ", " << other->node->name;
    }
}
}  // namespace game
