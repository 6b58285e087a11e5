#pragma once
#include "engine/ui_kit.h"
#include "foundation/i_setupable.h"
#include "ui/widgets/scroll_rect_focus.h"
#include "ui/widgets/ui_base_button.h"
#include "world/flights/event_task_model.h"

namespace game {

class RW_Airport;

// ---- What a task is about ---------------------------------------------------------------------------------------------------------------

// More points with the right airplane.
class LiveOpsEventTaskBonusModule : public Component {
public:
    void Refresh(const EventTaskModel& task);
    static int Percent(const EventTaskModel& task);    // 0: there is none
private:
    Ref<Label> m_bonusAmount;
    FIELDS(m_bonusAmount)
};

// What all previews tell: how many points a task has brought, and how many it can bring.
class LiveOpsEventTaskPreviewBase : public Component {
public:
    virtual void Refresh(const EventTaskModel& task, int number);
    virtual void ChangePlaneInformation(const EventTaskModel& task, const std::string& airplaneId);

protected:
    virtual std::string Title(const EventTaskModel&) const { return {}; }           // what one does in it
private:
    Ref<LiveOpsEventTaskBonusModule> m_bonusModule;
    Ref<Label> m_taskTypeName, m_points;
    Ref<Node> m_completeIndicator;
    FIELDS(m_bonusModule, m_taskTypeName, m_points, m_completeIndicator)
};

// From where to where, in which weather, and how likely trouble is.
class LiveOpsEventTaskPreview : public LiveOpsEventTaskPreviewBase {
public:
    static int Trouble(const EventTaskModel& task);    // so many of five windows are lit
    void Refresh(const EventTaskModel& task, int number) override;
private:
    std::string Title(const EventTaskModel& task) const override;
    struct AirportItemView {
        Ref<Label> shortName, cityName;
        void Refresh(const std::string& iata) const;
        FIELDS(shortName, cityName)
    };
    AirportItemView m_fromAirport, m_toAirport;
    Ref<Label> m_weather, m_windStrength, m_windDirection;
    Ref<Icon> m_weatherIcon, m_windArrow;
    Ref<CabinWindows> m_emergencyBar;
    FIELDS(m_fromAirport, m_toAirport, m_weather, m_windStrength, m_windDirection, m_weatherIcon, m_windArrow, m_emergencyBar)
};

// What to carry, how fragile it is, and how much of it fits into the airplane.
class LiveOpsEventCargoTaskPreview : public LiveOpsEventTaskPreviewBase {
public:
    void Refresh(const EventTaskModel& task, int number) override;
    void ChangePlaneInformation(const EventTaskModel& task, const std::string& airplaneId) override;
private:
    std::string Title(const EventTaskModel&) const override;
    Ref<Icon> m_cargoImage;
    Ref<Label> m_dropPoints, m_planeCapacity, m_timeLimit;
    Ref<CabinWindows> m_sensitivity;
    FIELDS(m_cargoImage, m_dropPoints, m_planeCapacity, m_timeLimit, m_sensitivity)
};

// ---- All tasks of an event --------------------------------------------------------------------------------------------------------------

struct NumberedTask { int number; std::shared_ptr<EventTaskModel> task; bool chosen; };

// A task by its number, with a tick once it has brought points.
class LiveOpsEventTaskTile : public UIIndexedButton, public ISetupable<NumberedTask> {
public:
    void Setup(const NumberedTask& shown) override;
private:
    Ref<Node> m_doneIcone;
    FIELDS(m_doneIcone)
};

// A row of them, and what the chosen one asks for.
class LiveOpsEventTaskSelector : public Component {
public:
    using Task = std::shared_ptr<EventTaskModel>;
    Event<const Task&> TaskChange;                     // another one is chosen, or the same has changed

    void Refresh(const std::vector<Task>& tasks);      // stays with the chosen one until it has brought points
    void Choose(int index);                            // also beyond the ends, to the other one
    void ChangePlaneInTask(const std::string& airplaneId);
    Task CurrentTaskData() const { return m_tasks.empty() ? nullptr : m_tasks[size_t(m_current)]; }          // null: the event has none

private:
    void NextTask() { Choose(m_current + 1), Focus(); }
    void PreviousTask() { Choose(m_current - 1), Focus(); }
    void Focus();
    LiveOpsEventTaskPreviewBase& Preview() const;
    std::vector<Task> m_tasks;
    int m_current = 0;

    Ref<LiveOpsEventTaskTile> m_taskTileTemplate;
    Ref<Node> m_taskTileContainer;
    Ref<ScrollRectFocus> m_scrollRectFocus;
    Ref<Label> m_taskServicePoints;
    Ref<LiveOpsEventTaskPreview> m_taskPreview;
    Ref<LiveOpsEventCargoTaskPreview> m_taskCargoPreview;
    FIELDS(m_taskTileTemplate, m_taskTileContainer, m_scrollRectFocus, m_taskServicePoints, m_taskPreview, m_taskCargoPreview)
    METHODS(NextTask, PreviousTask)
};

}  // namespace game
