#include "pages/hub/home_news.h"

#include "app/texts/localization.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/server_playfab.h"
#include "career/player_data.h"
#include "features/activities/contracts_generator.h"
#include "features/economy/resource_views.h"
#include "features/quests/mission_manager.h"
#include "features/quests/quest_views.h"
#include "foundation/feature_manager.h"
#include "pages/challenge/challenge_flight.h"
#include "pages/challenge/challenge_leaderboard_content.h"
#include "pages/flight_words.h"
#include "pages/flights/way_to_work.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hub/home_content.h"
#include "pages/hub/home_wish.h"
#include "pages/tutorial/hints_manager.h"
#include "services/r_analytics.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"

namespace game {

static std::string Earned(int amount, CurrencyType currency = CurrencyType::SC) {
    return "  +" + ResourceViewManager::Price(currency, amount);
}
static void ShowOnMap(HomeContent& home, const std::string& airplane, const std::shared_ptr<RW_Airport>& hub) {
    RW_Main::SetFlightAirplane(Datasets::current()->GetAirplane(airplane), RW_Main::ProgressionType::Main);
    if (hub) home.GoToWorldMap(hub);
    else home.GoToWorldMap();
}

// ---- What waits for him -----------------------------------------------------------------------------------------------------------------

// Once the career has ended the map has flights for others only, and the large key alone leads to contracts.
static void AddContract(const PlayerData& player, std::vector<HomeNews>& all) {
    if (player.IsEndOfGame()) return;
    for (auto& contract : player.userContracts)
        if (contract->IsCompleted())
            all.push_back({"gift",
                Localization::Get("flightlist_contract_completed_title") +
                    Earned(contract->TrueReward(), contract->IsPremiumReward() ? CurrencyType::HC : CurrencyType::SC),
                [contract](HomeContent& home) { ShowOnMap(home, contract->AirplaneID, contract->AirportHub()); }, true});
}

// The map has a film of it.
static void AddHub(std::vector<HomeNews>& all) {
    if (auto hub = HintsManager::Instance().NewHub())
        all.push_back({"map-marker-plus", Localization::Labelled(Localization::Get("flightlist_new_airport"), hub->Name),
            [hub](HomeContent& home) { home.GoToWorldMap(hub); }, true});
}

// Those who are back are paid off from here, all at once.
static void AddPilots(const PlayerData& player, std::vector<HomeNews>& all) {
    std::vector<std::shared_ptr<UserWorkerData>> back;
    int pay = 0, free = 0;
    for (auto& pilot : player.userWorkers) {
        if (!pilot->IsActive()) ++free;
        else if (pilot->IsCollectable()) back.push_back(pilot), pay += pilot->AccumulatedReward();
    }
    if (!back.empty()) {
        const std::string who = back.size() == 1 ? Localization::Get("flightlist_workercontract_state_landed")
                                                 : Format(Localization::Get("home_pilots_back"), int(back.size()));
        all.push_back({"account-check", who + Earned(pay), [back](HomeContent&) {
            for (auto& pilot : back) ServerPlayFab::current()->flightActivityAPI->CollectWorkerActivity(pilot->WorkerID);
        }, true});
    }

    if (const auto idle = ContractsGenerator::OfferForFreeAirplane(); free && idle && !player.IsEndOfGame())
        all.push_back({"account", Format(Localization::Get("home_pilots_free"), free),
            [offer = idle](HomeContent& home) { ShowOnMap(home, offer->AirplaneID, RW_Main::GetAirport(offer->AirportHubID)); }, true});
}

static void AddExam(const PlayerData& player, std::vector<HomeNews>& all) {
    auto exam = player.GetInProgressLicense("");
    if (exam && player.GetRemainingTime(*exam) <= 0)
        all.push_back(
            {"certificate", Format(Localization::Get("hint_hangar_pendingex"), exam->LicenseName, FlightWords::Airplane(exam->AirplaneID)),
                [id = exam->AirplaneID](HomeContent& home) { LicensesContent::Open(home, id); }, true});
    if (exam || player.HasAnyRouteToOpen() || !player.userContracts.empty()) return;

    // All his routes are open: what he can afford brings more.
    auto wishes = player.GetNextAvailableLicenses();
    for (auto& airplane : player.GetNextAvailableAircrafts()) wishes.push_back(airplane);
    std::erase_if(wishes, [&](auto& wish) { return WayToWork::PriceOf(player, *wish) > player.Balance(CurrencyType::SC); });
    if (!wishes.empty())
        all.push_back({"map", Localization::Get("hint_worldmap_noroutes"),
            [id = wishes[0]->AirplaneID](HomeContent& home) { LicensesContent::Open(home, id); }, true});
}

static void AddChallenge(const PlayerData& player, std::vector<HomeNews>& all) {
    auto* challenge = player.userTournamentSubscriptionData.get();
    if (challenge && challenge->isValid() && challenge->state() == UserTournamentSubscriptionData::State::COLLECTABLE)
        all.push_back(
            {"flag-checkered", Localization::Get("spending_event_collect_your_prize"), [](HomeContent& home) { home.GoToWorldMap(); }, true});

    // Each day another one, until he takes part or it ends: then the map asks for the next.
    const bool isOpen = challenge && challenge->isValid() && !challenge->isSubscribed() && challenge->durationTimer.currentTiming() > 0;
    if (isOpen && player.Routes() && !FeatureManager::HasNoChallenges)
        all.push_back({"flag-checkered", Format(Localization::Get("leaderboard_challenge_title"), ChallengeFlight::Title()),
            [](HomeContent&) { ChallengeLeaderboardContent::Open(); }, true});
}

static void AddGoal(const PlayerData& player, std::vector<HomeNews>& all) {
    if (auto wish = HomeWish::Today()) return all.push_back({"flag", wish->text, wish->open});
    const auto goal = player.GetNextObjective();
    const int missing = goal.routes - player.Routes();
    if (!goal.label.empty() && missing > 0)
        all.push_back({"flag", Format(Localization::Get("hint_home_next_objective"), missing, goal.label),
            [](HomeContent& home) { home.GoToWorldMap(); }});
}

// He may look at them from here, too.
static void AddQuests(std::vector<HomeNews>& all) {
    auto& quests = MissionManager::Instance();
    if (const int left = quests.IsActive() ? quests.GetAllActiveMissionsCount() : 0)
        all.push_back(
            {"checkbox-marked-circle", Format(Localization::Get("home_quests"), left), [](HomeContent&) { MissionPanelView::Toggle(); }});
}

// ---- The weather ------------------------------------------------------------------------------------------------------------------------

static void AddWeather(const PlayerData& player, std::vector<HomeNews>& all) {
    auto alerts = RW_Main::MapAlerts;
    std::ranges::stable_partition(
        alerts, [&](auto& alert) { return std::ranges::find(player.userAirports, alert.Airport) != player.userAirports.end(); });
    for (auto& alert : alerts | std::views::filter(FlightWords::IsNews))
        all.push_back({FlightWords::WeatherIcon(*alert.Airport->CurrentWeather()), FlightWords::News(alert),
            [airport = alert.Airport](HomeContent& home) {
                RAnalytics::DesignEvents("MAINMENU", "WeatherAlertToMap", GAEvents::PlayerLevel());
                home.GoToWorldMap(RW_Main::Airport = airport);
            }});
}

std::vector<HomeNews> HomeNews::All() {
    std::vector<HomeNews> all;
    auto player = PlayerData::Current();
    if (!player) return all;
    AddContract(*player, all);
    AddHub(all);
    AddPilots(*player, all);
    AddExam(*player, all);
    AddChallenge(*player, all);
    Gathering(all);
    AddGoal(*player, all);
    AddQuests(all);
    AddWeather(*player, all);
    return all;
}

}  // namespace game
