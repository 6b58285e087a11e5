#pragma once
#include "app/texts/text_localized.h"
#include "engine/ui_kit.h"
#include "features/events/event_model.h"
#include "foundation/i_setupable.h"
#include "pages/events/unfolding_panel.h"
#include "ui/view_config.h"
#include "ui/widgets/scroll_rect_focus.h"

namespace game {

// How far the player is towards the goals of an event: his points or, where they count tasks, how many of them he has flown.
int64_t ScoreForGoals(const EventModel& event);

// Something to win in an event, on a card: a touch tells what it is.
class EventReward : public Component, public ISetupable<Reward> {
public:
    void Setup(const Reward& reward) override;
};

// How a badge shows that its goal is reached, the next one, or neither: content/Styles/EventGoals.json
struct GoalLook {
    std::string badge, text;                           // of its box; a colour
    FIELDS(badge, text)
};
ENUM(GoalState, Unfinished, CurrentUnfinished, Finished)
class ThresholdVisualConfig : public ViewConfigBase<GoalLook, GoalState> {};

// The badge of a goal: its number and its points, and by its colour whether it is reached.
class LiveOpsEventThresholdIndexView : public Component {
public:
    using State = GoalState;
    void Init(int index, const ThresholdRewardData& goal, State state);  // the index from 0
    void SetSelected(bool selected);                   // somewhat larger
private:
    Ref<Box> m_badge;
    Ref<Label> m_index, m_thresholdPoints;             // the second may be missing
    FIELDS(m_badge, m_index, m_thresholdPoints)
};

// A goal on the line, with the way from it to the next one. The first of a line has no goal: there it begins.
struct EventGoal {
    int index = -1;
    const ThresholdRewardData* goal = nullptr;
    int64_t points = 0, next = -1;                     // -1: it is the last one
    int64_t score = 0;
    bool isCurrent = false, showPlane = false;
};
class LiveOpsEventThresholdPointView : public Component, public ISetupable<EventGoal> {
public:
    void Setup(const EventGoal& goal) override;
    const Ref<LiveOpsEventThresholdIndexView>& IndexView() const { return m_indexView; }
    const Ref<RectTransform>& PlaneCenter() const { return m_planeHolder; }
private:
    void PlacePlane(float part, bool hasBadge);        // of the way to the next goal
    Ref<LiveOpsEventThresholdIndexView> m_indexView;
    Ref<Label> m_currentPoints;
    Ref<RectTransform> m_planeHolder;
    Ref<ProgressBar> m_progressLine;
    FIELDS(m_indexView, m_currentPoints, m_planeHolder, m_progressLine)
};

// All goals of an event side by side, with an airplane where the player is between them.
class LiveOpsEventThresholdLine : public Component {
public:
    void Refresh(const std::vector<ThresholdRewardData>& goals, int64_t score, bool showPlane);
    void CenterContentToIndex(int index);              // brings that goal into the middle, and makes it larger
    void CenterToCurrentPlane();
    // The next one to reach, or the last one when all are; 0 where there are none.
    static int FindCorrectIndexToCenter(const std::vector<ThresholdRewardData>& goals, int64_t score);
private:
    Ref<LiveOpsEventThresholdPointView> Point(int index) const;          // -1: where the line begins
    void Select(int index);
    Ref<Node> m_container;
    Ref<LiveOpsEventThresholdPointView> m_template;
    Ref<ScrollRectFocus> m_focus;
    int m_currentThresholdIndex = 0;
    FIELDS(m_container, m_template, m_focus)
};

// What one goal brings, and arrows to those beside it.
class LiveOpsEventThresholdRewardPreviewer : public Component {
public:
    Event<int> OnTurn;                                 // an arrow was pressed: 1 to the next one, -1 back
    void Refresh(int index, const ThresholdRewardData& goal, LiveOpsEventThresholdIndexView::State state);
protected:
    void OnCreate() override;
private:
    Ref<EventReward> m_mainReward, m_smallRewardTemplate;
    Ref<Node> m_container, m_otherRewardsHolder;
    Ref<LiveOpsEventThresholdIndexView> m_indexView;
    Ref<Label> m_state;                                // whether it is the next one, or done
    Ref<Button> m_next, m_previous;
    FIELDS(m_mainReward, m_container, m_otherRewardsHolder, m_smallRewardTemplate, m_indexView, m_state, m_next, m_previous)
};

// The goals on the event's page. Unfolded, it shows what each of them brings.
class LiveOpsEventThreshold : public UnfoldingPanel {
public:
    void Refresh(const std::vector<ThresholdRewardData>& goals, int64_t score);
protected:
    void OnCreate() override;
    void ShowPreview() override;
    void ShowAll() override;
private:
    void Turn(int by);
    void ShowGoal();
    Ref<LiveOpsEventThresholdLine> m_line;
    Ref<LiveOpsEventThresholdRewardPreviewer> m_rewardsPreviewer;
    FIELDS(m_line, m_rewardsPreviewer)
    std::vector<ThresholdRewardData> m_goals;
    int64_t m_score = 0;
    int m_currentThresholdIndex = 0;
};

// A flight has reached a goal, or several: what they bring, before the page goes on. The server has paid it already.
class LiveOpsEventThresholdRewardClaimer : public Component {
public:
    void Refresh(const std::shared_ptr<EventModel>& event);              // shows itself
    void Claim();
protected:
    void OnCreate() override;
private:
    Ref<EventReward> m_mainReward, m_smallRewardTemplate;
    Ref<Node> m_container;
    Ref<TextLocalized> m_title;
    Ref<LiveOpsEventThresholdIndexView> m_thresholdIndex;
    Ref<LiveOpsEventThresholdLine> m_line;
    Ref<Button> m_claimButton;
    FIELDS(m_mainReward, m_container, m_smallRewardTemplate, m_title, m_thresholdIndex, m_line, m_claimButton)
    std::shared_ptr<EventModel> m_event;
};

}  // namespace game
