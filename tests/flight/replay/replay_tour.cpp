#include "../../engine/draw/picture.h"
#include "../levels/player.h"
#include "../live_flight.h"
#include "flight/cameras/looking.h"
#include "flight/levels/level_replay.h"
#include "flight/replay/replay_cameras.h"
#include "flight/replay/replay_serialization.h"
#include "flight/traffic/rw_other_airplane.h"
#include "model/player_records.h"

#include <gmock/gmock.h>
#include <set>

namespace game {

// Who watches a flight again steps through its cameras.
struct ReplayTour : LiveFlight {
    std::optional<Unseen> window;
    const char* pictures = std::getenv("FLIGHT_PICTURES");

    void Record(const std::string& words, float seconds) {
        if (pictures) window.emplace(1280, 720), Renderer::unseen = true;
        Start(words);
        Player player(*level());
        bool flew = false;
        auto stands = [&] { return (flew = flew || plane().Flies()) && plane().Stato == eAereoState::ATTERRATO && plane().Velocita < 20; };
        for (int i = 0; i < int(seconds * 30) && !player.Done() && !stands(); ++i) player.Fly(), Frames(1, 1 / 30.f);
    }
    static Aircraft& plane() { return *level()->ActiveAircraft; }

    // What the camera shows, and whether anybody likes to see it.
    std::string Look(const std::string& name) const {
        const Camera& camera = *level()->views.MainCameraComponent;
        const Vec3 from = camera.node->Position(), way = plane().node->Position() - from;
        const float far = glm::length(way), along = glm::dot(way, camera.node->Forward()), half = std::tan(Radians(camera.fieldOfView) / 2);
        // in half pictures
        const float aside = glm::length(way - along * camera.node->Forward()) / (along * half),
                    size = 0.5f * plane().CameraDistance / (far * half);
        std::string wrong;
        if (along <= 0 || aside > 0.7f) wrong += ", looks elsewhere";
        if (size < 0.1f || size > 1.6f) wrong += size < 1 ? ", too small" : ", too large";
        if (far > 80 && Physics::Raycast(from, way / far, far - 40, OnLayers(Layer::Building, Layer::Land, Layer::Asphalt)))
            wrong += ", sees no airplane";
        if (AboveGround(from, 0).y > from.y) wrong += ", stands in the ground";
        const Vec3 edge = glm::normalize(camera.node->Forward() - half * camera.node->Up());
        if (Physics::Raycast(from, edge, camera.nearClip, kGroundLayers | OnLayers(Layer::Asphalt))) wrong += ", cuts the ground away";
        for (auto& other : level()->OtherAirplanes)
            if (other && other->IsActive && other->node->Active() && glm::distance(other->node->Position(), from) < 25)
                wrong += ", stands in an airplane";
        if (std::getenv("SHOW"))
            std::printf("%-8s %5.0f m away, %.1f degrees, size %.2f, aside %.2f%s\n", name.c_str(), far, camera.fieldOfView, size, aside,
                wrong.c_str());
        return wrong;
    }
    // Returns the cameras' names.
    std::set<std::string> Watch(std::initializer_list<float> moments) {
        Level_Replay& replay = *level();
        std::set<std::string> seen;
        Master::Replay = true;
        for (float moment : moments) {
            replay.InitReplay(moment);
            replay.SetReplayCamera(-1);
            for (int number = 0; number < 12; ++number) {
                const auto camera = replay.ActiveReplayCamera();
                const std::string name = camera ? camera->ReplayCameraName : "Follow";
                seen.insert(name);
                replay.StartReplay();
                Frames(30, 1 / 60.f);
                EXPECT_EQ(Look(name), "") << name << " at " << moment;
                if (pictures) {
                    Renderer::unseen = false;
                    Frames(2, 1 / 60.f);
                    Renderer::unseen = true;
                    Files::Write(Format("{0}/{1:00}-{2}-{3}.png", pictures, int(moment * 100), number, name),
                        Renderer::Get()->Picture()->EncodePng());
                }
                replay.NextReplayCamera();
                if (!replay.ActiveReplayCamera()) break;
            }
        }
        Master::Replay = false;
        return seen;
    }
};

TEST_F(ReplayTour, EveryCameraShowsTheAirplane) {
    Record("KMIA SEQM A320 landing clear", 30);        // between mountains
    EXPECT_THAT(Watch({0.1f, 0.8f}), testing::IsSupersetOf({"Follow", "Cinema", "Side"}));
    const float minutes = level()->RecordedSeconds() / 60;
    const auto file = ReplaySerialization::ZipReplay(
        ReplaySerialization::StringfyReplay(*ReplaySerialization::SaveReplayInfo(level()->replayFrames, 1, {})));
    EXPECT_LT(float(file.size()) / minutes, 300'000) << "with all that drives and flies around";
}

// FLIGHT says which, FLIGHT_PICTURES=FOLDER keeps what each camera showed, SHOW=1 tells about it.
TEST_F(ReplayTour, DISABLED_AsTold) {
    const char* words = std::getenv("FLIGHT");
    Record(words ? words : "EGLL LFPG A320 landing clear", 140);
    Watch({0.02f, 0.35f, 0.7f, 0.9f});
    const float minutes = level()->RecordedSeconds() / 60;
    const auto file = ReplaySerialization::ZipReplay(
        ReplaySerialization::StringfyReplay(*ReplaySerialization::SaveReplayInfo(level()->replayFrames, 1, {})));
    std::printf("%d objects, %.0f kB a minute\n", int(level()->ReplayObjectList.size()), double(file.size()) / 1000 / minutes);
}

}  // namespace game
