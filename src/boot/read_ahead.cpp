#include "engine/engine.h"
#include "engine/scene/read_ahead.h"
#include "world/airports/static_data.h"

// While the window opens the other cores read what the start shows and asks for first.
namespace game {

static void ReadFirstThings() {
    detail::RunInBackground([] {
        Resources::Load<RW_AirportStaticData>("rworld/data/airportstaticdata");
        Resources::Load<RW_MapStaticData>("rworld/data/mapstaticdata");
        Resources::Load<RW_AircraftStaticData>("rworld/data/aircraftstaticdata");
        Resources::LoadAll<RW_AirportDetail>("rworld/airac");
    });
    for (auto* name : {"Scenes/intro", "UI/HomeContent", "Scenes/Hangar"}) ReadAhead(name);
}
ENGINE_AT_START((gameStarts.Add(nullptr, ReadFirstThings), true))

}  // namespace game
