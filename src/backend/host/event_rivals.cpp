#include "backend/host/event_rivals.h"

#include "backend/host/boards.h"

namespace game {

static constexpr int player = -1;

static uint64_t SeedOf(const std::string& contest) { return uint64_t(TextHash(contest.data(), contest.size())) << 24; }
EventRivals::EventRivals(const Titles::PilotsData& pilots, const std::string& contest, int64_t start, int64_t end, int count, int most) :
    m_pilots(pilots), m_seed(SeedOf(contest)), m_start(start), m_end(std::max(start + 1, end)), m_count(std::max(count, 0)), m_most(most) {
    m_curve = Boards::CurveOf(pilots, "event");
}

// How much he has flown until that moment of his life, in usual days. He sleeps eight hours, then flies a few times.
double EventRivals::Work(uint64_t rival, double moment, int flightsADay) const {
    const double today = std::floor(moment);
    // A good day before leaves less for the next.
    auto until = [&](double morning) { return morning + 0.7 * Random(rival ^ uint64_t(morning) << 40).Part(); };
    const double awake = std::clamp(((moment - today) * 24 - 8) / 15, 0.0, 1.0);
    const double flown = std::floor(awake * flightsADay + 0.5) / flightsADay;
    return std::lerp(until(today), until(today + 1), flown);
}

int EventRivals::ScoreOf(int number, int64_t now) const {
    const uint64_t rival = m_seed + uint64_t(number) * 0x10001;
    Random luck(rival);
    const float talent = luck.Part();                 // 0 is the best
    const double hours = luck.Part();                 // where he lives, as a part of the day
    const int flightsADay = luck.Range(2, 6);
    const double late = luck.Part();
    const double begin = std::lerp(double(m_start), double(m_end), late * late * late / 4);              // most come at once
    if (double(now) <= begin) return 0;

    auto work = [&](double moment) { return Work(rival, moment / day + hours, flightsADay); };
    const double before = work(begin), all = work(double(m_end)) - before;
    const double done = all > 0 ? (work(double(std::min(now, m_end))) - before) / all : 1;
    // The first flights bring the most: later ones only improve on them.
    return RoundToInt(float(std::pow(std::clamp(done, 0.0, 1.0), 0.8)) * Boards::OnCurve(m_curve, talent) * float(m_most));
}

std::vector<EventRivals::Place> EventRivals::Ranked(int64_t now, int64_t playersScore) const {
    std::vector<Place> places;
    places.reserve(size_t(m_count) + 1);
    for (int number = 0; number < m_count; ++number) places.push_back({number, ScoreOf(number, now)});
    places.push_back({player, playersScore});
    // Between equals the player is the first, but not before he has flown.
    const int last = playersScore ? player : m_count;
    auto order = [&](const Place& one) { return (one.score << 24) - (one.number == player ? last : one.number); };
    std::ranges::sort(places, std::greater(), order);
    return places;
}
int EventRivals::PlaceOfPlayer(int64_t now, int64_t playersScore) const {
    if (!playersScore) return m_count + 1;
    int place = 1;
    for (int number = 0; number < m_count; ++number) place += ScoreOf(number, now) > playersScore;
    return place;
}
std::string EventRivals::NameOf(int number) const { return Boards::NameOf(m_pilots, "event " + std::to_string(m_seed), number); }
std::string EventRivals::FaceOf(int number) const { return Boards::FaceOf(m_pilots, NameOf(number)); }

}  // namespace game
