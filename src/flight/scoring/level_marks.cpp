/*
 * Keeps marks between 0 and 1 together with what each reason has cost them. Lose books what was
 * really taken, Forgive gives that back, and Why names the dearest reason. LevelMarks builds on
 * this to undo a landing or return to an earlier state.
 */
#include "flight/scoring/level_marks.h"

namespace game {

std::vector<Mark::Cost>::iterator Mark::CostOf(std::string_view why) {
    return std::ranges::find(m_costs, why, [](auto& cost) { return std::string_view(cost.first); });
}
// The pointer why is kept, so its text must outlive the mark, as a literal does.
void Mark::Lose(float points, const char* why) {
    const float before = m_value;
    *this = m_value - points;
    // What the clamp let through is what counts: at 0.3, losing 0.5 costs 0.3, so Forgive can't
    // give back more than was taken.
    const float lost = before - m_value;
    const auto known = CostOf(why);
    if (known != m_costs.end()) known->second += lost;
    else if (lost > 0) m_costs.emplace_back(why, lost);
}
void Mark::Forgive(std::string_view why) {
    const auto known = CostOf(why);
    if (known == m_costs.end()) return;
    *this = m_value + known->second;
    m_costs.erase(known);
}
std::string Mark::Why() const {
    const auto most = std::ranges::max_element(m_costs, {}, [](auto& cost) { return cost.second; });
    return m_value < 1 && most != m_costs.end() ? most->first : "";
}

void LevelMarks::ForgetLanding() {
    // A new Mark drops the old costs as well; assigning a plain 0 would keep them.
    Landing = Mark(0);
    VerticalLandingSpeed = -999;
    FlightPath.Forgive("cost_aside");
}
void LevelMarks::GoBackTo(const LevelMarks& then) {
    FlightPath = then.FlightPath;
    Comfort = then.Comfort;
    Landing = then.Landing;
    TaxiwayPath = then.TaxiwayPath;
    Gate = then.Gate;
    Engines = then.Engines;
    VerticalLandingSpeed = then.VerticalLandingSpeed;
}

const char* HeadlineOf(const std::vector<float>& marks, float mean) {
    constexpr float weak = 0.5f, poor = 0.25f;         // beside a poor one no praise is believed
    const bool isPraised = mean >= weak && std::ranges::none_of(marks, [](float mark) { return mark < poor; });
    return isPraised ? "mission_end_ok_title" : "mission_end_weak_title";
}

}  // namespace game
