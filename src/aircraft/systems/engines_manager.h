#pragma once
#include "aircraft/systems/engine.h"

namespace game {

// What all engines together give in this step, 0 to 1.
struct EnginePowerResult {
    float powerLeft = 0, powerRight = 0, powerFactor = 0;
    float powerBalance = 0;                                              // above 0: the right ones push harder
    EngineNoiseData noiseData;
    int numberOfEngineWord = 0;                                          // that run
};

// The engines of an airplane, at most four.
class EnginesManager : public Component {
public:
    std::vector<Ref<Engine>> engines;                                    // all below it, from the left
    float explosionMultiplicator = 1;

    Engine& operator[](int i) const { return *engines.at(size_t(i)); }
    bool hasPower() const;                                               // any that runs, or could
    EnginePowerResult getPowerFactor();
    EngineNoiseData getReplayNoiseData();
    void setAveragePowerRequested(float power) { for (auto& engine : engines) engine->requestPower = power; }
    void SetEfficencyForAllEngines(float ef) { for (auto& engine : engines) engine->SetEfficency(ef); }
    void SetExplosionForce(float force) { for (auto& engine : engines) engine->explosionForce = explosionMultiplicator * force; }

protected:
    void OnCreate() override;
    FIELDS(explosionMultiplicator)
};

}  // namespace game
