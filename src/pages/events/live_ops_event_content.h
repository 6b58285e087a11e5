#pragma once
#include "career/common_player_model.h"
#include "features/events/live_ops_event_manager.h"
#include "pages/events/event_goals.h"
#include "pages/events/event_ranking.h"
#include "pages/events/event_task_views.h"
#include "pages/events/event_windows.h"
#include "ui/animators/graphic_animators.h"
#include "ui/effects/image_arc_filler.h"
#include "ui/ui_content.h"
#include "ui/widgets/timers.h"

namespace game {

// An airplane that can be won in an event, card by card.
class LiveOpsEventPlaneCardsView : public Component, public IPointerClick {
public:
    void Refresh(const PlaneStateModel& plane);
    void OnPointerClick(PointerEvent&) override;       // tells where its cards come from
private:
    Ref<Image> m_planeIcon;
    Ref<DiagonalFillAnimator> m_won;                   // over it, as much as there are cards
    Ref<ImageArcFiller> m_progress;
    Ref<Label> m_description, m_descriptionSecond, m_cardCount, m_cardCost;
    Ref<Node> m_progressHolder;
    Ref<UIBaseButton> m_hanger;
    FIELDS(m_planeIcon, m_won, m_progress, m_description, m_descriptionSecond, m_cardCount, m_cardCost, m_progressHolder, m_hanger)
    std::string m_info;
};

// One event with flights: the player chooses a task and an airplane for it, sees who is ahead, and what the next goal brings. "Fly" first
// gets the airplane whatever it lacks.
class LiveOpsEventContent : public UIContent, public IEventPage {
public:
    static inline std::optional<OfferPlacementType> QueuedOfferPackPlacement;        // offers that come when the event is shown next

    void Init(std::shared_ptr<EventModel> event) override;
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

    // What the keys of the airplane ask for.
    void OfferRent();
    void Refill();
    void UseToolboxes();
    void GoToUpgrades();

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;

private:
    void Refresh();
    void RefreshPlanes();
    void ShowNews();                                   // one thing at a time
    void ShowPlane(const LiveOpsEventPlaneSelector::Plane& plane);
    void TryStartTask();
    Ref<LiveOpsEventTaskProxyWindow> Missing() const;  // what the airplane lacks for the task; none: it can begin
    bool IsReady() const;                              // to begin at once: who has come to fly sees no offer first
    void Ask(LiveOpsEventTaskProxyWindow& window, bool wantsToStart);
    void StartFlightBriefContent(const std::string& airplaneId, const std::shared_ptr<EventTaskModel>& task);
    void LeaveWhenOver();
    void Exit();

    std::shared_ptr<EventModel> m_event;
    bool m_wasInHangar = false;
    int m_edition = 0;                                 // of its texts
    UnfoldingPanel::BackActions m_backButtonActions;   // of panels that are unfolded

    Ref<Label> m_eventName;
    Ref<TimerView> m_timer;
    Ref<LiveOpsEventPlaneCardsView> m_cardsView;
    Ref<LiveOpsEventPlaneSelector> m_planeSelector;
    Ref<LiveOpsEventTaskSelector> m_taskSelector;
    Ref<LiveOpsEventLeaderboard> m_leaderboard;
    Ref<LiveOpsEventThreshold> m_thresholds;
    Ref<LiveOpsEventThresholdRewardClaimer> m_thresholdRewardClaimer;
    Ref<CanvasGroup> m_bottomContentCanvasGroup;
    Ref<UIBaseButton> m_startTaskButton;
    Ref<LiveOpsEventTaskProxyWindow> m_proxyRefillWindow, m_proxyRentWindow, m_proxyUpdateWindow, m_proxyToolboxesWindow;
    FIELDS(m_eventName, m_timer, m_cardsView, m_planeSelector, m_taskSelector, m_leaderboard, m_thresholds, m_thresholdRewardClaimer,
        m_bottomContentCanvasGroup, m_startTaskButton, m_proxyRefillWindow, m_proxyRentWindow, m_proxyUpdateWindow, m_proxyToolboxesWindow)
};

}  // namespace game
