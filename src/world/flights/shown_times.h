#pragma once
#include "engine/text/format.h"

namespace game {

// When the flown flight leaves and arrives, by the clock of each airport: at the gates, as its briefing says. A free flight goes from
// runway to runway.
DateTime ShownDeparture();
DateTime ShownArrival();

}  // namespace game
