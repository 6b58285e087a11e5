#pragma once
#include "backend/host/titles.h"
#include "model/events.h"

namespace game {

// A live event, as the calendar has it.
struct EventRow : EventSummaryData {
    int Day = 0, Lasts = 0;                           // of the list's days, from 0; days
    int MaxServicePoints = 0;
    std::vector<EventTaskData> Tasks;
    std::vector<ThresholdRewardData> ThresholdRewards;
    std::vector<RankingRewardData> RankingRewards;
    std::vector<EventSpendingData> Spendings;
    FIELDS(BASE(EventSummaryData), Day, Lasts, MaxServicePoints, Tasks, ThresholdRewards, RankingRewards, Spendings)
};

// content/backend/Events.json: a list of events that comes again and again, so that one always runs.
//
// An event's id tells its turn of the list and, by a number that follows from its code, its row: rows may move, come and go while players
// are in their events. What belongs to an event has its id and two more digits.
struct EventCalendar {
    int64_t from = 0;                                 // when the list begins for the first time
    int every = 1;                                    // and after how many days it does again
    int BucketSize = 0;                               // so many compete with each other
    std::vector<EventRow> Events;
    FIELDS(from, every, BucketSize, Events)

    static const EventCalendar& Of(const Titles& titles) { return titles.Table<EventCalendar>("Events"); }
    std::vector<EventRow> Running(int64_t now) const;
    std::optional<EventRow> Find(int64_t id) const;   // none: it never was
    bool HasEnded(int64_t id, int64_t now) const;

private:
    struct Period { int64_t start = 0, end = 0; };    // Unix seconds; the end is not in it
    Period PeriodOf(const EventRow& row, int64_t turn) const;
    EventRow At(const EventRow& row, int64_t turn) const;
    const EventRow* RowOf(int64_t id) const;
};

}  // namespace game
