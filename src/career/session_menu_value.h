#pragma once
#include "ui/application_context.h"
#include "world/airports/rw_airport.h"

namespace game {

ENUM(ComingFromScene, MENU, FLIGHT, EXAM, AIRPORT, FREE_FLIGHT, LIVEOPS_EVENT, LIVEOPS_EVENT_LOBBY)

// What the menu remembers while the player is somewhere else, for as long as the game runs.
struct SessionMenuValue {
    static inline ComingFromScene LastComingFromScene = ComingFromScene::MENU;
    static inline std::string AirplaneExamPlayed;                        // the airplane of the last exam that was flown
    static inline std::shared_ptr<RW_Airport> MenuExitAirportSelected;
    static inline std::string LicensesContentPreviousPage, AirplanesContentPreviousPage, FreeFlightPreviousPage;
    static inline bool GrindFPShown = false, GrindSoftShown = false;     // these notices come once

    static void Reset() {                              // the game starts again
        LastComingFromScene = ComingFromScene::MENU;
        for (auto* name : {&AirplaneExamPlayed, &LicensesContentPreviousPage, &AirplanesContentPreviousPage, &FreeFlightPreviousPage})
            name->clear();
        MenuExitAirportSelected.reset();
    }
};

}  // namespace game
