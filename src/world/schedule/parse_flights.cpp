// The text of flight schedules, one flight a line:
//     id;carrier;number;from;to;leaves the gate;reaches the gate;terminal;terminal;airplane;tail number;landing runway;take-off runway;
//     seconds from the gate to take-off;from the arrival's gate time back to touchdown;hours from UTC there and here
#include "world/places/row.h"
#include "world/rw_main.h"
#include "world/schedule/flight_stats_file_manager.h"
#include "world/schedule/timetable.h"

#include <chrono>

namespace game {

static DateTime Midnight(const DateTime& date) { return {date.ticks - date.ticks % DateTime::PerDay, date.kind}; }

DateTime RW_Main::parseDateTime(std::string_view value) {
    int parts[5], at = 0;                              // year, month, day, hour, minute
    for (int& part : parts) {
        part = 0;
        for (int digits = &part == parts ? 4 : 2; digits; --digits, ++at) {
            if (at >= int(value.size()) || value[size_t(at)] < '0' || value[size_t(at)] > '9')
                throw std::invalid_argument("\"" + std::string(value) + "\" is no date");
            part = part * 10 + (value[size_t(at)] - '0');
        }
    }
    auto [year, month, day, hour, minute] = parts;
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    if (!year || !date.ok() || hour > 23 || minute > 59) throw std::invalid_argument("\"" + std::string(value) + "\" is no date");
    return DateTime::Of(year, month, day, hour, minute, 0, DateTime::Utc);
}

std::shared_ptr<RW_Flight> RW_Main::ParseFlight(std::string_view rawFlight, bool fixOffset) {
    try {
        Row row(rawFlight);
        auto flight = std::make_shared<RW_Flight>();
        flight->flightID = row.Text();
        flight->carrierFsCode = row.Text();
        flight->flightNumber = row.Text();
        flight->departureAirportFsCode = row.Text();
        flight->arrivalAirportFsCode = row.Text();
        flight->departureTerminalDate = parseDateTime(row.Text());
        flight->arrivalTerminalDate = parseDateTime(row.Text());
        if (fixOffset) {                               // it arrives today
            const int64_t shift = Midnight(TimeUtc).ticks - Midnight(flight->arrivalTerminalDate).ticks;
            flight->departureTerminalDate.ticks += shift;
            flight->arrivalTerminalDate.ticks += shift;
        }
        flight->departureTerminal = row.Text();
        flight->arrivalTerminal = row.Text();
        flight->scheduledEquipmentIataCode = row.Text();
        flight->tailNumber = row.Text();
        flight->landingRunwayIndex = row.Number<int>();
        flight->takeoffRunwayIndex = row.Number<int>();
        flight->departureDate = flight->departureTerminalDate.AddSeconds(row.Number<int>());
        flight->arrivalDate = flight->arrivalTerminalDate.AddSeconds(row.Number<int>());
        flight->flightTime = float(double(flight->arrivalDate.ticks - flight->departureDate.ticks) / DateTime::PerSecond);
        auto local = [&](const DateTime& utc) {
            const int hours = row.Number<int>();
            if (std::abs(hours) > 24) throw std::invalid_argument("no place is " + std::to_string(hours) + " hours from UTC");
            return DateTime(utc.ticks + hours * 3600 * DateTime::PerSecond, DateTime::Unspecified);
        };
        flight->departureTerminalDateLocal = local(flight->departureTerminalDate);
        flight->arrivalTerminalDateLocal = local(flight->arrivalTerminalDate);
        return flight->flightTime < 0 ? nullptr : flight;
    } catch (const std::invalid_argument& wrong) {
        LogError("ERROR PARSING FLIGHTS " + std::string(wrong.what()));
        return {};
    }
}

void RW_Main::ParseFlights() {
    LoadedFlights.clear();
    auto parse = [](std::string& text, bool fixOffset) {
        EachLine(text, [&](std::string_view line) {
            if (Trimmed(line).empty()) return;
            // the files of a day overlap: most repeats are told from this alone
            auto id = line.substr(0, line.find(';'));
            const uint32_t hash = TextHash(id.data(), id.size());
            if (LoadedFlights.contains(hash)) return;
            auto flight = ParseFlight(line, fixOffset);
            // A schedule may hold flights of airports that our world does not have.
            if (flight && flight->arrivalTerminalDate > TimeUtc && flight->departureAirport() && flight->arrivalAirport())
                LoadedFlights.try_emplace(hash, std::move(flight));
        });
        std::string().swap(text);
    };
    if (FlightStatsText.empty()) FlightStatsFallbackText += Timetable::Get().ArrivingOn(TimeUtc);
    parse(FlightStatsText, false);
    parse(FlightStatsFallbackText, true);
}

void Timetable::RenewFlights() {
    const auto& flights = RW_Main::LoadedFlights;
    if (flights.empty()) return;                       // there is no world yet
    constexpr double soon = 6 * 3600, day = 24 * 3600;                   // seconds
    const DateTime then = RW_Main::TimeUtc.AddSeconds(soon);
    if (std::ranges::any_of(flights, [&](auto& one) { return one.second->departureDate < then && one.second->arrivalDate > then; })) return;
    RW_Main::FlightStatsText = Get().UnderWay(RW_Main::TimeUtc, RW_Main::TimeUtc.AddSeconds(day));
    RW_Main::ParseFlights();
}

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
