#include "pages/hub/news_view.h"

#include "app/texts/localization.h"
#include "career/ga_events.h"
#include "pages/hub/home_content.h"
#include "services/r_analytics.h"

namespace game {

COMPONENT(NewsView)

void NewsView::OnStart() {
    m_prevButton->Init({this, [this] { OnArrow(-1); }});
    m_nextButton->Init({this, [this] { OnArrow(1); }});
    m_textButton->Init({this, &NewsView::Open});
    Localization::Instance().InitializationSuccess.Add(this, &NewsView::Show);           // in another language
    if (auto home = node->GetAbove<HomeContent>())     // whoever comes home hears first what waits for him
        home->OnShowStarted.Add(this, [this](UIContent&) { m_currIdx = 0, Show(); });
    Every(1, 1, &NewsView::KeepTrue, Clock::Real);
}

void NewsView::Show() {
    CancelCall(&NewsView::Advance);
    After(m_refreshInSecs, &NewsView::Advance, Clock::Real);
    Draw(HomeNews::All());
}
// His coins, or the time that is left, may be others by now.
void NewsView::KeepTrue() {
    if (!Running()) return;
    auto news = HomeNews::All();
    const std::string told = size_t(m_currIdx) < m_news.size() ? m_news[size_t(m_currIdx)].text : "";
    const auto shown = std::ranges::find(news, told, &HomeNews::text);
    if (shown != news.end() && news.size() == m_news.size()) return;
    if (shown != news.end()) m_currIdx = int(shown - news.begin());
    Draw(std::move(news));
}
void NewsView::Draw(std::vector<HomeNews> all) {
    m_news = std::move(all);
    const int count = int(m_news.size());
    m_shown->SetAlpha(count > 0);
    m_shown->SetBlocksRaycasts(count > 0);
    for (auto& arrow : {m_prevButton, m_nextButton}) arrow->node->SetActive(count > 1);
    if (!count) return;

    m_currIdx = (m_currIdx % count + count) % count;
    const HomeNews& news = m_news[size_t(m_currIdx)];
    m_text->SetIcon(news.icon);
    m_text->SetText(news.text);
    m_textButton->node->Get<Box>()->SetLook(news.waits ? "small.chosen" : "small", 0.16f);
    auto icon = m_words->node->Find("Icon")->Get<Icon>();
    news.waits ? icon->ResetColor() : icon->SetColor(Color("amber"));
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
    m_slide->SlideFrom({by * 48, 0, 0});
}

void NewsView::Open() {
    auto home = node->GetAbove<HomeContent>();
    if (!home || size_t(m_currIdx) >= m_news.size()) return;
    const auto open = m_news[size_t(m_currIdx)].open;
    open(*home);
    Show();                                            // it may be done with that
}

}  // namespace game
