#pragma once
#include "engine/engine.h"

namespace game {

// Fits a canvas to the width on tablets and to the height elsewhere.
class TabletCanvasScaler : public Component {
protected:
    void OnStart() override;
};

}  // namespace game
