// The embedded content host: what it hands out of each day it makes when it is asked. Everything else is a file of content/host.
#include "app/settings.h"
#include "backend/backend.h"
#include "engine/scene/read_ahead.h"
#include "world/schedule/flight_stats_file_manager.h"
#include "world/schedule/timetable.h"
#include "world/schedule/weather_reports.h"

#include <future>

namespace game {

// A schedule's name says when its six hours begin: "FS2024_03_07_18.zip".
static std::optional<DateTime> BeginOf(const std::string& name) {
    int year, month, day, hour;
    if (name.size() != 19 || std::sscanf(name.c_str(), "FS%4d_%2d_%2d_%2d", &year, &month, &day, &hour) != 4 || year <= 1900) return {};
    return DateTime::Of(year, month, day, hour, 0, 0, DateTime::Utc);
}
static std::string Schedule(const std::string& name, const DateTime& from) {
    std::string text = Timetable::Get().UnderWay(from, from.AddSeconds(6 * 3600));
    return name.ends_with(".zip") ? Zip(name.substr(0, 15) + ".txt", text) : text;
}

// Those that the game will ask for in a moment, as it has none of today yet, are made while its window opens.
static std::map<std::string, std::shared_future<std::string>> ready;
static void GetReady() {
    if (AppSettings::Get().contentHost != AppSettings::EmbeddedHost()) return;
    using Schedules = FlightStatsFileManager;
    for (auto& name : Schedules::SystemDateToFlightStatsFilenames(DateTime::UtcNow(), Schedules::zipFormat)) {
        if (Files::Exists(Schedules::LocalFlightStatsPath() + Schedules::ConvertFilename(name, Schedules::txtFormat))) continue;
        auto schedule = std::make_shared<std::promise<std::string>>();
        ready[name] = schedule->get_future();
        detail::RunInBackground([name, schedule] { schedule->set_value(Schedule(name, *BeginOf(name))); });
    }
}
ENGINE_AT_START((gameStarts.Add(nullptr, GetReady), true))

// By the backend's clock, as all that the player reads about time: where that moves on, so does the weather.
static Task<WebRequest::Answer> Reports() {
    const DateTime now = co_await Backend::Get().GetTime();
    co_return co_await InBackground([now] { return WebRequest::Answer{200, WeatherReports::Get().At(now)}; });
}

static std::optional<Task<WebRequest::Answer>> Answer(const WebRequest& request) {
    static const std::string folder = AppSettings::EmbeddedHost() + "/file/Torvane/";
    if (!request.url.starts_with(folder)) return {};
    const std::string name = request.url.substr(folder.size());
    if (auto made = ready.extract(name))
        return InBackground([schedule = made.mapped()] { return WebRequest::Answer{200, schedule.get()}; });
    if (auto from = BeginOf(name)) return InBackground([name, from] { return WebRequest::Answer{200, Schedule(name, *from)}; });
    if (name == "airportsmetars.txt") return Reports();
    return {};
}
ENGINE_AT_START(WebRequest::Serve(Answer))

}  // namespace game
