#include "pages/flights/flights_activity_filtering_content.h"

#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "career/player_licenses.h"
#include "foundation/collections/list_extensions.h"
#include "pages/menu/top_menu_content.h"
#include "ui/ui_manager.h"
#include "ui/widgets/tabs.h"

namespace game {

COMPONENT(FlightsActivityFilteringContent, UIContent)

using Data = FlightActivityFilterData;
using Keys = LocalizationKeys::ActivitiesFiltering;

struct FilterSetting {
    const char *name, *description, *icon;
    bool Data::*flag;
    int Data::*limit = nullptr;                        // minutes, in this range
    int min = 0, max = 0;
};
static constexpr FilterSetting Kinds[] = {{Keys::Landing, Keys::LandingDesc, "airplane-landing", &Data::activityLanding},
    {Keys::CompleteLanding, Keys::CompleteLandingDesc, "airplane-landing", &Data::activityCompleteLanding},
    {Keys::CustomLanding, Keys::CustomLandingDesc, "clock", &Data::activityCustomLanding, &Data::activityCustomLandingMaxDurationMins, 30,
        600},
    {Keys::TakeOff, Keys::TakeOffDesc, "airplane-takeoff", &Data::activityTakeOff},
    {Keys::CompleteTakeOff, Keys::CompleteTakeOffDesc, "airplane-takeoff", &Data::activityCompleteTakeOff},
    {Keys::CustomTakeOff, Keys::CustomTakeOffDesc, "timer-sand", &Data::activityCustomTakeOff, &Data::activityCustomTakeOffMaxDurationMins,
        10, 30},
    {Keys::CustomFlight, Keys::CustomFlightDesc, "clock", &Data::activityCustomFlight, &Data::activityCustomFlightMaxDurationMins, 30,
        600}};
static constexpr FilterSetting Filters[] = {
    {Keys::AvailableFlights, Keys::AvailableFlightsDesc, "check-circle", &Data::filtersAvailableFlights},
    {Keys::BookableFlights, Keys::BookableFlightsDesc, "timer-sand", &Data::filtersBookableFlights}};

// Short limits are set more finely than long ones.
static int Minutes(const FilterSetting& setting, float position) {
    return setting.min + int(position * position * float(setting.max - setting.min));
}
static float Position(const FilterSetting& setting, int minutes) {
    return !minutes ? 1 : std::sqrt(Clamp01(float(minutes - setting.min) / float(setting.max - setting.min)));
}

// ---- What is on the page ----------------------------------------------------------------------------------------------------------------

void FlightsActivityFilteringContent::ContentDidLoad() {
    for (auto& kind : Kinds) AddRow(m_activities, kind);
    for (auto& filter : Filters) AddRow(m_filters, filter);
    if (auto tables = Datasets::current())
        for (auto& airplane : tables->GetAllAirplanes()) AddAirplane(airplane, int(m_airplaneLicensesViews.size()));
    BindSorting(m_byDateToggle, FlightActivityFilterDataSorting::DATE, Keys::DateDescription);
    BindSorting(m_byRewardToggle, FlightActivityFilterDataSorting::REWARD, Keys::RewardDescription);
    m_durationSlider->changed.Add(this, &FlightsActivityFilteringContent::OnDurationChanged);
    m_resetButton->Init({this, &FlightsActivityFilteringContent::OnResetButtonPressed});
    m_confirmButton->Init({this, &FlightsActivityFilteringContent::OnConfirmButtonPressed});
    OnResetButtonPressed();
}

void FlightsActivityFilteringContent::AddRow(const Panel& panel, const FilterSetting& setting) {
    Node& view = Instantiate(*m_row, panel.rows.Get());
    view.Find("Icon")->Get<Icon>()->SetName(setting.icon);
    view.Find("Name")->Get<TextLocalized>()->SetKey(setting.name);
    Row& row = *m_switches.emplace_back(new Row{&setting, view.Get<UIBaseToggle>(), view.Find("Check")->Get<UIBaseToggle>()});
    row.chosen->SetGroup(panel.rows->Get<ToggleGroup>());
    row.chosen->changed.Add(this, [&, this](bool on) { if (on) OnRowSelected(panel, row); });
    row.check->changed.Add(this, [&, this](bool on) { OnChecked(row, on); });
    if (view.SiblingIndex() == 0) row.chosen->SetOn(true);
}
void FlightsActivityFilteringContent::AddAirplane(std::shared_ptr<AirplaneData> airplane, int index) {
    auto view = Instantiate(*m_airplane, m_airplanes.Get()).Get<AirplaneLicensesItemView>();
    view->Init(std::move(airplane), {this, [=, this] { OnAirplaneClick(index); }});
    m_airplaneLicensesViews.push_back(view);
}
void FlightsActivityFilteringContent::BindSorting(
    const Ref<UIBaseToggle>& toggle, FlightActivityFilterDataSorting sorting, const char* description) {
    toggle->changed.Add(this, [=, this](bool on) {
        if (!on) return;
        m_flightActivityFilterData.sorting = sorting;
        m_sorting.description->SetKey(description);
    });
}

void FlightsActivityFilteringContent::Init(const Data& filterData, Callback<const Data&> OnFilteringDataConfirmed) {
    m_flightActivityFilterData = filterData;
    m_filteringDataConfirmedCbk = std::move(OnFilteringDataConfirmed);
    for (auto& row : m_switches)
        if (auto limit = row->setting->limit) row->position = Position(*row->setting, filterData.*limit);
    RefreshPanels();
}
void FlightsActivityFilteringContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    auto& top = TopMenuContent::Of(*uiManager());
    top.SetPageInfoKey(Keys::FilterTitle);
    top.SetBackButton({this, &FlightsActivityFilteringContent::OnBackButtonPressed});
    top.Show();
    node->Get<TabManager>()->Refresh();
    RefreshPanels();
    for (auto& airplane : m_airplaneLicensesViews) airplane->Refresh();
}
bool FlightsActivityFilteringContent::ContentBackNavigation() {
    OnBackButtonPressed();
    return true;
}

void FlightsActivityFilteringContent::RefreshPanels() {
    for (auto& row : m_switches) {
        row->check->SetOnSilently(m_flightActivityFilterData.*row->setting->flag);
        if (row->chosen->IsOn()) row->chosen->Tell();
    }
    auto& sorting = m_flightActivityFilterData.sorting == FlightActivityFilterDataSorting::REWARD ? m_byRewardToggle : m_byDateToggle;
    sorting->Toggle(true);
    OfferToSelect(true);
    OnSelectionChanged();
}

// ---- Kinds of flights -------------------------------------------------------------------------------------------------------------------

void FlightsActivityFilteringContent::OnRowSelected(const Panel& panel, Row& row) {
    const FilterSetting& setting = *row.setting;
    panel.description->SetKey(setting.description);
    if (&panel != &m_activities) return;
    m_limited = setting.limit ? &row : nullptr;
    m_durationSlider->node->SetActive(m_limited);
    if (!m_limited)
        return m_durationText->SetText(
            Format(Localization::Get(Keys::ActivityDuration), FlightActivityUtils::GetActivityTimePlayableMinute()));
    m_durationSlider->SetValueSilently(row.position);
    m_durationSlider->SetInteractable(m_flightActivityFilterData.*setting.flag);
    OnDurationChanged(row.position);
}
void FlightsActivityFilteringContent::OnDurationChanged(float position) {
    const FilterSetting& setting = *m_limited->setting;
    const int minutes = Minutes(setting, position);
    m_limited->position = position;
    m_flightActivityFilterData.*setting.limit = minutes;
    m_durationText->SetText(Format(Localization::Get(Keys::ActivityDurationRange), setting.min, minutes));
}
void FlightsActivityFilteringContent::OnChecked(Row& row, bool on) {
    m_flightActivityFilterData.*row.setting->flag = on;
    if (m_limited == &row) m_durationSlider->SetInteractable(on);
    else if (on) row.chosen->SetOn(true);              // a limit shows how much it is
    CheckConfirmButtonValid();
}

// ---- Airplanes --------------------------------------------------------------------------------------------------------------------------

void FlightsActivityFilteringContent::OnSelectAllClick() {
    auto player = PlayerLicenses::Current();
    m_flightActivityFilterData.filtersSelectedAirplanesIdxs = player ? player->GetAvailableAirplaneIndexes() : std::vector<int>();
    OfferToSelect(false);
    OnSelectionChanged();
}
void FlightsActivityFilteringContent::OnDelesectAllClick() {
    m_flightActivityFilterData.filtersSelectedAirplanesIdxs.clear();
    OfferToSelect(true);
    OnSelectionChanged();
}
void FlightsActivityFilteringContent::OnAirplaneClick(int airplaneIdx) {
    auto& selected = m_flightActivityFilterData.filtersSelectedAirplanesIdxs;
    if (!std::erase(selected, airplaneIdx)) selected.push_back(airplaneIdx);
    OnSelectionChanged();
}
void FlightsActivityFilteringContent::OfferToSelect(bool all) {
    m_selectAllButton->SetLabelKey(all ? Keys::SelectAll : Keys::DeselectAll);
    m_selectAllButton->Init(
        {this, all ? &FlightsActivityFilteringContent::OnSelectAllClick : &FlightsActivityFilteringContent::OnDelesectAllClick});
}
void FlightsActivityFilteringContent::OnSelectionChanged() {
    auto& selected = m_flightActivityFilterData.filtersSelectedAirplanesIdxs;
    const int all = int(m_airplaneLicensesViews.size());
    for (int i = 0; i < all; ++i) m_airplaneLicensesViews[size_t(i)]->SetGraphicSelection(Contains(selected, i));
    m_selectionText->SetText(Format(Localization::Get(Keys::AirplanesSelectionCount), int(selected.size()), all));
    CheckConfirmButtonValid();
}

// ---- Its end ----------------------------------------------------------------------------------------------------------------------------

auto FlightsActivityFilteringContent::WhatIsMissing() const -> std::optional<Missing> {
    const Data& data = m_flightActivityFilterData;
    if (data.filtersSelectedAirplanesIdxs.empty()) return Missing{Keys::SelectAnAirplaneAtLeastTitle, Keys::SelectAnAirplaneAtLeastMessage};
    if (std::ranges::none_of(Kinds, [&](auto& kind) { return data.*kind.flag; }))
        return Missing{Keys::SelectAnActivityAtLeastTitle, Keys::SelectAnActivityAtLeastMessage};
    if (!data.filtersAvailableFlights && !data.filtersBookableFlights)
        return Missing{Keys::SelectAFilterAtLeastTitle, Keys::SelectAFilterAtLeastMessage};
    return {};
}
void FlightsActivityFilteringContent::CheckConfirmButtonValid() { m_confirmButton->SetInteractable(!WhatIsMissing()); }

void FlightsActivityFilteringContent::OnConfirmButtonPressed() {
    if (auto missing = WhatIsMissing())
        uiManager()->ShowPopupContentKey({.title = missing->title, .message = missing->message, .positive = Keys::ButtonOk});
    else m_filteringDataConfirmedCbk(m_flightActivityFilterData);
}
void FlightsActivityFilteringContent::OnResetButtonPressed() {
    m_flightActivityFilterData.InitWithDefaults();
    RefreshPanels();
}

}  // namespace game
