#pragma once
#include "engine/engine.h"

namespace game {

// The way over the airport as a band on the ground.
class TaxiwayPathRibbon : public Component {
public:
    bool IsActive = false, accomplished = false;
    int nextPoint = -1;                                                  // of the way
    void Show(std::vector<Vec3> points, int indexOffset) { IsActive = true; }
    void Hide() { IsActive = false; }
};

}  // namespace game
