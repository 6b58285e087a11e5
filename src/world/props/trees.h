#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"
#include "world/scenery/ground_cover.h"

// Trees that a scene places one by one. Those that cover the land grow by themselves: see GroundCover.
namespace game {

struct RTreeData {
    std::shared_ptr<Material> Material;
    Vec3 WorldPosition{0}, EulerAngles{0};             // metres, degrees
    float NextExecutionTime = 0;                       // seconds since the scene was loaded: not looked at before
    Ref<Node> TreeGo;                                  // none while nobody sees it

    RTreeData() = default;
    RTreeData(std::shared_ptr<engine::Material> material, Vec3 worldPosition, Vec3 eulerAngles) :
        Material(std::move(material)), WorldPosition(worldPosition), EulerAngles(eulerAngles) {}
    FIELDS(Material, WorldPosition, EulerAngles)
};

struct RTreeManagerSettings {
    static constexpr int TreesPoolSize = 250;
    static constexpr float OffDistance = 4000;         // metres
};

// Has a node for each tree near the camera and in its view, and for no other. The farther away a tree is, the less often it is looked at.
class RTreeManager : public Component {
public:
    Ref<Node> ImposterTemplate;                        // a tree with its renderer and collider
    float Range = 6000;                                // metres: around the manager, where all of its trees stand
    std::vector<RTreeData> Trees;
    int treesAvailables = 1000;                        // how many more may be made
    float nextExecutionTime = 0;
    bool activated = false;                            // the camera is near enough
    float offDistance = 4000;
    FIELDS(ImposterTemplate, Range, Trees)

    void Compute();
protected:
    void OnStart() override;
private:
    void Remove(RTreeData& tree);
};

struct RTreeSetting {
    float size = 1;
    Color color{1, 1, 1, 1};
    float density = 1;
    FIELDS(size, color, density)
};

// How far the trees of the land are seen, on the node that grows them.
class RTreesU : public Component {
public:
    float treeDistance = 5000;                         // metres, where the graphics quality doesn't say how many
    std::vector<RTreeSetting> treesettings;
    FIELDS(treeDistance, treesettings)

    void init();
    void clear();
    int treesCount() const;
protected:
    void OnStart() override { init(), After(0.5, &RTreesU::init); }
};

}  // namespace game
