/*
 * Keeps a limited number of tree objects near the camera. Compute runs on a timer, checks the
 * distance of the whole group first, then that of single trees, and makes or destroys their
 * objects. Each object made takes one from treesAvailables, and Remove gives it back. RTreesU only
 * passes its calls on to the Woods on its node.
 */
#include "world/props/trees.h"

#include "app/quality.h"

namespace game {

COMPONENT(RTreeManager)
COMPONENT(RTreesU)

void RTreeManager::OnStart() {
    activated = false;
    nextExecutionTime = 0;
    // Read once at the start; later changes of the settings do not reach a running manager.
    treesAvailables = RTreeManagerSettings::TreesPoolSize;
    offDistance = RTreeManagerSettings::OffDistance;
    Every(0, 0.1, &RTreeManager::Compute);
}

// The tree must have an object. Clearing the pointer lets Compute make it again.
void RTreeManager::Remove(RTreeData& tree) {
    tree.TreeGo->Destroy();
    tree.TreeGo = nullptr;
    ++treesAvailables;
}

void RTreeManager::Compute() {
    auto camera = Camera::Main();
    if (!camera) return;
    const float now = float(Time::sinceLoad);
    const Vec3 eye = camera->node->Position();
    if (nextExecutionTime < now) {
        const float far = glm::distance(node->Position(), eye);
        // The farther away, the later the next look: 5 km beyond Range it waits 5 s. Within Range
        // the time lies in the past, so every call looks.
        nextExecutionTime = now + (far - Range) / 1000;
        const bool near = far < Range + offDistance;
        // All go at once here, because the loop below is not reached while the group is far.
        if (!near && activated) for (auto& tree : Trees) if (tree.TreeGo) Remove(tree);
        activated = near;
        if (!near) return;
    } else if (!activated) return;

    const Mat4 view = camera->Projection() * camera->View();
    auto seen = [&](Vec3 middle) {                     // is any of the 20 m around it in the picture?
        // Corners beyond the left, right, lower and upper side, and behind the eye. A box is out
        // only when all eight lie beyond the same one, so one near a corner of the picture may
        // pass unseen.
        int outside[5]{};
        for (int corner = 0; corner < 8; ++corner) {
            const Vec4 p = view * Vec4(middle + Vec3(corner & 1 ? 10 : -10, corner & 2 ? 10 : -10, corner & 4 ? 10 : -10), 1);
            outside[0] += p.x < -p.w;
            outside[1] += p.x > p.w;
            outside[2] += p.y < -p.w;
            outside[3] += p.y > p.w;
            outside[4] += p.w < 0;
        }
        return std::ranges::none_of(outside, [](int corners) { return corners == 8; });
    };
    for (RTreeData& tree : Trees) {
        // With the pool empty, a tree without an object keeps its old time and is tried again at
        // the next call. Those with one are still checked, which can free places.
        if (tree.NextExecutionTime >= now || (!tree.TreeGo && treesAvailables < 1)) continue;
        const float far = glm::distance(tree.WorldPosition, eye);
        // A tree 400 m away is next looked at after 0.4 s.
        tree.NextExecutionTime = now + far / 1000;
        if (tree.TreeGo) {
            if (far > offDistance || !seen(tree.WorldPosition)) Remove(tree);
            else if (auto collider = tree.TreeGo->GetBelow<Collider>()) collider->SetEnabled(far < 50);
        } else if (far < offDistance && ImposterTemplate && seen(tree.WorldPosition)) {
            Node& made = Instantiate(*ImposterTemplate, node);
            made.SetPosition(tree.WorldPosition);
            made.SetRotation(FromEuler(tree.EulerAngles));
            // One template serves for all the trees; the material makes the difference.
            if (auto renderer = made.GetBelow<MeshRenderer>()) renderer->materials = {tree.Material};
            tree.TreeGo = &made;
            --treesAvailables;
        }
    }
}

void RTreesU::init() {
    // 0 or less leaves the choice to the component's own treeDistance.
    const float wanted = QualityController::Current().treeDistance;
    if (auto woods = node->Get<Woods>()) woods->SetReach(wanted > 0 ? wanted : treeDistance);
}
void RTreesU::clear() { if (auto woods = node->Get<Woods>()) woods->Clear(); }
int RTreesU::treesCount() const {
    auto woods = node->Get<Woods>();
    return woods ? woods->Count() : 0;
}

}  // namespace game
