#include "backend/host/function.h"
#include "backend/rules.h"
#include "model/quests.h"

#include <chrono>

// Quests: some of a pool for each day, week and month, counted from what the player does.
namespace game {

struct QuestPool { int count = 0; std::vector<MissionData> pool; FIELDS(count, pool) };
struct QuestTable {
    QuestPool dailyMissions, weeklyMissions, monthlyMissions;
    const QuestPool& Of(MissionDurationType set) const { return (&dailyMissions)[int(set)]; }
    FIELDS(dailyMissions, weeklyMissions, monthlyMissions)
};

struct DrawnQuest { int missionId = 0, value = 0; bool rewarded = false; FIELDS(missionId, value, rewarded) };
struct DrawnSet { int period = 0; std::vector<DrawnQuest> quests; FIELDS(period, quests) };

// Days, weeks and months since 1970, with their ends. Each begins at midnight of UTC, weeks on Monday.
struct QuestPeriod { int number; int64_t start, end; };
static QuestPeriod PeriodOf(MissionDurationType set, int64_t now) {
    using namespace std::chrono;
    const int64_t today = now / day;
    if (set == MissionDurationType::Daily) return {int(today), today * day, (today + 1) * day};
    if (set == MissionDurationType::Weekly) {
        const int64_t monday = today - (today + 3) % 7;   // 1970 began on a Thursday
        return {int((monday + 3) / 7), monday * day, (monday + 7) * day};
    }
    const year_month_day date{sys_days(days(today))};
    const auto month = date.year() / date.month(), next = month + months(1);
    auto begins = [](year_month which) { return sys_days(which / 1).time_since_epoch().count() * day; };
    return {(int(date.year()) - 1970) * 12 + int(unsigned(date.month())), begins(month), begins(next)};
}

// The quests of one player.
class PlayerQuests {
public:
    explicit PlayerQuests(HostPlayer& player)
        : m_player(player),
          m_table(player.titles.Table<QuestTable>("Missions")),
          m_sets(*player.Record<std::vector<DrawnSet>>("Quests", DocumentBase::Own)) {
        m_sets.resize(3);
        for (auto set : {MissionDurationType::Daily, MissionDurationType::Weekly, MissionDurationType::Monthly}) {
            const int period = PeriodOf(set, player.now).number;
            if (Of(set).period == period) continue;
            // What he has reached is his, also when he comes for it only now.
            DrawnSet ended = Of(set);
            for (auto& quest : ended.quests) Pay(set, quest);
            Of(set) = {period, Draw(set, period)};
        }
    }

    void Count(MissionType what, int amount = 1) {
        if (!m_player.titles.HasFeature("Missions")) return;             // nobody could see them
        ForEach([&](auto, DrawnQuest& quest, const MissionData& kind) {
            if (Parse<MissionType>(kind.type) == what) quest.value = std::min(kind.targetValue, quest.value + std::max(0, amount));
        });
    }
    std::vector<int> Claim(const std::vector<int>& ids) {                // those that it has paid
        std::vector<int> paid;
        ForEach([&](MissionDurationType set, DrawnQuest& quest, const MissionData&) {
            const int id = IdOf(set, quest);
            if (std::ranges::find(ids, id) != ids.end() && Pay(set, quest)) paid.push_back(id);
        });
        return paid;
    }

    MissionSetData Told(MissionDurationType set) {
        const QuestPeriod period = PeriodOf(set, m_player.now);
        MissionSetData told{.startTsSec = period.start, .endTsSec = period.end};
        for (auto& quest : Of(set).quests) if (auto* kind = KindOf(set, quest)) told.missions.push_back(Told(set, quest, *kind));
        return told;
    }
    std::vector<MissionProgressData> Progress() {
        std::vector<MissionProgressData> all;
        ForEach([&](MissionDurationType set, DrawnQuest& quest, const MissionData& kind) { all.push_back(Told(set, quest, kind)); });
        return all;
    }

private:
    DrawnSet& Of(MissionDurationType set) { return m_sets[size_t(set)]; }
    const MissionData* KindOf(MissionDurationType set, const DrawnQuest& quest) const {   // null: the pool has changed since
        return FindIn(m_table.Of(set).pool, &MissionData::missionId, quest.missionId);
    }
    int IdOf(MissionDurationType set, const DrawnQuest& quest) { return (Of(set).period * 3 + int(set)) * 1000 + quest.missionId % 1000; }
    template<class F> void ForEach(F visit) {
        for (int set = 0; set < 3; ++set)
            for (auto& quest : m_sets[size_t(set)].quests)
                if (auto* kind = KindOf(MissionDurationType(set), quest)) visit(MissionDurationType(set), quest, *kind);
    }

    // Each of another kind, and none that he can't do any more.
    std::vector<DrawnQuest> Draw(MissionDurationType set, int period) {
        const auto& [count, pool] = m_table.Of(set);
        const std::string seed = m_player.id + Name(set) + std::to_string(period);
        Random random(TextHash(seed.data(), seed.size()));
        std::vector<const MissionData*> left;
        for (auto& kind : pool) if (kind.type != "BUY_LICENSE" || LicensesLeft() >= kind.targetValue) left.push_back(&kind);
        std::vector<DrawnQuest> drawn;
        while (int(drawn.size()) < count && !left.empty()) {
            const MissionData& next = *left[size_t(random.Range(0, int(left.size())))];
            drawn.push_back({.missionId = next.missionId});
            std::erase_if(left, [&](auto* kind) { return kind->type == next.type; });
        }
        return drawn;
    }
    int LicensesLeft() const {
        return int(std::ranges::count_if(
            m_player.titles.licenseData, [&](auto& license) { return !license->IsZero() && !m_player.FindLicense(license->LicenseID); }));
    }

    // As it is told, so it is paid: with what the player has learnt.
    std::vector<Reward> RewardsOf(const MissionData& kind) const {
        auto rewards = kind.rewards;
        for (auto& reward : rewards)
            if (reward.clientRewardType == RewardType::Xp)
                reward.value = std::round(reward.value * m_player.GetBonusForSkill(SkillType::MissionXPBonus, BonusType::Scaled));
        return rewards;
    }
    MissionData Told(MissionDurationType set, const DrawnQuest& quest, const MissionData& kind) {
        MissionData told = kind;
        told.playerMissionId = IdOf(set, quest);
        told.currentValue = quest.value;
        told.completed = quest.value >= kind.targetValue;
        told.rewarded = quest.rewarded;
        told.rewards = RewardsOf(kind);
        return told;
    }
    bool Pay(MissionDurationType set, DrawnQuest& quest) {
        auto* kind = KindOf(set, quest);
        if (!kind || quest.rewarded || quest.value < kind->targetValue) return false;
        quest.rewarded = true;
        const float factor = m_player.PremiumAccount->End > m_player.now ? m_player.titles.premiumAccountData->MissionMultiplier : 1;
        for (Reward reward : RewardsOf(*kind)) {
            reward.value = float(QuestPays(reward, factor));
            m_player.Give(reward);
            if (reward.clientRewardType == RewardType::SC)
                HostHooks::earned(m_player, HostHooks::Earned::Mission, RoundToInt(reward.value));
        }
        return true;
    }

    HostPlayer& m_player;
    const QuestTable& m_table;
    std::vector<DrawnSet>& m_sets;
};

SERVE("MissionsGetInitializedAssignments")(HostPlayer& player, const NoParameters&) {
    PlayerQuests quests(player);
    return MissionAssignmentSetsData{
        quests.Told(MissionDurationType::Daily), quests.Told(MissionDurationType::Weekly), quests.Told(MissionDurationType::Monthly)};
};
SERVE("MissionsGetProgress")(HostPlayer& player, const NoParameters&) { return PlayerQuests(player).Progress(); };
SERVE("MissionsClaimRewards")(HostPlayer& player, const MissionsClaimRequest& in) {
    return MissionsClaimRewardsData{PlayerQuests(player).Claim(ParseJson<std::vector<int>>(in.PlayerMissionIds))};
};

ENGINE_AT_START((HostHooks::answers.Add(nullptr,
                     [](HostPlayer& player, CommonPlayerData& state) {
                         for (auto& quest : PlayerQuests(player).Progress())
                             if (quest.completed) state.Missions->CompletedMissionsIds.push_back(quest.playerMissionId);
                     }),
    true))

// ---- What counts ------------------------------------------------------------------------------------------------------------------------
ENGINE_AT_START((HostHooks::flown.Add(nullptr, [](HostPlayer& player, const FlownFlight& flight) {
    using enum RW_FlightActivityType;
    PlayerQuests quests(player);
    quests.Count(MissionType::AIR_TIME, flight.Seconds);
    if (flight.Crashed) return;
    const bool whole = flight.Type == FLIGHT_COMPLETE;
    if (whole || flight.Type == LANDING || flight.Type == LANDING_COMPLETE) quests.Count(MissionType::LANDING);
    if (whole || flight.Type == TAKEOFF || flight.Type == TAKEOFF_COMPLETE) quests.Count(MissionType::TAKING_OFF);
    if (whole || flight.Type == TAKEOFF_COMPLETE || flight.Type == LANDING_COMPLETE) quests.Count(MissionType::TAXIING);
    if (flight.Perfect) quests.Count(MissionType::PERFECT_ACTIONS);
}), true))
ENGINE_AT_START((HostHooks::contractCollected.Add(nullptr, [](HostPlayer& player, const ContractRecord& contract) {
    PlayerQuests quests(player);
    quests.Count(MissionType::COMPLETED_CONTRACTS);
    // A premium account brings its bonus without a film: where he collects none is offered then.
    if (contract.IsADView || player.ContractFactor() > 1) quests.Count(MissionType::BOOST_CONTRACT);
}), true))
ENGINE_AT_START((HostHooks::licenseBegun.Add(
                     nullptr, [](HostPlayer& player, const LicenseRecord&) { PlayerQuests(player).Count(MissionType::BUY_LICENSE); }),
    true))

}  // namespace game
