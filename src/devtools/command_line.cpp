#include "backend/client/game_initializer.h"
#include "backend/host/local_backend.h"
#include "backend/requests/player.h"
#include "engagement/ads/ad_controller.h"
#include "engine/files/asset.h"
#include "engine/files/files.h"
#include "engine/platform/app.h"
#include "engine/platform/options.h"

#include <cstdio>

// Pages and settings that players' builds don't find.
namespace game { ENGINE_AT_START((Resources::AddFolder(Files::Content() + "/devtools"), true)) }

// ./play --call CollectContract '{"ContractID": "..."}' --later 2d
namespace game {

// A game that refuses to start, as another one runs, must not have let it pass.
static int64_t later = 0;                              // seconds
static void LetTimePass() {
    if (!later) return;
    LocalBackend().SkipTime(std::exchange(later, 0));
    Preferences::Delete("LastDownloadMeteo");          // the weather of then is fetched at once
}
ENGINE_AT_START((App::starting.Add(nullptr, [](App::Start at) { if (at == App::Start::BeforeWindow) LetTimePass(); }), true))

static bool Later(const std::vector<std::string>& values) {
    const int amount = std::atoi(values[0].c_str());
    const char unit = values[0].back();
    const int64_t seconds = unit == 'd' ? 86400 : unit == 'h' ? 3600 : unit == 'm' ? 60 : unit == 's' ? 1 : 0;
    if (amount <= 0 || !seconds) return LogError("--later can't be \"" + values[0] + "\": write 90s, 15m, 6h or 2d"), true;
    later = std::min<int64_t>(amount * seconds, 36500 * 86400LL);
    return false;
}
ENGINE_AT_START(Options::Add({"--later", "2d", "let so much time pass in the embedded backend: 90s, 15m, 6h, 2d", Later}))

// As the player of this home folder, who is made when there is none.
static bool CallFunction(const std::vector<std::string>& values) {
    LetTimePass();
    LocalBackend backend;
    auto call = [&](const std::string& function, const std::string& parameters) {
        return backend.Run({.FunctionName = function, .FunctionParameter = Json::Of("{\"Parameters\": " + parameters + "}")});
    };
    if (backend.LogIn({.identity = {IdentityKind::AndroidDevice, App::DeviceId()}, .createAccount = true}).readOnlyData->empty())
        call("InitPilot", Json(InitPilotRequest{}).Text());              // past the tutorial
    const auto result = call(values[0], values[1]);
    std::printf("%s\n", result.Error ? result.Error->Message.c_str() : result.FunctionResult.Text().c_str());
    return true;
}
ENGINE_AT_START(Options::Add({"--call", "NAME JSON", "call a server function and print its answer, without a window", CallFunction}))
ENGINE_AT_START(Options::Add(
    {"--no-films", "", "advertisements count as watched at once", [](auto&) { return AdController::paysAtOnce = true, false; }}))

static bool AskOneByOne(const std::vector<std::string>&) {
    BaseGameInitializer::Make = [] { return std::make_unique<SequentialGameInitializer>(); };
    return false;
}
ENGINE_AT_START(Options::Add({"--one-by-one", "", "the start asks for each feature's data by itself and logs the times", AskOneByOne}))

}  // namespace game
