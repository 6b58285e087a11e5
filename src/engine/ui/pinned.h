#pragma once
#include "engine/ui/canvas.h"

namespace engine {

// Keeps its node over a point of the 3D world, or beside another node of a page: pins, name tags, hints.
//     pin.Add<Pinned>().To(runway);
class Pinned : public Component {
public:
    void To(Ref<Node> node) { to_ = std::move(node); point_.reset(); }   // follows it; null: stays where it is
    void To(Vec3 point) { point_ = point; }                              // in the world, metres
    Ref<engine::Camera> camera;                                          // that sees it; the main one when null
    Vec2 offset{0};                                                      // units, from there
    // 0 and more: stays so far from the screen's edge; below: may leave it
    float margin = -1;
    float Metres() const { return metres_; }                             // ahead of the camera; negative behind it
    bool InSight() const { return inSight_; }                            // what it follows: else it keeps to the edge, or is gone
    void Place();                                                        // now; each frame does it before the drawing
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    Ref<Node> to_;
    std::optional<Vec3> point_;
    float metres_ = 0;
    bool inSight_ = false;
    FIELDS(to_, offset, margin)
};

}  // namespace engine
