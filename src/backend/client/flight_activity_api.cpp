#include "backend/client/flight_activity_api.h"

#include "app/master.h"
#include "app/notifications_manager.h"
#include "app/static_conf.h"
#include "backend/client/server_request.h"
#include "backend/requests/challenges.h"
#include "backend/requests/contracts.h"
#include "backend/requests/flights.h"
#include "foundation/feature_manager.h"
#include "model/world_clock.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"

namespace game {

using enum CurrencyType;
using Money = RAnalytics::Currencies;
using Item = RAnalytics::ItemTypes;

void FlightActivityAPI::Report(const char* what, const std::string& detail) const {
    RAnalytics::DesignEvents("MAPACTIVITIES", what, std::to_string(player().HubCount()), std::to_string(player().Career().Level()), detail);
}

// ---- A flight ------------------------------------------------------------------------------------------------------------------------
void FlightActivityAPI::StartFlightActivity(const PlayedActivity& activity, bool simulationMode, Success success, Failure failure) {
    CareerEvents::FlightStarts();
    StartFlightRequest request{.FlightID = activity.flightID, .ActivityType = activity.type, .StartDate = activity.expireTS,
                               .Simulation = simulationMode, .IsVCSReward = activity.inSoft, .VersionNumber = AppVersion()};
    if (auto& slot = activity.slot) {
        const bool takesOff = slot->ActivityType < RW_FlightActivityType::LANDING;
        request.FlightID = slot->FlightID;
        request.SlotID = slot->SlotID;
        request.CarrierID = slot->CarrierID;
        request.ActivityType = slot->ActivityType;
        request.DepartureAirport = takesOff ? slot->AirportID : slot->OtherAirportID;
        request.ArrivalAirport = takesOff ? slot->OtherAirportID : slot->AirportID;
        if (auto license = Rules::LastCompleted(tables(), slot->AirplaneID, player().Career())) request.LicenseID = license->LicenseID;
    }
    if (activity.inSoft && activity.IsGrind())
        player().AddCurrency(GQ, -std::min(player().Balance(GQ), tables().configData.RechargeDecrease));
    Tell("StartFlightActivity", Json(request), success, failure);
}

bool FlightActivityAPI::IsPerfect(const PlayedActivity& activity, const FlightResult& result) const {
    if (result.crashed || result.skipped) return result.skipped && !result.crashed;
    if (!activity.inSoft) return result.pilotPoints >= std::max(1, activity.pointsMax);
    return result.soft > 0 && result.soft >= Rules::WithBonus(Rules::BonusOfFlight(activity.type, player().Career()), activity.softMax);
}

void FlightActivityAPI::EndFlightActivity(const PlayedActivity& activity, const FlightResult& result, Success success, Failure failure) {
    if (result.crashed && m_server.isTutorial) return;                   // he tries again, and nobody counts
    player().SetSlotsUpdateNeeded(true);
    const bool isPerfect = IsPerfect(activity, result);
    const int seconds = activity.startTS ? ToInt(std::clamp(WorldClock::TimeUtc.Unix() - activity.startTS, 0.0, 86400.0)) : 0;
    const int slotID = activity.slot ? activity.slot->SlotID : -1;
    if (activity.slot && !result.crashed) player().CompleteSlot(slotID);
    if (activity.IsGrind())
        for (auto* slot : player().Slots())
            if (slot->SlotID == slotID) slot->RefreshFinishDate = activity.startTS + Rules::SlotRechargeSeconds;

    FlownFlight flown{.Type = activity.type, .Seconds = seconds, .Soft = result.soft, .Points = result.pilotPoints,
                      .Crashed = result.crashed, .Perfect = isPerfect};
    if (auto& slot = activity.slot) {
        flown.AirplaneID = slot->AirplaneID;
        flown.AirportID = slot->OtherAirportID;
    }
    player().UpdateStatistics(flown);

    EndFlightRequest request{
        .FlightID = activity.slot ? activity.slot->FlightID : activity.flightID, .SlotID = slotID,
        .PPReward = result.pilotPoints, .SoftReward = result.soft, .CrashResult = result.crashed,
        .FlightDuration = seconds, .PerfectReward = isPerfect, .FlightParams = result.statistics};
    if (result.crashed) {                             // even that brings something
        request.SoftReward = activity.inSoft ? std::max(1, result.soft) : 0;
        request.PPReward = activity.inSoft ? 0 : std::max(1, result.pilotPoints);
    }
    if (FeatureManager::IsCollectScoreDataEnabled) request.Scores = result.scores;

    std::string kind = "NONE";
    if (auto* contract = activity.IsContract() ? player().FindContract(activity.slot->ContractID) : nullptr) kind = contract->TemplateID;
    Send("EndFlightActivity", Json(request), [=, this](const ServerFunctionResult& answer) {
        const std::string outcome = result.crashed ? "Fail" : "Win";
        const std::string hubs = std::to_string(player().HubCount()), level = std::to_string(player().Career().Level());
        if (activity.IsContract()) Report(("ContractFlight" + outcome).c_str(), kind);
        if (activity.IsGrind()) {
            Report(("OtherFlight" + outcome).c_str(), activity.Name());
            RAnalytics::DesignEvents("MAPACTIVITIES", "TOtherFlight" + outcome, activity.inSoft ? "Soft" : "FP", hubs, level);
        }
        if (!result.crashed && activity.slot) {
            const auto item = activity.IsContract() ? Item::Contract : Item::OtherFlight;
            if (result.pilotPoints > 0) RAnalytics::SourceResource(Money::FP, float(result.pilotPoints), item, activity.Name());
            else if (activity.IsGrind() && result.soft > 0)
                RAnalytics::SourceResource(Money::Soft, float(result.soft), item, activity.Name());
        }
        RAnalytics::DesignEvents("MAPACTIVITIES", "ActivityDetail" + outcome, activity.Name(), hubs, level);

        if (auto changed = Read<SlotsResult>(answer)) {
            if (changed->Slots) for (auto& slot : *changed->Slots) if (slot.SlotID == slotID) player().ReplaceSlot(slotID, slot);
            player().SetSlotsUpdateNeeded(false);
        }
        CareerEvents::ProgressMade();
        success();
    }, failure);
}

void FlightActivityAPI::GetAdsBonusReward(const PlayedActivity& activity, int reward, int bonusReward, Success success, Failure failure) {
    const AdsBonusRequest request{activity.slot ? activity.slot->FlightID : activity.flightID, reward, bonusReward};
    Tell("GetAdsBonusReward", Json(request), success, failure);
}

// ---- Slots -----------------------------------------------------------------------------------------------------------------------------
void FlightActivityAPI::AssignActivities(const std::vector<SlotActivity>& slots, Reply success, Failure failure) {
    for (size_t first = 0; first < slots.size(); first += MaxAssignActivities) {
        const size_t end = std::min(first + MaxAssignActivities, slots.size());
        const bool isLast = end == slots.size();
        const AssignRequest request{ToJson(std::vector(slots.begin() + long(first), slots.begin() + long(end)))};
        Send("AssignActivities", Json(request), [=](auto& answer) { if (isLast) success(answer); }, failure);
    }
}
void FlightActivityAPI::ForceRefreshSlot(const SlotActivity& slot, Success success, Failure failure) {
    Tell("ForceRefreshSlot", Json(AssignRequest{ToJson(std::vector{slot})}), success, failure);
}

// A notification of the device, once the first slot has recharged; only while there is nothing to fly.
void FlightActivityAPI::RemindOfSlots() {
    constexpr int id = StaticConf::Notifications::SlotNotificationID, group = StaticConf::Notifications::SlotGroupID;
    auto context = ApplicationContext::current();
    auto notifications = context ? context->notificationsManager() : nullptr;
    if (!notifications) return;
    notifications->ClearUpdatingNotificationsByGroupID(group);
    const auto slots = player().Slots();
    const int64_t now = m_server.ServerTimeStamp();
    if (std::ranges::any_of(slots, [&](auto* slot) { return slot->RefreshFinishDate <= now; })) return;
    for (auto* slot : slots)
        notifications->ScheduleLocalUpdatingForEarliest(
            ToInt(slot->RefreshFinishDate - now), "push_slot_recharged_title", "push_slot_recharged_message", id, group);
}
void FlightActivityAPI::ReduceRefreshTimeSlot(int slotID, Success success, Failure failure) {
    for (auto* slot : player().Slots()) {
        if (slot->SlotID != slotID || slot->RefreshFinishDate <= m_server.ServerTimeStamp()) continue;
        slot->RefreshFinishDate -= tables().configData.AdsToTime;
        Tell("ReduceRefreshTimeSlot", Json(SlotRequest{slotID}), success, failure);
    }
    RemindOfSlots();                                   // only now: this one may be the first by it
}
void FlightActivityAPI::GetRefreshedGrindSlots(Success done) {
    ServerRequest<SlotsResult>(m_server).Request("General.Pilots.RefreshSlots", {}, {&m_server, [=, this](const SlotsResult& result) {
        player().UpdateCareer({.Workers = {}, .ContractSituation = {}, .Slots = result.Slots});
        CareerEvents::SlotsReplaced();
    }}, {}, done);
}

// ---- Contracts --------------------------------------------------------------------------------------------------------------------------
static std::string Activities(const std::vector<SlotRecord*>& slots) {
    std::vector<SlotActivity> activities;
    for (auto* slot : slots) activities.push_back(*slot);
    return ToJson(activities);
}

void FlightActivityAPI::AcceptContract(const ContractOffer& offer, Success success, Failure failure) {
    const std::string& id = offer.request.ContractID;
    if (player().FindContract(id)) {
        LogError("Contract already active in userContracts " + id);
        return success();
    }
    const auto slots = player().LocalActivateContract(offer.source, m_server.ServerTimeStamp());
    if (m_server.isTutorial && m_tutorialContract && m_tutorialContract->ContractID == id) {             // the server has it already
        for (auto* slot : slots)
            for (auto& held : m_tutorialContract->Activities) if (held.FlightID == slot->FlightID) slot->SlotID = held.SlotID;
        m_tutorialContract.reset();
        player().AddCurrency(PP, offer.request.Cost);
        return success();
    }
    AcceptContractRequest request = offer.request;
    request.AssignActivities = Activities(slots);
    request.VersionNumber = AppVersion();
    const bool goesOn = m_server.isTutorial;          // the tutorial does not wait for the answer
    Send("AcceptContract", Json(request), [=, this](auto&) {
        Report("ContractConfirm", request.TemplateID);
        RAnalytics::SinkResource(Money::FP, float(request.Cost), Item::Contract, request.TemplateID);
        if (!goesOn) success();
    }, failure);
    if (goesOn) success();
}

void FlightActivityAPI::SkipContract(const ContractOffer& offer, Success success, Failure failure) {
    const std::string& id = offer.request.ContractID;
    auto airplane = tables().GetAirplane(offer.request.AirplaneID);
    if (player().FindContract(id)) {
        LogError("Contract already active in userContracts " + id);
        return success();
    }
    if (!airplane || !airplane->IsCompleted()) {
        LogError("Contract airplane " + offer.request.AirplaneID + " not completed, cannot skip contract");
        return success();
    }
    const auto slots = player().LocalActivateContract(offer.source, m_server.ServerTimeStamp());
    player().AddCurrency(HC, -offer.skipCost);
    for (auto* slot : slots) slot->Completed = true;
    AcceptContractRequest request = offer.request;
    request.Reward = offer.rewardWithoutAccount;
    request.SkipActivities = offer.skipCost;
    request.AssignActivities = Activities(slots);
    request.VersionNumber = AppVersion();
    Send("SkipContract", Json(request), [=, this](auto&) {
        Report("ContractSkip", request.TemplateID);
        RAnalytics::SinkResource(Money::Hard, float(*request.SkipActivities), Item::Contract, request.TemplateID);
        success();
    }, failure);
}

void FlightActivityAPI::CollectContract(std::string contractID, Success success) {
    auto* found = player().FindContract(contractID);
    if (!found) {
        LogError("Contract collected not found on user contracts! " + contractID);
        return success();
    }
    const ContractRecord contract = *found;
    int soft = Rules::RewardOf(contract, player().Career()), hard = contract.RewardVCP;
    if (contract.IsADView) (soft ? soft : hard) += Rules::AdBonusOfContract(tables().configData, soft ? soft : hard);
    player().AddCurrency(SC, soft);
    player().AddCurrency(HC, hard);
    if (!player().IsAtEndOfGame()) player().RemoveAvailableContract(contract.AirplaneID);
    CareerEvents::ContractFulfilled(contract);
    player().RemoveContract(contractID);
    player().OpenAirRoute({contract.AirplaneID + contract.AirportHubID + contract.AirportOtherID,
                           contract.AirplaneID, contract.AirportHubID, contract.AirportOtherID, m_server.ServerTimeStamp()});
    CareerEvents::ContractCollected(contract);
    const CollectContractRequest request{contractID, contract.IsADView, true};
    Send("CollectContract", Json(request), [=, this](const ServerFunctionResult& answer) {
        RAnalytics::SourceResource(soft ? Money::Soft : Money::Hard, float(soft ? soft : hard), Item::Contract, contract.TemplateID);
        HandlePlayerDataUpdate(answer, success);
    });
    CareerEvents::ProgressMade();
}

// What came with a contract's end: hired pilots, slots and offers.
void FlightActivityAPI::HandlePlayerDataUpdate(const ServerFunctionResult& answer, Success success) {
    if (auto changed = Read<CareerResult>(answer)) {
        player().UpdateCareer(*changed);
        if (changed->ContractSituation) CareerEvents::ContractsReplaced();
        if (changed->Slots && Master::IsInMenu()) CareerEvents::SlotsReplaced();         // a new hub: others fly from there, too
    }
    player().SetSlotsUpdateNeeded(false);
    CareerEvents::ProgressMade();
    const bool goesOn = player().Career().Level() < tables().GetMaxLevel();
    if (goesOn && !player().GetContractAvailableCount()) GetRefreshedContractSituations(success);
    else success();
}
void FlightActivityAPI::GetRefreshedContractSituations(Success done) {
    ServerRequest<CareerResult>(m_server).Request("General.Contracts.Refresh", {}, {&m_server, [this](const CareerResult& changed) {
        player().UpdateCareer(changed);
        CareerEvents::ContractsReplaced();
    }}, {}, done);
}

void FlightActivityAPI::RemoveContract(std::string contractID, Success success) {
    if (auto* found = player().FindContract(contractID)) {
        const ContractRecord contract = *found;
        player().RemoveContract(contractID);
        CareerEvents::ContractRemoved(contract);
    }
    Tell("RemoveContract", Json(ContractRequest{contractID}), success);
}
void FlightActivityAPI::RemoveContractOnServer(const std::string& contractID, Success success, Failure failure) {
    Tell("RemoveContract", Json(ContractRequest{contractID}), success, failure);
}

// ---- Hired pilots -----------------------------------------------------------------------------------------------------------------------
void FlightActivityAPI::OpenWorkers(Success success) {
    Send("OpenWorkers", Json(NoParameters()), [=, this](const ServerFunctionResult& answer) { HandlePlayerDataUpdate(answer, success); });
}
void FlightActivityAPI::ActivateWorkerContract(const WorkerOffer& offer, Success success, Failure failure) {
    if (!offer.source || player().WorkerOn(offer.airplaneID)) {
        LogError("WorkerContract " + offer.contractID + " already active in userWorkers ");
        return success();
    }
    auto* worker = player().LocalActivateWorker(offer.source, m_server.ServerTimeStamp());
    if (!worker) {                                    // the offers are older than what the pilots do
        CareerEvents::OffersOutdated();
        return failure(BackendError(BackendErrorCode::CloudScriptError, APIRequest::API_DATA_RESYNC_TAG));
    }
    const CareerState& career = player().Career();
    const AssignWorkerRequest request{worker->WorkerID, worker->AirplaneID, worker->AirportHubID, worker->AirportOtherID,
                                      Rules::FlightTimeOf(*worker, career), Rules::RewardWith(*worker, career, 1), worker->RewardVCSAD,
                                      worker->StartTS, worker->AirportTZOffset, worker->OtherAirportTZOffset, offer.licenseID};
    Send("AssignWorkerActivity", Json(request), [=, this](auto&) {
        Report("PilotConfirm", request.AirplaneID);
        success();
    }, failure);
}
void FlightActivityAPI::SkipWorker(int workerID, Success success, Failure failure) {
    auto* worker = player().FindWorker(workerID);
    if (!worker || worker->AirportOtherID.empty()) return;
    const CareerState& career = player().Career();
    if (!Rules::FlightTimeLeft(*worker, career)) return success();       // he has landed while the price was asked for
    const int cost = Rules::PriceOfSkippingPilot(tables(), *worker, career);
    player().AddCurrency(HC, -cost);
    WorkerRecord there = *worker;
    there.StartTS = career.Now() - Rules::FlightTimeOf(there, career) - 100;
    player().UpdateWorker(there);
    Send("SkipWorkerActivity", Json(SkipWorkerRequest{workerID, cost}), [=, this, airplane = there.AirplaneID](auto&) {
        Report("PilotSkipVCP", airplane);
        RAnalytics::SinkResource(Money::Hard, float(cost), Item::Pilots, airplane);
        success();
    }, failure);
}
void FlightActivityAPI::CollectWorkerActivity(int workerID, Success success) {
    auto* worker = player().FindWorker(workerID);
    if (!worker || worker->AirportOtherID.empty()) return success();
    const WorkerRecord flown = *worker;
    int reward = Rules::RewardOf(flown, player().Career());
    if (flown.IsADView) reward += Rules::AdBonusOfContract(tables().configData, reward);
    player().AddCurrency(SC, reward);
    player().UpdateWorker({.WorkerID = workerID});
    Send("CollectWorkerActivity", Json(CollectWorkerRequest{workerID, flown.IsADView}), [=](auto&) {
        RAnalytics::SourceResource(Money::Soft, float(reward), Item::Pilots, flown.AirplaneID);
        success();
    });
    CareerEvents::WorkerIdle(flown);
    CareerEvents::ProgressMade();
}
void FlightActivityAPI::RemoveWorkerActivity(int workerID, Success success) {
    if (auto* worker = player().FindWorker(workerID)) {
        const WorkerRecord flown = *worker;
        player().UpdateWorker({.WorkerID = workerID});
        CareerEvents::WorkerIdle(flown);
    }
    Tell("RemoveWorkerActivity", Json(WorkerRequest{workerID}), success);
}
void FlightActivityAPI::CollectDailyReward(int reward, Success success) {
    player().AddCurrency(SC, reward);
    Send("CollectRewardDaily", Json(DailyRewardRequest{reward, true}), [=, this](auto&) {
        player().UpdateLastDailyCollect(m_server.ServerTimeStamp());
        RAnalytics::SourceResource(Money::Soft, float(reward), Item::Route, std::to_string(player().HubCount()));
        success();
    });
}

// ---- Challenges -------------------------------------------------------------------------------------------------------------------------
void FlightActivityAPI::ActivateChallenge(int rank, int challengeID, Success success) {
    const ActivateChallengeRequest request{rank, challengeID, AppVersion()};
    Send("ActivateChallenge", Json(request), [=, this](const ServerFunctionResult& answer) {
        if (auto result = Read<SubscriptionResult>(answer)) player().InitTournamentSubscription(result->TournamentSubscription);
        success();
    });
}
void FlightActivityAPI::StartChallengeActivity(Success success, Failure failure) {
    auto* mine = player().Subscription();
    auto info = mine ? tables().GetChallengeInfo(mine->LeaderboardID) : nullptr;
    if (!info) return failure(BackendError(BackendErrorCode::CloudScriptError, APIRequest::API_CHALLENGE_VERSION_TAG));
    const int cost = Rules::PriceOfTry(*info, mine->NumberOfTries, player().Career()), tries = mine->NumberOfTries, id = mine->ChallengeID;
    Send("StartChallengeActivity", Json(StartChallengeRequest{id, cost}), [=, this](auto&) {
        const std::string rank = std::to_string(info->Rank), count = std::to_string(tries);
        const std::string level = std::to_string(player().Career().Level());
        RAnalytics::DesignEvents("TOURNAMENT", "Confirm", rank, Master::IsInMenu() ? "Briefing" : "Debriefing", level);
        RAnalytics::DesignEvents("TOURNAMENT", "ActConfirm", rank, std::to_string(id), count);
        if (tries) RAnalytics::DesignEvents("TOURNAMENT", "ConfirmRetry", rank, count, level);
        if (cost) {
            RAnalytics::SinkResource(Money::Hard, float(cost), Item::Tournament, rank);
            player().AddCurrency(HC, -cost);
        }
        if (auto* subscription = player().Subscription()) ++subscription->NumberOfTries;
        success();
    }, failure);
}
void FlightActivityAPI::EndChallengeActivity(int score, Reply success) {
    const auto* mine = player().Subscription();
    const EndChallengeRequest request{mine ? mine->ChallengeID : 0, mine ? mine->Version : -1, score};
    Send("EndChallengeActivity", Json(request), [=](auto& answer) { success(answer); });
}
void FlightActivityAPI::CollectChallenge(int softReward, int pilotPointsReward, int premiumReward, bool expired, Success success) {
    const auto* mine = player().Subscription();
    const CollectChallengeRequest request{mine ? mine->ChallengeID : 0, mine ? mine->Version : -1,
                                          softReward, pilotPointsReward, premiumReward, expired};
    Send("CollectChallenge", Json(request), [=, this](auto&) { m_server.RefreshCurrentChallenge(success); });
    player().SetChallengeCollected();
}

}  // namespace game
