#include "../engine/draw/picture.h"
#include "../flight/live_flight.h"
#include "engine/draw/renderer.h"
#include "pages/debrief/mission_end_content_base.h"

#include <sstream>

namespace game {

// What one sees behind the debrief of a flight that ended at its gate:
//     PICTURES=FOLDER HUBS="KORD VHHH" AIRPLANES="A380 AT72" build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='LastPicture*'
struct LastPicture : LiveFlight { Unseen window{960, 540}; };

TEST_F(LastPicture, DISABLED_AtTheGate) {
    auto words = [](const char* name, const char* otherwise) { return std::istringstream(std::getenv(name) ? std::getenv(name) : otherwise); };
    auto hubs = words("HUBS", "LFPG KORD");
    for (std::string hub; hubs >> hub;) {
        auto airplanes = words("AIRPLANES", "A320 A380");
        for (std::string airplane; airplanes >> airplane;) {
            Renderer::unseen = true;
            const Aircraft& plane = Start(hub + (hub == "EGLL" ? " LFPG " : " EGLL ") + airplane + " departure 17:30 clear");
            Frames(30, 1 / 30.f);
            Renderer::unseen = false;
            MissionEndContentBase::TurnCamera(*Camera::Main(), plane, MissionEndContentBase::BeforeNose(plane));
            Renderer::Get()->Begin(), Renderer::Get()->DrawCameras();
            if (const char* folder = std::getenv("PICTURES"))
                Files::Write(Format("{0}/gate-{1}-{2}.png", folder, hub, airplane), Renderer::Get()->Picture()->EncodePng());
        }
    }
}

}  // namespace game
