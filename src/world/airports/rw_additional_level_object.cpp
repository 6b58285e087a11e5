#include "world/airports/rw_additional_level_object.h"

#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

void RW_Main::LoadAdditionalObjecs(const std::string& AirportIdent, Node& airportTR) {
    auto stands = [](const RW_AdditionalLevelObject& object) {
        if (!object.isPermanentElement || !RW_WorldManager::instance || !RW_WorldManager::instance->Airs) return false;
        return std::ranges::any_of(RW_WorldManager::instance->Airs->Children(), [&](Node* child) { return child->name == object.id; });
    };
    for (const RW_AdditionalLevelObject& object : RW_AdditionalLevelObject::OfLevel()) {
        if (object.ident != AirportIdent || stands(object)) continue;
        const auto ends = airportTR.GetAllBelow<RW_ILS>();
        auto end = std::ranges::find_if(ends, [&](auto& ils) { return ils->runwayIndex == object.runway && bool(ils->runwayOrder & 1) == object.reverse; });
        if (end == ends.end()) { LogError("No runway " + std::to_string(object.runway) + " at " + AirportIdent + " for " + object.resourcePath); continue; }
        auto original = FindTemplate(object.resourcePath);
        if (!original) { LogError(object.resourcePath + " is missing, which a level wants at " + AirportIdent); continue; }
        Node& runway = *(*end)->node;
        Node& made = Instantiate(*original, &runway);
        made.SetLocalPosition(object.localPosition);
        made.SetLocalRotation(FromEuler(object.localEuler));
        if (object.noAntiZFighting) made.SetParent(runway.Parent()->Parent(), Node::KeepWorld);
        if (!object.id.empty()) made.name = object.id;
        if (object.isPermanentElement) PENDING("reference points: it belongs below one that follows this runway");
    }
}

}  // namespace game
