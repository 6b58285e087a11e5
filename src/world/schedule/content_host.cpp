// The embedded content host: what it hands out of each day it makes when it is asked. Everything else is a file of content/host.
#include "app/settings.h"
#include "world/schedule/timetable.h"
#include "world/schedule/weather_reports.h"

namespace game {

static std::optional<Task<WebRequest::Answer>> Answer(const WebRequest& request) {
    static const std::string folder = AppSettings::EmbeddedHost() + "/file/Torvane/";
    std::string_view name = request.url;
    if (!name.starts_with(folder)) return {};
    name.remove_prefix(folder.size());
    // "FS2024_03_07_18.zip": what is under way in six hours
    if (int year, month, day, hour;
        name.size() == 19 && std::sscanf(std::string(name).c_str(), "FS%4d_%2d_%2d_%2d", &year, &month, &day, &hour) == 4 && year > 1900)
        return InBackground([=, name = std::string(name)] {
            const auto from = DateTime::Of(year, month, day, hour, 0, 0, DateTime::Utc);
            std::string text = Timetable::Get().UnderWay(from, from.AddSeconds(6 * 3600));
            return WebRequest::Answer{200, name.ends_with(".zip") ? Zip(name.substr(0, 15) + ".txt", text) : text};
        });
    if (name == "airportsmetars.txt")
        return InBackground([now = DateTime::UtcNow()] { return WebRequest::Answer{200, WeatherReports::Get().At(now)}; });
    return {};
}
ENGINE_AT_START(WebRequest::Serve(Answer))

// The first question of a day comes soon after the start, and the timetable takes a while to be made.
static void GetReady(App::Start step) { if (step == App::Start::BeforeWindow) detail::RunInBackground([] { Timetable::Get(); }); }
ENGINE_AT_START((App::starting.Add(nullptr, GetReady), true))

}  // namespace game
