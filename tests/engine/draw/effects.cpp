/*
 * Steps a small world frame by frame and checks what particle systems and trails leave behind,
 * first by counts, places and velocities, then by the pixels of an unseen window. A frame lasts
 * 0.02 s, so 50 of them make a second, and the expected numbers follow from that. Smoke reads the
 * particles themselves and needs no window; Air opens one before it adds a sun and a camera. A
 * setting has to be made before the Frames or Emit that is to show it.
 */
#include "picture.h"
#include "../world_test.h"

#include "engine/draw/particles.h"
#include "engine/draw/trail.h"

using namespace engine;

// ---- Particles --------------------------------------------------------------------------------------------------------------
struct Smoke : WorldTest {
    // Without spread in speed or direction each particle flies straight along its node's forward
    // axis, so the tests can compare with exact numbers. A parent puts the system below another
    // one.
    ParticleSystem& Make(Node* parent = nullptr) {
        auto& p = Node::Make("Smoke", parent).Add<ParticleSystem>();
        p.vary = Vec3(0);
        p.angle = 0;
        return p;
    }
};

TEST_F(Smoke, IsEmittedFliesAndFades) {
    auto& p = Make();
    p.rate = 50;
    p.lifetime = 1;
    p.startSpeed = 3;
    Frames(10);
    EXPECT_FALSE(p.Playing());
    p.Play();
    // 4 s, well past the lifetime of 1 s: 50 a second that live one second each make 50 at a time.
    // The front is the oldest, nearly 1 s old, and at 3 m/s has come about 3 m.
    Frames(200);
    EXPECT_NEAR(p.Count(), 50, 1);                    // as many come as go
    EXPECT_NEAR(p.Particles().front().at.z, 3, 0.2f);
    p.startSpeed = 30;                                // counts for the next ones
    Frames(1);
    EXPECT_NEAR(p.Particles().front().velocity.z, 3, 1e-4f);
    EXPECT_NEAR(p.Particles().back().velocity.z, 30, 1e-4f);
    p.Stop();
    // 0.6 s is less than a lifetime; with the next 30 frames it is 1.2 s, and the last particle
    // has gone.
    Frames(30);
    EXPECT_TRUE(p.Playing() && !p.Emitting());        // the last ones are still in the air
    Frames(30);
    EXPECT_FALSE(p.Playing());
}

TEST_F(Smoke, BurstsAndEmissionByHand) {
    auto& p = Make();
    auto& child = Make(p.node);
    child.rate = p.rate = 0;
    p.burst = 20;
    p.most = 300;
    p.Play();                                         // with all below
    EXPECT_EQ(p.Count(), 20);
    Frames(1);
    EXPECT_FALSE(p.Emitting() || child.Playing());    // nothing more comes
    p.startSpeed = 45;
    // The 20 of the burst are still there: emission by hand fills up to `most` and drops the rest.
    p.Emit(500);
    EXPECT_EQ(p.Count(), 300);
    // The child gets a particle of its own, so that Clear has something to remove below p as well.
    child.Emit(1);
    p.Clear();
    EXPECT_FALSE(p.Playing() || child.Playing());
    p.rate = 50;
    p.seconds = 0.5f;
    // The half second runs on while emission is off: 10 frames use up 0.2 s, and the 0.3 s left
    // give 50 * 0.3 = 15. The burst of 20 is held back too and not made up for later.
    p.emission = false;
    p.Play();
    Frames(10);
    EXPECT_EQ(p.Count(), 0);
    p.emission = true;
    Frames(50);
    EXPECT_NEAR(p.Count(), 15, 1);                    // for the rest of its half second
    EXPECT_FALSE(p.Emitting());
}

TEST_F(Smoke, LeavesNoGapsBehindAFastAirplane) {
    for (bool local : {false, true}) {
        auto& p = Make();
        p.local = local;
        p.ratePerMetre = 1;
        // Only the way flown emits: 20 steps of 4 m at one a metre make 80.
        p.rate = p.startSpeed = 0;
        p.Play();
        for (int i = 1; i <= 20; ++i) {
            p.node->SetPosition({float(i) * 4, 0, 0});                   // 200 m/s
            Frames(1);
        }
        ASSERT_NEAR(p.Count(), 80, 1);
        // Local particles are placed relative to the node, and without a speed they stay at its
        // origin however far it flies.
        if (local) { for (auto& one : p.Particles()) EXPECT_EQ(one.at, Vec3(0)); continue; }
        // Four are born in each frame; they have to be spread over the 4 m flown, not heaped where
        // the frame ended.
        for (size_t i = 1; i < p.Particles().size(); ++i) EXPECT_NEAR(p.Particles()[i].at.x - p.Particles()[i - 1].at.x, 1, 0.01f);

        const float behind = 80 - p.Particles().front().at.x;            // the land is moved under the airplane: its smoke stays with it
        // From 80 to 30084 is a shift of 30000 and the usual 4 m. Only the 4 m may count as flown,
        // or `most` would fill up with smoke along the jump.
        p.node->SetPosition({30084, 0, 0});
        Frames(1);
        EXPECT_NEAR(30084 - p.Particles().front().at.x, behind + 4, 0.1f);
        EXPECT_LT(p.Count(), 90);
    }
}

TEST_F(Smoke, DriftsWithTheWind) {
    auto& p = Make();
    auto& wind = Node::Make("Wind").Add<WindZone>();
    wind.node->SetLocalEuler({0, 90, 0});
    wind.strength = 12;
    // Over 75 frames, 1.5 s, a drag of 4 makes an exponent of 6: e^-6 of 12 m/s is about 0.03,
    // inside the 0.1 allowed. The wind is turned by 90 degrees and blows along x, so the
    // particle's own speed along z has to die away.
    p.drag = 4;
    p.Emit(1);
    Frames(75);
    EXPECT_NEAR(p.Particles()[0].velocity.x, 12, 0.1f);
    EXPECT_NEAR(p.Particles()[0].velocity.z, 0, 0.1f);
}

TEST_F(Smoke, PlaysThroughItsPictures) {
    auto& p = Make();
    p.columns = 4;
    p.rows = 2;
    p.cycles = 2;
    p.lifetime = 1.6f;
    p.Emit(1);
    // Worked out anew from the present settings at each call, so a change of onlyRow shows on a
    // particle already in the air.
    auto corner = [&] { return p.LookOf(p.Particles()[0]).picture.min; };
    EXPECT_EQ(corner(), Vec2(0, 0));
    // Two rounds of eight pictures in 1.6 s give each 0.1 s. Number 5, counted from 0, is column 1
    // of row 1: (1/4, 1/2).
    Frames(25);                                       // 0.5 s: the sixth of eight
    EXPECT_EQ(corner(), Vec2(0.25f, 0.5f));
    // Now two rounds of four pictures: each lasts 0.2 s, and 0.5 s falls in column 2 of that row.
    p.onlyRow = 1;
    EXPECT_EQ(corner(), Vec2(0.5f, 0.5f));
}

// ---- What it looks like -----------------------------------------------------------------------------------------------------
struct Air : WorldTest {
    // A member is built before the constructor's body runs, so the window is open when the sun and
    // the camera are added.
    Unseen window{480, 270};
    std::shared_ptr<Material> Plain(const char* shader) {
        auto m = std::make_shared<Material>();
        m->shader = shader;
        m->transparent = m->twoSided = true;
        return m;
    }
    Air() {
        auto& sun = Node::Make("Sun").Add<Sun>();
        sun.node->SetLocalEuler({50, 30, 0});
        Node::Make("Camera").Add<Camera>();
    }
};

TEST_F(Air, ThousandsOfParticlesAreOneCall) {
    auto smoke = Plain("particle");
    Frames(1);
    // What the world costs without smoke; only the difference is tested.
    const int empty = Renderer::Get()->counts.drawCalls;
    for (int i = 0; i < 4; ++i) {
        auto& p = Node::Make("Smoke").Add<ParticleSystem>();
        p.node->SetPosition({0, 0, 20});
        // One material for all four systems is what lets their 8000 particles share a call.
        p.material = smoke;
        p.most = 2000;
        p.area = {30, 15, 1};
        p.Emit(2000);
    }
    Frames(1);
    EXPECT_EQ(Renderer::Get()->counts.drawCalls, empty + 1);
    EXPECT_NE(Renderer::Get()->Picture()->Pixel(240, 135), Camera::Main()->background);
}

TEST_F(Air, ATrailFollowsAndFades) {
    auto& t = Node::Make("Tip").Add<TrailRenderer>();
    t.material = Plain("trail");
    t.seconds = 1;
    t.startWidth = t.endWidth = 1;
    t.color = Color(1, 0, 0, 1);
    // Moves 0.2 m a frame; fly(0, 40) ends at x = 2.8. The comma keeps the frame inside the loop.
    auto fly = [&](int from, int to) { for (int i = from; i < to; ++i) t.node->SetPosition({float(i) * 0.2f - 5, 0, 10}), Frames(1); };
    auto redAt = [&](float x) {
        Vec3 at = Camera::Main()->WorldToScreen({x, 0, 10});
        Color c = Renderer::Get()->Picture()->Pixel(int(at.x), int(at.y));
        // Negative where only the background shows, which has more blue than red.
        return c.r - c.b;
    };
    fly(0, 40);
    EXPECT_GT(redAt(2.5f), 0.5f);                     // close behind it
    EXPECT_GT(redAt(0), 0.1f);
    EXPECT_LT(redAt(0), redAt(2.5f));                 // older: thinner
    EXPECT_LT(redAt(3.5f), 0);                        // ahead of it there is none
    t.emitting = false;
    // Switched off, the trail gets no new points but keeps its old ones: what lies at 2.5 is now
    // over 0.4 s old, of the 1 s it lasts.
    Frames(20);
    EXPECT_GT(redAt(2.5f), 0.1f);
    // Moves to 3.2 unseen. The next stretch runs from 4.0 to 4.8, so 3.6 lies in the gap and 4.5
    // on the new piece.
    fly(41, 42);
    t.emitting = true;                                // goes on elsewhere, and leaves a gap
    fly(45, 50);
    EXPECT_LT(redAt(3.6f), 0);
    EXPECT_GT(redAt(4.5f), 0.3f);
    t.SetEnabled(false);
    Frames(1);
    EXPECT_LT(redAt(4.5f), 0);
}
