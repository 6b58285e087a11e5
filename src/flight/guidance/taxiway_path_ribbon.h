#pragma once
#include "flight/guidance/guidance_ribbon.h"

namespace game {

// The way over the airport. Who leaves it, stands about or overtakes somebody he should have let pass loses points.
class TaxiwayPathRibbon : public GuidanceRibbon {
public:
    float distanceFromPath = 5000;                                       // metres, by the last look

    void Show(std::vector<Vec3> points, int indexOffset);
    float GetPathLengthToNearestPoint(Vec3 endPoint) const;              // metres along it
    Vec3 GetPointOnPath(float lengthFromStart, Vec3& dir) const;         // and which way it leads there

protected:
    void Build(std::vector<Vec3> points) override { way.Set(std::move(points), 40); }
    void Check() override;
    void Hidden() override { idleTime = 0, firstIdleAlertEnabled = secondIdleAlertEnabled = false; }

private:
    void CheckIdle();
    static void Take(float points);                                      // half as much on a whole flight

    float limit = 200, advance = 20;                                     // metres off it; ahead, where the next point is looked for
    float firstIdleAlertTime = 60, secondIdleAlertTime = 90, idleTime = 0;           // seconds
    bool firstIdleAlertEnabled = false, secondIdleAlertEnabled = false;
    FIELDS(limit, advance)
};

}  // namespace game
