/*
 * Turns ids of airports, airplanes and skins into downloaded bundles, by way of a catalogue read
 * from title data. Initialize starts a manager for each enabled type, declares the catalogue's
 * bundles to it and runs the steps that features have registered, so the catalogue has to be
 * filled before. RequestBundle and UnloadBundle then find the bundle's name by id and pass the
 * work to the manager of the type.
 */
#include "assets/app_asset_bundles_manager.h"

#include "app/static_conf.h"
#include "backend/titledata/datasets.h"
#include "foundation/feature_manager.h"

namespace game {

static std::vector<BundleConfig> catalogue;
// The variable is there so that the handler is registered during static initialization. A table
// that is present replaces the whole catalogue, even in a patch; a missing one empties it unless
// the data is a patch.
static const bool reads = (Datasets::TablesRead.Add(nullptr, [](const TitleData& tables, bool isPatch) {
    if (auto rows = GetTitleData<std::vector<BundleConfig>>(tables, "AssetBundleConfig")) catalogue = std::move(*rows);
    else if (!isPatch) catalogue.clear();
}), true);

// No error when there is none: most airplanes and airports lie in the game's own content.
std::string AppAssetBundlesManger::GetBundleName(const std::string& id) const {
    auto row = std::ranges::find(catalogue, id, &BundleConfig::id);
    return row == catalogue.end() ? "" : row->bundleName;
}
std::vector<std::string> AppAssetBundlesManger::GetIds(BundleType type) const {
    std::vector<std::string> ids;
    for (auto& row : catalogue) if (row.bundleType == int(type)) AddIfNew(ids, row.id);
    return ids;
}
bool AppAssetBundlesManger::IsBundleTypeEnabled(BundleType type) {
    if (type == BundleType::Airports) return true;                       // a newer one counts, whatever is switched off
    // Airplanes and skins need both this common switch and their own.
    if (!FeatureManager::AreAssetBundlesEnabled) return false;
    return type == BundleType::Airplanes ? FeatureManager::AreAirplanesAssetBundlesEnabled : FeatureManager::AreSkinsAssetBundlesEnabled;
}
// May be null, so callers check it before use.
Ref<AsyncAssetBundlesManager> AppAssetBundlesManger::ManagerOf(BundleType type) {
    return AssetBundlesControl::GetManager<AsyncAssetBundlesManager>(AsyncAssetBundlesManager::NameFor(type));
}

// ---- The start --------------------------------------------------------------------------------------------------------------------------
Task<> AppAssetBundlesManger::Initialize() {
    // Set before the managers start, because InitializeManager requests the manifest straight
    // away.
    AssetBundlesExecutor::Instance().sourceUrlHost = StaticConf::CloudflareBaseURL();
    for (auto type : {BundleType::Airports, BundleType::Airplanes, BundleType::Skins}) {
        if (IsBundleTypeEnabled(type)) InitializeManager(type);
        else LogInfo("Asset bundles are disabled for type " + Name(type));
    }

    // The step is taken by value, so the coroutine keeps its own copy while it is suspended. An
    // exception ends here in the log; otherwise it would reach FetchPaints, which awaits the
    // steps, and the paints would not be fetched.
    auto run = [](auto step) -> Task<> {
        try { co_await step(); } catch (...) { LogCaught("AppAssetBundlesManger", "what the menu shows"); }
    };
    // Required steps go in first, because the wait below watches the first Required.size() tasks:
    // with 3 Required and 2 Wanted, 3 of the 5. FetchPaints gets a copy of the list, which leaves
    // `steps` intact for the span.
    std::vector<Task<>> steps;
    for (auto& step : Required) steps.push_back(run(step));
    for (auto& step : Wanted) steps.push_back(run(step));
    FetchPaints(steps);
    // Nobody waits long at a loading page for paint: what comes later shows itself then.
    const double until = Time::real + 0.5;
    auto required = std::span(steps).first(Required.size());
    while (!std::ranges::all_of(required, &Task<>::Finished) && Time::real < until) co_await NextFrame();
}
// All others lie on the disk some time before he chooses one.
Task<> AppAssetBundlesManger::FetchPaints(std::vector<Task<>> first) {
    // Waits for the Wanted steps as well, and for Required ones that outlast the half second, so
    // the paints come last.
    for (auto& step : first) co_await step;
    auto manager = ManagerOf(BundleType::Skins);
    // With skins switched off, Initialize has not set up their manager.
    if (!manager || !manager->IsInitialized()) co_return;
    for (auto& row : catalogue) if (row.bundleType == int(BundleType::Skins)) manager->Worker().SetBundleAsDownloadable(row.bundleName, true);
}
void AppAssetBundlesManger::InitializeManager(BundleType type) {
    auto manager = ManagerOf(type);
    if (!manager) return LogWarning("There is no manager for type " + Name(type));
    manager->Initialize(false);
    auto& worker = manager->Worker();
    worker.RequestUpdateManifest();
    manager->RequestLoadGroup();
    for (auto& row : catalogue) {
        if (row.bundleType != int(type)) continue;
        worker.DeclareBundle(row.bundleName, true);
        // The layer is a plain number from the table and is clamped before the cast: 7 becomes 2
        // and -1 becomes 0. The grade goes through unchanged.
        worker.SetBundlePriority(row.bundleName, PriorityLayer(std::clamp(row.priorityLayer, 0, 2)), row.priorityGrade);
        if (row.preload) worker.SetBundleAsDownloadable(row.bundleName, true);
    }
}

// ---- One bundle -------------------------------------------------------------------------------------------------------------------------
Task<AppAssetBundlesManger::Data> AppAssetBundlesManger::RequestBundle(BundleType type, std::string id) {
    // The name is looked up by id alone, so the caller must give the type that belongs to it: the
    // type picks the manager.
    const std::string name = GetBundleName(id);
    auto manager = ManagerOf(type);
    if (name.empty() || !manager || !manager->IsInitialized()) {
        LogWarning("Could not find bundle for id " + id);
        co_return nullptr;
    }
    auto data = co_await manager->WaitForLoadedBundle(name, this);
    if (!data) LogWarning("Could not load bundle for id " + id);
    auto content = std::dynamic_pointer_cast<ContentBundleLoadedData>(data);
    // A failed load was logged above; this is for a bundle that did load but holds another kind of
    // data. Both give the caller null.
    if (data && !content) LogError("Could not convert AB for asset if " + id + " to ContentBundleLoadedData");
    co_return content;
}
void AppAssetBundlesManger::UnloadBundle(BundleType type, const std::string& id) {
    auto manager = ManagerOf(type);
    if (!manager || !manager->IsInitialized()) return;
    LogInfo("Bundle " + id + " was requested to unload");
    // Names the same requestor as RequestBundle did, and needs the same type to reach the same
    // manager.
    manager->Worker().RequestUnloadBundle(GetBundleName(id), this);
}

}  // namespace game
