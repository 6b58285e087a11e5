#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/paint.h"
#include "engine/ui/rect.h"

namespace engine {

// The root of a page, or a part of one with a drawing order of its own. 1080 units high on a 16:9 screen; wider ones grow in
// width, narrower ones in height.
class Canvas : public Component {
public:
    INNER_ENUM(Mode, Overlay, Camera)                                    // over everything, or with a camera's viewport
    Mode mode = Mode::Overlay;
    Ref<engine::Camera> camera;
    bool overrideSorting = false;                                        // a nested canvas leaves its parent's order
    int sortingOrder = 0;                                                // later ones on top; then the order in the tree
    Vec2 reference{1920, 1080};                                          // 0: one unit is one pixel
    float match = -1;                                                    // 0 fits the width, 1 the height; -1 whichever is smaller

    float ScaleFactor() const;                                           // pixels per unit
    Canvas& Root();
    Ref<RectTransform> Rectangle() const;
    static void UpdateAll();                                             // lays out now what is marked; raises no event
    FIELDS(mode, camera, overrideSorting, sortingOrder, reference, match)

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Lets touches reach what lies on its canvas. Every canvas needs one of its own.
class Raycaster : public Component {};

// Fades and switches off everything below it.
class CanvasGroup : public Component {
public:
    float Alpha() const { return alpha; }                                // times the alpha of the groups above
    void SetAlpha(float alpha);
    bool Interactable() const { return interactable; }
    void SetInteractable(bool on);
    bool BlocksRaycasts() const { return blocksRaycasts; }               // off: touches go through
    void SetBlocksRaycasts(bool on);
private:
    friend class UI;
    float alpha = 1;
    bool interactable = true, blocksRaycasts = true, ignoreParentGroups = false;
    FIELDS(alpha, interactable, blocksRaycasts, ignoreParentGroups)
};

// Shows nothing of its children beyond its rectangle.
class RectMask : public Component {
public:
    float radius = 0;                                                    // rounded corners, units
    Vec4 padding{0};                                                     // left, bottom, right, top
    FIELDS(radius, padding)
};

}  // namespace engine
