#include "world/weather/rw_remote_meteo.h"

#include "app/static_conf.h"
#include "engine/net/web.h"
#include "engine/platform/app.h"
#include "foundation/logger.h"
#include "world/places/row.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(RW_RemoteMeteo)

static constexpr size_t longest = 1u << 20;           // bytes; all airports of the world need half of it

// "EGLL 071120Z 25012KT ...": it begins with an airport.
static bool IsReport(std::string_view line) {
    const auto ident = line.substr(0, line.find(' '));
    return ident.size() >= 3 && ident.size() <= 7 &&
        std::ranges::all_of(ident, [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); });
}
// They are kept for days. Some odd lines among them do no harm.
static bool AreReports(std::string_view file) {
    int reports = 0, others = 0;
    EachLine(file, [&](std::string_view line) { ++(IsReport(line) ? reports : others); });
    return reports > others;
}

void RW_RemoteMeteo::Check() {
    if (!App::Online()) return;
    const double last = std::atof(Preferences::GetString("LastDownloadMeteo", "0").c_str());             // ticks of local time
    const double hours = (double(DateTime::Now().ticks) - last) / (3600. * DateTime::PerSecond);
    if (hours > m_CheckHoursInterval || hours < 0) StartRoutine(DownloadConfig());       // below 0: the clock was wrong then
}

Routine RW_RemoteMeteo::DownloadConfig() {
    Preferences::SetString("LastDownloadMeteo", std::to_string(DateTime::Now().ticks));                  // tried, whatever comes of it
    if (!App::Online()) co_return;
    struct Released : WebRequest { using WebRequest::WebRequest; ~Released() { Abort(); } };
    Released request(
        "GET", m_ConfigUrlPrefix.empty() ? StaticConf::CloudflareBaseURL() + "/file/Torvane/airportsmetars.txt" : m_ConfigUrlPrefix);
    request.most = longest;
    auto sent = request.Send();
    float waited = 0;
    while (!request.Done() && waited < 30) {
        waited += Time::dt;
        co_await NextFrame();
    }
    if (request.Result() == WebResult::Success && AreReports(request.Text())) {
        Preferences::SetString("airportmetars", request.Text());
        if (!RW_Main::ManagedAirports.empty()) RW_Main::LoadWeathers();  // else it reads them when it loads
    } else if (waited >= 30) LogError(this, "RW_RemoteMeteo: download timeout");
    else LogError(this, "RW_RemoteMeteo: " + (request.Error().empty() ? "no weather reports" : request.Error()));
}

}  // namespace game
