#pragma once
#include "ui/update_every_base.h"

namespace game {

// Lets the scene's wind blow as it blows the player's airplane, for trees, smoke and rain.
class AircraftWind : public UpdateEveryBase {
protected:
    void OnCreate() override { wind = node->Get<WindZone>(); }
    void OnUpdate() override;
    void UpdateEvery() override;
private:
    Ref<WindZone> wind;
};

}  // namespace game
