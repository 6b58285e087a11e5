// Pictures of the world from anywhere, to look at after a change of its look:
//     PLACES=places.txt build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='Gallery*'
// docs/how-to.md tells how a line of the file is written.
#include "../../engine/draw/picture.h"
#include "../database.h"
#include "app/quality.h"
#include "world/airfields/airfields.h"

#include <fstream>

using namespace game;

struct Gallery : Database { Unseen window{960, 540}; };

TEST_F(Gallery, DISABLED_OfPlaces) {
    const char* file = std::getenv("PLACES");
    ASSERT_TRUE(file) << "PLACES names no file";
    std::ifstream in(file);
    QualityController::Init();
    Graphics::preset = 3;
    for (std::string line; std::getline(in, line);) {
        if (line.empty() || line[0] == '#') continue;
        std::vector<std::string> words(1);
        for (char c : line) if (c == '|') words.emplace_back(); else words.back() += c;
        for (auto& word : words) word.erase(0, word.find_first_not_of(' ')), word.erase(word.find_last_not_of(' ') + 1);
        words.resize(10);
        auto number = [&](size_t i) { return float(std::atof(words[i].c_str())); };
        float latitude = 0, longitude = 0;
        std::string place;
        if (auto known = Airfields::Find(words[1])) {
            longitude = float(known->longitude);
            place = Format("\"airport\": \"{0}\", \"offset\": [{1}, {2}, {3}]", words[1], number(8), number(2), number(9));
        } else {
            ASSERT_EQ(std::sscanf(words[1].c_str(), "%f %f", &latitude, &longitude), 2) << line;
            place = Format("\"latitude\": {0}, \"longitude\": {1}, \"altitude\": {2}", latitude, longitude, number(2));
        }
        const float hour = number(5) - longitude / 15;
        const std::string scene = "{\"children\": [{\"template\": \"World/Scene\", \"name\": \"World\"}, {\"name\": \"View\", \"components\": [{\"type\": \"WorldView\", " + place +
            Format(", \"heading\": {0}, \"hour\": {1}, \"month\": {2}, \"metar\": \"{3}\"", number(3), hour - 24 * std::floor(hour / 24), number(6), words[7]) +
            "}], \"children\": [{\"name\": \"Camera\", " + Format("\"rotation\": [{0}, 0, 0]", number(4)) +
            ", \"components\": [{\"type\": \"Camera\", \"fieldOfView\": 50, \"nearClip\": 1, \"farClip\": 420000, \"sky\": \"Materials/World/Sky\"}]}]}]}";
        Random::Shared() = Random(7);
        ASSERT_TRUE(LoadTemplate("Gallery/" + words[0], scene)) << scene;
        Node& all = Instantiate("Gallery/" + words[0]);
        Frames(4);
        auto& counts = Renderer::Get()->counts;
        std::printf("%-24s %4d calls %7d triangles\n", words[0].c_str(), counts.drawCalls, counts.vertices / 3);
        std::fflush(stdout);
        Files::Write(Files::Program() + "/gallery/" + words[0] + ".png", Renderer::Get()->Picture()->EncodePng());
        all.Destroy();
        Frames(1);
    }
}
