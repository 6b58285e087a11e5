#pragma once
#include "engine/draw/camera.h"
#include "ui/update_every_base.h"

namespace game {

// Shows the whole model near the camera, and a plain one farther away and in puddles.
class FarModel : public UpdateEveryBase {
public:
    // Its present paint goes into the plain model's corners: then it is drawn in one call, with all others that look alike.
    void KeepPaint();
protected:
    void OnCreate() override { UpdateEvery(); }
    void UpdateEvery() override;
private:
    Ref<Node> near, far;                               // the second may stand below the first
    std::optional<bool> m_near;
    float distance = 350;                                                // metres; 0: always near
    FIELDS(near, far, distance)
};

}  // namespace game
