#pragma once
#include "backend/client/server_api.h"
#include "backend/requests/contracts.h"
#include "backend/rules.h"

namespace game {

// What the calls below need of an RW_FlightActivity. It makes one of itself: the world stands above the backend.
struct PlayedActivity {
    std::optional<SlotRecord> slot;                   // none: an exam, a free flight or an event's
    std::string flightID;
    RW_FlightActivityType type{};
    RW_ChallengeType challenge{};
    bool inSoft = false;                              // pays soft currency, else pilot points
    int softMax = 0, pointsMax = 0;                   // as chosen in the briefing
    int64_t startTS = 0, expireTS = 0;

    PlayedActivity() = default;
    template<class Activity> PlayedActivity(const Activity& activity)
        : flightID(activity.Flight ? activity.Flight->flightID : ""), type(activity.Type), challenge(activity.ChallengeType),
          inSoft(activity.IsRewardInSoft()), softMax(activity.CurrSoftMaxReward + activity.CurrFlightTimeSoftReward),
          pointsMax(activity.CurrPPMaxReward), startTS(activity.ActivityGameStartTS), expireTS(int64_t(activity.ExpireDate.Unix())) {
        if (activity.UserSlot) slot = *activity.UserSlot;
    }
    bool IsContract() const { return slot && !slot->ContractID.empty(); }
    bool IsGrind() const { return slot && slot->ContractID.empty(); }    // for another airline
    std::string Name() const { return challenge > RW_ChallengeType::INVALID ? engine::Name(challenge) : engine::Name(type); }
};

// How it went.
struct FlightResult {
    int pilotPoints = 0, soft = 0;                    // what it achieved
    bool crashed = false, skipped = false;
    std::string statistics;                           // LevelStats as JSON
    Json scores;                                      // ScoreManager's record
};

// An RW_Contract, with what it would cost and pay now.
struct ContractOffer {
    std::shared_ptr<RW_FlightlistData> source;
    AcceptContractRequest request;
    int rewardWithoutAccount = 0, skipCost = 0;

    template<class Contract> ContractOffer(const std::shared_ptr<Contract>& offer) :
        source(offer),
        request{.ContractID = offer->ContractID,
            .TemplateID = offer->TemplateID,
            .AirplaneID = offer->AirplaneID,
            .AirportHubID = offer->AirportHubID,
            .AirportOtherID = offer->AirportOthersString(),
            .Duration = offer->Duration,
            .Reward = offer->AccumulatedReward(),
            .RewardAD = offer->RewardAD(),
            .RewardVCP = offer->RewardVCP,
            .Cost = offer->ActivationCost()},
        rewardWithoutAccount(offer->AccumulatedNonPaccReward()),
        skipCost(offer->GetSkipCost()) {}
};
// An RW_WorkerContract.
struct WorkerOffer {
    std::shared_ptr<RW_FlightlistData> source;
    std::string contractID, airplaneID, licenseID;
    template<class Contract> WorkerOffer(const std::shared_ptr<Contract>& offer) : source(offer) {
        if (offer) {
            contractID = offer->ContractID;
            airplaneID = offer->AirplaneID;
            licenseID = offer->LicenseID;
        }
    }
};

// A contract of the menu tutorial that the server holds already.
struct HeldContract { std::string ContractID; std::vector<SlotActivity> Activities; };

// Flights and what they are flown for: slots, contracts, hired pilots, challenges, the daily income.
class FlightActivityAPI : public ServerAPI {
public:
    using Success = Callback<>;
    using ServerAPI::ServerAPI;

    // ---- A flight ----
    void StartFlightActivity(const PlayedActivity& activity, bool simulationMode, Success success = {}, Failure failure = {});
    void EndFlightActivity(const PlayedActivity& activity, const FlightResult& result, Success success = {}, Failure failure = {});
    void GetAdsBonusReward(const PlayedActivity& activity, int reward, int bonusReward, Success success = {}, Failure failure = {});

    // ---- Slots: flights for other airlines ----
    static constexpr size_t MaxAssignActivities = 70;                    // in one call
    void AssignActivities(const std::vector<SlotActivity>& slots, Reply success = {}, Failure failure = {});
    void ForceRefreshSlot(const SlotActivity& slot, Success success = {}, Failure failure = {});
    void ReduceRefreshTimeSlot(int slotID, Success success = {}, Failure failure = {});  // an advertisement was watched
    void GetRefreshedGrindSlots(Success done);
    void RemindOfSlots();                              // when the first has recharged, if all of them do

    // ---- Contracts ----
    void AcceptContract(const ContractOffer& offer, Success success = {}, Failure failure = {});
    // all of it at once, for hard currency
    void SkipContract(const ContractOffer& offer, Success success = {}, Failure failure = {});
    void CollectContract(std::string contractID, Success success = {});
    void RemoveContract(std::string contractID, Success success = {});
    void RemoveContractOnServer(const std::string& contractID, Success success, Failure failure);
    void GetRefreshedContractSituations(Success done);
    void SetTutorialContractActiveOnServer(HeldContract contract) { m_tutorialContract = std::move(contract); }
    bool HasPaidFor(const std::string& contractID) const { return m_tutorialContract && m_tutorialContract->ContractID == contractID; }

    // ---- Hired pilots ----
    void OpenWorkers(Success success = {});
    void ActivateWorkerContract(const WorkerOffer& offer, Success success = {}, Failure failure = {});
    void SkipWorker(int workerID, Success success = {}, Failure failure = {});
    void CollectWorkerActivity(int workerID, Success success = {});
    void RemoveWorkerActivity(int workerID, Success success = {});
    void CollectDailyReward(int reward, Success success = {});

    // ---- Challenges ----
    void ActivateChallenge(int rank, int challengeID, Success success = {});
    void StartChallengeActivity(Success success, Failure failure);
    void EndChallengeActivity(int score, Reply success = {});
    void CollectChallenge(int softReward, int pilotPointsReward, int premiumReward, bool expired, Success success = {});

private:
    void Tell(const char* function, const Json& parameters, Success success, Failure failure = {}) {
        Send(function, parameters, [success](auto&) { success(); }, failure);
    }
    bool IsPerfect(const PlayedActivity& activity, const FlightResult& result) const;
    void Report(const char* what, const std::string& detail) const;
    void HandlePlayerDataUpdate(const ServerFunctionResult& answer, Success success);
    std::optional<HeldContract> m_tutorialContract;
};

}  // namespace game
