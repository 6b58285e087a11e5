/*
 * Downloads asset bundles into the player's folder, opens them and remembers each by the
 * lower-case last part of its address. LoadAssetBundle hands out one shared task per name, and
 * Fetch does its work: look on the disk, download if need be, open. Loaded and Unload look in the
 * same map, so neither starts a load. The airport component keeps the rows given to Initialize,
 * and OnAirportUpdated searches them, so it finds nothing before Initialize has run.
 */
#include "assets/asset_bundle_manager.h"

#include "backend/titledata/shop_data.h"
#include "foundation/net/engine_web_request.h"

namespace game {

COMPONENT(AssetBundleManager)
COMPONENT(App_AssetBundleManager, AssetBundleManager)

static constexpr const char* folder = "AssetBundles";
static constexpr double pause = 60;                   // seconds until what could not be had is asked for again

std::string AssetBundleManager::GetAssetBundleNameFromUri(std::string_view uri) {
    const auto slash = uri.rfind('/');
    return slash == uri.npos ? "" : Lower(uri.substr(slash + 1));
}
// The version is part of the file name: an address ending in "/Oslo" in version 3 gives "oslo.3",
// so a new version misses the old file. An address without a slash, or with one at its end, has no
// name and gives an empty path, which the callers take for no file.
static std::string CachedFile(const std::string& uri, int version) {
    const std::string name = AssetBundleManager::GetAssetBundleNameFromUri(uri);
    return name.empty() ? "" : Files::Join(Files::Path(folder), name + '.' + std::to_string(version));
}
bool AssetBundleManager::IsAssetBundleCached(const std::string& uri, int version) {
    const std::string file = CachedFile(uri, version);
    return !file.empty() && Files::Exists(file);
}

Task<std::shared_ptr<AssetBundle>> AssetBundleManager::LoadAssetBundle(const std::string& uri, int version) {
    // The key leaves out the version: once a name has a good bundle, asking for another version
    // gives that same one until Unload.
    auto [found, isNew] = m_assetBundles.try_emplace(GetAssetBundleNameFromUri(uri));
    auto& load = found->second;
    const auto* bundle = load.bundle.Result();
    // A load that still runs is shared, however long it takes. One that began at 100 and gave null
    // is handed out again at 150, and replaced at 161.
    if (isNew || (load.bundle.Finished() && !(bundle && *bundle) && Time::real > load.begun + pause))
        load = {Fetch(uri, version), Time::real};
    return load.bundle;
}
Task<std::shared_ptr<AssetBundle>> AssetBundleManager::Fetch(std::string uri, int version) {
    const std::string file = CachedFile(uri, version);
    if (file.empty()) co_return nullptr;
    if (!Files::Exists(file)) {
        auto request = EngineWebRequestAssetBundle::GetAssetBundle(uri);
        request.saveTo = file;
        co_await request.SendWebRequest();
        if (request.Result() != WebResult::Success) {  // no error: what is built in does meanwhile
            LogWarning("assetBundle download error: " + request.Error() + " assetBundle uri " + uri);
            co_return nullptr;
        }
        // The dot ends the name, so "oslo." finds oslo.2 but not oslo_east.2. This comes after a
        // good download, so a failed one leaves the older files where they are.
        const std::string name = GetAssetBundleNameFromUri(uri) + '.';
        for (auto& old : Files::List(folder))         // other versions of it
            if (old.starts_with(name) && Files::Path(std::string(folder) + '/' + old) != file)
                Files::Delete(std::string(folder) + '/' + old);
    }
    auto bundle = co_await InBackground([file] { return AssetBundle::Open(file); });
    if (!bundle) Files::Delete(file);                 // a damaged one is fetched again
    co_return bundle;
}
std::shared_ptr<AssetBundle> AssetBundleManager::Loaded(std::string_view name) const {
    auto found = m_assetBundles.find(Lower(name));
    const auto* bundle = found == m_assetBundles.end() ? nullptr : found->second.bundle.Result();
    return bundle ? *bundle : nullptr;
}
void AssetBundleManager::Unload(std::string_view name) {
    auto found = m_assetBundles.find(Lower(name));
    if (found != m_assetBundles.end()) m_assetBundles.erase(found);
}

// ---- Airports ---------------------------------------------------------------------------------------------------------------------------
Task<> App_AssetBundleManager::Initialize(std::vector<AssetBundlesData> data, std::vector<std::string> neededAirports) {
    m_assetBundlesData = std::move(data);
    std::vector<Task<std::shared_ptr<AssetBundle>>> loads;
    bool fetches = false;
    for (auto& row : m_assetBundlesData) {
        if (std::ranges::none_of(neededAirports, [&](auto& ident) { return EqualAnyCase(ident, row.ID); })) continue;
        // `fetches` turns true at the first row that isn't cached: with A here and B and C not, A
        // and B are loaded and C is left out.
        if (IsAssetBundleCached(row.GetURL(), row.Version) || !std::exchange(fetches, true))
            loads.push_back(LoadAssetBundle(row.GetURL(), row.Version));
    }
    for (auto& load : loads) co_await load;           // one that can't be had keeps nobody from starting
}
void App_AssetBundleManager::OnAirportUpdated(const std::string& ident) {
    auto row = std::ranges::find_if(m_assetBundlesData, [&](auto& row) { return EqualAnyCase(row.ID, ident); });
    for (int i = 0; i < 2 && row != m_assetBundlesData.end(); ++i, ++row)
        if (!IsAssetBundleCached(row->GetURL(), row->Version)) LoadAssetBundle(row->GetURL(), row->Version);
}

}  // namespace game
