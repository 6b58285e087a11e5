#include "../backend/past_tutorial.h"
#include "app/remote_config_helper.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
using namespace game;

// A player starts the program until he stands in the menu. To stay near a second. The picture is small, as there may be no graphics
// card here. `./play --verbose` tells which step takes how long.
enum class Who { IsNew, ComesBack };
static void StartOfTheGame(benchmark::State& state, Who who) {
    auto home = std::filesystem::temp_directory_path() / "flight-bench-start";
    std::string command = Files::Program() + "/flight --offscreen --frames 3000 --verbose --size 64x36 --home " + home.string() +
        " 2>&1 | sed /scene_to_menu/q";                                  // then it may end
    for (auto _ : state) {
        std::filesystem::remove_all(home);
        Files::SetHome(home.string());
        Preferences::DeleteAll();
        RemoteConfigHelper::Apply(Files::ReadText(Files::Content() + "/host/file/Torvane/remoteConfig/prod/cfg_google.txt").value_or(""));
        Preferences::SetString("PRIVACY_VER", RemoteConfigHelper::PrivacyRemoteVersion());   // accepted: nobody is here to press the key
        Preferences::Save();
        if (who == Who::ComesBack) {
            LocalBackend backend;
            MakePlayerPastTutorial(backend);
        }
        const auto begun = std::chrono::steady_clock::now();
        std::FILE* program = popen(command.c_str(), "r");
        double seconds = 0;
        for (char line[1000]; std::fgets(line, sizeof line, program);)
            if (std::string_view(line).starts_with("  scene_to_menu"))
                seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
        pclose(program);
        if (!seconds) state.SkipWithError("the game did not reach its menu");
        state.SetIterationTime(seconds);
    }
    std::filesystem::remove_all(home);
}
BENCHMARK_CAPTURE(StartOfTheGame, new, Who::IsNew)->Name("the game starts for a new player < 2000 ms")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
BENCHMARK_CAPTURE(StartOfTheGame, again, Who::ComesBack)->Name("the game starts again < 2000 ms")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
