#include "backend/host/event_calendar.h"

namespace game {

static constexpr int64_t codes = 100'000;             // ids of one turn
static constexpr int64_t parts = 100;                 // ids of one event

static int64_t NumberOf(const EventRow& row) { return TextHash(row.Code.data(), row.Code.size()) % codes; }

EventCalendar::Period EventCalendar::PeriodOf(const EventRow& row, int64_t turn) const {
    const int64_t start = from + (turn * every + row.Day) * day;
    return {start, start + row.Lasts * day};
}

const EventRow* EventCalendar::RowOf(int64_t id) const {
    auto row = std::ranges::find(Events, id % codes, NumberOf);
    return id > 0 && row != Events.end() ? &*row : nullptr;
}

template<class Part> static void Number(std::vector<Part>& all, int64_t event) {
    int64_t next = event * parts;
    for (auto& part : all) part.Id = ++next;
}

EventRow EventCalendar::At(const EventRow& row, int64_t turn) const {
    EventRow event = row;
    const Period period = PeriodOf(row, turn);
    event.Id = turn * codes + NumberOf(row);
    event.StartTimestamp = period.start;
    event.EndTimestamp = period.end;
    event.BucketSize = BucketSize;

    Number(event.Tasks, event.Id);
    Number(event.ThresholdRewards, event.Id);
    Number(event.RankingRewards, event.Id);
    for (auto& spending : event.Spendings) spending.event = event.Id;
    return event;
}

std::optional<EventRow> EventCalendar::Find(int64_t id) const {
    auto* row = RowOf(id);
    return row ? std::optional(At(*row, id / codes)) : std::nullopt;
}

bool EventCalendar::HasEnded(int64_t id, int64_t now) const {
    auto* row = RowOf(id);
    return !row || now >= PeriodOf(*row, id / codes).end;
}

std::vector<EventRow> EventCalendar::Running(int64_t now) const {
    std::vector<EventRow> running;
    const int64_t turn = (now - from) / (std::max(1, every) * day);

    // One of the last turn may still run.
    for (int64_t at : {turn - 1, turn}) {
        if (at < 0) continue;
        for (auto& row : Events) {
            const Period period = PeriodOf(row, at);
            if (period.start <= now && now < period.end) running.push_back(At(row, at));
        }
    }
    return running;
}

}  // namespace game
