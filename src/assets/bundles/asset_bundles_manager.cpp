/*
 * Lets a component own one worker for a bundle group and drive it once a frame, and keeps the
 * static list of such components. A manager enters that list when it is created and leaves it when
 * destroyed; its worker exists from Initialize on, so Worker() throws before that. The initializer
 * component starts the managers already on the list, then subscribes to catch those that register
 * later.
 */
#include "assets/bundles/asset_bundles_manager.h"

namespace game {

COMPONENT(AssetBundlesManager)
COMPONENT(AssetBundlesManagersDefaultInitializer)

void AssetBundlesManager::OnCreate() { AssetBundlesControl::RegisterManager(*this); }
void AssetBundlesManager::OnUpdate() { if (m_worker && !m_pause) m_worker->Work(); }
void AssetBundlesManager::OnDestroy() {
    AssetBundlesControl::UnregisterManager(*this);
    // Goes after the unregistering, so that those who hear of it can still use the worker.
    m_worker.reset();
}

void AssetBundlesManager::Initialize(AssetBundlesGroupData group, bool downloadAllBundlesAutomatically,
                                     std::optional<RAMHandlingCriteria> criteria) {
    // A second call changes nothing: whoever starts a manager first decides its group.
    if (m_worker) return;
    m_groupData = std::move(group);
    m_worker = std::make_unique<AssetBundlesWorker>(*this, m_groupData);
    m_worker->autoDownload = downloadAllBundlesAutomatically;
    m_worker->ramHandlingCriteria = criteria.value_or(defaultRamHandlingCriteria);
    App::lowMemory.Add(this, &AssetBundlesManager::ApplicationOnLowMemory);
}
AssetBundlesWorker& AssetBundlesManager::Worker() const {
    if (!m_worker) throw std::logic_error(NOT_INITIALIZED);
    return *m_worker;
}
const BundleAsset* AssetBundlesManager::GetManagedBundleContentLoadedAsset(const std::string& bundleName,
                                                                           const std::string& assetName) const {
    const auto data = Worker().GetBundleLoadedData<ContentBundleLoadedData>(bundleName);
    if (!data) return nullptr;
    auto found = std::ranges::find(data->allAssets, assetName, &BundleAsset::name);
    // The answer points into the loaded data and must not be kept longer than that data lives.
    return found == data->allAssets.end() ? nullptr : &*found;
}

void AssetBundlesManagersDefaultInitializer::OnStart() {
    for (auto& manager : AssetBundlesControl::GetAllManagers()) manager->Initialize(false);
    AssetBundlesControl::OnAssetBundlesManagerRegistered.Add(this, [](AssetBundlesManager& manager) { manager.Initialize(false); });
}

void AssetBundlesControl::RegisterManager(AssetBundlesManager& manager) {
    if (std::ranges::find(m_all, &manager) != m_all.end()) return;
    m_all.push_back(&manager);
    OnAssetBundlesManagerRegistered(manager);
}
void AssetBundlesControl::UnregisterManager(AssetBundlesManager& manager) {
    if (std::erase_if(m_all, [&](auto& known) { return known == &manager || !known; })) OnAssetBundlesManagerUnregistered(manager);
}

}  // namespace game
