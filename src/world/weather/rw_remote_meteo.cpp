#include "world/weather/rw_remote_meteo.h"

#include "app/static_conf.h"
#include "engine/net/web.h"
#include "engine/platform/app.h"
#include "foundation/logger.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(RW_RemoteMeteo)

void RW_RemoteMeteo::Check() {
    if (!App::Online()) return;
    const double last = std::atof(Preferences::GetString("LastDownloadMeteo", "0").c_str());             // ticks of local time
    const double hours = (double(DateTime::Now().ticks) - last) / (3600. * DateTime::PerSecond);
    if (hours > CheckHoursInterval || hours < 0) StartRoutine(DownloadConfig());         // below 0: the clock was wrong then
}

Routine RW_RemoteMeteo::DownloadConfig() {
    Preferences::SetString("LastDownloadMeteo", std::to_string(DateTime::Now().ticks));                  // tried, whatever comes of it
    if (!App::Online()) co_return;
    struct Released : WebRequest { using WebRequest::WebRequest; ~Released() { Abort(); } };
    Released request("GET", ConfigUrlPrefix.empty() ? StaticConf::CloudflareBaseURL() + "/file/Torvane/airportsmetars.txt" : ConfigUrlPrefix);
    auto sent = request.Send();
    float waited = 0;
    while (!request.Done() && waited < 30) {
        waited += Time::dt;
        co_await NextFrame();
    }
    if (request.Result() == WebResult::Success && !IsWebPage(request.Text())) {
        Preferences::SetString("airportmetars", request.Text());
        if (!RW_Main::ManagedAirports.empty()) RW_Main::LoadWeathers();  // else it reads them when it loads
    } else if (waited >= 30) LogError(this, "RW_RemoteMeteo: download timeout");
    else LogError(this, "RW_RemoteMeteo: " + (request.Error().empty() ? "no weather reports" : request.Error()));
}

}  // namespace game
