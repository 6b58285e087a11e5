/*
 * Shows how far a player has come towards the goals of an event, and what reaching them brings.
 * ScoreForGoals gives the one number that goals are measured by; the line turns it and the goals
 * into a row of points, each drawing its badge and the way to the next. The unfolding panel keeps
 * its own copy of goals and score, and moves the line and the previewer together as one turns. The
 * claimer uses the same line after a flight, and hands over to lootboxes and the event manager
 * once its rewards are taken.
 */
#include "pages/events/event_goals.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "features/economy/flying_money.h"
#include "features/economy/reward_views.h"
#include "features/events/live_ops_event_manager.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "layouts/fill.h"

namespace game {

DATA_ASSET(ThresholdVisualConfig)
COMPONENT(EventReward)
COMPONENT(LiveOpsEventThresholdIndexView)
COMPONENT(LiveOpsEventThresholdPointView)
COMPONENT(LiveOpsEventThresholdLine)
COMPONENT(LiveOpsEventThresholdRewardPreviewer)
COMPONENT(LiveOpsEventThreshold, UnfoldingPanel)
COMPONENT(LiveOpsEventThresholdRewardClaimer)

int64_t ScoreForGoals(const EventModel& event) {
    // A single goal that counts tasks makes the whole event count them: scores of 120, 0 and 40
    // then give 2. Otherwise the overall score is used, and a missing one is 0.
    const bool countsTasks = std::ranges::any_of(
        event.ThresholdRewards, [](auto& goal) { return goal.AchieveType == ThresholdAchieveType::Tasks; });
    return countsTasks ? std::ranges::count_if(event.Tasks, [](auto& task) { return task->CurrentScore > 0; })
                       : event.OverallCurrentScore.value_or(0);
}

void EventReward::Setup(const Reward& reward) {
    node->Get<RewardItemView>()->Initialize(reward);
    // Setting up the same card again finds its button instead of adding a second one.
    node->GetOrAdd<RewardInfoButton>().SetView(reward);
}

// ---- The line ---------------------------------------------------------------------------------------------------------------------------

void LiveOpsEventThresholdIndexView::Init(int index, const ThresholdRewardData& goal, State state) {
    const GoalLook look = Resources::Load<ThresholdVisualConfig>("Styles/EventGoals")->GetViewData(state);
    const char* text = goal.AchieveType == ThresholdAchieveType::Tasks ? "cargo_events_task_thresholds" : "liveops_main_points";
    m_badge->SetLook(look.badge);
    m_index->SetText(std::to_string(index + 1));
    // Badge and number are set by now, so a layout without the points label still gets both.
    if (!m_thresholdPoints) return;
    m_thresholdPoints->SetText(Format(Master::AppCulture, Localization::Get(text), goal.Value));
    m_thresholdPoints->SetColor(Color(look.text));
}
void LiveOpsEventThresholdIndexView::SetSelected(bool selected) {
    m_badge->node->SetLocalScale(selected ? Vec3(1.15f, 1.15f, 1) : Vec3(1));
}

void LiveOpsEventThresholdPointView::Setup(const EventGoal& goal) {
    using enum LiveOpsEventThresholdIndexView::State;
    m_indexView->node->SetActive(goal.goal);
    // Setting up a point drops its selection, so a line must be refreshed before one of its goals
    // is selected, not after.
    m_indexView->SetSelected(false);
    // Finished is asked first: once the last goal is reached it still counts as the current one,
    // and would otherwise look unfinished.
    if (goal.goal)
        m_indexView->Init(goal.index, *goal.goal, goal.score >= goal.points ? Finished : goal.isCurrent ? CurrentUnfinished : Unfinished);

    const bool isLast = goal.next < 0;                 // its badge alone
    node->Get<LayoutElement>()->Set(0, isLast ? LayoutSizes{-1, 130, 0} : LayoutSizes{-1, 226, 1});
    const float way = float(goal.next - goal.points);
    m_progressLine->node->SetActive(!isLast);
    // With 100 points here, 300 at the next goal and a score of 150, the part is 50 / 200 = 0.25;
    // scores outside the way are held at 0 or 1. The last goal (next is -1) and two goals of equal
    // value leave no way to divide by, and take 1.
    const float part = way > 0 ? std::clamp(float(goal.score - goal.points) / way, 0.f, 1.f) : 1;
    m_progressLine->SetValue(part);
    PlacePlane(part, goal.goal);
    // The range excludes its upper end, so a score exactly on a goal puts the airplane behind that
    // goal and not also before it. The last goal has next -1 and never shows one.
    m_planeHolder->node->SetActive(goal.showPlane && goal.score >= goal.points && goal.score < goal.next);
    m_currentPoints->SetText(Format(Master::AppCulture, "{0:N0}", goal.score));
}

// The bar's end is always below it, but it covers neither badge.
void LiveOpsEventThresholdPointView::PlacePlane(float part, bool hasBadge) {
    // The anchor moves along the bar while the offset slides from right to left. With a badge 100
    // wide and an airplane 40 wide, the offset is 120 at the start, 50 halfway and -20 at the end,
    // so a centred airplane stays inside the free stretch. Without a badge it starts at 50.
    const float badge = m_indexView->node->Rectangle()->Size().x, half = m_planeHolder->Size().x / 2;
    m_planeHolder->SetAnchors({part, 0.5f}, {part, 0.5f});
    m_planeHolder->SetAnchoredPosition({Lerp(hasBadge ? badge + half : badge / 2, -half, part), m_planeHolder->AnchoredPosition().y});
}

// Expects goals in ascending order. For 100, 300 and 600, a score of 100 gives index 1, as a goal
// just reached is no longer the next; 700 gives 2. The 0 for an empty list is no valid index, so
// callers check for that themselves.
int LiveOpsEventThresholdLine::FindCorrectIndexToCenter(const std::vector<ThresholdRewardData>& goals, int64_t score) {
    auto next = std::ranges::find_if(goals, [&](auto& goal) { return goal.Value > score; });
    return next != goals.end() ? int(next - goals.begin()) : std::max(int(goals.size()) - 1, 0);
}
void LiveOpsEventThresholdLine::Refresh(const std::vector<ThresholdRewardData>& goals, int64_t score, bool showPlane) {
    m_currentThresholdIndex = FindCorrectIndexToCenter(goals, score);
    std::vector<EventGoal> points;
    // An extra point from 0 to the first goal comes before the goals, which is why goal i is the
    // child i + 1. Without goals the line stays empty.
    if (!goals.empty()) points.push_back({.next = goals[0].Value, .score = score, .showPlane = showPlane});
    for (int i = 0; i < int(goals.size()); ++i) {
        const bool isLast = size_t(i) + 1 == goals.size();
        // The points hold addresses of the caller's goals, which must stay in place until Fill is
        // done.
        points.push_back({i, &goals[size_t(i)], goals[size_t(i)].Value, isLast ? -1 : goals[size_t(i) + 1].Value, score,
            i == m_currentThresholdIndex, showPlane});
    }
    Fill<EventGoal>(*m_container, *m_template, points);
}

Ref<LiveOpsEventThresholdPointView> LiveOpsEventThresholdLine::Point(int index) const {
    auto& points = m_container->Children();
    // An index past the end gives an empty reference, and the loop in Select stops on that.
    return size_t(index + 1) < points.size() ? points[size_t(index + 1)]->Get<LiveOpsEventThresholdPointView>()
                                             : Ref<LiveOpsEventThresholdPointView>();
}
void LiveOpsEventThresholdLine::Select(int index) {
    // Counting starts at 0, so -1 matches no goal and clears the selection.
    for (int i = 0; auto point = Point(i); ++i) point->IndexView()->SetSelected(i == index);
}
void LiveOpsEventThresholdLine::CenterContentToIndex(int index) {
    Select(index);
    if (auto point = Point(index)) m_focus->CenterOnItem(*point->IndexView()->node->Rectangle());
}
void LiveOpsEventThresholdLine::CenterToCurrentPlane() {
    Select(-1);
    // The airplane is drawn by the point before the next goal: on the way to goal 0 that is -1,
    // the start. When the last goal is reached too, the airplane is hidden, but its place at the
    // end of the last way still serves to scroll to.
    if (auto point = Point(m_currentThresholdIndex - 1)) m_focus->CenterOnItem(*point->PlaneCenter());
}

// ---- What a goal brings -----------------------------------------------------------------------------------------------------------------

void LiveOpsEventThresholdRewardPreviewer::OnCreate() {
    m_next->clicked.Add(this, [this] { OnTurn(1); });
    m_previous->clicked.Add(this, [this] { OnTurn(-1); });
}
void LiveOpsEventThresholdRewardPreviewer::Refresh(
    int index, const ThresholdRewardData& goal, LiveOpsEventThresholdIndexView::State state) {
    using enum LiveOpsEventThresholdIndexView::State;
    m_indexView->Init(index, goal, state);
    m_state->SetText(state == Finished            ? Localization::Get("liveops_rewards_completed")
                     : state == CurrentUnfinished ? Localization::Get("liveops_main_next_threshold")
                                                  : "");
    m_state->SetColor(Look::NamedColor(state == Finished ? "green" : "cyan"));
    m_mainReward->node->SetActive(!goal.Rewards.empty());
    if (!goal.Rewards.empty()) m_mainReward->Setup(goal.Rewards[0]);
    // The bool adds 1 only if there is a first reward to leave out; stepping past the start of an
    // empty list would be undefined.
    const std::vector<Reward> others(goal.Rewards.begin() + !goal.Rewards.empty(), goal.Rewards.end());
    m_otherRewardsHolder->SetActive(!others.empty());
    Fill<Reward>(*m_container, *m_smallRewardTemplate, others);
}

void LiveOpsEventThreshold::OnCreate() {
    UnfoldingPanel::OnCreate();
    m_rewardsPreviewer->OnTurn.Add(this, &LiveOpsEventThreshold::Turn);
}
void LiveOpsEventThreshold::Refresh(const std::vector<ThresholdRewardData>& goals, int64_t score) {
    // Kept as a copy, since turning and unfolding happen later, without the event at hand. The
    // line is filled before Show, because both views scroll in it.
    m_goals = goals;
    m_score = score;
    m_line->Refresh(m_goals, score, true);
    Show();
}
void LiveOpsEventThreshold::ShowPreview() { m_line->CenterToCurrentPlane(); }
void LiveOpsEventThreshold::ShowAll() {
    // Unfolding starts at the next goal to reach, wherever one had turned to before.
    m_currentThresholdIndex = LiveOpsEventThresholdLine::FindCorrectIndexToCenter(m_goals, m_score);
    ShowGoal();
}
void LiveOpsEventThreshold::Turn(int by) {
    const int count = int(m_goals.size());
    // Turning wraps around: with 5 goals, -1 from 0 gives (0 - 1 + 5) % 5 = 4. Without adding the
    // count, the remainder would be negative; without goals, it would divide by zero.
    if (count) m_currentThresholdIndex = (m_currentThresholdIndex + by + count) % count;
    ShowGoal();
}
void LiveOpsEventThreshold::ShowGoal() {
    if (m_goals.empty()) return;
    auto& goal = m_goals[size_t(m_currentThresholdIndex)];
    m_line->CenterContentToIndex(m_currentThresholdIndex);

    using enum LiveOpsEventThresholdIndexView::State;
    const bool isNext = m_currentThresholdIndex == LiveOpsEventThresholdLine::FindCorrectIndexToCenter(m_goals, m_score);
    m_rewardsPreviewer->Refresh(m_currentThresholdIndex, goal, m_score >= goal.Value ? Finished : isNext ? CurrentUnfinished : Unfinished);
}

// ---- What a flight has won --------------------------------------------------------------------------------------------------------------

void LiveOpsEventThresholdRewardClaimer::OnCreate() { m_claimButton->clicked.Add(this, &LiveOpsEventThresholdRewardClaimer::Claim); }

void LiveOpsEventThresholdRewardClaimer::Refresh(const std::shared_ptr<EventModel>& event) {
    m_event = event;
    // No reward data means nothing to claim, so the panel hides.
    if (!event->ClaimableRewardData) return node->SetActive(false);
    node->SetActive(true);
    auto& [ids, rewards] = *event->ClaimableRewardData;
    auto& goals = event->ThresholdRewards;
    m_line->Refresh(goals, ScoreForGoals(*event), true);

    // The last goal that was reached. One that this event doesn't know has no badge; what it brought counts as well.
    auto goal = ids.empty() ? goals.end() : std::ranges::find(goals, std::optional(ids.back()), &ThresholdRewardData::Id);
    m_thresholdIndex->node->SetActive(goal != goals.end());
    if (goal != goals.end()) {
        const int index = int(goal - goals.begin());
        m_thresholdIndex->Init(index, *goal, LiveOpsEventThresholdIndexView::State::Finished);
        // Comes after the line's Refresh, which clears the selection.
        m_line->CenterContentToIndex(index);
    }

    // An airplane changes the title even if it isn't the main reward.
    const bool hasAirplane = std::ranges::any_of(
        rewards, [](auto& reward) { return reward.clientRewardType == RewardType::GetAirplaneCharterFleet; });
    m_title->SetKey(hasAirplane ? "liveops_rewards_plane_title" : "liveops_rewards_new_threshold");
    m_mainReward->node->SetActive(!rewards.empty());
    if (!rewards.empty()) m_mainReward->Setup(rewards[0]);
    Fill<Reward>(*m_container, *m_smallRewardTemplate, {rewards.begin() + !rewards.empty(), rewards.end()});
}

void LiveOpsEventThresholdRewardClaimer::Claim() {
    if (!m_event || !m_event->ClaimableRewardData) return;
    // Clearing the data makes a second press return above, and a later Refresh of this event hide
    // the panel. The references that Refresh took into it are no longer valid from here on.
    m_event->ClaimableRewardData.reset();
    FlyingMoney::Launch(*node);
    auto& manager = LiveOpsEventManager::Instance();
    const Callback<> allOpen{&manager, &LiveOpsEventManager::TryToDisplayedFinishedAllTasksWindow};
    // The handler is added before the boxes are checked, so that collecting the last one can't go
    // unnoticed. It refreshes the event first, and only then looks whether the tasks are finished.
    if (LootboxesManager::HasUnopenedLootboxes())
        LootboxesManager::Instance().OnLastLootboxCollected.Once(&manager, [&manager, allOpen] {
            manager.ForceCurrentEventRefresh();        // cards of an airplane may have been in them
            allOpen();
        });
    LootboxesManager::Instance().CheckUnopenedLootboxes(allOpen);
    manager.OnRefreshEvent(m_event);
    node->SetActive(false);
}

}  // namespace game
