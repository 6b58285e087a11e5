/*
 * Makes the loaded tables ready for use: drops airports that cannot be placed, gives airplane
 * types their speeds, and finds airports, types and airlines by code. The airport maps and the
 * full airline list are built on first use, so entries added to Airports or AirlineList after that
 * are not found through them.
 */
#include "world/airports/static_data.h"

#include "app/static_conf.h"
#include "model/player_records.h"
#include "world/places/row.h"

namespace game {

DATA_ASSET(RW_MapStaticData)
DATA_ASSET(RW_AirportStaticData)
DATA_ASSET(RW_AircraftStaticData)
DATA_ASSET(RW_AirlineStaticData)

RW_City RW_City::Parse(std::string_view Value) {
    // Row hands out its fields one after the other, so these reads must keep the order of the
    // text: name, latitude, longitude, zoom.
    Row row(Value);
    RW_City city;
    city.Name = row.Text();
    city.Latitude = row.Number<float>();
    city.Longitude = row.Number<float>();
    city.ZoomFrom = row.Number<float>();
    return city;
}

void RW_AirportStaticData::OnLoaded() {
    std::erase_if(Airports, [](auto& airport) {
        const bool good = airport && airport->IsOnEarth() && std::isfinite(airport->Elevation) && !airport->Ident.empty();
        if (!good) LogWarning("airport without a place or a name: " + (airport ? airport->Ident : ""));
        return !good;
    });
    // Has to follow the clearing above, which removes null entries.
    for (auto& airport : Airports) airport->NameByPlace();
}
const RW_AirportStaticData::Codes& RW_AirportStaticData::AirportsIataDictionary() {
    // An empty map means "not built yet".
    if (m_airportsIataDictionary.empty()) for (auto& airport : Airports) m_airportsIataDictionary.try_emplace(airport->IataCode, airport);
    return m_airportsIataDictionary;
}
const RW_AirportStaticData::Codes& RW_AirportStaticData::AirportsIcaoDictionary() {
    if (m_airportsIcaoDictionary.empty()) for (auto& airport : Airports) m_airportsIcaoDictionary.try_emplace(airport->Ident, airport);
    return m_airportsIcaoDictionary;
}

struct Figures {
    float VR = 73, VRef = 70, VSClean = 55, VLO = 128, maxSpeed = 240;   // m/s
    float takeOffRun = 1500;                                             // m
    FIELDS(VR, VRef, VSClean, VLO, maxSpeed, takeOffRun)
};
// The speeds stand in the table by which the airplanes fly. A type that is not in it flies like an A320.
void RW_AircraftStaticData::OnLoaded() {
    std::map<std::string, Figures> figures;
    // If the file is missing, the empty object leaves every type with the default figures.
    FromJson(Files::ReadText(Resources::File("AircraftFigures", "json")).value_or("{}"), figures);
    for (auto& type : AircraftList) {
        // The index operator adds a default Figures for an unknown ID, so there is no missing case
        // to handle.
        const Figures& f = figures[type->ID];
        type->VSClean = f.VSClean;
        type->VLO = f.VLO;
        type->maxSpeed = f.maxSpeed;
        // The three takeoff speeds hang on VR: 73 gives 70, 73 and 79 m/s.
        type->decisionSpeed = f.VR - 3;
        type->takeoffSpeed = f.VR;
        type->safetyTakeoffSpeed = f.VR + 6;
        type->landingSpeed = f.VRef;
        type->takeOffRun = f.takeOffRun;
    }
}

std::shared_ptr<RW_Aircraft> RW_AircraftStaticData::GetAircraftDataFromID(const std::string& ID) const {
    for (auto& type : AircraftList) if (type->ID == ID) return type;
    LogError("Aircraft id code not found " + ID);
    return {};
}
std::shared_ptr<RW_Aircraft> RW_AircraftStaticData::GetAircraftDataFromIataCode(const std::string& iataCode) const {
    // The whole code is tried on all types before its first two letters are, so an exact match
    // late in the list beats a short one early on.
    for (size_t length : {iataCode.size(), size_t(2)})
        for (auto& type : AircraftList)
            if (std::ranges::find(type->EquipmentIataPrefix, iataCode.substr(0, length)) != type->EquipmentIataPrefix.end()) return type;
    LogError("Aircraft iata code not found " + iataCode);
    return {};
}

void RW_AirlineStaticData::InitAirline() {
    if (!m_allAirlineList.empty()) return;
    // Copies the pointers, not the records. Real airlines go in before the made-up ones, and
    // try_emplace lets the first of a code win.
    m_allAirlineList = AirlineList;
    for (auto& airline : StaticConf::FakeData::FakeAirlinesList()) m_allAirlineList.push_back(std::make_shared<AirlineData>(airline));
    for (auto& airline : m_allAirlineList) m_allAirlineDictionary.try_emplace(airline->IATA, airline);
}
// The fallback uses at, which throws for a code not entered, so each code drawn by chance must
// stand in FakeAirlinesList.
std::shared_ptr<AirlineData> RW_AirlineStaticData::GetAirline(const std::string& ID) {
    InitAirline();
    auto known = m_allAirlineDictionary.find(ID);
    return known != m_allAirlineDictionary.end() ? known->second
                                                 : m_allAirlineDictionary.at(StaticConf::FakeData::GetRandomFakeAirlineCode());
}

void RW_AirlineStaticData::AddUserAirlineData(const std::string& ID, const AirlineRecord& user) {
    // Must come first: an airline added to an empty list would make InitAirline believe its work
    // was done, and the others would be lacking.
    InitAirline();
    const AirlineData data{ID, user.Name, user.C1, user.C2, user.C3, user.C1, user.C2, user.C3};
    auto& airline = m_allAirlineDictionary[ID];
    // A known airline is overwritten in place, so all who hold its pointer see the change.
    if (airline) *airline = data; else m_allAirlineList.push_back(airline = std::make_shared<AirlineData>(data));
}

}  // namespace game
