/*
 * Gives the values an airplane starts with, by whether it begins in the air or on the ground; Init
 * can be called again to switch between the two, but it leaves tanks, flaps and efficiencies
 * alone.
 */
#pragma once
#include "aircraft/systems/engine.h"
#include "aircraft/pilot_input.h"

namespace game {

// How an airplane begins its flight.
class InitialAircraftState {
public:
    float startTankLeft = 0.1f, startTankRight = 0.1f, startPotenza = 0.75f, startSpeed = 125;       // 0 to 1, m/s
    std::array<Engine::EngineState, 4> startEngineStates;
    std::array<float, 4> engineEfficencies{1, 1, 1, 1};
    eGearState startGearState = eGearState::UP;
    float startFlap = 0;

    explicit InitialAircraftState(bool fly, bool engineOn = true) {
        // Comes before Init, which touches the engines only to turn them off on the ground. In the
        // air engineOn changes nothing, so they stay Started.
        setStartEngineState(Engine::EngineState::Started);
        Init(fly, engineOn);
    }
    void Init(bool fly, bool engineOn) {
        startGearState = fly ? eGearState::UP : eGearState::DOWN;
        startPotenza = fly ? 0.75f : 0;
        startSpeed = fly ? 125.f : 0;
        if (!fly && !engineOn) setStartEngineState(Engine::EngineState::Off);
    }
    void setStartEngineState(Engine::EngineState state) { startEngineStates.fill(state); }
    void setEfficencyForAllEngines(float ef) { engineEfficencies.fill(ef); }
    const std::array<Engine::EngineState, 4>& StartEngineStates() const { return startEngineStates; }
    const std::array<float, 4>& EngineEfficencies() const { return engineEfficencies; }
};

}  // namespace game
