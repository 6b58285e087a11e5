#pragma once
#include "model/events.h"
#include "model/upgrades.h"

// What a flight of a live event brings: pages say what a task is worth, and the embedded host counts how it was flown.
namespace game::Rules {

struct EventAirplane {
    std::string id;
    const AirplaneUpgradeDto* upgrade = nullptr;      // null: as it came from the factory
    int factoryCapacity = 0;                          // of cargo
    int addedCapacity = 0;                            // for this flight alone

    int Capacity() const;
};

struct EventFlown {
    int availablePoints = 0;
    const BonusConditionData& bonus;
    const TaskCargoData* cargo = nullptr;             // null: none
    const EventAirplane& airplane;
    float grade = 1;                                  // 0 to 1; 0: it failed
    float seconds = 0;
};

// Its parts and their sum, before a premium account makes more of them.
LiveOpsEventGetScoreResponse PointsOf(const EventFlown& flown);
int WithAccount(int64_t points, float accountFactor);  // as the event counts them

}  // namespace game::Rules
