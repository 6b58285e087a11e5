#include "career/user_worker_data.h"

#include "backend/rules.h"
#include "backend/titledata/datasets.h"
#include "world/flights/mission_helper.h"
#include "world/flights/player_career.h"
#include "world/rw_main.h"

namespace game {

std::shared_ptr<RW_Airport> UserWorkerData::AirportHub() const { return RW_Main::GetAirport(AirportHubID); }
std::shared_ptr<RW_Airport> UserWorkerData::AirportOther() const { return RW_Main::GetAirport(AirportOtherID); }

void UserWorkerData::Activate(const RW_WorkerContract& offer, int64_t startTS) {
    auto hub = RW_Main::GetAirport(offer.AirportHubID), other = RW_Main::GetAirport(offer.AirportOtherID);
    Update({.WorkerID = WorkerID,
        .AirplaneID = offer.AirplaneID,
        .AirportHubID = offer.AirportHubID,
        .AirportOtherID = offer.AirportOtherID,
        .FlightID = offer.GetRouteID(),
        .FlightDuration = offer.FlightDuration,
        .RewardVCS = offer.RewardVCS,
        .RewardVCSAD = offer.RewardVCSAD(),
        .AirportTZOffset = hub ? UserSlotData::LocalOffset(*hub) : 0,
        .OtherAirportTZOffset = other ? UserSlotData::LocalOffset(*other) : 0,
        .StartTS = startTS});
}

void UserWorkerData::Update(WorkerRecord record) {
    static_cast<WorkerRecord&>(*this) = std::move(record);
    if (IsActive()) {
        MakeFlight();
        const int left = CareerState::current ? ToInt(EndTS() - CareerState::current->Now()) : 0;
        if (left > 0) return activityTimer.StartTimer(left);
    } else {
        m_slotActivity->Clear();
    }
    if (activityTimer.isRunning) activityTimer.StopTimer(true);
}
void UserWorkerData::MakeFlight() {
    UserSlotData& slot = *m_slotActivity;
    slot.AirplaneID = AirplaneID;
    slot.AirportID = AirportHubID;
    slot.OtherAirportID = AirportOtherID;
    slot.AirportTZOffset = AirportTZOffset;
    slot.OtherAirportTZOffset = OtherAirportTZOffset;
    slot.ActivityType = RW_FlightActivityType::FLIGHT_COMPLETE;
    slot.CarrierID = PlayerCareer::Current() ? PlayerCareer::Current()->AirlineID() : "";
    slot.FlightID = slot.ContractID = FlightID;
    slot.FlightNumber = MissionHelper::GetFakeFlightNumber();
    slot.FlightType = eFlightType::FAKE;
    slot.SlotID = UserSlotData::LocalID(FlightID);
    slot.ExpireDate = StartTS;                        // when he takes off
    auto flight = MissionHelper::CreateFlight(slot);
    if (!flight) return;                              // an airport that is no more, which was logged
    RW_FlightActivity::Create(flight, m_slotActivity, GrindRewardType::SOFT);
    flight->Initialize();
    if (!FlightDuration) FlightDuration = Rules::Floor(flight->CalculateEstimatedFlightDuration());
    slot.ExpireDate = EndTS();
}

int UserWorkerData::TotalFlightDuration() const {
    return CareerState::current ? Rules::FlightTimeOf(*this, *CareerState::current) : FlightDuration;
}
bool UserWorkerData::IsCollectable() const { return IsActive() && CareerState::current && CareerState::current->Now() >= EndTS(); }
int UserWorkerData::GetSkipCost() const {
    auto tables = Datasets::current();
    return tables && CareerState::current ? Rules::PriceOfSkippingPilot(*tables, *this, *CareerState::current) : 1;
}

static int With(const WorkerRecord& pilot, float accountFactor) {
    return CareerState::current ? Rules::RewardWith(pilot, *CareerState::current, accountFactor) : pilot.RewardVCS;
}
int UserWorkerData::AccumulatedReward() const { return With(*this, CareerState::current ? CareerState::current->WorkerFactor() : 1); }
int UserWorkerData::AccumulatedPaccReward() const { return With(*this, FullPremiumAccount().WorkerMultiplier); }
int UserWorkerData::AccumulatedNonPaccReward() const { return With(*this, 1); }

}  // namespace game
