#pragma once
#include "features/events/event_model.h"
#include "model/career.h"
#include "model/charter_fleet.h"

namespace game {

// Tools that refill an airplane's service points: "200" adds so many, "25%" a share of a full airplane.
struct ToolboxModel {
    ToolboxModel(std::string id, int amount);
    std::string Id;
    int Value = 0;
    BonusType Type = BonusType::Fixed;
    int Amount = 0;                                   // that the player has

    int GetValue(int maxValue) const;                 // what one adds to an airplane with so many points when full
    int GetRequiredAmount(const PlaneStateModel& plane, int taskCost) const;         // to fill it, or for that task; 1 to what there is
};

// What the player holds for one event alone: toolboxes, and cards of airplanes that can be won in it.
struct EventCardsManager {
    static inline Event<> ToolboxesUpdate;            // he has got some, or used them

    static std::optional<ToolboxModel> GetToolboxForEvent(const std::string& eventCode);
    // Cards of an airplane, by the codes of events: what he has, and what it takes to win it there. None: that event is unknown.
    static std::vector<std::pair<std::string, int>> GetCardsForPlane(const std::string& airplaneId);
    static int GetCardCountForPlaneInEvent(const std::string& airplaneId, const std::string& eventCode);
    static std::optional<int> GetCardCostForPlaneInEvent(const std::string& airplaneId, const std::string& eventCode);
    static std::vector<AirplaneCardInfo> GetCardsInfoForPlaneFromEvents(const std::string& airplaneId);  // in which the player is
    static std::optional<AirplaneCardInfo> GetBestCardInfo(const std::string& airplaneId);   // where the least is missing
    static bool HasAirplaneCards(const std::string& airplaneId);
    static void UpdateCharterFleetAirplanesWithEvent(const EventModel& event);               // its hangar tells of them, too
    static std::string GetAirplaneIdFromRewardId(const std::string& rewardId);       // "e:cargo.A321F": "A321F"; empty: it names none

    // On an airplane of the current event. One of the two always comes.
    static void UseToolbox(const std::string& toolboxId, const std::string& airplaneId, int amount,
                           Callback<> done = {}, Callback<> failed = {});
};

}  // namespace game
