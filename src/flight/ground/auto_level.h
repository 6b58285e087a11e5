#pragma once
#include "engine/engine.h"

namespace game {

// Puts its node onto the land: soon after it was made, and again when finer land may have come.
class AutoLevel : public Component {
protected:
    void OnStart() override { After(0.2, &AutoLevel::Place), After(3.2, &AutoLevel::Place); }
private:
    void Place();
};

}  // namespace game
