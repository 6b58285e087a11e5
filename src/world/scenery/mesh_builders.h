#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

namespace game {

// Meshes from lines, points and squares that are added one by one, on a node with a MeshRenderer. It is hidden while there is nothing to
// show.
class MeshBuilder : public Component {
public:
    void Clear() { vertices.clear(), triangles.clear(); }
    void BuildMesh();
    std::vector<Mesh::Vertex> vertices;
    std::vector<uint32_t> triangles;
protected:
    void OnCreate() override;
    void Add(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }
    Ref<MeshRenderer> m_renderer;
};

class RLineRender : public MeshBuilder {
public:
    Vec3 lookAt{0, 0, -1};                             // a line is wide across this direction
    bool frontFace = true, backFace = false;
    FIELDS(lookAt, frontFace, backFace)
    // A fine one also closes the gap to the line before it.
    void AddLine(Vec3 start, Vec3 end, float lineWidth, bool fineConnect = true);
    void UpdateVertex();                               // the same lines with their points moved
};

class RPointsRender : public MeshBuilder {
public:
    void AddPoint(Vec3 point);                         // shown at once, as a small square that faces the camera
};

class RQuadsRender : public MeshBuilder {
public:
    static constexpr Vec2 defaultUvStart{0}, defaultUvEnd{1};
    // side and upper lead from the middle to the edges.
    void AddQuad(Vec3 center, Vec3 side, Vec3 upper, bool doubleFace = false, Vec2 uvStart = defaultUvStart, Vec2 uvEnd = defaultUvEnd);
};

// Lamps that glow towards the camera, all in one mesh.
class KavrinHaloGenerator {
public:
    struct KavrinHaloDef { Vec3 position; float size = 1; Color color; };// half its width, metres
    // of the lamps with their glow
    float minY = std::numeric_limits<float>::infinity(), maxY = -std::numeric_limits<float>::infinity();
    Node& CreateHaloSceneObject(std::span<const KavrinHaloDef> halos, std::shared_ptr<Material> material);
};

}  // namespace game
