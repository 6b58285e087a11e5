#pragma once
#include "ui/update_every_base.h"

namespace game {

// The weather radar: paints the cells of a flight, and tells how dangerous the one is that the airplane flies through.
class WeatherManager : public UpdateEveryBase {
public:
    static constexpr float Range = 33336;                                // metres across the picture, around the navigation target
    std::shared_ptr<Texture> meteoTexture;                               // 256 x 256, what the cockpit shows
    float targetRisk = 0;                                                // 0 clear air, 0.02 green, 0.4 yellow, 0.6 red, 0.8 magenta
    float downForce = 25'000;
    Color empty{0, 0, 0, 0};

    void initFromWheaterTemplate(int index);                             // the pictures in content/WeatherTemplate; 0: clear

protected:
    void OnCreate() override;
    void UpdateEvery() override;

private:
    int m_weatherTemplateIndex = -1;
    FIELDS(downForce, empty)
};

}  // namespace game
