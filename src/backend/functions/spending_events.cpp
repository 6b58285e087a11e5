#include "backend/host/function.h"
#include "backend/host/player_event.h"
#include "backend/requests/events.h"

#include <set>

// Live events in which all counts that the player spends.
namespace game {
namespace {

// Kept until somebody asks what it comes to.
struct Spent { RewardType type{}; int amount = 0; int64_t time = 0; FIELDS(type, amount, time) };

ENGINE_AT_START((HostHooks::spent.Add(nullptr, [](HostPlayer& player, CurrencyType currency, int amount) {
    const auto type = RewardType(int(currency));
    const auto events = EventCalendar::Of(player.titles).Running(player.now);
    const bool counts = std::ranges::any_of(events, [=](auto& event) { return FindIn(event.Spendings, &EventSpendingData::type, type); });
    if (counts) player.SpendingBuffer->push_back(Json(Spent{type, amount, player.now}));
}), true))

std::vector<SpendingThresholdDetails> Count(PlayerEvent event, const std::vector<Spent>& all) {
    std::vector<SpendingThresholdDetails> reached;
    if (!event.Find() && !event.MayEnter()) return reached;              // it is not for him: the others go on

    const EventRow& row = event.Event();
    for (auto& [type, amount, time] : all) {
        if (time < row.StartTimestamp || time >= row.EndTimestamp) continue;
        for (auto& way : row.Spendings) {
            if (way.type != type) continue;
            EventRecord& record = event.Enter();
            auto* score = FindIn(record.Spendings, &EventSpendingScoreData::spending, way.id);
            if (!score) score = &record.Spendings.emplace_back(EventSpendingScoreData{way.id, row.Id, 0});

            const auto before = event.Owed(record);
            score->currentScore = ToInt(double(score->currentScore) + double(amount) * way.value);
            for (auto* goal : event.Owed(record)) {
                if (std::ranges::find(before, goal) != before.end()) continue;
                const int index = int(goal - row.ThresholdRewards.data());
                reached.push_back({row.Id, *goal->Id, index, goal->Value});
            }
        }
    }
    return reached;
}

}  // namespace

// Also in events that have ended since: what was spent in time counts.
std::vector<SpendingThresholdDetails> CountSpendings(HostPlayer& player) {
    std::vector<Spent> all;
    for (auto& one : std::exchange(*player.SpendingBuffer, {})) all.push_back(one.As<Spent>());

    std::vector<SpendingThresholdDetails> reached;
    std::set<int64_t> counted;
    for (auto& spent : all) {
        for (auto& event : EventCalendar::Of(player.titles).Running(spent.time)) {
            if (event.Type != EventType::Spendings || !counted.insert(event.Id).second) continue;
            const auto goals = Count({player, event}, all);
            reached.insert(reached.end(), goals.begin(), goals.end());
        }
    }
    return reached;
}

SERVE("Events.ProcessSpendings")(HostPlayer& player, const EventSpendingsRequest& in) {
    LiveOpsEventProcessSpendingResponse answer{.ThresholdRewards = CountSpendings(player)};
    if (!in.ClaimRewards) return answer;

    std::vector<Reward> owed;
    for (auto& record : PlayerEvent::Records(player)) {
        auto event = EventCalendar::Of(player.titles).Find(record.Id);
        if (!event || event->Type != EventType::Spendings || event->Code != in.EventCode) continue;
        for (auto& reward : PlayerEvent(player, *event).Take(record, answer.ThresholdRewardIds)) Merge(owed, reward);
    }
    answer.RewardTotals = GiveEventRewards(player, owed);
    return answer;
};

}  // namespace game
