#pragma once
#include "backend/titledata/datasets.h"
#include "career/user_air_route_data.h"
#include "world/flights/player_career.h"

namespace game {

// How far he has come: air routes bring levels and hubs, levels bring ranks. One part of PlayerData, for those who ask for no more.
class PlayerStanding : public PlayerCareer {
public:
    using Airport = std::shared_ptr<RW_Airport>;
    static PlayerStanding* Current();                 // null before the login

    static inline Event<int, int> LevelUpdated, LevelUp, RankUpdated, RankUp;        // before, now. Up: by an air route, just now
    static inline Event<> RouteUpdated, MaxRouteUpdated;                 // air routes that he has; that he may have
    static inline Event<const Airport&> AirportsUpdated;                 // a new hub

    int Level() const override { return m_level; }
    int Rank() const { return m_rank; }
    int Routes() const override { return m_routes; }
    std::vector<UserAirRouteData> userAirRoutes, userUniqueAirRoutes;    // all that were opened; each once
    int userMaxAirRouteNumber = 0;                    // that his licences allow
    std::vector<Airport> userAirports, userAirportsPlayable;             // his hubs; without the one that ends the career
    std::vector<Airport> AirportsPlayable() const override { return userAirportsPlayable; }
    bool IsEndOfGame() const override { return m_isEndOfGame; }
    bool WasEndOfGame = false;                        // before the hubs were told anew

    bool HasAnyRouteToOpen() const { return int(userAirRoutes.size()) < userMaxAirRouteNumber; }
    std::pair<int, int> GetRouteCountLimits(int level) const;            // with how many air routes it begins, and the next one
    std::pair<int, int> GetLevelCountLimits(int rank) const;             // the same for ranks, in levels
    struct Objective { int routes = 0; std::string label; };
    Objective GetNextObjective() const;               // what comes next: a rank, a level or a hub
    int GetRemainingRoutesCountFor(const std::string& airportIdent) const;           // until it is his hub; -1 when it can't be

protected:
    explicit PlayerStanding(Ref<Datasets> tables) : m_tables(std::move(tables)) {}
    void InitLevelRoute(const OrderedMap<std::string, int>& statistics);
    void InitAirRoutes(const std::vector<AirRouteRecord>& routes);
    void UpdateUserAirports(bool announce);

    Ref<Datasets> m_tables;
    int m_level = 1, m_rank = 1, m_routes = 0;
    bool m_isEndOfGame = false;
};

}  // namespace game
