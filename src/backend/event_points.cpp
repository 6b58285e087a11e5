#include "backend/event_points.h"

namespace game::Rules {

int EventAirplane::Capacity() const {
    const bool isBetter = upgrade && upgrade->cargoCapacity > 0;
    return (isBetter ? upgrade->cargoCapacity : factoryCapacity) + addedCapacity;
}

// Half of the points are for how much arrives, the rest for its condition and for the time.
static CargoScoreCompounds PartsOf(const EventFlown& flown) {
    constexpr float usualLoad = 12;                   // places of a small freighter: what a task's points are meant for
    constexpr float unhurried = 0.25f;                // with that part of the time left, nobody has to be quicker
    const TaskCargoData& cargo = *flown.cargo;
    const auto points = float(flown.availablePoints);

    const int places = flown.airplane.Capacity();
    const float load = places > 0 ? float(places) / usualLoad : 1;
    const float broken = (1 - flown.grade) * float(std::max(cargo.Sensitivity, 1));
    const float timeLeft = cargo.Time > 0 ? 1 - flown.seconds / float(cargo.Time) : 1;
    return {
        .Capacity = RoundToInt(points * 0.5f * flown.grade * load),
        .TimeLeft = RoundToInt(points * 0.2f * Clamp01(timeLeft / unhurried)),
        .CargoCondition = RoundToInt(points * 0.3f * Clamp01(1 - broken)),
    };
}

LiveOpsEventGetScoreResponse PointsOf(const EventFlown& flown) {
    LiveOpsEventGetScoreResponse score;
    if (flown.cargo) score.Cargo.emplace();
    if (!(flown.grade > 0)) return score;

    // Better cargo airplanes carry more, others earn more.
    if (flown.cargo) {
        score.Cargo = PartsOf(flown);
        score.BaseScore = score.Cargo->Capacity + score.Cargo->CargoCondition + score.Cargo->TimeLeft;
    } else {
        score.BaseScore = RoundToInt(flown.grade * float(flown.availablePoints));
        const float factor = flown.airplane.upgrade ? flown.airplane.upgrade->scoreMultiplier : 1;
        score.UpgradeBonus = RoundToInt(float(score.BaseScore) * std::max(0.f, factor - 1));
    }

    const auto& favourites = flown.bonus.ActivityPlanes;
    const bool isFavourite = std::ranges::find(favourites, flown.airplane.id) != favourites.end();
    if (isFavourite) score.TaskBonus = flown.bonus.BonusPoints;
    score.TaskScore = score.BaseScore + score.UpgradeBonus + score.TaskBonus;
    return score;
}
int WithAccount(int64_t points, float accountFactor) { return RoundToInt(float(points) * accountFactor); }

}  // namespace game::Rules
