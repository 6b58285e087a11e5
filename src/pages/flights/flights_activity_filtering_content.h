#pragma once
#include "app/texts/text_localized.h"
#include "features/activities/flight_activity_utils.h"
#include "pages/hangar/airplane_licenses_item_view.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_toggle.h"

namespace game {

struct FilterSetting;                                  // a switch of the page, and what it changes

// Which flights for other airlines a list shows, and in which order. The page works on a copy, and hands it over when the player confirms;
// who opened it closes it then.
//     page->Init(filter, {this, &FlightsContent::OnFiltered});
//     page->Show();
class FlightsActivityFilteringContent : public UIContent {
public:
    using Data = FlightActivityFilterData;
    void Init(const Data& filterData, Callback<const Data&> OnFilteringDataConfirmed);
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

    void OnSelectAllClick();                           // that the player may fly
    void OnDelesectAllClick();
    void OnAirplaneClick(int airplaneIdx);             // among the airplanes of the title data
    void OnResetButtonPressed();
    void OnConfirmButtonPressed();
    void OnBackButtonPressed() { Hide(); }

protected:
    void ContentWillAppear() override;

private:
    struct Row {
        const FilterSetting* setting;
        Ref<UIBaseToggle> chosen, check;               // chosen: it is explained beside the list
        float position = 1;                            // of the slider, 0 to 1, for one with a limit
    };
    struct Panel { Ref<Node> rows; Ref<TextLocalized> description; FIELDS(rows, description) };
    void AddRow(const Panel& panel, const FilterSetting& setting);
    void AddAirplane(std::shared_ptr<AirplaneData> airplane, int index);
    void OnRowSelected(const Panel& panel, Row& row);
    void OnChecked(Row& row, bool on);
    void OnDurationChanged(float position);
    void BindSorting(const Ref<UIBaseToggle>& toggle, FlightActivityFilterDataSorting sorting, const char* description);
    void RefreshPanels();
    void OfferToSelect(bool all);                      // all airplanes, or none
    void OnSelectionChanged();
    void CheckConfirmButtonValid();
    struct Missing { const char *title, *message; };   // texts of a popup
    std::optional<Missing> WhatIsMissing() const;      // without it nothing could be shown

    Data m_flightActivityFilterData;
    Callback<const Data&> m_filteringDataConfirmedCbk;
    std::vector<std::unique_ptr<Row>> m_switches;
    Row* m_limited = nullptr;                          // whose limit the slider sets
    std::vector<Ref<AirplaneLicensesItemView>> m_airplaneLicensesViews;

    Panel m_activities, m_filters, m_sorting;
    Ref<Node> m_row, m_airplane, m_airplanes;          // the first two: templates
    Ref<UIBaseToggle> m_byDateToggle, m_byRewardToggle;
    Ref<Label> m_durationText, m_selectionText;
    Ref<Slider> m_durationSlider;
    Ref<UIBaseButton> m_selectAllButton, m_resetButton, m_confirmButton;
    FIELDS(m_activities, m_filters, m_sorting, m_row, m_airplane, m_airplanes, m_byDateToggle, m_byRewardToggle, m_durationText,
        m_selectionText, m_durationSlider, m_selectAllButton, m_resetButton, m_confirmButton)
};

}  // namespace game
