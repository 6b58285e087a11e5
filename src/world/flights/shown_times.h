#pragma once
#include "engine/text/format.h"

namespace game {

// When the flown flight leaves and arrives, by the clock of each airport: at the gates, as its briefing says. A free flight goes from
// runway to runway.
DateTime ShownDeparture();
DateTime ShownArrival();

// The same in words, "3:27 PM". Charter flights are planned in UTC, "3:27 PM UTC".
std::string ReadDeparture();
std::string ReadArrival();

}  // namespace game
