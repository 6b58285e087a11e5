#include "world/weather/rw_remote_meteo.h"

#include "app/static_conf.h"
#include "engine/net/web.h"
#include "engine/platform/app.h"
#include "foundation/logger.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(RW_RemoteMeteo)

void RW_RemoteMeteo::OnStart() {
    if (!App::Online()) return;
    const int64_t last = std::atoll(Preferences::GetString("LastDownloadMeteo", "0").c_str());           // ticks of local time
    if (DateTime::Now().ticks > last + int64_t(CheckHoursInterval * 3600 * DateTime::PerSecond)) StartRoutine(DownloadConfig());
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
    if (request.Result() == WebResult::Success) {
        Preferences::SetString("airportmetars", request.Text());
        if (RW_Main::initialized) RW_Main::LoadWeathers();
    } else if (waited >= 30) LogError(this, "RW_RemoteMeteo: download timeout");
    else LogError(this, "RW_RemoteMeteo: " + request.Error());
}

}  // namespace game
