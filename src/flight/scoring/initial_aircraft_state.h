#pragma once
#include "aircraft/systems/engine.h"
#include "aircraft/pilot_input.h"

namespace game {

// How an airplane begins its flight.
class InitialAircraftState {
public:
    float startTankLeft = 0.1f, startTankRight = 0.1f, startPotenza = 0.75f, startSpeed = 125;       // 0 to 1, m/s
    std::array<Engine::EngineState, 4> startEngineStates{};
    eGearState startGearState = eGearState::UP;
    float startFlap = 0;

    InitialAircraftState(bool fly, bool engineOn) { Init(fly, engineOn); }
    void Init(bool fly, bool engineOn) {
        startGearState = fly ? eGearState::UP : eGearState::DOWN;
        startPotenza = fly ? 0.75f : 0, startSpeed = fly ? 125.f : 0;
        setStartEngineState(fly || engineOn ? Engine::EngineState::Started : Engine::EngineState::Off);
    }
    void setStartEngineState(Engine::EngineState state) { startEngineStates.fill(state); }
    const std::array<Engine::EngineState, 4>& StartEngineStates() const { return startEngineStates; }
};

}  // namespace game
