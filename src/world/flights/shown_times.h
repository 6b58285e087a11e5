#pragma once
#include "engine/text/format.h"

namespace game {

// When the flown flight leaves and arrives, by the clock of each airport: at the gates, as its briefing says.
DateTime ShownDeparture();
DateTime ShownArrival();

// The same in words, "3:27 PM". Charter flights are planned in UTC, "3:27 PM UTC".
std::string ReadDeparture();
std::string ReadArrival();

// The one of the two that he has flown to: who only takes off has left, all others have arrived.
std::string ReadOwnPart();

}  // namespace game
