#include "assets/app_asset_bundles_manager.h"

#include "app/static_conf.h"
#include "backend/titledata/datasets.h"
#include "foundation/feature_manager.h"
#include "ui/application_context.h"

namespace game {

static std::vector<BundleConfig> catalogue;
static const bool reads = (Datasets::TablesRead.Add(nullptr, [](const TitleData& tables, bool isPatch) {
    if (auto rows = GetTitleData<std::vector<BundleConfig>>(tables, "AssetBundleConfig")) catalogue = std::move(*rows);
    else if (!isPatch) catalogue.clear();
}), true);

static Ref<AssetBundleManager> Bundles() {
    auto context = ApplicationContext::current();
    return context ? context->assetBundleManager() : nullptr;
}
// PENDING: a bundle that changes gets a new name until the host lists its versions
static std::string Url(const BundleConfig& row) { return StaticConf::ConstAssetBundle::AssetBundlesRemoteURL() + row.bundleName; }

bool AppAssetBundlesManger::IsBundleTypeEnabled(BundleType type) {
    if (!FeatureManager::AreAssetBundlesEnabled) return false;
    return type == BundleType::Airplanes ? FeatureManager::AreAirplanesAssetBundlesEnabled : type != BundleType::Skins || FeatureManager::AreSkinsAssetBundlesEnabled;
}
const BundleConfig* AppAssetBundlesManger::Find(const std::string& id) const {
    auto row = std::ranges::find(catalogue, id, &BundleConfig::id);
    return row == catalogue.end() ? nullptr : &*row;
}
std::vector<std::string> AppAssetBundlesManger::GetIds(BundleType type) const {
    std::vector<std::string> ids;
    for (auto& row : catalogue) if (row.bundleType == int(type) && std::ranges::find(ids, row.id) == ids.end()) ids.push_back(row.id);
    return ids;
}

Task<> AppAssetBundlesManger::Initialize() {
    std::vector<BundleConfig> early;
    for (auto& row : catalogue) if (row.preload && IsBundleTypeEnabled(BundleType(row.bundleType))) early.push_back(row);
    std::ranges::stable_sort(early, std::greater(), [](auto& row) { return std::pair(row.priorityLayer, row.priorityGrade); });
    std::vector<Task<>> steps;
    for (auto& step : Required) steps.push_back(step());
    for (auto& step : steps) {
        try {
            co_await step;
        } catch (...) {
            LogCaught("AppAssetBundlesManger", "what the menu shows");
        }
    }
    Preload(std::move(early));
}
Task<> AppAssetBundlesManger::Preload(std::vector<BundleConfig> rows) {
    for (auto& row : rows) co_await RequestBundle(BundleType(row.bundleType), row.id);       // one by one: the player may need the line
}

Task<std::shared_ptr<AssetBundle>> AppAssetBundlesManger::RequestBundle(BundleType type, std::string id) {
    auto* row = Find(id);
    auto bundles = Bundles();
    if (!row || !bundles || !IsBundleTypeEnabled(type)) {
        LogWarning("there is no bundle for " + Name(type) + ' ' + id);
        co_return nullptr;
    }
    co_return co_await bundles->LoadAssetBundle(Url(*row));
}
void AppAssetBundlesManger::UnloadBundle(const std::string& id) {
    if (auto* row = Find(id)) if (auto bundles = Bundles()) bundles->Unload(row->bundleName);
}

}  // namespace game
