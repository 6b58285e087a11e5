#pragma once
#include "backend/clubs/kept_club.h"
#include "backend/host/titles.h"
#include "backend/requests/clubs.h"

namespace game {

// The clubs and pilots that are made up. Number 17 is the same whenever somebody looks, so nothing of them is stored; their hours grow as
// they fly. May be used on any thread.
class ClubsCatalogue {
public:
    explicit ClubsCatalogue(const Titles& titles);

    struct Topic {                                    // something that people talk about
        std::string name;
        float chance = 0;                             // that somebody answers
        int answers = 0;                              // text keys: club_NAME_1, club_NAME_2 ...
        std::vector<std::string> words;               // how it begins, in all languages
        FIELDS(name, chance, answers, words)
    };
    // for all up to that place; 0: for everybody
    struct Prize { int place = 0; std::vector<Reward> rewards; FIELDS(place, rewards) };
    struct Table {                                    // content/backend/Clubs.json
        struct Calendar { int64_t from = 0; int days = 0; FIELDS(from, days) } season;
        int clubs = 0;
        std::vector<int> members;                     // from and to
        float inviteOnly = 0, closed = 0, worldwide = 0;                 // shares of all
        std::vector<std::string> logos, names;
        OrderedMap<std::string, int> lines;           // how many texts there are of each kind: "welcome" has club_welcome_1 ...
        std::vector<std::string> moods;               // the topic that answers each chat line
        std::vector<Topic> topics;                    // the first whose word is found counts
        std::vector<Prize> prizes;                    // when a season ends
        OrderedMap<std::string, int> clocks;          // hours from UTC, by country
        FIELDS(season, clubs, members, inviteOnly, closed, worldwide, logos, names, lines, moods, topics, prizes, clocks)
    } table;

    int CountOf(const std::string& kind) const {
        auto count = table.lines.find(kind);
        return count == table.lines.end() ? 0 : count->second;
    }
    static std::string KeyOf(const std::string& kind, int number) { return "club_" + kind + "_" + std::to_string(number); }

    // ---- Seasons ----------------------------------------------------------------------------------------------------------------
    Season SeasonOf(int number) const;
    int SeasonAt(int64_t now) const;                  // its number, from 1

    // ---- Pilots -----------------------------------------------------------------------------------------------------------------
    std::string NameOf(int pilot) const;
    int LevelOf(int pilot, int64_t now) const;
    int RankOf(int level) const;
    float EagernessOf(int pilot) const;               // 0: flies once in a while, 1: every evening
    bool IsAwake(int pilot, int64_t now) const;       // and may look at his phone
    int64_t WakesUp(int pilot, int64_t now) const;    // when he will; now, if he is
    struct Flown { float hours = 0; int64_t last = 0; };
    Flown Flies(int pilot, const Season& season, int64_t from, int64_t until) const;
    float FliesLately(int pilot, int64_t now) const;  // hours, in this season and the one before

    // ---- Clubs ------------------------------------------------------------------------------------------------------------------
    KeptClub MakeClub(int number) const;              // from 1
    Member Show(const KeptMember& member, const Season& season, int64_t now) const;
    User Show(const KeptRequest& request, int64_t now) const;
    Club Show(const KeptClub& club, const Season& season, int64_t now) const;
    float PointsOf(const KeptClub& club, const Season& season, int64_t now) const;

    // ---- All clubs: the made-up ones, but for those that are kept -----------------------------------------------------------------
    using Kept = std::map<int64_t, KeptClub>;
    struct Place {
        float points = 0;
        int64_t club = 0;
        bool isKept = false;                          // somebody real is in it, or was
        // Between equals the made-up ones come first: a season begins with all at zero, and nobody has a medal before he has flown.
        bool IsBefore(const Place& other) const {
            return std::tuple(-points, isKept, club) < std::tuple(-other.points, other.isKept, other.club);
        }
    };
    // When made-up clubs were counted last: once an hour, else two pages would show two places within seconds.
    int64_t LastCount(const Season& season, int64_t now) const;
    std::vector<Place> Places(const Kept& kept, const Season& season, int64_t now) const;        // the first one first
    Ranking PlaceOf(int64_t club, const std::vector<Place>& places) const;
    RankingResponse GetRanking(const Kept& kept, int season, int page, int64_t own, int64_t now) const;
    struct Wish {
        std::string name, countryCode;                // "" and "world": any
        int minPoints = 0, maxPoints = INT_MAX, minRank = 0;
        bool notClosed = false, notFull = false;
    };
    SearchResponse Search(const Kept& kept, const Wish& wish, int64_t now) const;

private:
    KeptClub ClubOf(const Kept& kept, int64_t id) const;
    int SizeOf(int club) const;                       // as it is made
    User PilotOf(int pilot, int64_t now) const;       // without his hours
    size_t HomeOf(int pilot) const;                   // his country's place in the list
    int HourOf(int pilot, int64_t now) const;         // by his clock
    Titles::PilotsData m_pilots;
    std::vector<int> m_clocks;                        // hours from UTC, by country
    std::vector<int> m_firstLevels;                   // of each rank
    std::map<std::string, std::string> m_texts;       // what made-up clubs say about themselves, in the player's language
};

}  // namespace game
