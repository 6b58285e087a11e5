// What the clubs' service may cost the game: a line in the chat with its answers, a look at all clubs, and the frames in which nothing
// happens.
#include "backend/clubs/clubs_host.h"
#include "backend/clubs/clubs_lines.h"
#include "backend/host/local_backend.h"
#include "backend/requests/player.h"

#include <benchmark/benchmark.h>
#include <filesystem>
using namespace game;

namespace {
// A player who is in a club and has an open line to the service. The line's callback keeps a
// pointer to this object, so it must stay where it was made.
struct ClubBench {
    std::string home = (std::filesystem::temp_directory_path() / "flight-bench-clubs").string();
    World world;
    LocalBackend* backend = nullptr;
    int heard = 0;
    std::shared_ptr<SocketGuest> line = std::make_shared<SocketGuest>();
    ClubBench() {
        std::filesystem::remove_all(home);
        Files::SetHome(home);
        // Backend::Set takes ownership; the plain pointer is kept only for calling it and must not
        // be deleted here.
        backend = new LocalBackend;
        Backend::Set(std::unique_ptr<Backend>(backend));
        backend->LogIn({.identity = {IdentityKind::Custom, "bench"}, .createAccount = true});
        Call("InitPilot", InitPilotRequest{});
        // Tries the clubs from number 1 upwards and stops at the first that answers with something
        // other than null. It relies on one of them taking the player.
        for (int club = 1; Call("Clubs.Join", ApplyRequest{club}).IsNull(); ++club) {}
        // The token and both callbacks are in place before Welcome gets the line, so it may use
        // them straight away.
        line->bearer = Call("Clubs.User.Login", NoParameters()).As<LoginResponse>().token;
        line->Send = [this](const std::string&) { ++heard; };
        line->Close = [](int) {};
        ClubsLines::Instance().Welcome(line);
    }
    ~ClubBench() { std::filesystem::remove_all(home); }
    template<class R> Json Call(const std::string& function, const R& request) {
        return backend->Run({.FunctionName = function, .FunctionParameter = Json(APIRequestData{{}, Json(request)})})
            .FunctionResult.As<APIResponseSuccessData>()
            .Result;
    }
};

void Write(benchmark::State& state) {
    ClubBench bench;
    for (auto _ : state) bench.Call("Clubs.Chat.Write", MessageRequest{"Hello everybody!"});
}
BENCHMARK(Write)->Name("A line in the club's chat < 400 us")->Unit(benchmark::kMicrosecond);

void Live(benchmark::State& state) {                  // an hour of play, with all that the members do meanwhile
    ClubBench bench;
    int frames = 0;
    for (auto _ : state) {
        bench.world.Step(1 / 60.f);
        // 3,600 frames of 1/60 s are one minute, so the backend is moved on by the same 60
        // seconds.
        if (++frames % 3600 == 0) bench.backend->SkipTime(60);           // the service has a clock of its own
    }
    state.counters["heard"] = bench.heard;
}
// The count is fixed at 216,000 frames, one hour, so that "heard" is comparable between runs. The
// 60 skips of the clock are spread over all of them.
BENCHMARK(Live)->Name("A frame in a club < 0.4 us")->Unit(benchmark::kMicrosecond)->Iterations(60 * 3600);

void Rank(benchmark::State& state) {
    ClubBench bench;
    ClubsCatalogue catalogue(bench.backend->titles);
    const int64_t now = bench.backend->Now();
    // The time stays the same, so each iteration works out the same places.
    for (auto _ : state) benchmark::DoNotOptimize(catalogue.Places({}, catalogue.SeasonOf(catalogue.SeasonAt(now)), now));
}
BENCHMARK(Rank)->Name("The places of all clubs < 1600 us")->Unit(benchmark::kMicrosecond);
}  // namespace
