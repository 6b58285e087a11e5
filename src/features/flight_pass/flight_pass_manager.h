#pragma once
#include "backend/client/game_initializer.h"
#include "features/flight_pass/flight_pass_model.h"
#include "foundation/jobs/timer.h"
#include "foundation/singleton.h"

namespace game {

// The season that runs: flights and quests bring experience for it, and each level that is reached has something to collect.
class FlightPassManager : public Singleton<FlightPassManager>, public IInitialDataRequester {
public:
    Event<> OnCreateFlightPassModel;                  // the server has told the season anew; it may be another one, or none
    Event<> OnRefreshFlightPassModel;                 // more experience, the pass, or something was collected

    FlightPassManager();
    static bool IsActive();                           // for this player
    bool IsActiveFlightPass() const;                  // he has the pass for what not everybody gets
    // null: no season runs, or he has none yet
    const game::FlightPassModel* FlightPassModel() const { return m_model.get(); }
    bool IsComplete() const;                          // more experience would bring nothing, so nothing promises any
    std::vector<Reward> GetTotalRewardsOrdered() const;                  // all that it can still bring, the most valuable first

    void SetUpFlightPass(Callback<> onSuccess = {});  // also when the server can't be asked now
    void CollectReward(Callback<> onSuccess = {}, Callback<> onFail = {});           // all that waits, whichever level is looked at
    void TryCollectLapsedRewards();                   // tells what a season brought that ended before it was collected

    bool TryProcessResponse(const std::string& response) override;

private:
    void Follow(PlayerData& player);
    void OnGetFlightPassDataSuccess(const FlightPassSeasonData& season);
    void UpdateFlightPassProgress(int seasonXp);
    void UpdateFlightPassPremium();
    void AskAgainWhenItEnds();
    std::unique_ptr<game::FlightPassModel> m_model;
    Timer m_untilNext;                                // season
    std::vector<Reward> m_lapsedRewards;
};

inline FlightPassManager& Pass() { return FlightPassManager::Instance(); }

}  // namespace game
