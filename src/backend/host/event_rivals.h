#pragma once
#include "backend/host/titles.h"

namespace game {

// Who competes with the player in a live event. Each rival has his talent, his hours, his good and his bad days, and all of it follows from
// his number: how far he is at a moment is worked out at once, however long the event runs, and nothing of him is stored.
class EventRivals {
public:
    EventRivals(const Titles::PilotsData& pilots, const std::string& contest, int64_t start, int64_t end, int count, int mostPoints);

    int ScoreOf(int number, int64_t now) const;

    struct Place { int number = 0; int64_t score = 0; };                 // the number of the player is -1
    std::vector<Place> Ranked(int64_t now, int64_t playersScore) const;  // all of them, the best first
    int PlaceOfPlayer(int64_t now, int64_t playersScore) const;          // from 1
    std::string NameOf(int number) const;
    std::string FaceOf(int number) const;

private:
    double Work(uint64_t rival, double day, int flightsADay) const;
    const Titles::PilotsData& m_pilots;
    std::vector<float> m_curve;                       // what part of the points they end with
    const uint64_t m_seed;
    const int64_t m_start, m_end;                     // Unix seconds
    const int m_count, m_most;
};

}  // namespace game
