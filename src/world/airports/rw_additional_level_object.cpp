/*
 * Sets the things a level asks for beside the runway ends of an airport. LoadAdditionalObjecs
 * takes the entries with this airport's ident, matches each to an ILS marker below the airport's
 * node, and has Place build the thing there. A permanent one ends up below a reference point, and
 * it is passed over when its id is already found below Airs.
 */
#include "world/airports/rw_additional_level_object.h"

#include "engine/scene/template.h"
#include "foundation/logger.h"
#include "world/navigation/rw_ils.h"
#include "world/navigation/rw_reference_point.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

static void Place(const RW_AdditionalLevelObject& object, Node& runwayEnd) {
    LogVerbose(typeid(RW_Main), object.resourcePath);
    Node& thing = Instantiate(object.resourcePath, &runwayEnd);
    thing.SetLocalPosition(object.localPosition);
    thing.SetLocalEuler(object.localEuler);
    // The position is set while the thing still hangs below the runway end, so it counts from the
    // threshold; KeepWorld then holds it in place under the new parent.
    if (object.noAntiZFighting && runwayEnd.Parent()) thing.SetParent(runwayEnd.Parent()->Parent(), Node::KeepWorld);
    if (!object.id.empty()) thing.name = object.id;
    if (!object.isPermanentElement) return;
    auto point = RW_ReferencePoint::CreateLinkedToILS(object.ident, object.runway, object.reverse, Vec3(0), Vec3(0), object.id);
    if (!point) return;
    point->name = thing.name;
    thing.SetParent(point.Get(), Node::KeepWorld);
}

void RW_Main::LoadAdditionalObjecs(const std::string& AirportIdent, Node& airportTR) {
    const Ref<Node> airs = RW_WorldManager::instance ? RW_WorldManager::instance->Airs : nullptr;
    const auto markers = airportTR.GetAllBelow<RW_ILS>();
    for (auto& object : RW_AdditionalLevelObject::OfLevel()) {
        if (object.ident != AirportIdent || (object.isPermanentElement && airs && airs->Find(object.id))) continue;
        // The lowest bit of runwayOrder tells the end: 3 & 1 is 1, which fits only an object with
        // reverse set.
        auto end = std::ranges::find_if(
            markers, [&](auto& ils) { return ils->runwayIndex == object.runway && bool(ils->runwayOrder & 1) == object.reverse; });
        if (end == markers.end())
            LogWarning(AirportIdent + " has no runway " + std::to_string(object.runway) + " for " + object.resourcePath);
        else Guard("LoadAdditionalObjecs", object.resourcePath, [&] { Place(object, *(*end)->node); });
    }
}

}  // namespace game
