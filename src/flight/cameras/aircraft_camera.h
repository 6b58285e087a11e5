#pragma once
#include "engine/engine.h"

namespace game {

// A further place on the airplane from which it can be seen.
class AircraftCamera : public Component {
public:
    virtual void Init() {}                                               // becomes the view
};

}  // namespace game
