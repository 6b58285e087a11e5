// The text of flight schedules, one flight a line:
//     id;carrier;number;from;to;leaves the gate;reaches the gate;terminal;terminal;airplane;tail number;landing runway;take-off runway;
//     seconds from the gate to take-off;from the arrival gate back to touchdown;hours from UTC at both ends
#include "world/places/row.h"
#include "world/rw_main.h"
#include "world/schedule/flight_stats_file_manager.h"

namespace game {

void RW_Main::LoadFlightsAsync() {
    for (auto& file : FlightStatsFileManager::Instance().GetFilesToParse()) {
        auto text = Files::ReadText(file.filename);
        if (!text) continue;
        std::string& to = file.isFallback ? FlightStatsFallbackText : FlightStatsText;
        if (!to.empty() && to.back() != '\n') to += '\n';
        to += *text;
    }
    ParseFlights();
    Flights.clear();
    for (auto& [hash, flight] : LoadedFlights) Flights.push_back(flight);
}

}  // namespace game
