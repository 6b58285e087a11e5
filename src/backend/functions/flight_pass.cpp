/*
 * Works out the current season from the clock and keeps the player's experience, claimed levels
 * and late rewards for it. Whoever needs the season makes a PlayerSeason for that one call, and
 * its constructor closes an old season before anything else is done. Flights and Xp rewards go
 * into Add, the game reads with Told and collects with Claim. These all work on the same stored
 * record, so changes stay there after the object is gone.
 */
#include "backend/host/function.h"
#include "model/flight_pass.h"

// The flight pass: seasons follow each other, and experience brings the player up their levels.
namespace game {

// The data must have days above 0 and at least one season, as the season number is found by
// dividing by the length and its name by the remainder over the list.
struct SeasonTable {
    struct Season { std::string name, paint; FIELDS(name, paint) };
    int64_t from = 0;                                 // when the first one began
    int days = 28;                                    // of each
    std::vector<Season> seasons;                      // in turn
    std::string premiumProductId;                     // what the shop sells for the levels of premium accounts
    int paintInDiamonds = 0;                          // for who has that paint already
    std::vector<FlightPassLevelData> levels;
    FIELDS(from, days, seasons, premiumProductId, paintInDiamonds, levels)
};
// Season 0 stands for a player who has no season yet, as real ones count from 1.
struct SeasonRecord {
    int season = 0, xp = 0;
    int withPass = 0;                                 // the experience that he had when he last had the pass
    std::vector<int> claimed;                         // ids of levels
    std::vector<Reward> lapsed;                       // paid when the season had ended: the game has to hear of it
    FIELDS(season, xp, withPass, claimed, lapsed)
};

// The season of one player.
class PlayerSeason {
public:
    explicit PlayerSeason(HostPlayer& player) :
        m_player(player),
        m_table(player.titles.Table<SeasonTable>("FlightPass")),
        m_record(*player.Record<SeasonRecord>("FlightPass", DocumentBase::Own)) {
        // With 28 days a season is 2,419,200 seconds long; 5,000,000 seconds after the start, two
        // are over and this is season 3.
        const int length = m_table.days * 86400, season = int((player.now - m_table.from) / length) + 1;
        m_from = m_table.from + int64_t(season - 1) * length;
        if (m_record.season == season) {
            KeepWhatThePassOpens();
            return;
        }
        // What was reached is the player's, also when he comes for it only now.
        const auto late = m_record.season ? Claim() : CollectRewardResponse();
        // Experience and claimed levels start again from nothing. Late rewards not yet told are
        // carried over, also through several seasons.
        SeasonRecord next{.season = season, .lapsed = m_record.lapsed};
        for (auto& reward : late.rewardTotals) Merge(next.lapsed, reward);
        m_record = next;
    }

    void Add(int xp) {
        // Added as double, because two large ints could overflow. Negative experience counts as
        // none, so the sum does not go down.
        m_record.xp = ToInt(double(m_record.xp) + std::max(0, xp));
        KeepWhatThePassOpens();
    }
    FlightPassProgressData Progress() const { return {m_record.season, m_record.xp}; }

    FlightPassSeasonData Told() {
        FlightPassData told{.seasonId = m_record.season,
            .from = m_from,
            .to = m_from + m_table.days * 86400,
            .currentXp = m_record.xp,
            .levels = m_table.levels};
        for (auto& level : told.levels) {
            level.isCompleted = level.requiredXp <= m_record.xp;
            level.isClaimed = IsClaimed(level);
            level.isKept = level.requiredXp <= m_record.withPass;
            level.rewards = RewardsOf(level);
            // Each reward of each level adds one to premiumValue, whatever its amount, and also if
            // it is of a free level.
            for (auto& reward : level.rewards) Merge(told.totalRewards, reward), ++told.premiumValue;
        }
        told.isPremium = HasPass();
        told.isFullyClaimed = std::ranges::all_of(told.levels, &FlightPassLevelData::isClaimed);
        told.seasonName = Season().name;
        told.premiumProductId = m_table.premiumProductId;
        told.seasonNumber = m_record.season;
        FlightPassSeasonData answer{std::move(told), {}};
        // Told once: the exchange empties the stored list.
        if (!m_record.lapsed.empty()) answer.LapsedRewards = std::exchange(m_record.lapsed, {});
        return answer;
    }

    // All that was reached and is open to him.
    CollectRewardResponse Claim() {
        CollectRewardResponse claimed;
        for (auto& level : m_table.levels) {
            if (level.requiredXp > m_record.xp || IsClaimed(level) || !IsOpen(level)) continue;
            // The rewards are read before the level is marked as claimed, because RewardsOf gives
            // diamonds for an owned paint only while the level is unclaimed.
            for (auto& reward : RewardsOf(level)) Merge(claimed.rewardTotals, m_player.ForAnAirplane(reward));
            m_record.claimed.push_back(level.levelId);
            claimed.rewardedLevelIds.push_back(level.levelId);
        }
        for (auto& reward : claimed.rewardTotals) m_player.Give(reward);
        return claimed;
    }

private:
    bool HasPass() const { return m_player.PremiumAccount->End > m_player.now; }     // it comes with the premium account
    void KeepWhatThePassOpens() { if (HasPass()) m_record.withPass = m_record.xp; }
    // If the pass ended at 600 experience, a premium level at 500 stays open and one at 700 is
    // closed until he has the pass again.
    bool IsOpen(const FlightPassLevelData& level) const { return !level.isPremium || HasPass() || level.requiredXp <= m_record.withPass; }
    // The list repeats: with 4 entries, season 5 gives (5 - 1) % 4 = 0 and takes the first again.
    const SeasonTable::Season& Season() const { return m_table.seasons[size_t(m_record.season - 1) % m_table.seasons.size()]; }
    std::vector<Reward> RewardsOf(const FlightPassLevelData& level) {
        auto rewards = level.rewards;
        for (auto& reward : rewards) {
            if (reward.clientRewardType != RewardType::AirplaneSkin) continue;
            // Looked up before the paint is added to the id: the statistics know the airplane
            // alone, AvailableSkins the airplane with its paint.
            const auto* airplane = FindIn(*m_player.StatAircrafts, &StatisticRecord::StatisticID, reward.itemId);
            reward.itemId += '.' + Season().paint;
            const bool owned = airplane && std::ranges::find(airplane->AvailableSkins, reward.itemId) != airplane->AvailableSkins.end();
            // Once claimed, the level goes on showing the paint, though he owns it by then.
            if (owned && !IsClaimed(level)) reward = {RewardType::HC, float(m_table.paintInDiamonds)};
        }
        return rewards;
    }
    bool IsClaimed(const FlightPassLevelData& level) const {
        return std::ranges::find(m_record.claimed, level.levelId) != m_record.claimed.end();
    }

    HostPlayer& m_player;
    const SeasonTable& m_table;
    SeasonRecord& m_record;
    int64_t m_from;
};

SERVE("FlightPassGetData")(HostPlayer& player, const NoParameters&) { return PlayerSeason(player).Told(); };
SERVE("FlightPassClaimRewards")(HostPlayer& player, const NoParameters&) { return PlayerSeason(player).Claim(); };

GIVE(RewardType::Xp)(HostPlayer& player, const Reward& reward) { PlayerSeason(player).Add(RoundToInt(reward.value)); };
ENGINE_AT_START((HostHooks::flown.Add(nullptr, [](HostPlayer& player, const FlownFlight& flight) {
    const int usual = flight.Crashed ? 0 : player.titles.GetFlightPassXpForFlight(flight.Type, flight.Seconds);
    // A flight that brings its own experience, even 0, overrides the usual one; free flights do
    // so.
    PlayerSeason(player).Add(flight.Experience.value_or(usual));
}), true))
ENGINE_AT_START((HostHooks::answers.Add(
                     nullptr, [](HostPlayer& player, CommonPlayerData& state) { state.FlightPass = PlayerSeason(player).Progress(); }),
    true))

}  // namespace game
