#pragma once
#include "ui/update_every_base.h"

namespace game {

// Shows the whole model near the camera, and a plain one farther away.
class FarModel : public UpdateEveryBase {
protected:
    void OnCreate() override { UpdateEvery(); }
    void UpdateEvery() override;
private:
    Ref<Node> near, far;
    float distance = 350;                                                // metres
    FIELDS(near, far, distance)
};

}  // namespace game
