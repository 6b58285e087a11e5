#include "aircraft/types/aircrafts_data.h"
#include "foundation/logger.h"
#include "model/localized.h"

#include <charconv>

namespace game {

AircraftsData::AircraftData::AircraftData(std::string id, std::string_view codes, std::string title) :
    id(std::move(id)), Title(std::move(title)) {
    for (size_t at = 0; at <= codes.size();) {
        const size_t end = std::min(codes.find(',', at), codes.size());
        EquipmentIataPrefix.emplace_back(codes.substr(at, end - at));
        at = end + 1;
    }
}
std::string AircraftsData::AircraftData::Description() const { return Localized(id + "_DESCRIPTION"); }
std::string AircraftsData::AircraftData::SubDescription() const { return Localized(id + "_SUBDESCRIPTION"); }

const std::vector<AircraftsData::AircraftData> AircraftsData::Aircraft = {{"S340", "SF3", "Saab 340"}, {"E140", "ER", "Embraer 140"},
    {"AT42", "AT4,ATR,ATZ", "ATR 42"}, {"CRJ9", "CR", "Canadair Regional Jet"}, {"AT72", "AT7,ATF", "ATR 72"},
    {"E170", "E7", "Embraer 170"}, {"DHC8", "DH", "Bombardier DHC8"}, {"B146", "14", "BAE Systems 146"}, {"E190", "E9,EM", "Embraer 190"},
    {"B717", "71", "Boeing B717"}, {"BM80", "M8", "Boeing MD80"}, {"A310", "31", "Airbus A310"}, {"BM90", "M9", "Boeing MD90"},
    {"B737", "73,7S", "Boeing B737"}, {"A320", "32", "Airbus A320"}, {"B757", "75", "Boeing B757"}, {"A300", "AB", "Airbus A300"},
    {"B767", "76", "Boeing B767"}, {"A330", "33", "Airbus A330"}, {"B777", "77", "Boeing B777"}, {"A340", "34", "Airbus A340"},
    {"B787", "78", "Boeing B787"}, {"A350", "35", "Airbus A350"}, {"B747", "74", "Boeing B747"}, {"A380", "38", "Airbus A380"}};

const AircraftsData::AircraftData* AircraftsData::GetAircraftDataFromIataCode(const std::string& iataCode) {
    for (const std::string& code : {iataCode, iataCode.substr(0, 2)})    // the whole code before its family
        for (auto& type : Aircraft) if (std::ranges::find(type.EquipmentIataPrefix, code) != type.EquipmentIataPrefix.end()) return &type;
    LogError(typeid(AircraftData), "Aircraft iata code not found " + iataCode);
    return nullptr;
}
const AircraftsData::AircraftData* AircraftsData::GetAircraftDataFromID(const std::string& ID) {
    if (auto type = std::ranges::find(Aircraft, ID, &AircraftData::id); type != Aircraft.end()) return &*type;
    LogError(typeid(AircraftData), "Aircraft id code not found " + ID);
    return nullptr;
}
std::string AircraftsData::DebugGetAircraftDataFromLicenseID(const std::string& licenseID) {
    int number = 0;
    const size_t end = std::min(licenseID.find('_'), licenseID.size());
    if (!licenseID.empty()) std::from_chars(licenseID.data() + 1, licenseID.data() + end, number);
    if (number > 0 && number <= int(Aircraft.size())) return Aircraft[size_t(number - 1)].id;
    LogWarning(typeid(AircraftData), Format("Aircraft at index {0} not found. License{1} fallback on B737", number - 1, licenseID));
    return "B737";
}
const AircraftsData::AircraftData& AircraftsData::GetRandomAircraft() {
    return Aircraft[size_t(Random::Shared().Range(0, int(Aircraft.size())))];
}

}  // namespace game
