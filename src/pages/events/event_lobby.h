#pragma once
#include "engine/ui_kit.h"
#include "features/events/event_model.h"
#include "foundation/i_setupable.h"
#include "pages/events/event_conditions.h"
#include "pages/events/event_goals.h"
#include "ui/ui_content.h"
#include "ui/widgets/status_view.h"
#include "ui/widgets/timers.h"

namespace game {

ENUM(LiveOpsEventTileState, EndsSoon, JustEnded, Available)
class LiveOpsEventTileStatusView : public StatusViewBase<LiveOpsEventTileState> {};

// An event of the lobby: what there is to win, how the player stands in it, and the way in.
class LiveOpsEventTile : public Component, public ISetupable<std::shared_ptr<EventModel>> {
public:
    static constexpr int ENDS_SOON_TIME = 1800;        // seconds
    using State = LiveOpsEventTileState;
    static State StateOf(const EventModel& event, int64_t now);
    static std::string Picture(const EventModel& event);                 // a file: each kind has its own

    void Setup(const std::shared_ptr<EventModel>& event) override;
    bool RefreshViewStatus();                          // each second. True: it has just ended
private:
    std::shared_ptr<EventModel> m_event;
    std::optional<State> m_currentStatus;
    Ref<Image> m_picture;
    Ref<TimerView> m_timer;
    Ref<Label> m_timeLeft;
    Ref<LiveOpsEventTileStatusView> m_statusView;
    Ref<Label> m_eventName, m_about, m_currentPlace, m_currentThreshold;
    Ref<ProgressBar> m_progress;
    Ref<Node> m_rewards, m_standing, m_notStarted;     // his place, or that he has none yet
    Ref<EventReward> m_mainReward, m_smallRewardTemplate;
    Ref<LiveOpsEventTileConditionViewer> m_conditionViewer;
    FIELDS(m_picture, m_timer, m_timeLeft, m_statusView, m_eventName, m_about, m_currentPlace, m_currentThreshold, m_progress,
        m_rewards, m_standing, m_notStarted, m_mainReward, m_smallRewardTemplate, m_conditionViewer)
};

// All events of today, the most important first. What ended ones have left for the player is collected here, too.
class LiveOpsEventLobby : public UIContent {
public:
    using Events = std::vector<std::shared_ptr<EventModel>>;
    static Events Running();
    static std::shared_ptr<EventModel> Next();         // the one to go on with: its key is yellow. Null: none runs
    static Events New();                               // of those, since the player was here last
    static int RewardsThatWait();                      // to be collected in them

    void ContentDidLoad() override;
    bool ContentBackNavigation() override;             // to the page that ShowLobby was told

protected:
    void ContentWillAppear() override;

private:
    void Refresh();
    void EachSecond();
    void AskAnew();
    Ref<Node> m_container, m_noEventsInformation;
    Ref<LiveOpsEventTile> m_eventTileTemplate;
    FIELDS(m_container, m_noEventsInformation, m_eventTileTemplate)
};

}  // namespace game
