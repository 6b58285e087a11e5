/*
 * Turns a task of a live event into a flight that can be started, and gives the weather for it.
 * Compose looks up both airports first and gives up with a log entry when either is unknown; then
 * it builds the flight, the slot that ties it to the task, and the activity, to which trouble is
 * added last. Weather works from the task alone and needs no composed flight.
 */
#include "pages/events/event_flight.h"

#include "career/player_profile.h"
#include "world/flights/event_task_model.h"
#include "world/flights/mission_helper.h"
#include "world/flights/user_slot_data.h"
#include "world/rw_main.h"

namespace game {

// Today, at that time by the clocks of the airport.
static DateTime MomentOf(const EventTaskModel& task, const RW_Airport& at) {
    // DayTime counts seconds from local midnight, so the airport's offset in hours comes off to
    // reach UTC: 28800 (8:00) at +2 gives 21600, which is 6:00 UTC. At +10 it gives -7200, 22:00
    // of the day before; AddSeconds carries that over midnight.
    const auto today = RW_Main::TimeUtc.Split();
    return DateTime::Of(today.year, today.month, today.day, 0, 0, 0, DateTime::Utc)
        .AddSeconds(std::floor(task.DayTime) - at.GetLocalDateTimeOffset() * 3600);
}

std::shared_ptr<RW_Weather> EventFlight::Weather(const EventTaskModel& task) {
    auto weather = task.GetWeather();
    const bool lands = RW_FlightActivityEnum::IsLanding(task.TaskType);
    // If the world doesn't know the airport, the weather keeps the position and date it came with.
    if (auto airport = RW_Main::GetAirportWithIata(lands ? task.EndAirportId : task.StartAirportId)) {
        weather->Latitude = airport->Latitude;
        weather->Longitude = airport->Longitude;
        weather->Date = MomentOf(task, *airport);
    }
    return weather;
}

// Trouble comes as often as the task says, or else from its weather. Where no emergency is named, the harder task has the worse one of
// those that this pilot knows.
static void AddTrouble(RW_FlightActivity& activity, const EventTaskModel& task) {
    const bool happens = Random::Shared().Value() < task.EmergencyProbability;
    const std::string& named = happens ? task.EmergencyCondition : task.WeatherCondition;
    // Levels 0, 1 and 2 become 1/3, 2/3 and 1. An emergency that happens without a name still sets
    // this, though no skill is made by hand below; with neither emergency nor named weather it is
    // 0.
    activity.NormalizedDifficulty = happens || !named.empty() ? float(int(task.DifficultyLevel) + 1) / 3 : 0;
    if (!named.empty()) activity.CreateManualEmergencySkill(named);
}

std::shared_ptr<RW_FlightActivity> EventFlight::Compose(const std::string& airplaneId, const std::shared_ptr<EventTaskModel>& task) {
    auto from = RW_Main::GetAirportWithIata(task->StartAirportId), to = RW_Main::GetAirportWithIata(task->EndAirportId);
    if (!from || !to) {
        LogError(Format(
            "the event task {0} goes from {1} to {2}: the world has no such airports", task->Id, task->StartAirportId, task->EndAirportId));
        return {};
    }
    const bool lands = RW_FlightActivityEnum::IsLanding(task->TaskType);
    if (lands && !to->IsImplemented) std::swap(from, to);                // one lands at the other end then

    // The ends may have been swapped above, so the clock is taken from the airport where the
    // player really flies: after a swap, a landing goes by the time at the task's start airport.
    auto flight = MissionHelper::CreateFlightIata(
        airplaneId, from->IataCode, to->IataCode, MomentOf(*task, lands ? *to : *from), lands);
    if (auto player = PlayerProfile::Current(); player && player->userAirlineData) flight->carrierFsCode = player->userAirlineData->ID();

    auto slot = std::make_shared<UserSlotData>();
    // The slot carries the task's id as text.
    slot->ContractID = std::to_string(task->Id);
    slot->AirplaneID = airplaneId;
    if (task->Cargo) slot->ChallengeType = RW_ChallengeType::CARGO;
    auto activity = RW_FlightActivity::Create(flight, task->TaskType, slot, GrindRewardType::FlightPassXP, task);
    activity->IsLiveOpsEventFlightActivity = true;
    activity->IsCargoActivity = bool(task->Cargo);
    activity->State = RW_FlightActivityState::PLAYABLE;
    AddTrouble(*activity, *task);
    return activity;
}

}  // namespace game
