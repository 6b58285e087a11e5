#pragma once
#include "engine/draw/mesh.h"
#include "engine/scene/node.h"

namespace engine {

// Looks along its node's z axis. Cameras draw in the order of their depth; the UI comes after them.
class Camera : public Component {
public:
    float fieldOfView = 60;                                              // degrees, top to bottom
    float nearClip = 0.1f, farClip = 5000;                               // metres
    bool orthographic = false;
    float orthographicSize = 5;                                          // half the height, metres
    Rect viewport{{0, 0}, {1, 1}};                                       // parts of the target
    float depth = 0;
    bool clearColor = true, clearDepth = true;
    Color background{0.039f, 0.086f, 0.188f};
    uint32_t layers = 0xffffffff;                                        // one bit per node layer
    std::shared_ptr<RenderTexture> target;                               // the screen when null

    static Ref<Camera> Main();                                           // the first enabled one that draws to the screen
    Mat4 View() const;
    Mat4 Projection() const;
    Vec3 WorldToViewport(Vec3 point) const;                              // x, y 0 to 1; z metres ahead, negative behind
    Vec3 WorldToScreen(Vec3 point) const;                                // pixels
    Vec3 ViewportToWorld(Vec3 point) const;
    struct Ray { Vec3 from, direction; };
    Ray ScreenRay(Vec2 pixels) const;

    FIELDS(fieldOfView, nearClip, farClip, orthographic, orthographicSize, viewport, depth, clearColor, clearDepth, background, layers)
};

class MeshRenderer : public Component {
public:
    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials;                    // one per part of the mesh; the last serves the rest
    bool castsShadow = true;
    FIELDS(mesh, materials, castsShadow)
};

// One sun with shadows; its node's z axis is the way the light goes.
class Sun : public Component {
public:
    Color color{1, 0.95f, 0.88f};
    float intensity = 1;
    Color sky{0.35f, 0.42f, 0.62f}, ground{0.16f, 0.18f, 0.26f};         // light from above and below
    bool shadows = true;
    float shadowDistance = 80;                                           // metres round the camera
    static Ref<Sun> Current();
    FIELDS(color, intensity, sky, ground, shadows, shadowDistance)
};

}  // namespace engine
