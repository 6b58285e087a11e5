/*
 * Finds activities for the player's slots and publishes them as RW_Main::ActivitiesList. A full
 * pass or a refresh settles a slot's activity type first, then what it pays, then airplane,
 * airport and flight; the order matters because the reward depends on the type and the airplane on
 * the reward. Newly filled slots wait in m_scheduledSlotsToAssign until SendActivities hands them
 * to the server. What slots pay is also written to Preferences, so that it outlasts the session.
 */
#include "features/activities/grind_activities_manager.h"

#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab.h"
#include "career/player_data.h"
#include "features/activities/flight_activity_utils.h"
#include "foundation/collections/list_extensions.h"
#include "foundation/date_time_extensions.h"
#include "foundation/logger.h"
#include "world/flights/mission_helper.h"
#include "world/rw_main.h"

namespace game {

static constexpr const char* kRechargingTypes = "GRT_";

// May be null, and the callers differ then: FillSlotsWithActivityType falls back to take-offs,
// GetRewardTypes fills its pool with SOFT, and AssignNewActivity gives up.
static std::shared_ptr<SlotData> Distribution() {
    return Datasets::current()->GetSlotDistributionByHubCount(int(PlayerData::Current()->userAirports.size()));
}
template<class T> static T Any(const std::vector<T>& list) { return GetAt(list, Random::Shared().Range(0, int(list.size()))); }
static GrindRewardType RewardOf(const RW_FlightActivity& activity) {
    return activity.IsRewardInSoft() ? GrindRewardType::SOFT : GrindRewardType::FP;
}

GrindActivitiesManager::GrindActivitiesManager() {
    CareerEvents::FlightStarts.Add(this, &GrindActivitiesManager::SendActivities);
    CareerEvents::SlotsReplaced.Add(this, &GrindActivitiesManager::InitActivities);
    LicenseAPI::LicenseStarted.Add(this, &GrindActivitiesManager::InitActivities);       // see Publish
}

// ---- What each slot is to be ------------------------------------------------------------------------------------------------------------

// As many of each kind as the tables say; what has a flight keeps its own.
void GrindActivitiesManager::FillSlotsWithActivityType(const Slots& slots) {
    auto distribution = Distribution();
    auto types = distribution ? distribution->GetTypeDistributionList(int(slots.size())) : std::vector<RW_FlightActivityType>();
    // Slots with a flight strike their type from the list before an empty slot draws, else the
    // empty ones would get kinds that are already covered. Where the list runs out, a slot becomes
    // a TAKEOFF.
    for (auto& slot : slots) if (!slot->FlightID.empty()) Remove(types, [&](auto& type) { return type == slot->ActivityType; });
    for (auto& slot : slots) if (slot->FlightID.empty()) slot->ActivityType = types.empty() ? RW_FlightActivityType::TAKEOFF : Pop(types);
}

std::map<int, GrindRewardType> GrindActivitiesManager::GetRewardTypes(const Slots& slots) {
    // Read on the first call only: a later read would put old stored types over newer entries in
    // m_rechargingSlotsType.
    if (!std::exchange(m_typesRead, true))
        if (auto stored = Preferences::GetString(kRechargingTypes); !stored.empty()) {
            OrderedMap<std::string, int> types;
            if (FromJson(stored, types))
                for (auto& [slot, type] : types) m_rechargingSlotsType[std::atoi(slot.c_str())] = GrindRewardType(type == 1);
        }
    auto distribution = Distribution();
    // Rounded up in favour of SOFT: a frequency of 0.5 and 5 slots give ceil(2.5), so 3 SOFT and 2
    // FP. The clamp keeps the count within the pool, which fill_n would otherwise write past.
    const int soft = ToInt(std::ceil((distribution ? Clamp01(distribution->VCSFrequency) : 1) * float(slots.size())));
    std::vector<GrindRewardType> pool(slots.size(), GrindRewardType::FP);
    std::fill_n(pool.begin(), soft, GrindRewardType::SOFT);
    Shuffle(pool);
    auto isWhole = [](const Slot& slot) { return slot->ActivityType == RW_FlightActivityType::FLIGHT_COMPLETE; };
    // Whole flights don't draw FP, so the other slots must take it up: with 4 slots, 2 FP and 3
    // whole flights there is room for one. That is logged, and the assignment goes on.
    if (std::ranges::count_if(slots, [&](auto& slot) { return !isWhole(slot); }) < std::ranges::count(pool, GrindRewardType::FP))
        LogError(typeid(GrindActivitiesManager),
                 "TitleData SlotData distribution error, can not fill all requsted fp slots with requested activityType distribution");

    std::map<int, GrindRewardType> types;
    auto take = [&](const Slot& slot, GrindRewardType type) {
        types[slot->SlotID] = type;
        Remove(pool, [&](auto& each) { return each == type; });
    };
    // The least free come first: slots whose pay is known from their activity or from before they
    // recharged, then whole flights, which get SOFT, then the rest at random. A random draw at the
    // start could use up what the fixed slots need.
    for (auto& slot : slots) {
        if (slot->Activity) take(slot, RewardOf(*slot->Activity));
        else if (auto was = m_rechargingSlotsType.find(slot->SlotID); was != m_rechargingSlotsType.end()) take(slot, was->second);
    }
    for (auto& slot : slots) if (!types.contains(slot->SlotID) && isWhole(slot)) take(slot, GrindRewardType::SOFT);
    for (auto& slot : slots) if (!types.contains(slot->SlotID)) take(slot, Any(pool));
    return types;
}

// The better the player's offers are at the moment, the better paid the airplanes that are asked for.
GrindActivitiesManager::Airplanes GrindActivitiesManager::GetGrindAirplanes() {
    auto player = PlayerData::Current();
    auto airplanes = player->GetUnlockedAirplanes();
    // Worst paid first; an airplane without a completed license counts as 0. The bands below are
    // cut from this order.
    std::ranges::stable_sort(airplanes, {}, [&](auto& airplane) {
        auto license = player->GetLastLicenseCompleted(airplane->AirplaneID);
        return license ? license->MediumReward() : 0;
    });
    const size_t quality = size_t(std::max(Datasets::current()->configData.GrindQualitySteps, 1));
    const size_t count = airplanes.size(), steps = std::min(count, quality);
    if (steps < 2) return airplanes;
    const size_t each = quality < count ? count / quality : 1;
    // The min keeps a quality of 1.0 on the last band. With 10 airplanes and 4 steps a band has 2:
    // quality 0.5 gives step 2, airplanes 4 and 5 counted from 0; 1.0 gives step 3, airplanes 6 to
    // 9, as the last band also takes the remainder.
    const size_t step = std::min(size_t(player->userCurrency->GrindQualityNormalized() * float(steps)), steps - 1);
    auto from = airplanes.begin() + ptrdiff_t(step * each);
    return {from, step + 1 == steps ? airplanes.end() : from + ptrdiff_t(each)};
}
std::shared_ptr<AirplaneData> GrindActivitiesManager::ChooseAirplane(GrindRewardType rewardType) {
    return Any(rewardType == GrindRewardType::SOFT ? GetGrindAirplanes() : PlayerData::Current()->GetUnlockedAirplanes());
}

// ---- Its flight -------------------------------------------------------------------------------------------------------------------------

static bool Suits(const RW_Flight& flight, const UserSlotData& slot) {
    if (flight.AircraftID() != slot.AirplaneID) return false;
    auto at = [&](const std::shared_ptr<RW_Airport>& airport) { return airport && airport->Ident == slot.AirportID; };
    // The type decides which end must be the slot's airport: the arrival if it is no take-off,
    // else the departure. A whole flight also needs a destination that is implemented; other
    // take-offs pass whatever their arrival.
    if (!RW_FlightActivityEnum::IsTakeoff(slot.ActivityType)) return at(flight.arrivalAirport());
    if (!at(flight.departureAirport())) return false;
    if (slot.ActivityType != RW_FlightActivityType::FLIGHT_COMPLETE) return true;
    return flight.arrivalAirport() && flight.arrivalAirport()->IsImplemented;
}

// One that leaves anyway; else a later one brought forward; else a made-up one.
auto GrindActivitiesManager::FillSlot(const Slot& slot, GrindRewardType rewardType, std::set<std::string>& used) -> Activity {
    using Type = RW_FlightActivityType;
    const int playable = FlightActivityUtils::GetActivityTimePlayableSeconds();
    std::shared_ptr<RW_Flight> flight;
    slot->FlightType = eFlightType::FAKE;
    // A playable flight ends the search. The first one with a negative offset is only held as a
    // shifted copy while the loop goes on, because a playable one may still follow and then
    // replaces it, along with the slot's FlightType.
    for (auto& each : RW_Main::Flights) {
        if (used.contains(each->flightID) || !Suits(*each, *slot)) continue;
        if (FlightActivityUtils::GetActivityState(*each, slot->ActivityType) == RW_FlightActivityState::PLAYABLE) {
            flight = each;
            slot->FlightType = eFlightType::REAL;
            break;
        }
        const int offset = FlightActivityUtils::GetPlayableOffset(*each, slot->ActivityType);
        if (flight || offset >= 0) continue;
        // The random part adds up to half the playable window: with 1200 seconds, an offset of
        // -300 becomes a shift between -300 and -900.
        flight = MissionHelper::CopyShiftFlight(*each, offset - Random::Shared().Range(0, playable / 2));
        slot->FlightType = eFlightType::SHIFTED;
    }
    if (!flight) {
        const int minutes = playable / 60;
        const int before = slot->ActivityType == Type::TAKEOFF ? 0 : RW_FlightActivityEnum::IsTakeoff(slot->ActivityType) ? 10 : 4;
        // Minutes from now: the window plus 0, 10 or 4 by type, less up to half the window. For
        // 1200 seconds and a lead of 4 that is 24 less 0 to 10, so 14 to 24.
        const float ahead = float(minutes + before) - Random::Shared().Range(0.f, float(minutes) * 0.5f);
        flight = MissionHelper::CreateFlight(slot->AirplaneID, slot->AirportID, RW_Main::TimeUtc.AddSeconds(ahead * 60),
                                             RW_FlightActivityEnum::IsLanding(slot->ActivityType));
    }
    if (!flight) return {};
    used.insert(flight->flightID);
    return RW_FlightActivity::Create(flight, slot, rewardType);
}

GrindActivitiesManager::Activity GrindActivitiesManager::FillNew(const Slot& slot, GrindRewardType rewardType, std::set<std::string>& used,
                                                                 bool changeAirport) {
    // Without an airplane or a hub for it the slot stays as it was. Later on it already has its
    // new airplane and airport, and if no flight is made its Activity is null, so the next
    // RefreshActivities can try again.
    auto airplane = ChooseAirplane(rewardType);
    if (!airplane) return {};

    const auto airports = FlightActivityUtils::HubsFor(*airplane);
    if (airports.empty()) return {};
    const bool stays = !changeAirport && std::ranges::find(airports, slot->AirportID, &RW_Airport::Ident) != airports.end();
    if (!stays) slot->AirportID = Any(airports)->Ident;
    slot->AirplaneID = airplane->AirplaneID;
    auto activity = FillSlot(slot, rewardType, used);
    slot->Activity = activity;
    return activity;
}

// Until it has recharged nothing flies there, but the lists show the slot.
GrindActivitiesManager::Activity GrindActivitiesManager::Recharging(const Slot& slot, GrindRewardType rewardType) {
    // This placeholder isn't written to slot->Activity, so it doesn't keep RefreshActivities from
    // filling the slot once it has recharged. The type is remembered for the offer that comes
    // then.
    auto flight = std::make_shared<RW_Flight>("RECHARGING", slot->AirplaneID);
    auto activity = RW_FlightActivity::Create(flight, RW_FlightActivityState::RECHARGING);
    activity->UserSlot = slot;
    activity->m_grindRewardType = rewardType;
    m_rechargingSlotsType[slot->SlotID] = rewardType;
    return activity;
}

// ---- All of them ------------------------------------------------------------------------------------------------------------------------

void GrindActivitiesManager::BeginWith(const Slots& slots) {
    // Slots the player no longer has must not be reported by SendActivities. Both passes call this
    // before GetRewardTypes, which reads the activity types set here.
    std::erase_if(m_scheduledSlotsToAssign, [&](auto& slot) { return !Contains(slots, slot); });
    FillSlotsWithActivityType(slots);
}

void GrindActivitiesManager::InitActivities() {
    auto player = FlightActivityUtils::Player();
    if (!player) return;
    const auto slots = player->userSlots;
    const int64_t now = ToTimeStamp(RW_Main::TimeUtc);
    BeginWith(slots);
    ServerPlayFab::current()->flightActivityAPI->RemindOfSlots();

    auto types = GetRewardTypes(slots);
    auto used = player->usedFlightID();
    Activities recharging, real, kept, made;
    auto known = [](const UserSlotData& slot) {
        auto found = RW_Main::LoadedFlights.find(TextHash(slot.FlightID.data(), slot.FlightID.size()));
        return found == RW_Main::LoadedFlights.end() ? nullptr : found->second;
    };
    // The order of the cases matters: recharging comes before a missing or expired flight, or the
    // slot would get a new one too early. Made-up and shifted flights keep their activity, while
    // real ones are looked up again among the flights loaded now.
    for (auto& slot : slots) {
        const GrindRewardType type = types[slot->SlotID];
        if (slot->isRecharging()) recharging.push_back(Recharging(slot, type));
        else if (slot->FlightID.empty() || slot->ExpireDate <= now) {
            if (auto activity = FillNew(slot, type, used)) made.push_back(activity), Schedule(slot);
        } else if (slot->Activity && slot->Activity->Flight && slot->FlightType != eFlightType::REAL) kept.push_back(slot->Activity);
        else {
            auto flight = slot->FlightType == eFlightType::REAL ? known(*slot) : nullptr;
            // A real flight that isn't loaded, or another one without an activity, is rebuilt from
            // the slot's own data. If that fails too, the slot is left out of this list.
            if (!flight) flight = MissionHelper::CreateFlight(*slot);
            if (!flight) continue;
            slot->Activity = RW_FlightActivity::Create(flight, slot, type);
            (slot->FlightType == eFlightType::REAL ? real : kept).push_back(slot->Activity);
        }
    }
    // Comes after the loop because it reads the pay from the activities just set.
    StoreRecharging();
    for (auto* more : {&real, &kept, &made}) recharging.insert(recharging.end(), more->begin(), more->end());
    Publish(std::move(recharging));
}

// Unlike InitActivities, it takes an existing activity as it is, without a look at its expiry.
void GrindActivitiesManager::RefreshActivities() {
    auto player = FlightActivityUtils::Player();
    if (!player) return;
    const auto slots = player->userSlots;
    BeginWith(slots);
    auto types = GetRewardTypes(slots);
    auto used = player->usedFlightID();
    Activities activities;
    for (auto& slot : slots) {
        const GrindRewardType type = types[slot->SlotID];
        if (slot->Activity) activities.push_back(slot->Activity);
        else if (slot->isRecharging()) activities.push_back(Recharging(slot, type));
        else if (auto activity = FillNew(slot, type, used)) activities.push_back(activity), Schedule(slot);
    }
    StoreRecharging();
    Publish(std::move(activities));
}

// Who waits for an exam gets only some that pay soft currency.
void GrindActivitiesManager::Publish(Activities activities) {
    auto player = PlayerData::Current();
    auto license = player->GetInProgressLicense("");
    if (license && license->GetLicenseStatus() == LicenseStatus::IN_PROGRESS) {
        auto hub = Datasets::current()->GetHubData(int(player->userAirports.size()));
        // Sorted by slot ID, so the order in which a pass built the offers doesn't decide which
        // SOFT ones survive. With 3 FP, 4 SOFT and a GrindLicense of 2, the list has the 3 FP,
        // then the SOFT ones of the two lowest slot IDs; without hub data it has no SOFT. The
        // slots themselves keep their activities.
        std::ranges::stable_sort(activities, {}, [](auto& activity) { return activity->GetSlotID(); });
        Activities soft;
        std::ranges::copy_if(activities, std::back_inserter(soft), [](auto& activity) { return activity->IsRewardInSoft(); });
        std::erase_if(activities, [](auto& activity) { return activity->IsRewardInSoft(); });
        soft.resize(std::min(soft.size(), size_t(hub ? std::max(hub->GrindLicense, 0) : 0)));
        activities.insert(activities.end(), soft.begin(), soft.end());
    }
    RW_Main::ActivitiesList = std::move(activities);
    SlotsUpdated();
}

void GrindActivitiesManager::AssignNewActivity(const Activity& activity, bool sendToPlayfab, bool changeAirport) {
    auto player = FlightActivityUtils::Player();
    auto slot = activity ? activity->UserSlot : nullptr;
    auto distribution = player ? Distribution() : nullptr;
    if (!slot || slot->isContractSlot() || !distribution) return;
    slot->RefreshFinishDate = 0;
    const GrindRewardType reward = RewardOf(*activity);
    // Bounded, since a table with nothing but whole flights would never end it; after 20 draws the
    // last one stands.
    for (int tries = 0; tries < 20; ++tries) {         // a whole flight for points would bring as few as a take-off
        slot->ActivityType = distribution->GetRandomType();
        if (reward == GrindRewardType::SOFT || slot->ActivityType != RW_FlightActivityType::FLIGHT_COMPLETE) break;
    }
    auto used = player->usedFlightID();
    auto another = FillNew(slot, reward, used, changeAirport);
    if (!another) return;
    // Swapped in place, so the other entries keep their position. SlotsUpdated isn't fired here:
    // that is left to the caller, as in ReplaceLate.
    std::ranges::replace(RW_Main::ActivitiesList, activity, another);
    if (m_rechargingSlotsType.erase(slot->SlotID)) StoreRecharging();
    if (sendToPlayfab) Schedule(slot);
}

bool GrindActivitiesManager::ReplaceLate() {
    bool changed = false;
    // Goes over a copy because AssignNewActivity overwrites entries of the list; the copy also
    // keeps the old activity alive meanwhile.
    for (auto& activity : std::vector(RW_Main::ActivitiesList)) {
        activity->RefreshState();
        const bool late = activity->State == RW_FlightActivityState::EXPIRED;
        if (activity->isContractActivity() || (!late && !activity->isRefreshable())) continue;
        // An expired offer may move to any hub of its new airplane; a recharged one stays at its
        // airport if that airplane can use it.
        AssignNewActivity(activity, true, late);
        changed = true;
    }
    if (changed) SlotsUpdated();
    return changed;
}

void GrindActivitiesManager::StoreRecharging() const {
    // Remembered types go in first and running offers after them, so for a slot in both the
    // current offer's pay is stored.
    OrderedMap<std::string, int> types;
    for (auto& [slot, type] : m_rechargingSlotsType) types[std::to_string(slot)] = int(type);
    // An offer pays the same after the game was closed.
    for (auto& slot : PlayerData::Current()->userSlots) if (slot->Activity) types[std::to_string(slot->SlotID)] = int(RewardOf(*slot->Activity));
    Preferences::SetString(kRechargingTypes, ToJson(types));
}

// ---- What the server hears --------------------------------------------------------------------------------------------------------------

void GrindActivitiesManager::Schedule(const Slot& slot) { AddOrReplace(m_scheduledSlotsToAssign, slot); }

// Until the server is initialized the slots go on waiting for a later flight start. The waiting
// list is emptied before the call, so what is scheduled afterwards belongs to the next one.
void GrindActivitiesManager::SendActivities() {
    auto server = ServerPlayFab::current();
    if (!server || !server->isInitialized() || m_scheduledSlotsToAssign.empty()) return;
    std::vector<SlotActivity> slots;
    for (auto& slot : std::exchange(m_scheduledSlotsToAssign, {})) slots.push_back(*slot);
    server->flightActivityAPI->AssignActivities(
        slots, {nullptr, [](auto&) { LogVerbose(typeid(GrindActivitiesManager), "Activities sent to playfab"); }});
}

auto GrindActivitiesManager::SelectAirplaneAirportsActivities(const std::string& airplaneID, const std::string& airportID) -> Activities {
    Activities selected;
    for (auto& activity : RW_Main::ActivitiesList) {
        auto& slot = activity->UserSlot;
        // Recharging entries carry their slot too, so they are selected like the others.
        if (!slot || slot->isContractSlot() || slot->AirportID != airportID) continue;
        if (RW_Main::FlightlistAllAirplanes || slot->AirplaneID == airplaneID) selected.push_back(activity);
    }
    return selected;
}

}  // namespace game
