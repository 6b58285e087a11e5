#pragma once
#include "assets/bundles/asset_bundles_worker.h"

namespace game {

// Serves one group of downloaded bundles for as long as it lives. What it serves is asked of its worker:
//     manager.Worker().RequestLoadBundle("sunrise", this);
// Whoever derives from it hears what happens to all bundles; others take part with AddListener, or as requestors.
class AssetBundlesManager : public Component {
public:
    static constexpr const char* NOT_INITIALIZED = "Trying to call a method before having initialized this AssetBundlesManager";

    const std::string& IdentifierName() const { return identifierName; }
    const AssetBundlesGroupData& GroupData() const { return m_groupData; }
    void Initialize(bool downloadAllBundlesAutomatically, std::optional<RAMHandlingCriteria> criteria = {}) {
        Initialize(defaultGroupData, downloadAllBundlesAutomatically, criteria);
    }
    // Once.
    void Initialize(AssetBundlesGroupData group, bool downloadAllBundlesAutomatically, std::optional<RAMHandlingCriteria> criteria = {});
    bool IsInitialized() const { return m_worker != nullptr; }
    bool IsPaused() const { return m_pause; }
    void SetPause(bool pause) { m_pause = pause; }    // what is asked meanwhile is done afterwards
    void ResetRamHandlingCriteria() { Worker().ramHandlingCriteria = defaultRamHandlingCriteria; }
    void ApplicationOnLowMemory() { if (m_worker) m_worker->FreeMemoryImmediate(); }
    AssetBundlesWorker& Worker() const;               // throws before Initialize

    // One thing of a bundle that is in memory: an asset, or a component of a template. Null when there is none.
    const BundleAsset* GetManagedBundleContentLoadedAsset(const std::string& bundleName, const std::string& assetName) const;
    template<class T>
    auto GetManagedBundleContentLoadedAsset(const std::string& bundleName, std::optional<std::string> assetName = {}) const;

    // What happens, for those who derive from it. Bundles by their names; by their full ones where they are removed from the disk.
    virtual void OnManifestUpdateStarted() {}
    virtual void OnManifestUpdateEnded(bool succeeded, DownloadError error) {}
    virtual void OnGroupLoadingStarted() {}
    virtual void OnGroupLoadingEnded(bool success) {}
    virtual void OnGroupUnloadStarted() {}
    virtual void OnGroupUnloadEnded() {}
    virtual void OnBundleDownloadFailed(const std::string& bundleName) {}
    virtual void OnBundleDownloadSucceeded(const std::string& bundleName) {}
    virtual void OnBundleLoadRequested(const std::string& bundleName) {}
    virtual void OnBundleLoadRequestCancelled(const std::string& bundleName) {}
    virtual void OnBundleLoadInRamFailed(const std::string& bundleName) {}
    virtual void OnBundleLoadInRamSucceeded(const std::string& bundleName, const std::shared_ptr<AssetBundleLoadedData>& loadedData) {}
    virtual void OnBundleUnloaded(const std::string& bundleName) {}
    virtual void OnBundleRemoved(const std::string& bundleName) {}
    virtual void OnCurrentWorkFinished() {}

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    std::string identifierName;
    AssetBundlesGroupData defaultGroupData;
    RAMHandlingCriteria defaultRamHandlingCriteria;
    FIELDS(identifierName, defaultGroupData, defaultRamHandlingCriteria)

private:
    AssetBundlesGroupData m_groupData;
    std::unique_ptr<AssetBundlesWorker> m_worker;
    bool m_pause = false;
};

// All managers that there are, in the order in which they came.
class AssetBundlesControl {
public:
    static inline Event<AssetBundlesManager&> OnAssetBundlesManagerRegistered, OnAssetBundlesManagerUnregistered;
    static void RegisterManager(AssetBundlesManager& manager);
    static void UnregisterManager(AssetBundlesManager& manager);
    static std::vector<Ref<AssetBundlesManager>> GetAllManagers() { return m_all; }
    // The first of that class and name; null when there is none.
    template<class T = AssetBundlesManager> static Ref<T> GetManager(std::string_view identifier = {}) {
        for (auto& manager : m_all)
            if (auto* one = dynamic_cast<T*>(manager.Get()); one && (identifier.empty() || manager->IdentifierName() == identifier))
                return one;
        return {};
    }
private:
    static inline std::vector<Ref<AssetBundlesManager>> m_all;
};

// Where nobody else does it: starts each manager that there is, and each that comes.
class AssetBundlesManagersDefaultInitializer : public Component {
protected:
    void OnStart() override;
};

template<class T>
auto AssetBundlesManager::GetManagedBundleContentLoadedAsset(const std::string& bundleName, std::optional<std::string> assetName) const {
    constexpr bool isAsset = std::derived_from<T, Asset>;
    using Found = std::conditional_t<isAsset, std::shared_ptr<T>, Ref<T>>;
    const auto data = Worker().GetBundleLoadedData<ContentBundleLoadedData>(bundleName);
    if (!data) return LogError("Could not find the asset bundle data of '" + bundleName + "'"), Found();
    for (auto& one : data->allAssets) {
        if (assetName && one.name != *assetName) continue;
        if constexpr (isAsset) { if (auto asset = one.As<T>()) return asset; }
        else if (auto component = one.node ? one.node->Get<T>() : Ref<T>()) return component;
    }
    if (assetName)
        LogError(Format("Could not find the asset at '{0}/{1}'. The asset bundle contains {2} elements.", bundleName, *assetName,
                        int(data->allAssets.size())));
    return Found();
}

}  // namespace game
