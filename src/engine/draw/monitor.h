#pragma once
#include "engine/draw/camera.h"

namespace engine {

// Shows on a mesh what the camera beside it sees, and what a Canvas of that camera holds: cockpit displays. A camera whose `layers` are 0
// looks at nothing, which suits those with a canvas only.
class Monitor : public Component {
public:
    Vec2 pixels{512, 512};
    Ref<MeshRenderer> screen;
    int part = 0;                                                        // of the mesh: which of its materials
    std::string value = "_MainTex";                                      // of that material's shader
    FIELDS(pixels, screen, part, value)
protected:
    void OnCreate() override;
};

}  // namespace engine
