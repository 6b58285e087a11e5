#include "assets/asset_loaders.h"

#include "assets/app_asset_bundles_manager.h"

namespace game {

COMPONENT(AirplaneResourcesLoader)
COMPONENT(AirportResourcesLoader)
COMPONENT(AirplaneAssetBundleLoader, AirplaneResourcesLoader)
COMPONENT(AirportAssetBundleLoader, AirportResourcesLoader)

std::string AirplaneResourcesLoader::Path(const std::string& id, const char* role) {
    return std::string(RESORCES_PATH) + '/' + id + '/' + id + '_' + role;
}
Task<std::shared_ptr<AirplaneAssetResult>> AirplaneResourcesLoader::LoadAirplane(std::string id) {
    auto find = [&](const char* role) { return FindTemplate(Path(id, role)); };
    co_return std::make_shared<AirplaneAssetResult>(
        AirplaneAssetResult{find("Aircraft"), find("Other"), find("Shadow"), find("Cockpit"), find("Instrument")});
}
Task<Ref<Node>> AirplaneResourcesLoader::LoadOtherAirplane(std::string id, bool beside) {
    const std::string path = Path(id, "Other");
    if (beside) co_await PrepareTemplate(path);
    co_return FindTemplate(path);
}
Task<std::shared_ptr<AirportAssetResult>> AirportResourcesLoader::LoadAirport(std::string id) {
    auto find = [&](const char* role) { return FindTemplate(std::string(RESOURCES_PATH) + '/' + id + '/' + role); };
    co_return std::make_shared<AirportAssetResult>(AirportAssetResult{find("Terrain01"), find("Elements"), find("Chart")});
}

// ---- Downloaded ones --------------------------------------------------------------------------------------------------------------------
using Content = AppAssetBundlesManger::Data;

// Null when it can't be had, also because it was given back meanwhile.
static Task<Content> Load(BundleType type, std::string id) {
    Content content;
    try {
        content = co_await AppAssetBundlesManger::Instance().RequestBundle(type, id);
    } catch (const Cancelled&) {}
    co_return content;
}
// The first thing that is called so: "A320_Cockpit" for "Cockpit". None when that is no template.
static Ref<Node> Find(const ContentBundleLoadedData& content, std::string_view tag) {
    auto found = std::ranges::find_if(content.allAssets, [&](auto& one) { return one.name.find(tag) != one.name.npos; });
    return found == content.allAssets.end() ? Ref<Node>() : found->node;
}
static void Unload(BundleType type, std::set<std::string>& loaded) {
    for (auto& id : std::exchange(loaded, {})) AppAssetBundlesManger::Instance().UnloadBundle(type, id);
}

Task<std::shared_ptr<AirplaneAssetResult>> AirplaneAssetBundleLoader::LoadAirplane(std::string id) {
    const Content content = co_await Load(BundleType::Airplanes, id);
    if (!content) co_return co_await AirplaneResourcesLoader::LoadAirplane(id);
    m_loadedIds.insert(id);
    auto find = [&](const char* role) { return Find(*content, role); };
    co_return std::make_shared<AirplaneAssetResult>(
        AirplaneAssetResult{find("Aircraft"), find("Other"), find("Shadow"), find("Cockpit"), find("Instrument")});
}
Task<Ref<Node>> AirplaneAssetBundleLoader::LoadOtherAirplane(std::string id, bool beside) {
    const Content content = co_await Load(BundleType::Airplanes, id);
    if (!content) co_return co_await AirplaneResourcesLoader::LoadOtherAirplane(id, beside);
    m_loadedIds.insert(id);
    co_return Find(*content, "Other");
}
void AirplaneAssetBundleLoader::UnloadAirplane(const std::string& id) {
    if (m_loadedIds.erase(id)) AppAssetBundlesManger::Instance().UnloadBundle(BundleType::Airplanes, id);
}
void AirplaneAssetBundleLoader::UnloadAllAirplanes() { Unload(BundleType::Airplanes, m_loadedIds); }

Task<std::shared_ptr<AirportAssetResult>> AirportAssetBundleLoader::LoadAirport(std::string id) {
    const Content content = co_await Load(BundleType::Airports, id);
    if (!content) co_return co_await AirportResourcesLoader::LoadAirport(id);
    m_loadedIds.insert(id);
    co_return std::make_shared<AirportAssetResult>(
        AirportAssetResult{Find(*content, "Terrain01"), Find(*content, "Elements"), Find(*content, "Chart")});
}
void AirportAssetBundleLoader::UnloadAirport(const std::string& id) {
    if (m_loadedIds.erase(id)) AppAssetBundlesManger::Instance().UnloadBundle(BundleType::Airports, id);
}
void AirportAssetBundleLoader::UnloadAllAirports() { Unload(BundleType::Airports, m_loadedIds); }

template<class T> static Ref<T> Add(Node& node) { auto& loader = node.Add<T>(); return {&loader, loader}; }
Ref<IAirplaneLoader> AssetLoaderFactory::GetAirplaneLoader(Node& node) {
    if (AppAssetBundlesManger::IsBundleTypeEnabled(BundleType::Airplanes)) return Add<AirplaneAssetBundleLoader>(node);
    return Add<AirplaneResourcesLoader>(node);
}
Ref<IAirportLoader> AssetLoaderFactory::GetAirportLoader(Node& node) {
    if (AppAssetBundlesManger::IsBundleTypeEnabled(BundleType::Airports)) return Add<AirportAssetBundleLoader>(node);
    return Add<AirportResourcesLoader>(node);
}

}  // namespace game
