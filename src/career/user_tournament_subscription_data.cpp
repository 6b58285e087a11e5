#include "career/user_tournament_subscription_data.h"

#include "app/notifications_manager.h"
#include "app/static_conf.h"
#include "backend/rules.h"
#include "ui/application_context.h"

namespace game {

void UserTournamentSubscriptionData::UpdateObject(TournamentSubscriptionRecord record) {
    static_cast<TournamentSubscriptionRecord&>(*this) = std::move(record);
    m_started = Version >= 0;
    SetState(State::WAITING_LEADERBOARD);
}

void UserTournamentSubscriptionData::RefreshState(
    const ChallengeInfoData& info, const ConfigData& config, int64_t now, const Period& period) {
    m_info = info;
    // Of another period, perhaps the last one. Who took no part in it has nothing to lose: he goes on with the new one.
    if (m_started && Version != period.version) {
        const bool prize = now < period.resetTS && period.version == Version + 1 && NumberOfTries > 0;
        return SetState(prize ? State::COLLECTABLE : State::EXPIRED);
    }
    const int untilReset = ToInt(period.resetTS - now), untilEnd = untilReset - config.TurnamentInactiveDelta;
    if (untilEnd <= 0) {
        waitResultsTimer.StartTimer(std::max(1, untilReset + StaticConf::Notifications::ChallengeCollectSecsOffset));
        return SetState(State::WAITING_RESULTS);
    }
    durationTimer.StartTimer(untilEnd);
    if (m_started) {
        ScheduleReminders(untilEnd, untilReset);
        return SetState(State::STARTED);
    }
    LeaderboardID = info.LeaderboardKey;
    Version = period.version;
    NumberOfTries = 0;
    ChallengeID = Rules::ChallengeOf(info, Rules::ChallengePeriod(config, info, now));
    SetState(State::STARTABLE);
}

void UserTournamentSubscriptionData::ScheduleReminders(int untilEnd, int untilReset) {
    using Conf = StaticConf::Notifications;
    auto context = ApplicationContext::current();
    auto notifications = context ? context->notificationsManager() : nullptr;
    if (!notifications || NumberOfTries <= 0) return;
    notifications->ScheduleLocalNotification(untilEnd + Conf::ChallengeExpirReminderSecsOffset,
        "push_challenge_expiration_reminder_title", "push_challenge_expiration_reminder_message", Conf::ChallengeReminderNotificationID);
    notifications->ScheduleLocalNotification(untilReset + Conf::ChallengeCollectSecsOffset,
        "push_challenge_collect_reminder_title", "push_challenge_collect_reminder_message", Conf::ChallengeCollectNotificationID);
}

void UserTournamentSubscriptionData::SetCollected() {
    static_cast<TournamentSubscriptionRecord&>(*this) = {.ChallengeID = ChallengeID, .LeaderboardID = {}};
    m_started = false;
    m_state = State::WAITING_LEADERBOARD;
}
void UserTournamentSubscriptionData::Dispose() {
    durationTimer.StopTimer(false);
    waitResultsTimer.StopTimer(false);
}
int UserTournamentSubscriptionData::GetCurrentTryCost() const {
    return m_info && CareerState::current ? Rules::PriceOfTry(*m_info, NumberOfTries, *CareerState::current) : 0;
}
int UserTournamentSubscriptionData::FreeTriesLeft() const {
    constexpr int unlimited = 99;
    int left = 0;
    while (left < unlimited && m_info && CareerState::current && !Rules::PriceOfTry(*m_info, NumberOfTries + left, *CareerState::current))
        ++left;
    return left;
}

}  // namespace game
