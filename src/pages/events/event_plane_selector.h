#pragma once
#include "engine/ui_kit.h"
#include "features/events/event_cards_manager.h"
#include "ui/animators/number_animators.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// How much service an airplane has left, and what of it a task takes. It shakes when that is too much.
class ServicePointsBar : public Component {
public:
    void RefreshData(int64_t current, int64_t max, int64_t cost);
protected:
    void OnCreate() override { m_way->ValueChanged.Add(this, &ServicePointsBar::Show); }
private:
    void Show(Vec2 parts);                             // of the bar: what there is, and what is taken of it
    Ref<RectTransform> m_currentServicePoints, m_taskCostServicePoints;  // the second is the end of the first
    Ref<Label> m_cost;                                 // it may be missing
    Ref<Vector2Animator> m_way;                        // from the parts before
    Vec2 m_shown{0};
    FIELDS(m_currentServicePoints, m_taskCostServicePoints, m_cost, m_way)
};

// What an airplane could be given now, one key at a time: a rent, an upgrade, or service for toolboxes or diamonds.
class LiveOpsEventPlaneView : public Component {
public:
    void Show(const EventModel& event, const PlaneStateModel& plane, int neededUpgrade);
private:
    struct Key {
        Ref<UIBaseButton> button;
        Ref<Node> price;
        Ref<Label> value;
        FIELDS(button, price, value)
    };
    Key m_refill, m_rent, m_upgrade, m_toolbox;
    Ref<Label> m_neededLevel, m_refillAmount;
    FIELDS(m_refill, m_rent, m_upgrade, m_toolbox, m_neededLevel, m_refillAmount)
};

// The airplanes with which the chosen task can be flown, one at a time.
class LiveOpsEventPlaneSelector : public Component {
public:
    using Plane = std::shared_ptr<PlaneStateModel>;
    Event<const Plane&> PlaneChange;                   // another one is shown, or something about it has changed. Null: none can fly it

    void RefreshTask(const std::shared_ptr<EventModel>& event, const std::shared_ptr<EventTaskModel>& task);
    void Refresh();
    void Take(const std::string& airplane);            // the player has just got it: that is his choice
    Plane CurrentPlaneState() const { return m_planes.empty() ? nullptr : m_planes[size_t(m_current)]; }
    int NeededUpgrade() const;                         // the level that the task asks of it

private:
    void Turn(int to);
    void Choose(int to);
    void Next() { Choose(m_current + 1); }
    void Previous() { Choose(m_current - 1); }
    std::shared_ptr<EventModel> m_event;
    std::shared_ptr<EventTaskModel> m_task;
    std::vector<Plane> m_planes;
    int m_current = 0;
    std::optional<std::string> m_ownChoice;            // an airplane that had to make room for the one with the bonus

    std::string m_pictured;                            // which airplane that is, and its paint
    Ref<Image> m_airplaneIconContainer;
    Ref<Label> m_airplaneName, m_servicePoints;
    Ref<ServicePointsBar> m_servicePointsBar;
    Ref<LiveOpsEventPlaneView> m_view;
    Ref<Node> m_next, m_previous;
    FIELDS(m_airplaneIconContainer, m_airplaneName, m_servicePoints, m_servicePointsBar, m_view, m_next, m_previous)
    METHODS(Next, Previous)
};

}  // namespace game
