#pragma once
#include "ui/update_every_base.h"

namespace game {

// Lets the scene's wind blow smoke and dust the way in which it blows the player's airplane.
class AircraftWind : public UpdateEveryBase {
protected:
    void OnCreate() override { m_wind = node->Get<WindZone>(); }
    void UpdateEvery() override;
private:
    Ref<WindZone> m_wind;
};

}  // namespace game
