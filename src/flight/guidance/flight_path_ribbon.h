#pragma once
#include "engine/engine.h"

namespace game {

class RW_FlightActivity;

// The way through the air as a band that the player follows. Once a second it looks how far he is.
class FlightPathRibbon : public Component {
public:
    bool IsActive = false, accomplished = false, onPath = false;         // there is a way; he is at its end; he is on it
    float currentRun = 0, totalRun = 0;                                  // metres along it
    int nextPoint = -1;                                                  // of the flight's path
    Vec3 nearestPointOnPath{0};

    // From the first point on, which is that one of the flight's path.
    void Show(std::vector<Vec3> points, int indexOffset, std::shared_ptr<RW_FlightActivity> activity = {});
    void Hide();
    void AddOffset(Vec3 offset);

private:
    void Check();
    std::vector<Vec3> _points;
    int _indexOffset = 0;
};

}  // namespace game
