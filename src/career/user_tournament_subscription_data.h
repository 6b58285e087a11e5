#pragma once
#include "backend/titledata/challenge_data.h"
#include "backend/titledata/config_data.h"
#include "foundation/jobs/timer.h"
#include "model/player_records.h"

namespace game {

// The player's part in the challenge of his rank: several tries until it ends, a wait for the results, and a prize in the next period.
class UserTournamentSubscriptionData : public Object, public TournamentSubscriptionRecord {
public:
    INNER_ENUM(State, STARTABLE, STARTED, WAITING_RESULTS, COLLECTABLE, WAITING_LEADERBOARD, EXPIRED)
    static inline Event<> ChallengeStateUpdated;
    // A period as its leaderboard tells it: its number, and until when, in seconds since 1970.
    struct Period { int version = 0; int64_t resetTS = 0; };

    explicit UserTournamentSubscriptionData(TournamentSubscriptionRecord record = {}) { UpdateObject(std::move(record)); }
    void UpdateObject(TournamentSubscriptionRecord record);              // from the server: waits for its leaderboard then
    void RefreshState(const ChallengeInfoData& info, const ConfigData& config, int64_t now, const Period& period);
    void SetAsWaitingLeaderboard() { SetState(State::WAITING_LEADERBOARD); }
    void SetCollected();                              // nobody hears of it: the next period is asked for at once
    void Dispose();

    State state() const { return m_state; }
    bool started() const { return m_started; }        // he has taken part in the stored period
    bool isValid() const { return !LeaderboardID.empty() && ChallengeID > 0; }
    bool isSubscribed() const { return isValid() && m_state != State::STARTABLE; }
    const std::optional<ChallengeInfoData>& info() const { return m_info; }
    int GetCurrentTryCost() const;                    // hard currency
    int FreeTriesLeft() const;
    Timer durationTimer{Timer::TimingPolicy::ALL}, waitResultsTimer;

private:
    void SetState(State state) { if (std::exchange(m_state, state) != state) ChallengeStateUpdated(); }
    void ScheduleReminders(int untilEnd, int untilReset);
    std::optional<ChallengeInfoData> m_info;          // of the challenge that it is about now
    State m_state = State::STARTABLE;
    bool m_started = false;
};

}  // namespace game
