/*
 * Shows the page of the season pass and leads the player to it from home, by a popup and by an
 * entry in the news. The model belongs to Pass() and can be null, so it is fetched and tested
 * wherever it is needed. CreateView sets what holds for the whole season, then calls RefreshView,
 * which redraws the progress and decides which level to show through SelectLevel. m_selectedLevel
 * carries that choice from one refresh to the next, with 0 for none.
 */
#include "pages/flight_pass/flight_pass_main_screen.h"

#include "app/texts/localization.h"
#include "features/flight_pass/flight_pass_manager.h"
#include "foundation/date_time_extensions.h"
#include "foundation/feature_manager.h"
#include "model/server_time.h"
#include "pages/hub/home_content.h"
#include "pages/hub/home_news.h"
#include "pages/menu/top_menu_content.h"
#include "ui/annoying_popups_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(FlightPassMainScreenView, MenuPage)


// ---- At home ----------------------------------------------------------------------------------------------------------------------------

// Another season has begun, or there is something to collect: once a day the player is told, until he has the pass.
class FlightPassAnnoyingPopupProvider : public AnnoyingPopupProviderBase {
public:
    bool CanShowPopup() override {
        auto* season = Pass().FlightPassModel();
        if (!FlightPassManager::IsActive() || !season || season->IsPremiumPass || !FeatureManager::IsFPIntoFace) return false;
        const int shown = Preferences::GetInt(LastShown);
        // The wait holds only within one season. In season 7, a stored 7 blocks the popup until
        // NextTime has passed, and then it still needs unclaimed levels. A stored 6 lets it
        // through at once, even with nothing to collect. A stored 0 means never shown, and then
        // only unclaimed levels count.
        if (shown == season->SeasonNumber && StoredTimeStamp(NextTime) >= ServerNow()) return false;
        return season->UnclaimedLevelsAmount || (shown && shown != season->SeasonNumber);
    }
    static void SaveDisplayData() {
        auto* season = Pass().FlightPassModel();
        if (!season) return;
        Preferences::SetInt(LastShown, season->SeasonNumber);
        // One day in seconds. The page calls this whenever it appears, so opening it by hand also
        // puts off the next popup.
        StoreTimeStamp(NextTime, ServerNow() + 86400);
        Preferences::Save();
    }

protected:
    void ShowPopup() override {
        ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate("FlightPassMainScreen")->Show();
    }

private:
    static constexpr const char *LastShown = "LastFlightPassShownId", *NextTime = "NextFlightPassShownTime";
};
// The variable exists only for its initializer, which registers the provider at program start.
[[maybe_unused]] static const auto before = AnnoyingPopupsManager::Join<FlightPassAnnoyingPopupProvider>(
    AnnoyingPopupsManager::Turn::Season);

// What waits there is among the news at home.
ENGINE_AT_START((HomeNews::Gathering.Add(nullptr, [](std::vector<HomeNews>& all) {
    auto* season = FlightPassManager::IsActive() ? Pass().FlightPassModel() : nullptr;
    // Unlike the popup, this asks neither for the premium pass nor for the day's wait, so the
    // entry stays as long as something is unclaimed.
    if (season && season->UnclaimedLevelsAmount)
        all.push_back({"gift", Format(Localization::Get("home_season_rewards"), season->UnclaimedLevelsAmount), [](HomeContent& home) {
            home.uiManager()->GetOrLoadContentForCurrentPageFromTemplate("FlightPassMainScreen")->Show();
        }, true});
}), true))

// ---- The page ---------------------------------------------------------------------------------------------------------------------------

void FlightPassMainScreenView::ContentDidLoad() {
    // Both handlers return early unless the page is meant to be visible. What they miss while it
    // is hidden is made up for by CreateView in ContentWillAppear.
    Pass().OnCreateFlightPassModel.Add(this, &FlightPassMainScreenView::CreateView);
    Pass().OnRefreshFlightPassModel.Add(this, &FlightPassMainScreenView::RefreshView);
}
void FlightPassMainScreenView::ContentWillAppear() {
    MenuPage::ContentWillAppear();
    TopMenuContent::Of(*uiManager()).SetMoneyVisible(false);             // the season's progress stands there
    CreateView();
    FlightPassAnnoyingPopupProvider::SaveDisplayData();
}
void FlightPassMainScreenView::ContentWillDisappear() { TopMenuContent::Of(*uiManager()).SetMoneyVisible(true); }
void FlightPassMainScreenView::ContentDidDisappear() { AnnoyingPopupsManager::DequeuePopup(); }

bool FlightPassMainScreenView::ContentBackNavigation() {
    // next time it opens with what waits, or was reached last; after the shop with what was chosen
    m_selectedLevel = 0;
    return MenuPage::ContentBackNavigation();
}

void FlightPassMainScreenView::CreateView() {
    auto* season = Pass().FlightPassModel();
    if (!season || currentTargetState() != TargetState::VISIBLE) return;
    TopMenuContent::Of(*uiManager()).SetPageInfoText(Localization::Get(season->SeasonName));
    ShowSky(season->Sky());
    m_seasonNumber->SetText(Format(Localization::Get("flightpass_season_number"), season->SeasonNumber));
    m_upTo->SetText(Format(Localization::Get("flightpass_up_to_value"), season->PremiumValue));
    m_timer->Initialize(season->SeasonEndTime);

    // Stores the new season and compares it with the old one in a single step. It has to come
    // before RefreshView, which would otherwise look up a level chosen in another season.
    if (std::exchange(m_season, season->SeasonNumber) != season->SeasonNumber) m_selectedLevel = 0;
    RefreshView();
    Pass().TryCollectLapsedRewards();
}
// The name is taken by value because it has to outlive the wait for the picture.
Task<> FlightPassMainScreenView::ShowSky(std::string sky) {
    if (m_skyShown == sky) co_return;
    // Set before loading, so a repeated call for the same sky returns at once instead of loading
    // again.
    m_skyShown = sky;
    m_sky->SetAlpha(0);
    const Ref<FlightPassMainScreenView> self = this;
    auto picture = co_await Resources::LoadAsync<Sprite>(sky);           // it is large
    // While it loaded, the page may have gone or another sky may have been asked for. If A is
    // requested and then B, a late A is dropped here and cannot cover B.
    if (!self || m_skyShown != sky) co_return;
    m_sky->SetSprite(picture);
    Tweens::Fade(m_sky, 1, 0.24f);
}
void FlightPassMainScreenView::RefreshView() {
    auto* season = Pass().FlightPassModel();
    if (!season || season->Levels.empty() || currentTargetState() != TargetState::VISIBLE) return;
    m_progressCounter->Set(season->LevelCurrentExp, season->LevelRequiredExp);
    // The lower bound of 1 avoids a division by zero when no experience is required.
    m_progressBar->SetValue(float(season->LevelCurrentExp) / float(std::max(1, season->LevelRequiredExp)), 0.5f);
    // Before the first level is completed there is none to show, so an otherwise blank one marked
    // as completed takes its place.
    m_reached->Setup(season->LastCompleted() ? *season->LastCompleted() : FlightPassLevelData{.isCompleted = true});
    m_next->Setup(*season->NextUncompleted());

    m_container->RefreshView(*season);
    auto* chosen = season->FindLevel(m_selectedLevel);
    // A premium day among what he has just collected opens more: he is led to that.
    const bool opensMore = chosen && chosen->isClaimed && season->UnclaimedLevelsAmount;
    // A choice that still holds is shown again without moving the list, so a refresh does not
    // scroll away from it.
    if (chosen && !opensMore) return SelectLevel(chosen->levelId);

    chosen = season->LastCompleted() ? season->LastCompleted() : season->NextUncompleted();
    // The last claimable level wins: with 5 completed and 3 and 4 claimable, 4 is chosen. If none
    // is claimable, the choice made above stands.
    for (auto& level : season->Levels) if (season->IsClaimable(level)) chosen = &level;
    const Animate animate = opensMore ? Animate::Yes : Animate::No;
    SelectLevel(chosen->levelId, animate);
    // LookAt gets a position in Levels, not a level id. The subtraction is valid only because
    // chosen points into that same array.
    m_container->LookAt(int(chosen - season->Levels.data()), animate);
}
void FlightPassMainScreenView::SelectLevel(int levelId, Animate animate) {
    auto* season = Pass().FlightPassModel();
    auto* level = season ? season->FindLevel(levelId) : nullptr;
    // An unknown id leaves the earlier choice and the preview as they were.
    if (!level) return;
    m_selectedLevel = levelId;
    m_container->ShowChosen(levelId);
    m_rewardPreview->Show(*season, *level, animate);
}

}  // namespace game
