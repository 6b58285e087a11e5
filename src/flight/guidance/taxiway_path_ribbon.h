#pragma once
#include "flight/guidance/guidance_ribbon.h"

namespace game {

class CrossPathAINav;

// The way over the airport. Who leaves it, stands about or overtakes somebody he should have let pass loses points.
class TaxiwayPathRibbon : public GuidanceRibbon {
public:
    float distanceFromPath = 5000;                                       // metres, by the last look
    bool waitsForTower = false;                                          // at its end

    void Show(std::vector<Vec3> points, int indexOffset);
    // He is at its end: what is left up to where he may have to wait is only shown, and then the way onto the runway.
    void ShowEnd(std::vector<Vec3> points);
    void LeadOntoRunway();
    float GetPathLengthToNearestPoint(Vec3 endPoint) const;              // metres along it
    Vec3 GetPointOnPath(float lengthFromStart, Vec3& dir) const;         // and which way it leads there
    bool HasToWait() const;                                              // for the tower's word, or until others have passed
    static void Take(float points, const char* why);                     // from the taxi score; half as much on a whole flight

protected:
    void Build(std::vector<Vec3> points) override { way.Set(std::move(points), 40); }
    void Check() override;
    void Hidden() override;

private:
    void HideBehindHim();
    void CheckIdle();
    void WatchCrossings();
    void HandleAircraftStart(CrossPathAINav& airplane);
    void HandleAircraftCrossPoint(CrossPathAINav& airplane);
    void CheckCrossing();

    float m_limit = 200, m_advance = 20;                                 // metres off it; ahead, where the next point is looked for
    float m_firstIdleAlertTime = 60, m_secondIdleAlertTime = 90, m_idleTime = 0;     // seconds
    bool m_firstIdleAlertEnabled = false, m_secondIdleAlertEnabled = false;
    Ref<CrossPathAINav> m_airplaneCross;                                 // that the player has to let pass,
    float m_xRelativePosition = 0;                                       // and on which side of its way he was: 1 or -1
    FIELDS(m_limit, m_advance)
};

}  // namespace game
