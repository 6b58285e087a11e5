#pragma once
#include "engine/engine.h"

namespace game {

// Stays in front of its siblings.
class ForceLastChildIndex : public Component {
protected:
    void OnUpdate() override;
};

}  // namespace game
