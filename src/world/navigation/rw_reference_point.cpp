/*
 * Makes nodes that stay at a runway end or at a place on Earth. The Create functions choose the
 * target and pass through Make, which fills in the fields, places the node at once and leaves
 * later moves to UpdateEvery. GoToPlace works the position out anew from the target's ID or
 * coordinates, so the node follows when the scene shifts.
 */
#include "world/navigation/rw_reference_point.h"

#include "world/navigation/rw_ils.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(RW_ReferencePoint, UpdateEveryBase)

static Ref<Node> Make(std::string name, std::invocable<RW_ReferencePoint&> auto fill) {
    auto& world = RW_WorldManager::instance;
    auto& point = Node::Make(std::move(name), world ? world->Airs.Get() : nullptr).Add<RW_ReferencePoint>();
    // The fields must be set before GoToPlace, which reads them for the first placing.
    fill(point);
    point.updateEvery = 0.5f;
    point.GoToPlace();
    return point.node;
}
static Ref<Node> Follow(const Ref<RW_ILS>& ils, Vec3 offset, Vec3 angleOffset, const std::string& _scope) {
    return Make("ReferencePointTo_ILS_" + ils->ILS_ID + "_" + _scope, [&](RW_ReferencePoint& point) {
        // The ID is kept and not the reference, so a marker that later replaces this one under the
        // same ID is followed too.
        point.ILS_ID_Target = ils->ILS_ID;
        point.Offset = offset;
        point.AngleOffset = angleOffset;
    });
}

Ref<Node> RW_ReferencePoint::CreateLinkedToILS(
    const std::string& AirportIdent, int runwayIndex, bool reverse, Vec3 offset, Vec3 angleOffset, const std::string& _scope) {
    const std::string start = AirportIdent + "_" + std::to_string(runwayIndex);
    std::vector<Ref<RW_ILS>> ends;
    for (auto& ils : RW_ILS::AllILSs) if (ils && ils->ILS_ID.starts_with(start)) ends.push_back(ils);
    if (ends.size() < 2) return {};
    std::ranges::stable_sort(ends, {}, [](auto& ils) { return ils->runwayOrder; });
    // Sorted by runwayOrder, false takes the first end and true the second, which is why fewer
    // than two ends give none.
    return Follow(ends[reverse], offset, angleOffset, _scope);
}
Ref<Node> RW_ReferencePoint::CreateLinkedToILS(
    const std::string&, const std::string& runway, Vec3 offset, Vec3 angleOffset, const std::string& _scope) {
    for (auto& ils : RW_ILS::AllILSs) if (ils && ils->runwayIdent == runway) return Follow(ils, offset, angleOffset, _scope);
    return {};
}
Ref<Node> RW_ReferencePoint::CreateLinkedToWorldPoint(float lat, float lon, float alt, float orientation, const std::string& _scope) {
    return Make(
        Format("ReferencePointTo_Coord_{0}_{1}_{2}_{3}", ToInt(lon), ToInt(lat), ToInt(alt), _scope), [&](RW_ReferencePoint& point) {
            point.Latitude = lat;
            point.Longitude = lon;
            point.Altitude = alt;
            point.Orientation = orientation;
        });
}

void RW_ReferencePoint::GoToPlace() {
    if (ILS_ID_Target.empty()) {
        if (!RW_WorldManager::instance) return;
        node->SetPosition(RW_WorldManager::instance->WorldPositionFromCoords(Latitude, Longitude, Altitude) + Offset);
        // Only Orientation turns a node at a place on Earth; AngleOffset counts just for runways.
        node->SetRotation(FromEuler({0, Orientation, 0}));
        return;
    }
    for (auto& ils : RW_ILS::AllILSs) {
        // While no marker has this ID, the node stays where it last was.
        if (!ils || ils->ILS_ID != ILS_ID_Target) continue;
        node->SetPosition(ils->node->Position() + Offset);
        node->SetRotation(FromEuler(ToEuler(ils->node->Rotation()) + AngleOffset));
        return;
    }
}

}  // namespace game
