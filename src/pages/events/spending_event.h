#pragma once
#include "engine/ui_kit.h"
#include "features/events/live_ops_event_manager.h"
#include "pages/events/event_goals.h"
#include "pages/events/event_ranking.h"
#include "ui/ui_content.h"
#include "ui/widgets/tabs.h"
#include "ui/widgets/timers.h"

namespace game {

// A way to earn points: what to spend, what each of it brings, and what it has brought so far.
class LiveOpsEventSpendingTile : public Component, public ISetupable<EventSpendingModel> {
public:
    void Setup(const EventSpendingModel& way) override;
private:
    Ref<Label> m_description, m_gain, m_score;
    FIELDS(m_description, m_gain, m_score)
};

// The goals of a spending event, one at a time: what it brings, and how far the player is, or the key that collects it.
class LiveOpsEventSpendingRewards : public Component {
public:
    // looks at the highest goal that waits to be collected, else at the next one
    void Refresh(const std::shared_ptr<EventModel>& event);
protected:
    void OnCreate() override;
private:
    void Turn(int by);
    void ShowGoal();
    void CollectAll();
    void SetInteractable(bool interactable);
    void Collected(const std::vector<Reward>& rewards);
    std::shared_ptr<EventModel> m_event;
    int m_currentThresholdIndex = 0;

    Ref<LiveOpsEventThresholdLine> m_line;
    Ref<Node> m_ways, m_rewards;
    Ref<LiveOpsEventSpendingTile> m_way;               // these two are templates
    Ref<EventReward> m_reward;
    Ref<Button> m_next, m_previous, m_collectAllButton;
    Ref<Node> m_currentProgressHolder, m_collectedMark;
    Ref<Label> m_currentScore, m_nextThresholdScore, m_scoreToGetNextThreshold;
    FIELDS(m_line, m_ways, m_rewards, m_way, m_reward, m_next, m_previous, m_collectAllButton, m_currentProgressHolder, m_collectedMark,
        m_currentScore, m_nextThresholdScore, m_scoreToGetNextThreshold)
};

// An event in which all counts that the player spends.
class LiveOpsEventSpendingContent : public UIContent, public IEventPage {
public:
    void Init(std::shared_ptr<EventModel> event) override;
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;             // to the lobby

protected:
    void ContentWillAppear() override;

private:
    void LeaveWhenOver();
    std::shared_ptr<EventModel> m_event;
    int m_edition = 0;                                 // of its texts
    Ref<Caption> m_eventName;
    Ref<TimerView> m_timer;
    Ref<LiveOpsEventLeaderboardBase> m_leaderboard;
    Ref<LiveOpsEventSpendingRewards> m_rewards;
    Ref<TabManager> m_tabManager;
    Ref<TabItemButton> m_tabRanking;
    FIELDS(m_eventName, m_timer, m_leaderboard, m_rewards, m_tabManager, m_tabRanking)
};

// What was spent has reached a goal. A tap leads there.
class SpendingEventsNotificationView : public BaseNotificationView {
protected:
    void OnCreate() override;
    void UpdateViewData(const BaseNotificationModel& model) override;
private:
    void EnterEvent();
    std::shared_ptr<EventModel> m_currentEvent;
    Ref<Label> m_thresholdIndex, m_thresholdValue, m_eventName;
    Ref<Button> m_button;
    FIELDS(m_thresholdIndex, m_thresholdValue, m_eventName, m_button)
};

}  // namespace game
