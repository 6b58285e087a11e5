#include "../../engine/draw/picture.h"
#include "../live_flight.h"
#include "player.h"

#include <sstream>

namespace game {

struct SeenFlights : LiveFlight { Unseen window{320, 180}; };

// The largest airplane where there is most to see: on the way to the runway, and between the others on the apron. AIRPORT says where else.
TEST_F(SeenFlights, APhoneCanDrawThem) {
    std::istringstream all(std::getenv("AIRPORT") ? std::getenv("AIRPORT") : "KDFW");
    for (std::string icao; all >> icao;) {
        const std::string other = icao == "EGLL" ? "LFPG" : "EGLL";
        for (auto& [words, seconds] : {std::pair(other + " " + icao + " A380 landing clear", 13), {icao + " " + other + " A380 departure clear", 49}}) {
            Renderer::unseen = true;
            Start(words);
            Player player(dynamic_cast<Level_Live&>(*level()));
            for (int i = 0; i < seconds * 30; ++i) {
                Renderer::unseen = i % 360 != 359;
                player.Fly();
                Frames(1, 1 / 30.f);
                if (Renderer::unseen) continue;
                const auto counts = Renderer::Get()->counts;
                EXPECT_LT(counts.vertices / 3, 150000) << words << " after " << i / 30 << " s";
                EXPECT_LT(counts.drawCalls, 200) << words << " after " << i / 30 << " s";
                if (std::getenv("AIRPORT")) std::printf("%s after %d s: %d calls, %d triangles\n", words.c_str(), i / 30, counts.drawCalls, counts.vertices / 3);
            }
            Renderer::unseen = false;
        }
    }
}

}  // namespace game
