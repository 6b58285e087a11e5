#include "assets/asset_loaders.h"

namespace game {

COMPONENT(AirplaneResourcesLoader)
COMPONENT(AirportResourcesLoader)

Task<std::shared_ptr<AirplaneAssetResult>> AirplaneResourcesLoader::LoadAirplane(std::string id) {
    auto find = [&](const char* role) { return FindTemplate(std::string(RESORCES_PATH) + '/' + id + '/' + id + '_' + role); };
    co_return std::make_shared<AirplaneAssetResult>(AirplaneAssetResult{find("Aircraft"), find("Other"), find("Shadow"), find("Cockpit"), find("Instrument")});
}
Task<std::shared_ptr<AirportAssetResult>> AirportResourcesLoader::LoadAirport(std::string id) {
    auto find = [&](const char* role) { return FindTemplate(std::string(RESOURCES_PATH) + '/' + id + '/' + role); };
    co_return std::make_shared<AirportAssetResult>(AirportAssetResult{find("Terrain01"), find("Elements"), find("Chart")});
}

// PENDING: bundles that are downloaded, once there are any
Ref<IAirplaneLoader> AssetLoaderFactory::GetAirplaneLoader(Node& node) { auto& loader = node.Add<AirplaneResourcesLoader>(); return {&loader, loader}; }
Ref<IAirportLoader> AssetLoaderFactory::GetAirportLoader(Node& node) { auto& loader = node.Add<AirportResourcesLoader>(); return {&loader, loader}; }

}  // namespace game
