#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

// Small things that move a scene a little.
namespace game {

// Hides what is drawn below a node, while all else there goes on: colliders, scripts.
struct MeshHelper {
    static void HideMesh(Node& main) { Set(main, false); }
    static void ShowMesh(Node& main) { Set(main, true); }
    static void HideMesh(const std::vector<Ref<Node>>& main) { for (auto& one : main) if (one) Set(*one, false); }
    static void ShowMesh(const std::vector<Ref<Node>>& main) { for (auto& one : main) if (one) Set(*one, true); }
    static void Hide(Node& transform, const std::vector<std::string>& meshes) { SetEach(transform, meshes, false); }     // paths below it
    static void Show(Node& transform, const std::vector<std::string>& meshes) { SetEach(transform, meshes, true); }
    static void HideMeshByName(const std::vector<std::string>& names) { SetNamed(names, false); }
    static void ShowMeshByName(const std::vector<std::string>& names) { SetNamed(names, true); }
private:
    static void Set(Node& main, bool visible);
    static void SetEach(Node& transform, const std::vector<std::string>& meshes, bool visible);
    static void SetNamed(const std::vector<std::string>& names, bool visible);
};

class OceanMove : public Component {                   // stays below the airplane
    void OnUpdate() override;
};

// Lets a layer of clouds slide past, one picture in 5 km.
class KavrinCloudsMove : public Component {
public:
    std::shared_ptr<Material> mat;
    Vec3 lastPosition{0};
    Vec4 offset4{0};
protected:
    void OnStart() override;
    void OnFixedUpdate() override;
};

class SonicBoom : public Component {
public:
    bool Match1 = true;                                // heard already; it needs to be slower again first
    Ref<AudioSource> sonicBoom;
protected:
    void OnStart() override { sonicBoom = node->Get<AudioSource>(); }
    void OnFixedUpdate() override;
};

// Sends something on its way again and again.
class Montacarichi : public Component {
public:
    Ref<Node> MontacarichiObject;
    FIELDS(MontacarichiObject)
protected:
    void OnStart() override { MontacarichiSpawn(); }
private:
    void MontacarichiSpawn();
    void RespawnMontacarichi();
};
class MontacarichiTranslate : public Component {
    void OnUpdate() override;
};

class SimpleRotation : public Component {
public:
    Vec3 angle{0, 0, -1};                              // degrees a second, about its own axes
    FIELDS(angle)
protected:
    void OnUpdate() override;
};

}  // namespace game
