#pragma once
#include "engine/draw/mesh.h"
#include "engine/scene/node.h"

namespace engine {

// A component that the renderer asks for: all running ones are in a list.
template<class T> class Drawn : public Component {
public:
    static const std::vector<T*>& All() { return all_; }
protected:
    void OnEnable() override { all_.push_back(static_cast<T*>(this)); }
    void OnDisable() override { std::erase(all_, static_cast<T*>(this)); }
private:
    static inline std::vector<T*> all_;
};

// Looks along its node's z axis. Cameras draw in the order of their depth; the UI comes after them.
class Camera : public Drawn<Camera> {
public:
    float fieldOfView = 60;                                              // degrees, top to bottom
    float keepWidth = 0;                                                 // a picture narrower than this (16:9 is 1.78) grows in height
    float nearClip = 0.1f, farClip = 5000;                               // metres
    bool orthographic = false;
    float orthographicSize = 5;                                          // half the height, metres
    Rect viewport{{0, 0}, {1, 1}};                                       // parts of the target
    float depth = 0;
    bool clearColor = true, clearDepth = true;
    Color background{0.039f, 0.086f, 0.188f};
    std::shared_ptr<Material> sky;                                       // behind everything, instead of the background
    uint32_t layers = 0xffffffff;                                        // one bit per node layer
    std::shared_ptr<RenderTexture> target;                               // the screen when null

    static Ref<Camera> Main();                                           // the first enabled one that draws to the screen
    Mat4 View() const;
    Mat4 Projection() const;
    Vec2 TargetSize() const;                                             // pixels
    Vec3 WorldToViewport(Vec3 point) const;                              // x, y 0 to 1; z metres ahead, negative behind
    Vec3 WorldToScreen(Vec3 point) const;                                // pixels
    Vec3 ViewportToWorld(Vec3 point) const;
    struct Ray { Vec3 from, direction; };
    Ray ScreenRay(Vec2 pixels) const;

    FIELDS(fieldOfView, keepWidth, nearClip, farClip, orthographic, orthographicSize, viewport, depth, clearColor, clearDepth,
           background, sky, layers)
};

class MeshRenderer : public Drawn<MeshRenderer> {
public:
    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials;                    // one per part of the mesh; the last serves the rest
    bool castsShadow = true;
    FIELDS(mesh, materials, castsShadow)
};

// One sun with shadows; its node's z axis is the way the light goes.
class Sun : public Drawn<Sun> {
public:
    Color color{1, 0.95f, 0.88f};
    float intensity = 1;
    Color sky{0.35f, 0.42f, 0.62f}, ground{0.16f, 0.18f, 0.26f};         // light from above and below
    bool shadows = true;
    float shadowDistance = 80;                                           // metres ahead of the camera
    float softness = 0.3f;                                               // how wide the edge of a shadow is, metres
    static Ref<Sun> Current() { return All().empty() ? nullptr : All().front(); }
    FIELDS(color, intensity, sky, ground, shadows, shadowDistance, softness)
};

// What shiny things around it show: a picture of the surroundings in all directions, taken from its place before the first
// frame, and again whenever Render is called.
class ReflectionProbe : public Drawn<ReflectionProbe> {
public:
    int size = 128;                                                      // pixels along each side
    uint32_t layers = 0xffffffff;
    static Ref<ReflectionProbe> Current() { return All().empty() ? nullptr : All().front(); }
    void Render() { stale_ = true; }
    FIELDS(size, layers)

private:
    friend class SceneRenderer;
    gl::TextureId cube_;
    bool stale_ = true;
};

// A smooth floor: the mesh beside it lies in its node's x-z plane, and its shader reads what stands above as "mirror". A camera
// shows one at a time.
class Mirror : public Drawn<Mirror> {
public:
    float resolution = 0.5f;                                             // of the screen's
    uint32_t layers = 0xffffffff;
    FIELDS(resolution, layers)

private:
    friend class SceneRenderer;
    std::shared_ptr<RenderTexture> picture_;
};

}  // namespace engine
