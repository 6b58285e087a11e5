#include "aircraft/systems/engines_manager.h"
#include "aircraft/systems/fuel_manager.h"

namespace game {

COMPONENT(EnginesManager)

void EnginesManager::OnCreate() {
    engines = node->GetAllBelow<Engine>();
    auto fuel = node->GetAbove<FuelManager>();
    for (size_t i = 0; i < engines.size(); ++i) {
        engines[i]->engineIndex = int(i);
        engines[i]->m_engineManager = this;
        engines[i]->m_fuelManager = fuel;
    }
}
bool EnginesManager::hasPower() const {
    return std::ranges::any_of(engines, [](auto& engine) { return engine->CurrentEngineState() <= Engine::EngineState::Started; });
}
EnginePowerResult EnginesManager::getPowerFactor() {
    EnginePowerResult all;
    const float count = float(engines.size());
    for (auto& ref : engines) {
        Engine& engine = *ref;
        const float power = engine.getResultPower(), side = engine.balanceFactor;
        all.powerFactor += power / count;
        (side < 1 ? all.powerLeft : all.powerRight) += power / (count / 2);
        all.powerBalance += 0.5f * power * side;
        all.noiseData.add(engine.getNoiseData());
        if (engine.CurrentEngineState() != Engine::EngineState::Started) continue;
        all.powerBalance += 0.5f * side;
        ++all.numberOfEngineWord;
    }
    all.noiseData.volume /= count;

    // Airliners are built to fly on with an engine less: the others give more then.
    if (all.numberOfEngineWord > 0) all.powerFactor *= std::sqrt(count / float(all.numberOfEngineWord));
    return all;
}
EngineNoiseData EnginesManager::getReplayNoiseData() {
    EngineNoiseData all;
    for (auto& engine : engines) all.add(engine->getNoiseData());
    return all;
}

}  // namespace game
