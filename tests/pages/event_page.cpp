#include "backend/titledata/datasets.h"
#include "flight/levels/flight_pages.h"
#include "flight/levels/level.h"
#include "pages/events/event_flight.h"
#include "pages/events/live_ops_event_content.h"
#include "stranger.h"
using namespace game;

// The page of an event, without a server: as content/backend/Events.json has it.
struct EventPage : Stranger {
    struct Row : EventSummaryData {
        std::vector<EventTaskData> Tasks;
        std::vector<ThresholdRewardData> ThresholdRewards;
        std::vector<RankingRewardData> RankingRewards;
        std::vector<EventSpendingData> Spendings;
        int MaxServicePoints = 0, Day = 0, Lasts = 0;
        FIELDS(BASE(EventSummaryData), Tasks, ThresholdRewards, RankingRewards, Spendings, MaxServicePoints, Day, Lasts)
    };
    struct Calendar { int from = 0, every = 0, BucketSize = 0; std::vector<Row> Events; FIELDS(from, every, BucketSize, Events) };

    std::shared_ptr<EventModel> Make(const std::string& code) {
        Calendar calendar;
        Resources::Read("backend/Events", calendar);
        Row& row = *std::ranges::find(calendar.Events, code, &Row::Code);
        row.Id = row.EventAssignmentId.emplace(7);
        row.EndTimestamp = Career().Now() + 68'820;
        EventDetailsData details{.Id = 7, .Tasks = row.Tasks, .ThresholdRewards = row.ThresholdRewards, .RankingRewards = row.RankingRewards,
                                 .AllowedPlanes = row.AllowedPlanes, .Position = 12, .MaxServicePoints = row.MaxServicePoints};
        details.EventPlayerData.EventAssignmentId = 7;
        for (auto& task : row.Tasks) details.EventPlayerData.TaskScores.push_back({task.Id, task.Id == 1 ? 83 : 0});
        details.EventPlayerData.PlaneServicePoints = {{row.AllowedPlanes[0].Code, 60, true}};
        auto event = std::make_shared<EventModel>();
        event->UpdateSummary(row);
        event->UpdateDetails(details, Career().Now());
        return event;
    }
    Ref<LiveOpsEventContent> Open(const std::string& code) {
        LiveOpsEventManager::Instance().CurrentEventModel = Make(code);
        auto page = ui()->GetOrLoadContentForCurrentPageFromTemplate<LiveOpsEventContent>();
        page->Init(LiveOpsEventManager::Instance().CurrentEventModel);
        page->Show();
        Frames(60);
        return page;
    }
};

TEST_F(EventPage, Looks) {
    ReachHome();
    Speak();
    Open("island_hopper");
    Picture("event");
    for (auto* task : {"5", "6"}) Tap(task), Frames(30), Picture("task");
    auto brief = [this](const char* task, const char* name) {
        Tap(task), Frames(30);
        Tap("Start"), Frames(60);
        Picture(name);
        Back();
    };
    brief("2", "briefing-easy");
    brief("6", "briefing-hard");
    Open("special_delivery");
    Picture("cargo");
    brief("2", "briefing-cargo");
}

TEST_F(EventPage, Debriefs) {
    ReachHome();
    Speak();
    Node& landed = Node::Make("Level");                // only its marks are wanted
    landed.SetActive(false);
    Level::ActiveLevel = &landed.Add<Level>();
    for (auto* code : {"island_hopper", "special_delivery"}) {
        auto event = Make(code);
        RW_Main::Activity = EventFlight::Compose("S340", event->Tasks[4 % event->Tasks.size()]);
        auto page = MissionEndContentFactory::CreateMissionEndContent(*RW_Main::Activity);
        dynamic_cast<IMissionEndContent&>(*page).InitAsCompleted();
        page->ShowImmediately();
        Frames(400);
        Picture(code);
        page->HideAndUnload();
        Frames(30);
    }
    Level::ActiveLevel = nullptr;
}
