#pragma once
#include "engine/engine.h"

namespace game {

ENUM(PriorityLayer, Low, Standard, High)

// What comes first: the higher layer, and within it the higher grade. Any grade beats none.
struct BundlePriority {
    PriorityLayer layer = PriorityLayer::Standard;
    int grade = -1;                                   // below 0: none

    void Set(PriorityLayer newLayer, int newGrade, bool promoteOnly) {
        const bool rises = newLayer >= layer && (newGrade < 0 || newGrade >= grade);
        if (promoteOnly && !rises) return;
        layer = newLayer;
        if (newGrade >= 0) grade = newGrade;
    }
    std::string ToString() const { return Name(layer) + (grade < 0 ? "" : ' ' + std::to_string(grade)); }
    friend auto operator<=>(const BundlePriority& a, const BundlePriority& b) {
        return std::pair(a.layer, std::max(a.grade, -1)) <=> std::pair(b.layer, std::max(b.grade, -1));
    }
    friend bool operator==(const BundlePriority& a, const BundlePriority& b) { return (a <=> b) == 0; }
};

// How often something went wrong, and how badly.
struct PackageErrorPoints {
    static constexpr int SmallErrorPoints = 1, MediumErrorPoints = 5, BigErrorPoints = 10;
    static constexpr int ConsecutiveErrorPointsThreshold = 3;            // from here on it is tried less often
    static constexpr int MaxCumulativeErrorPoints = 10;                  // and from here on not at all
};
class CumulativeErrors {
public:
    void ClearErrorPoints() { m_points = 0; }
    void AddSmallError() { m_points += PackageErrorPoints::SmallErrorPoints; }
    void AddMediumError() { m_points += PackageErrorPoints::MediumErrorPoints; }
    void AddBigError() { m_points += PackageErrorPoints::BigErrorPoints; }
    void Compromise() { m_points = PackageErrorPoints::MaxCumulativeErrorPoints; }
    int GetErrors() const { return m_points; }
    bool HasErrors() const { return m_points > 0; }
    bool HasConsecutiveErrors() const { return m_points >= PackageErrorPoints::ConsecutiveErrorPointsThreshold; }
    bool IsCompromised() const { return m_points >= PackageErrorPoints::MaxCumulativeErrorPoints; }
    std::string ToString() const { return "ErrorPoints: " + std::to_string(m_points); }
private:
    int m_points = 0;
};

}  // namespace game
