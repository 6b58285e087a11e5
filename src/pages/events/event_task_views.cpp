#include "pages/events/event_task_views.h"

#include "app/texts/localization.h"
#include "features/events/live_ops_event_manager.h"
#include "foundation/app_utils.h"
#include "layouts/fill.h"
#include "pages/events/event_flight.h"
#include "pages/flight_words.h"
#include "ui/view_config.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"

namespace game {

COMPONENT(LiveOpsEventTaskBonusModule)
COMPONENT(LiveOpsEventTaskPreviewBase)
COMPONENT(LiveOpsEventTaskPreview, LiveOpsEventTaskPreviewBase)
COMPONENT(LiveOpsEventCargoTaskPreview, LiveOpsEventTaskPreviewBase)
COMPONENT(LiveOpsEventTaskTile, UIIndexedButton)
COMPONENT(LiveOpsEventTaskSelector)

// ---- What a task is about ---------------------------------------------------------------------------------------------------------------

int LiveOpsEventTaskBonusModule::Percent(const EventTaskModel& task) {
    const BonusConditionData& bonus = task.BonusCondition;
    if (bonus.ActivityPlanes.empty() || task.AvailablePoints <= 0) return 0;
    return RoundToInt(float(bonus.BonusPoints) / float(task.AvailablePoints) * 100);
}
void LiveOpsEventTaskBonusModule::Refresh(const EventTaskModel& task) {
    const int percent = Percent(task);
    node->SetActive(percent > 0);
    if (percent > 0)
        m_bonusAmount->SetText(Format(Localization::Get("liveops_main_points_bonus"),
            Format(Culture::Device(), "<size=40><color=amber><b>+{0:P0}</b></color></size>", percent / 100.f),
            FlightWords::Airplane(task.BonusCondition.ActivityPlanes[0])));
}

void LiveOpsEventTaskPreviewBase::Refresh(const EventTaskModel& task, int number) {
    m_taskTypeName->SetText(Localization::Labelled(Format(Localization::Get("liveops_main_task"), number), Title(task)));
    m_bonusModule->Refresh(task);
    m_points->SetText(Format(Culture::Device(), Localization::Get("liveops_main_points"), task.CurrentScore));
    m_completeIndicator->SetActive(task.CurrentScore > 0);
}
void LiveOpsEventTaskPreviewBase::ChangePlaneInformation(const EventTaskModel& task, const std::string& airplaneId) {
    auto points = [](auto count) { return Format(Culture::Device(), Localization::Get("liveops_main_points"), count); };
    const auto most = LiveOpsEventManager::MostPoints(task, airplaneId);

    // He may have had more room then, another airplane or a premium account: nothing is left to be reached with this one.
    const bool isBeyond = task.CurrentScore > most;
    m_points->SetText(isBeyond ? points(task.CurrentScore) : points(task.CurrentScore) + " / " + points(most));
}

void LiveOpsEventTaskPreview::AirportItemView::Refresh(const std::string& iata) const {
    auto airport = RW_Main::GetAirportWithIata(iata);
    shortName->SetText(iata);
    cityName->SetText(airport ? airport->City : "");
}
std::string LiveOpsEventTaskPreview::Title(const EventTaskModel& task) const { return FlightWords::TypeTitle(task.TaskType); }
void LiveOpsEventTaskPreview::Refresh(const EventTaskModel& task, int number) {
    LiveOpsEventTaskPreviewBase::Refresh(task, number);
    m_fromAirport.Refresh(task.StartAirportId);
    m_toAirport.Refresh(task.EndAirportId);

    auto weather = EventFlight::Weather(task);
    m_weatherIcon->SetName(FlightWords::WeatherIcon(*weather));
    m_weather->SetText(FlightWords::Weather(*weather));
    m_windDirection->SetText(Format("{0} {1:000}°", Localization::Get("page_briefing_wind"), weather->WindDirection));
    m_windStrength->SetText(Format(Localization::Get("charter_fleet_wind_speed"), RoundToInt(task.WindToExpect() / Knot)));
    m_windArrow->node->SetLocalRotation(FromEuler({0, 0, -RW_Weather::Downwind(weather->WindDirection)}));
    m_emergencyBar->SetLit(Trouble(task));
}
int LiveOpsEventTaskPreview::Trouble(const EventTaskModel& task) {
    const float trouble = task.WeatherCondition.empty() ? task.EmergencyProbability : 1;             // that of the weather always comes
    return trouble > 0 ? FlightWords::Windows(trouble) : 0;
}

// The icon of each kind of load.
class CargoVisualConfig : public ViewConfigBase<std::string, CargoType> {};
DATA_ASSET(CargoVisualConfig)

std::string LiveOpsEventCargoTaskPreview::Title(const EventTaskModel&) const { return Localization::Get("liveops_task_drops"); }
void LiveOpsEventCargoTaskPreview::Refresh(const EventTaskModel& task, int number) {
    LiveOpsEventTaskPreviewBase::Refresh(task, number);
    const TaskCargoData& cargo = *task.Cargo;
    constexpr const char* looks[] = {"window.green", "window.lit", "window.orange", "window.red"};       // no load is more fragile
    const int fragile = std::clamp(cargo.Sensitivity, 1, int(std::size(looks)));
    m_cargoImage->SetName(Resources::Load<CargoVisualConfig>("Styles/Cargo")->GetViewData(cargo.Type));
    m_dropPoints->SetText(Format("×{0}", std::max(0, int(cargo.DropPoints.size()) - 1)));
    m_timeLimit->SetText(AppUtils::FormatPrettyTimeCeil(cargo.Time));
    m_sensitivity->SetLit(fragile, looks[fragile - 1]);
}
void LiveOpsEventCargoTaskPreview::ChangePlaneInformation(const EventTaskModel& task, const std::string& airplaneId) {
    LiveOpsEventTaskPreviewBase::ChangePlaneInformation(task, airplaneId);
    const int capacity = LiveOpsEventManager::CargoCapacity(task, airplaneId);
    m_planeCapacity->SetText(capacity > 0 ? std::to_string(capacity) : "---");
}

// ---- All tasks of an event --------------------------------------------------------------------------------------------------------------

void LiveOpsEventTaskTile::Setup(const NumberedTask& shown) {
    SetLabelString(std::to_string(shown.number));
    OwnBox()->SetLook(shown.chosen ? "tab.chosen" : "tab");
    m_doneIcone->SetActive(shown.task->CurrentScore > 0);
    Init({node->GetAbove<LiveOpsEventTaskSelector>(), &LiveOpsEventTaskSelector::Choose}, shown.number - 1);
}

void LiveOpsEventTaskSelector::Refresh(const std::vector<Task>& tasks) {
    const Task before = CurrentTaskData();
    m_tasks = tasks;
    auto open = [](const Task& task) { return task->CurrentScore == 0; };
    auto next = std::ranges::find_if(m_tasks, [&](auto& task) { return before && task->Id == before->Id && open(task); });
    if (next == m_tasks.end()) next = std::ranges::find_if(m_tasks, open);
    Choose(next == m_tasks.end() ? 0 : int(next - m_tasks.begin()));
    Focus();
}

LiveOpsEventTaskPreviewBase& LiveOpsEventTaskSelector::Preview() const {
    const Task task = CurrentTaskData();
    return task && task->Cargo ? static_cast<LiveOpsEventTaskPreviewBase&>(*m_taskCargoPreview) : *m_taskPreview;
}
void LiveOpsEventTaskSelector::Choose(int index) {
    const int count = int(m_tasks.size());
    m_current = count ? (index % count + count) % count : 0;
    std::vector<NumberedTask> tiles;
    for (auto& task : m_tasks) tiles.push_back({int(tiles.size()) + 1, task, int(tiles.size()) == m_current});
    Fill<NumberedTask>(*m_taskTileContainer, *m_taskTileTemplate, tiles);

    const Task task = CurrentTaskData();
    m_taskPreview->node->SetActive(task && !task->Cargo);
    m_taskCargoPreview->node->SetActive(task && task->Cargo);
    if (!task) return;
    Preview().Refresh(*task, m_current + 1);
    m_taskServicePoints->SetText(Format("-{0}", task->Cost));
    TaskChange(task);
}
void LiveOpsEventTaskSelector::ChangePlaneInTask(const std::string& airplaneId) {
    if (auto task = CurrentTaskData()) Preview().ChangePlaneInformation(*task, airplaneId);
}

void LiveOpsEventTaskSelector::Focus() {
    auto& tiles = m_taskTileContainer->Children();
    if (!tiles.empty()) m_scrollRectFocus->CenterOnItem(*tiles[size_t(m_current)]->Rectangle());
}

}  // namespace game
