#include "../../engine/draw/picture.h"
#include "../levels/player.h"
#include "../live_flight.h"
#include "flight/cameras/looking.h"
#include "flight/replay/level_replay.h"
#include "flight/replay/replay_cameras.h"
#include "flight/traffic/rw_other_airplane.h"

namespace game {

// Who watches a flight again steps through its cameras. FLIGHT_PICTURES=FOLDER keeps what each of them showed, FLIGHT which flight.
struct ReplayTour : LiveFlight {
    std::optional<Unseen> window;
    const char* pictures = std::getenv("FLIGHT_PICTURES");

    void Record(const std::string& words, float minutes) {
        if (pictures) window.emplace(1280, 720), Renderer::unseen = true;
        Start(words);
        Player player(dynamic_cast<Level_Live&>(*level()));
        for (int i = 0; i < int(minutes * 60 * 30) && !player.Done() && !Stands(); ++i) player.Fly(), Frames(1, 1 / 30.f);
    }
    bool Stands() const { return level()->ActiveAircraft->Stato == eAereoState::ATTERRATO && level()->ActiveAircraft->Velocita < 20; }
    // How the main camera sees the airplane: in parts of the picture's height.
    struct View { float away, size, hidden, above; };
    View Seen() const {
        const Camera& camera = *level()->MainCameraComponent;
        const Vec3 from = camera.node->Position(), way = level()->ActiveAircraft->node->Position() - from;
        const float far = glm::length(way), half = std::tan(Radians(camera.fieldOfView) / 2);
        const float along = glm::dot(way, camera.node->Forward());
        return {glm::length(way - along * camera.node->Forward()) / std::max(along * half, 0.01f), 20 / (far * half),
                Physics::Raycast(from, way / far, far - 25, 1u << 13 | 1u << 15 | 1u << 25) ? 1.f : 0.f, from.y - AboveGround(from, 0).y};
    }
    void Look(const std::string& flight) {
        Level_Replay& replay = *level();
        Master::Replay = true;
        for (float moment : {0.02f, 0.35f, 0.7f, 0.95f}) {
            replay.InitReplay(moment);
            replay.SetReplayCamera(-1);
            for (int camera = 0; camera < 12; ++camera) {
                replay.StartReplay();
                const auto active = replay.ActiveReplayCamera();
                const std::string name = active ? active->ReplayCameraName : "Follow";
                for (int i = 0; i < 90; ++i) Frames(1, 1 / 60.f);
                const View view = Seen();
                std::printf("%s %.2f %-8s away %.2f size %.3f hidden %.0f above %.1f fov %.1f far %.0f\n", flight.c_str(), moment, name.c_str(), view.away, view.size, view.hidden, view.above,
                            level()->MainCameraComponent->fieldOfView, glm::distance(level()->MainCamera->Position(), level()->ActiveAircraft->node->Position()));
                if (pictures) {
                    Renderer::unseen = false, Frames(2, 1 / 60.f), Renderer::unseen = true;
                    Files::Write(Format("{0}/{1:00}-{2}-{3}.png", pictures, int(moment * 100), camera, name), Renderer::Get()->Picture()->EncodePng());
                }
                replay.NextReplayCamera();
                if (!replay.ActiveReplayCamera()) break;
            }
        }
        Master::Replay = false;
    }
};

TEST_F(ReplayTour, DISABLED_AsTold) {
    const char* words = std::getenv("FLIGHT");
    Record(words ? words : "EGLL LFPG A320 landing clear", 2);
    Look(words ? words : "");
}

}  // namespace game
