#pragma once
#include "engine/engine.h"

namespace game {

// Developers' widgets: players never see them.
class CheatVisibility : public Component {
protected:
    void OnCreate() override { node->SetActive(false); }
};

}  // namespace game
