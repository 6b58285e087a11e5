#include "pages/hub/news_view.h"

#include "app/texts/localization.h"
#include "career/ga_events.h"
#include "pages/flight_words.h"
#include "pages/hub/home_content.h"
#include "services/r_analytics.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"

namespace game {

COMPONENT(NewsView)

void NewsView::OnStart() {
    m_prevButton->Init({this, [this] { OnArrow(-1); }});
    m_nextButton->Init({this, [this] { OnArrow(1); }});
    m_textButton->Init({this, &NewsView::ShowOnMap});
    Localization::Instance().InitializationSuccess.Add(this, &NewsView::Show);           // in another language
}

void NewsView::Show() {
    CancelCall(&NewsView::Advance);
    After(m_refreshInSecs, &NewsView::Advance, Clock::Real);
    const int count = int(RW_Main::MapAlerts.size());
    m_shown->SetAlpha(count > 0);
    m_shown->SetBlocksRaycasts(count > 0);
    for (auto& arrow : {m_prevButton, m_nextButton}) arrow->node->SetActive(count > 1);
    if (!count) return;
    m_currIdx = (m_currIdx % count + count) % count;
    const RW_MapAlert& alert = RW_Main::MapAlerts[size_t(m_currIdx)];
    m_text->SetIcon(FlightWords::WeatherIcon(*alert.Airport->CurrentWeather()));
    m_text->SetText(FlightWords::News(alert));
}
void NewsView::Turn(int by) {
    m_currIdx += by;
    Show();
    m_words->SetAlpha(0);
    Tweens::Fade(m_words, 1, 0.24f);
}
void NewsView::OnArrow(int by) {
    RAnalytics::DesignEvents("MAINMENU", "WeatherAlertChange", GAEvents::PlayerLevel());
    Turn(by);
}

void NewsView::ShowOnMap() {
    auto home = node->GetAbove<HomeContent>();
    if (!home || size_t(m_currIdx) >= RW_Main::MapAlerts.size()) return;
    RAnalytics::DesignEvents("MAINMENU", "WeatherAlertToMap", GAEvents::PlayerLevel());
    home->GoToWorldMap(RW_Main::Airport = RW_Main::MapAlerts[size_t(m_currIdx)].Airport);
}

}  // namespace game
