#pragma once
#include "engine/draw/camera.h"
#include "engine/ui/rect.h"

#include <array>

namespace engine {

// The root of a page, or a part of one with a drawing order of its own. 1080 units high on a 16:9 screen; wider ones grow in
// width, narrower ones in height. Below it, the world's units are pixels from the lower left corner of the screen.
class Canvas : public Component {
public:
    INNER_ENUM(Mode, Overlay, Camera)                                    // over everything, or within a camera's picture
    Mode mode = Mode::Overlay;
    Ref<engine::Camera> camera;
    bool overrideSorting = false;                                        // a nested canvas leaves its parent's order
    int sortingOrder = 0;                                                // later ones on top; then the order in the tree
    Vec2 reference{1920, 1080};                                          // 0: one unit is one pixel
    float match = -1;                                                    // 0 fits the width, 1 the height; -1 whichever is smaller

    float ScaleFactor() const;                                           // pixels per unit
    Canvas& Root() const;
    Ref<RectTransform> Rectangle() const { return node->Rectangle(); }
    static void UpdateAll();                                             // lays out now what is marked; raises no event
    FIELDS(mode, camera, overrideSorting, sortingOrder, reference, match)

    static const std::vector<Canvas*>& All();                            // the running ones
    Rect Pixels() const;                                                 // of the screen, or of its camera's texture
    void Fit();                                                          // to those; and tells when its order is another one

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
private:
    std::array<int, 3> shown_{};                                         // mode and order when all was told of them
};

// Lets touches reach what lies on its canvas. Every canvas needs one of its own.
class Raycaster : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Fades and switches off everything below it. It fades as one picture; where there are many small ones at a time, such as pins over a
// landscape, it is cheaper to let each part fade by itself.
class CanvasGroup : public Component {
public:
    float Alpha() const { return alpha_; }                               // its own; what shows is that times the alpha of the groups above
    void SetAlpha(float alpha);
    bool Interactable() const { return interactable_; }
    void SetInteractable(bool on);
    bool BlocksRaycasts() const { return blocksRaycasts_; }              // off: touches go through
    void SetBlocksRaycasts(bool on);
    bool IgnoresParents() const { return ignoreParentGroups_; }
    bool FadesAsOne() const { return asOne_; }
    static bool Allows(const Node& node);                                // no group at or above it is switched off
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    float alpha_ = 1;
    bool interactable_ = true, blocksRaycasts_ = true, ignoreParentGroups_ = false, asOne_ = true;
    FIELDS(alpha_, interactable_, blocksRaycasts_, ignoreParentGroups_, asOne_)
};

// Shows nothing of its children beyond its rectangle, which must not be turned.
class RectMask : public Component {
public:
    float radius = 0;                                                    // rounded corners, units
    Vec4 padding{0};                                                     // left, bottom, right, top
    float fade = 0;                                                      // units over which a list fades out where it goes on
    Vec4 Fades() const { return glm::min(beyond_, Vec4(fade)); }         // at each edge
    // how much there is beyond each edge: a ScrollRect keeps it up to date
    void SetBeyond(Vec4 hidden);
    FIELDS(radius, padding, fade)
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    Vec4 beyond_{0};
};

}  // namespace engine
