#include "../../engine/draw/picture.h"
#include "../live_flight.h"
#include "engine/core/spare_time.h"
#include "engine/draw/card_memory.h"
#include "engine/draw/renderer.h"
#include "player.h"
#include "world/rw_main.h"
#include "world/scenery/ground_cover.h"

namespace game {

// The largest airplane at a hub, and all that one sees around it: at the gate, on the way to the runway, on its threshold, and coming down
// to it.
struct SeenFlights : LiveFlight {
    Unseen window{320, 180};                           // nobody looks at these pictures: they are only counted
    SeenFlights() {
        On(6, 18);                                    // the same traffic each time
    }
    ~SeenFlights() override {
        SpareTime::share = SpareTime::Usual;
        Renderer::unseen = false;
    }

    void LookAtTheGate(const std::string& hub, const std::string& weather) {
        Begin(hub + " " + Other(hub) + " A380 departure " + weather);
        LookAround(hub + " gate", 3);
        LookAround(hub + " way", 40);
    }
    void LookOnTheRunway(const std::string& hub, const std::string& weather) {
        Begin(hub + " " + Other(hub) + " A380 takeoff " + weather);
        LookAround(hub + " threshold", 3);
    }
    void LookOnTheWayDown(const std::string& hub, const std::string& weather) {
        Begin(Other(hub) + " " + hub + " A380 landing " + weather);
        LookAround(hub + " approach", 8);
    }

private:
    static std::string Other(const std::string& hub) { return hub == "EGLL" ? "LFPG" : "EGLL"; }
    static constexpr double MostMegabytes = 215;       // pictures and meshes; what is drawn into grows with the window, which is small here

    void Begin(const std::string& words) {
        Renderer::unseen = true;
        SpareTime::share = 1;                          // seconds: what comes in a frame doesn't depend on how busy the machine is
        Random::Shared() = Random(7);
        Start(words);
        SpareTime::share = 1;
        Random::Shared() = Random(7);
        player.emplace(*level());
    }
    void LookAround(const std::string& where, int after) {                // so many seconds
        for (int i = 0; i < after * 30; ++i) player->Fly(), Frames(1, 1 / 30.f);
        Grow();
        Renderer::unseen = false;
        Node& eye = *Camera::Main()->node;
        const Vec3 from = eye.Position(), middle = level()->ActiveAircraft->node->Position();
        const Quat turn = eye.Rotation();
        int calls = 0, triangles = 0;
        auto count = [&](auto draw) {                  // the lesser of two: what paint reflects is drawn only now and then
            Renderer::Counts least{INT_MAX, INT_MAX};
            for (int i = 0; i < 2; ++i) {
                draw();
                const auto& drawn = Renderer::Get()->counts;
                least = {std::min(least.drawCalls, drawn.drawCalls), std::min(least.vertices, drawn.vertices)};
            }
            calls = std::max(calls, least.drawCalls);
            triangles = std::max(triangles, least.vertices / 3);
        };
        for (int k = 0; k < 8; ++k) {
            const Quat around = glm::angleAxis(Radians(45.f * float(k)), Vec3(0, 1, 0));
            eye.SetPosition(middle + around * (from - middle));
            eye.SetRotation(around * turn);
            count([] { Renderer::Get()->Begin(), Renderer::Get()->DrawCameras(); });
        }
        // the cockpit, the cameras on the airplane and beside it, with all that lies over the picture
        do {
            level()->views.NextCameraView();
            Frames(1, 1 / 30.f);
            count([&] { Frames(1, 1 / 30.f); });
        } while (level()->views.CameraView != 0);
        Renderer::unseen = true;
        EXPECT_LE(calls, Renderer::MostCalls) << where;
        EXPECT_LE(triangles, Renderer::MostTriangles) << where;
        EXPECT_LE(gl::CardMegabytes() - m_left, MostMegabytes) << where << '\n' << gl::CardMemory(20);
        if (!std::getenv("HUBS")) return;
        std::printf("%-16s %4d calls %7d triangles %4.0f MB\n", where.c_str(), calls, triangles, gl::CardMegabytes());
        std::fflush(stdout);
    }
    // Woods and houses come by the machine's clock, not by the game's: here all of them stand.
    static void Grow() { for (auto& cover : Node::FindAll<GroundCover>()) cover->Clear(), cover->Fill(); }

    std::optional<Player> player;
    const double m_left = gl::CardMegabytes();         // by other tests
};

// There is no more to see anywhere than in Chicago, at night and in the rain.
TEST_F(SeenFlights, APhoneCanDrawTheGate) { LookAtTheGate("KORD", "22:00 rain"); }
TEST_F(SeenFlights, APhoneCanDrawTheRunway) { LookOnTheRunway("KORD", "22:00 rain"); }
TEST_F(SeenFlights, APhoneCanDrawTheWayDown) { LookOnTheWayDown("KORD", "22:00 rain"); }

// HUBS says which, or "all"; WEATHER, when it shall not be a night in the rain.
TEST_F(SeenFlights, DISABLED_Everywhere) {
    RW_Main::Init();
    const std::string some = std::getenv("HUBS") ? std::getenv("HUBS") : "",
                      weather = std::getenv("WEATHER") ? std::getenv("WEATHER") : "22:00 rain";
    for (auto& airport : RW_Main::AirportStaticData->Airports) {
        if (!airport->IsManaged || (some != "all" && some.find(airport->Ident) == some.npos)) continue;
        LookAtTheGate(airport->Ident, weather), LookOnTheRunway(airport->Ident, weather), LookOnTheWayDown(airport->Ident, weather);
    }
}

}  // namespace game
