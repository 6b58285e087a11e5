#pragma once
#include "backend/backend.h"
#include "backend/envelope.h"
#include "backend/titledata/datasets.h"

namespace game {

struct CareerResult;
class RW_FlightlistData;

// The game's copy of what the server keeps of the player, as far as the session and its calls need it. PlayerData is one and says so:
//     ENGINE_AT_START((IPlayerState::Make = [](auto& source) { return std::make_shared<PlayerData>(source); }, true))
class IPlayerState : public Object {
public:
    struct Source {                                   // what it is made from
        std::string displayName;
        const LoginResult& login;                     // with its currencies and statistics
        const OrderedMap<std::string, std::string>& readOnlyData;        // JSON by key; what a player can't be without is there
        Ref<Datasets> datasets;
        std::function<bool()> hasPendingRequests;
    };
    static inline std::function<std::shared_ptr<IPlayerState>(const Source&)> Make;

    virtual void OnCreated() {}                       // the session has it now: whoever waits for a player may be told
    virtual void UpdateCommonPlayerData(const CommonPlayerData& data) = 0;           // came with an answer
    virtual void TryRefreshCurrencies() = 0;          // all calls have been answered
    virtual void ReinitializeTitleData(const Source& source) = 0;        // the tables have changed: what depends on them is read again
    virtual int ChallengeRank() const = 0;            // whose challenge he takes part in, or can: his own if it is open to him
    // The player's place in it. None: there is no period at the moment.
    virtual void UpdateChallenge(const ChallengeInfoData& challenge, std::optional<Leaderboard> leaderboard) = 0;
    virtual void Dispose() = 0;

    // ---- What calls change at once, so that pages show it while the answer is on its way --------------------------------------------
    virtual const CareerState& Career() const = 0;    // the player as the rules see him
    virtual int Balance(CurrencyType currency) const = 0;                // as it is shown
    virtual void AddCurrency(CurrencyType currency, int amount) = 0;     // below 0: spent
    virtual void UpdateStatistics(const FlownFlight& flight) = 0;        // its airplane's and its airport's

    virtual void LocalStartUserLicense(const LicenseData& license) = 0;  // the wait begins
    virtual void LocalFinishUserLicense(const std::string& licenseID) = 0;           // it is over
    virtual void LocalEnableUserLicense(const std::string& licenseID, LicenseExamStatus how) = 0;    // passed, or bought
    virtual void LocalReduceUserLicenseTime(const std::string& licenseID, int seconds) = 0;

    virtual std::vector<SlotRecord*> Slots() = 0;     // for other airlines
    virtual void CompleteSlot(int slotID) = 0;        // of a contract, too
    virtual void SetSlotsUpdateNeeded(bool needed) = 0;                  // a flight has ended: they wait for the answer
    virtual void ReplaceSlot(int slotID, const SlotRecord& slot) = 0;

    virtual ContractRecord* FindContract(const std::string& contractID) = 0;         // these three: null without one
    virtual const WorkerRecord* WorkerOn(const std::string& airplaneID) const = 0;   // the hired pilot who flies it
    virtual const WorkerRecord* FindWorker(int workerID) const = 0;
    virtual void UpdateWorker(const WorkerRecord& worker) = 0;           // he flies on, is there already, or has nothing to do
    // Of the offers that the world has made. The contract's flights; who flies, or null when all pilots are busy.
    virtual std::vector<SlotRecord*> LocalActivateContract(const std::shared_ptr<RW_FlightlistData>& offer, int64_t now) = 0;
    virtual const WorkerRecord* LocalActivateWorker(const std::shared_ptr<RW_FlightlistData>& offer, int64_t now) = 0;
    virtual void RemoveContract(std::string contractID) = 0;             // a copy: many hand over that contract's own
    virtual void OpenAirRoute(const AirRouteRecord& route) = 0;          // with all that follows from it: levels, hubs
    virtual int GetContractAvailableCount() const = 0;
    virtual void RemoveAvailableContract(const std::string& airplaneID) = 0;
    // what there is takes the old one's place; slots that recharge stay
    virtual void UpdateCareer(const CareerResult& changed) = 0;
    virtual int HubCount() const = 0;
    virtual bool IsAtEndOfGame() const = 0;           // at the last hub: offers never end

    virtual TournamentSubscriptionRecord* Subscription() = 0;            // null without one
    virtual void InitTournamentSubscription(const TournamentSubscriptionRecord& subscription) = 0;
    virtual void SetChallengeCollected() = 0;

    virtual void UpdateLastDailyCollect(int64_t now) = 0;
    virtual void UpdateTutorialStatuses(const std::vector<TutorialStatus>& statuses) = 0;
    virtual void UpdateTracker(const OrderedMap<std::string, TrackedItem>& items) = 0;
    virtual std::string DisplayName() const = 0;
    virtual bool CanChangeDisplayName() const = 0;    // once for each account
    virtual void DisplayNameChanged(const std::string& name) = 0;
};

}  // namespace game
