#include "flight/levels/flight_labels.h"

#include "app/texts/localization.h"
#include "engine/ui_kit.h"
#include "flight/flown.h"
#include "foundation/app_utils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(GUI_TimeToArrive, UpdateEveryBase)
COMPONENT(GUI_CurrentUTCTime_Label, GUI_UpdateEvery_Label)
COMPONENT(GUI_CurrentWeather_Sprite, GUI_UpdateEvery)

void GUI_TimeToArrive::OnCreate() {
    updateEvery = 5;
    extimatedTimeLabel = Localization::Get("extimated_time_arrival");
    if (RW_Main::Activity && RW_Main::Activity->Type == RW_FlightActivityType::FLIGHT_COMPLETE) return;
    SetText("");
    if (timeLabel) timeLabel->node->SetActive(false);
}
void GUI_TimeToArrive::SetText(const std::string& text) {
    if (timeLabel) timeLabel->SetText(text);
    if (box) box->SetActive(!text.empty() && timeLabel && timeLabel->node->ActiveSelf());
}
void GUI_TimeToArrive::UpdateEvery() {
    auto plane = FlownAircraft();
    auto world = RW_WorldManager::instance;
    const bool flies = plane && plane->Flies() && plane->Velocita > 1;
    if (!flies || !world || !world->CurrentCoord || !RW_Main::Flight) return SetText("");
    const float seconds = (*world->CurrentCoord - *RW_Main::Flight->arrivalAirport()) / plane->Velocita;
    SetText(extimatedTimeLabel + "\n" + AppUtils::FormatPrettyTime(int(Round(seconds)), true));
}

void GUI_CurrentUTCTime_Label::UpdateEvery() {
    if (label) label->SetText(RW_WeatherSet::instance ? Format("UTC {0:HH:mm:ss}", RW_Main::TimeUtc) : "UTC --:--:--");
}

void GUI_CurrentWeather_Sprite::UpdateEvery() {
    auto label = node->Get<Label>();
    auto scene = RW_WeatherSet::instance;
    if (!label) return;
    if (!scene || !scene->currentWeather) return label->SetText("");

    const auto weather = RW_WeatherSet::IsCareer() ? RW_WeatherSet::OfCareer(scene->currentWeather) : scene->currentWeather;
    label->SetText(Format("<sprite name=\"{0}\">", weather->getCurrentMeteoIcon()));
}

}  // namespace game
