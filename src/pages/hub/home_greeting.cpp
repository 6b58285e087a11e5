#include "pages/hub/home_greeting.h"

#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "career/player_standing.h"
#include "foundation/date_time_extensions.h"
#include "pages/hub/home_wish.h"
#include "ui/annoying_popups_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

static constexpr const char* Ended = "end_session_ts";                  // when he left
ENGINE_AT_START((PlayFabLoginData::OnAnotherPlayer.Add(nullptr, [] { Preferences::Delete(Ended); }), true))

static bool WasAway(int seconds) {
    auto player = PlayerStanding::Current();
    return player && Preferences::Has(Ended) && StoredTimeStamp(Ended) + seconds < player->Now();
}
static std::string NextGoal() {                        // empty: there is none
    auto player = PlayerStanding::Current();
    const auto objective = player->GetNextObjective();
    const int missing = objective.routes - player->Routes();
    if (missing <= 0 || objective.label.empty()) return {};
    return Format(Localization::Get("hint_home_next_objective"), missing, objective.label);
}
static std::string GoalOfToday() {
    const auto wish = HomeWish::Today();
    return wish ? wish->text : NextGoal();
}
static void Greet(UIManager& ui, const std::string& goal) {
    ui.ShowDialogues({.lines = {Localization::Get("home_greeting") + ' ' + goal}, .side = Dialogue::CharacterSide::RIGHT,
                      .endCallback = {nullptr, &AnnoyingPopupsManager::DequeuePopup}});
}

void HomeGreeting::AfterLongBreak(UIManager& ui) {
    if (!WasAway(NextObjectiveHintDelaySec)) return;
    Preferences::Delete(Ended);
    if (const std::string goal = NextGoal(); !goal.empty()) Greet(ui, goal);
}

class GreetingAnnoyingPopupProvider : public AnnoyingPopupProviderBase {
    bool CanShowPopup() override {
        const bool wrote = AnnoyingPopupsManager::Instance().HasGreeted(AnnoyingPopupsManager::Turn::Inbox);
        return !m_isShown && !wrote && WasAway(HomeGreeting::UntilNextEvening) && !GoalOfToday().empty();
    }
    void ShowPopup() override {
        m_isShown = true;
        Greet(*ApplicationContext::current()->ui(), GoalOfToday());
    }
    bool m_isShown = false;
};
[[maybe_unused]] static const auto before = AnnoyingPopupsManager::Join<GreetingAnnoyingPopupProvider>(
    AnnoyingPopupsManager::Turn::Greeting);

}  // namespace game
