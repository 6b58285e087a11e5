#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/client/server_api.h"
#include "backend/login/social_login_check.h"
#include "career/player_data.h"
#include "services/social_network.h"
#include "world/rw_main.h"

// A contract opens an air route. Air routes bring levels, hubs and hired pilots; levels bring ranks.
namespace game {

void PlayerStanding::InitLevelRoute(const OrderedMap<std::string, int>& statistics) {
    if (auto level = statistics.find("Level"); level != statistics.end()) {
        const int before = std::exchange(m_level, std::max(1, level->second)),
                  rank = std::exchange(m_rank, m_tables->GetRankByLevel(m_level));
        LevelUpdated(before, m_level);
        RankUpdated(rank, m_rank);
    }
    if (auto routes = statistics.find("Route"); routes != statistics.end()) m_routes = routes->second, RouteUpdated();
}

// ---- Air routes -------------------------------------------------------------------------------------------------------------------------
void PlayerStanding::InitAirRoutes(const std::vector<AirRouteRecord>& routes) {
    userAirRoutes.clear();
    userUniqueAirRoutes.clear();
    for (auto& record : routes) {
        const auto& route = userAirRoutes.emplace_back(record);
        if (std::ranges::find(userUniqueAirRoutes, route) == userUniqueAirRoutes.end()) userUniqueAirRoutes.push_back(route);
    }
    userAirports.clear();
    userAirportsPlayable.clear();
    WasEndOfGame = m_isEndOfGame;
    UpdateUserAirports(false);
}
void PlayerData::OpenAirRoute(const AirRouteRecord& record) {
    const UserAirRouteData route(record);
    userAirRoutes.push_back(route);
    if (std::ranges::find(userUniqueAirRoutes, route) == userUniqueAirRoutes.end()) userUniqueAirRoutes.push_back(route);
    ++m_routes;
    UpdateLevel();
    UpdateUserAirports(true);
    UpdateUserWorkers();

    static constexpr int milestones[] = {
        2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 20, 25, 30, 35, 40, 45, 50, 60, 70, 80, 90, 100, 150, 200, 250, 300, 400, 500, 600, 700};
    if (std::ranges::find(milestones, m_routes) != std::end(milestones)) SocialNetwork::Get().LogEvent(Format("ROU_{0:000}", m_routes));
    RouteUpdated();
}
void PlayerData::UpdateLevel() {
    auto next = m_tables->GetLevelDataInfo(m_level + 1);
    if (!next) return;
    if (m_routes >= next->Route) {
        const int level = m_level, rank = m_rank;
        m_level = Rules::LevelAfterRoute(*m_tables, m_level, m_routes);
        m_rank = m_tables->GetRankByLevel(m_level);
        if (m_rank != rank) RankUpdated(rank, m_rank), RankUp(rank, m_rank);
        LevelUpdated(level, m_level);
        LevelUp(level, m_level);
    } else if ((m_level == 1 || m_level % 2 == 0) && m_routes == next->Route - 1) {
        // One route before a new level is a good moment to ask, unless this route brings something by itself.
        const bool newHub = std::ranges::any_of(m_tables->hubData, [&](auto& hub) { return hub->Route == m_routes; });
        if (!newHub && !WillUnlockWorker(m_routes)) SocialLoginCheck::CheckSocialLogin();
    }
}

void PlayerStanding::UpdateUserAirports(bool announce) {
    for (auto& hub : m_tables->hubData) {
        if (int(userAirRoutes.size()) < hub->Route) continue;
        auto airport = RW_Main::GetAirport(hub->Hub);
        if (!airport) continue;                       // logged
        m_isEndOfGame = airport->Ident == RW_Main::EndOfGameAirport->Ident;
        auto add = [&](auto& airports) {
            if (std::ranges::find(airports, airport) != airports.end()) return false;
            airports.push_back(airport);
            return true;
        };
        if (!m_isEndOfGame) add(userAirportsPlayable);
        if (add(userAirports) && announce) AirportsUpdated(airport);
    }
}
int PlayerStanding::GetRemainingRoutesCountFor(const std::string& airportIdent) const {
    for (auto& hub : m_tables->hubData) if (hub->Hub == airportIdent) return hub->Route - int(userAirRoutes.size());
    return -1;
}
bool PlayerData::CanOpenAirRouteWithAirplane(const std::string& airplaneID) const {
    auto exam = GetInProgressLicense(airplaneID);
    return CanOpenAirRoute() && (!exam || exam->AirplaneID != airplaneID);
}

// ---- Levels and ranks -------------------------------------------------------------------------------------------------------------------
std::pair<int, int> PlayerStanding::GetRouteCountLimits(int level) const {
    auto row = m_tables->GetLevelDataInfo(level), next = m_tables->GetLevelDataInfo(level + 1);
    return {row ? row->Route : 0, next ? next->Route : 0};
}
std::pair<int, int> PlayerStanding::GetLevelCountLimits(int rank) const {
    auto row = m_tables->GetRankDataInfo(rank), next = m_tables->GetRankDataInfo(rank + 1);
    return {row ? row->Level : 1, rank >= m_tables->GetMaxRank() || !next ? m_tables->GetMaxLevel() : next->Level};
}
PlayerStanding::Objective PlayerStanding::GetNextObjective() const {
    Objective objective;
    auto offer = [&](int routes, const std::string& label) {
        if (objective.label.empty() || routes < objective.routes) objective = {routes, label};
    };
    for (auto& rank : m_tables->rankData) {
        if (rank->Level <= m_level) continue;
        for (auto& level : m_tables->levelData)
            if (level->Level == rank->Level) offer(level->Route, Localization::Get(LocalizationKeys::Ranking::GetRankTitleKey(rank->Rank)));
        break;
    }
    for (auto& level : m_tables->levelData) {
        if (level->Level <= m_level) continue;
        offer(level->Route, Localization::Get("profile_level") + " " + std::to_string(level->Level));
        break;
    }
    for (auto& hub : m_tables->hubData) {
        if (hub->Route <= m_routes) continue;
        auto airport = hub->Hub == RW_Main::EndOfGameAirport->Ident ? nullptr : RW_Main::GetAirport(hub->Hub);
        if (airport) offer(hub->Route, airport->Name);
        break;
    }
    return objective;
}

// ---- Hired pilots -----------------------------------------------------------------------------------------------------------------------
bool PlayerData::WillUnlockWorker(int routes) const {
    auto row = m_tables->GetWorkersData(routes);
    return row && int(userWorkers.size()) < row->Worker;
}
void PlayerData::UpdateUserWorkers() {
    if (!m_tables->GetWorkersData(m_routes)) return;
    const bool first = userWorkers.empty();
    while (WillUnlockWorker(m_routes)) {
        // as the server counts them
        userWorkers.push_back(std::make_shared<UserWorkerData>(WorkerRecord{.WorkerID = int(userWorkers.size()) + 1}));
        WorkerAdded();
    }
    CareerEvents::WorkersCounted();
    if (first && !userWorkers.empty()) WorkersUnlocked();
}
void PlayerData::InitWorkers(const std::vector<WorkerRecord>& workers) {
    userWorkers.resize(std::min(userWorkers.size(), workers.size()));
    for (size_t i = 0; i < workers.size(); ++i) {     // the same objects go on: pages follow their countdown
        if (i < userWorkers.size()) userWorkers[i]->Update(workers[i]);
        else userWorkers.push_back(std::make_shared<UserWorkerData>(workers[i]));
    }
}

// ---- Statistics -------------------------------------------------------------------------------------------------------------------------
void PlayerData::UpdateStatistics(const FlownFlight& flight) {
    auto count = [&](auto& records, const std::string& id) {
        if (id.empty()) return;
        records[id].StatisticID = id;
        Rules::Count(records[id], flight);
    };
    count(aircraftStatistic, flight.AirplaneID);
    count(airportsStatistic, flight.AirportID);
}
float PlayerData::PremiumFactor(const std::string& id) const {
    auto* known = GetAircraftStatisticFromID(id);
    return known && known->IsPremium ? known->PremiumMultiplier : 1;
}

}  // namespace game
