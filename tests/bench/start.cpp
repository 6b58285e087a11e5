#include "app/remote_config_helper.h"

#include <benchmark/benchmark.h>
#include <filesystem>
using namespace game;

// From the start of the program until the intro scene is there, as its own boot timer reports it. To stay under a second. The
// picture is small, as there may be no graphics card here. `./play --verbose` shows the whole report.
static void StartOfTheGame(benchmark::State& state) {
    auto home = std::filesystem::temp_directory_path() / "flight-bench-start";
    Files::SetHome(home.string());
    RemoteConfigHelper::Apply(Files::ReadText(Files::Content() + "/host/file/Torvane/remoteConfig/prod/cfg_google.txt").value_or(""));
    Preferences::SetString("PRIVACY_VER", RemoteConfigHelper::PrivacyRemoteVersion());       // accepted: nobody is here to press the key
    Preferences::Save();
    std::string command = "SDL_VIDEODRIVER=offscreen timeout 4 " + Files::Program() + "/flight --verbose --size 64x36 --home " + home.string() + " 2>&1";
    for (auto _ : state) {
        std::FILE* program = popen(command.c_str(), "r");
        double reached = 0;                           // ms since launch
        for (char line[1000]; std::fgets(line, sizeof line, program);)
            if (std::string_view(line).starts_with("  intro_load")) reached = std::atof(std::strstr(line, " at ") + 4);
        pclose(program);
        if (!reached) state.SkipWithError("the game did not reach its menu");
        state.SetIterationTime(reached / 1000);
    }
    std::filesystem::remove_all(home);
}
BENCHMARK(StartOfTheGame)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
