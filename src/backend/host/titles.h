#pragma once
#include "backend/requests/advertisements.h"
#include "backend/titledata/title_tables.h"
#include "model/charter_fleet.h"
#include "model/skill_tree.h"

#include <typeindex>

namespace game {

constexpr int minute = 60, hour = 3600, day = 86400;  // seconds, for all of the backend

// All that the embedded host knows about the game, from content/backend/: the tables that it hands out, in title/, and its own.
class Titles : public TitleTables {
public:
    Titles();
    TitleData texts;                                  // as they are handed out
    void DealOffers(int64_t now);                     // which things of the shop cost less, today and in the days to come

    struct NewPlayerData {
        OrderedMap<std::string, int64_t> Currencies;  // by code: "SF"
        int Level = 1, Route = 0;
        AirlineRecord Airline;
        std::vector<std::string> Licenses, Exams;     // passed; ready to be taken
        std::vector<UserConsumableData> Consumables;
        FIELDS(Currencies, Level, Route, Airline, Licenses, Exams, Consumables)
    } newPlayer;
    struct GiftCode { std::string code, currency; int amount = 0; FIELDS(code, currency, amount) };
    std::vector<GiftCode> giftCodes;                  // for the currency's code: "SF"
    SkillTreeData skillTree;
    std::vector<AdPlacementData> adPlacements;
    struct DailyOffer { std::string Item; int Amount = 0, Price = 0; FIELDS(Item, Amount, Price) };      // no amount: the usual one
    std::vector<DailyOffer> dailyOffers;

    struct CharterFleetData {
        std::vector<std::string> airports;
        OrderedMap<std::string, CharterAirplaneData> airplanes;
        struct Flights {                              // how they are made
            int perAirport = 0, expires = 0, cooldown = 0;               // seconds
            float emergencyRatio = 0;
            OrderedMap<std::string, float> kinds;     // weights
            std::vector<float> landings;              // pay, from and to: in landings of the player's best licence
            float perLicense = 0;                     // so much more with each licence of the airplane after its first
            struct Points { float share = 0; int value = 0; FIELDS(share, value) } pilotPoints;
            FIELDS(perAirport, expires, cooldown, emergencyRatio, kinds, landings, perLicense, pilotPoints)
        } flights;
        FIELDS(airports, airplanes, flights)
    } charterFleet;

    // The other pilots, who are made up: names, and what the best, the middling and the weakest achieve in each kind of competition.
    struct PilotsData {
        std::vector<std::string> first, last, nicknames, countries;
        std::vector<std::string> women;               // whose first names these are
        struct Faces { std::vector<std::string> women, men; FIELDS(women, men) } faces;                  // pictures
        float nicknameShare = 0;
        OrderedMap<std::string, std::vector<float>> curves;
        FIELDS(first, last, nicknames, countries, women, faces, nicknameShare, curves)
    } pilots;

    // A table that one feature alone reads, content/backend/NAME.json: it says so in its own file.
    //     const auto& messages = player.titles.Table<std::vector<MessageRow>>("Messages");
    template<class T> const T& Table(const std::string& name) const {
        auto& kept = m_tables[{name, typeid(T)}];
        if (!kept) {
            auto table = std::make_shared<T>();
            Resources::Read("backend/" + name, *table);
            kept = table;
        }
        return *static_cast<const T*>(kept.get());
    }
    template<class T> void SetTable(const std::string& name, T table) const {
        m_tables[{name, typeid(T)}] = std::make_shared<T>(std::move(table));
    }

private:
    void SellPaint();
    mutable std::map<std::pair<std::string, std::type_index>, std::shared_ptr<const void>> m_tables;
};

}  // namespace game
