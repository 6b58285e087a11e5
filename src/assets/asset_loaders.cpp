/*
 * Finds the templates of airplanes and airports by id, in downloaded bundles or in the game's own
 * content. The factory picks the bundle loaders where their bundle type is enabled. These go
 * through LoadAsset, which waits for the bundle and keeps a hold on it, and turn to their base
 * class when no bundle comes. One BundleHold for each type and id is shared by loaders and
 * results, and the bundle is unloaded when the last of them lets go.
 */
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
// Lets go of a bundle when the last one who has it does: the game as a whole holds each once.
struct BundleHold {
    const BundleType type;
    const std::string id;
    const Ref<AppAssetBundlesManger> from = &AppAssetBundlesManger::Instance();
    ~BundleHold() { if (from) from->UnloadBundle(type, id); }

    static std::shared_ptr<BundleHold> On(BundleType type, const std::string& id) {
        // Weak pointers, so the map itself keeps no bundle in memory. While one loader holds an
        // airplane, a second gets the same hold; once both have let go, lock() gives null and a
        // new hold is made.
        static std::map<std::pair<BundleType, std::string>, std::weak_ptr<BundleHold>> all;
        auto& known = all[{type, id}];
        auto hold = known.lock();
        if (!hold) known = hold = std::make_shared<BundleHold>(type, id);
        return hold;
    }
};

Task<AssetBundleLoader::Data> AssetBundleLoader::LoadAsset(std::string id) {
    if (!IsWaiting()) co_return nullptr;
    const Ref<AssetBundleLoader> self(this);
    // Taken before the wait, so that another owner who lets go meanwhile doesn't unload the
    // bundle. If the load fails or is cancelled, this share ends with the coroutine, and the
    // bundle is unloaded if it was the last.
    auto hold = BundleHold::On(m_type, id);
    Data data;
    try {
        data = co_await Cancellable(AppAssetBundlesManger::Instance().RequestBundle(m_type, id), *m_source);
    } catch (const Cancelled&) {
        // The token is dropped only if it was this loader's own that was cancelled. From then on
        // LoadAsset returns null at once, until ForceLoadAsset makes a new token.
        if (self && !self->IsWaiting()) self->m_source.reset();
    }
    if (!self || !data) co_return nullptr;
    self->m_loaded[id] = std::move(hold);
    co_return data;
}
Task<AssetBundleLoader::Data> AssetBundleLoader::ForceLoadAsset(std::string id) {
    if (!m_source) m_source.emplace();
    return LoadAsset(std::move(id));
}

// The first thing that is called so: "A320_Cockpit" for "Cockpit". None when that is no template.
static Ref<Node> Find(const ContentBundleLoadedData& content, std::string_view tag) {
    auto found = std::ranges::find_if(content.allAssets, [&](auto& one) { return one.name.find(tag) != one.name.npos; });
    return found == content.allAssets.end() ? Ref<Node>() : found->node;
}

Task<std::shared_ptr<AirplaneAssetResult>> AirplaneAssetBundleLoader::LoadAirplane(std::string id) {
    const Ref<AirplaneAssetBundleLoader> self(this);
    const auto content = co_await LoadAsset(id);
    // `self` has to be tested first, since IsWaiting reads a loader that may be gone after the
    // wait. A cancelled load ends here; only a missing bundle goes on to the game's own content.
    if (!self || !IsWaiting()) co_return nullptr;
    if (!content) co_return co_await AirplaneResourcesLoader::LoadAirplane(id);
    auto find = [&](const char* role) { return Find(*content, role); };
    // HoldOn needs the entry that LoadAsset stored under this id, and throws without it. The
    // result then shares the hold, so UnloadAirplane takes away the loader's share while the
    // templates keep the bundle.
    co_return std::make_shared<AirplaneAssetResult>(
        AirplaneAssetResult{find("Aircraft"), find("Other"), find("Shadow"), find("Cockpit"), find("Instrument"), HoldOn(id)});
}
// The node that is returned carries no hold. The bundle stays through the loader's own entry, so
// UnloadAirplane or the end of the loader may take it away, unless someone else holds it too.
Task<Ref<Node>> AirplaneAssetBundleLoader::LoadOtherAirplane(std::string id, bool beside) {
    const Ref<AirplaneAssetBundleLoader> self(this);
    const auto content = co_await LoadAsset(id);
    if (!self || !IsWaiting()) co_return nullptr;
    if (!content) co_return co_await AirplaneResourcesLoader::LoadOtherAirplane(id, beside);
    co_return Find(*content, "Other");
}
Task<std::shared_ptr<AirportAssetResult>> AirportAssetBundleLoader::LoadAirport(std::string id) {
    const Ref<AirportAssetBundleLoader> self(this);
    const auto content = co_await LoadAsset(id);
    if (!self || !IsWaiting()) co_return nullptr;
    if (!content) co_return co_await AirportResourcesLoader::LoadAirport(id);
    co_return std::make_shared<AirportAssetResult>(
        AirportAssetResult{Find(*content, "Terrain01"), Find(*content, "Elements"), Find(*content, "Chart"), HoldOn(id)});
}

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
