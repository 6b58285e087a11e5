#pragma once
#include "engine/engine.h"

namespace game {

// The built-in catalogue of types.
class AircraftsData {
public:
    struct AircraftData {
        std::string id;
        std::vector<std::string> EquipmentIataPrefix;                    // the codes of flight schedules, or how they begin
        std::string Title, icon = "FS_AIRPLANE_ICON_R340";
        int productId = 1, maxKgLoad = 43'000, maxPax = 330;
        bool isNew = false, isHD = true;
        float takeoffSpeed = 77, landingSpeed = 67;                      // m/s
        float takeoffRampTime = 300, landingRampTime = 900;              // seconds
        float CruiseAltitude = 11'000, shortCruiseAltitude = 7000;       // metres

        AircraftData(std::string id, std::string_view EquipmentIataPrefix, std::string title);
        std::string Description() const;
        std::string SubDescription() const;
    };
    static const std::vector<AircraftData> Aircraft;

    // Null, and a log line, for what is unknown.
    static const AircraftData* GetAircraftDataFromIataCode(const std::string& iataCode);
    static const AircraftData* GetAircraftDataFromID(const std::string& ID);
    static std::string DebugGetAircraftDataFromLicenseID(const std::string& licenseID);      // "L3_A" is the third; otherwise the B737
    static const AircraftData& GetRandomAircraft();
};

}  // namespace game
