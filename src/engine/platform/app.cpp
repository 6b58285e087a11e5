#include "engine/platform/app.h"
#include "engine/scene/world.h"

namespace engine {

int App::Run(int, char**) {
    World world;
    world.Step(Time::step);
    return 0;
}

}  // namespace engine
