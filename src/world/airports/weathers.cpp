#include "world/rw_main.h"

namespace game {

void RW_Main::LoadWeathers() { PENDING("weather records"); }
std::shared_ptr<RW_Weather> RW_Main::GetNearestWeather(float latitude, float longitude) { return {}; }

}  // namespace game
