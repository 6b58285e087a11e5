#pragma once
#include "assets/bundles/bundle_listeners.h"
#include "assets/bundles/asset_bundles_executor.h"
#include "assets/bundles/operation_helper.h"

#include <deque>

namespace game {

// A group of bundles: where the host has them, and where they lie here, below the player's folder.
struct AssetBundlesGroupData {
    std::string Name;
    RuntimePlatformContent RemotePaths;
    std::string LocalRootPath;
    RuntimePlatformContent ManifestNames;             // the file that lists them
    FIELDS(Name, RemotePaths, LocalRootPath, ManifestNames)
};

// When bundles that nobody wants any more really leave memory. Until then they are there at once for whoever wants them again.
struct RAMHandlingCriteria {
    INNER_ENUM(UnloadingCriteria, Always, IfExceedMemoryBudget, OnDemand, Never)
    UnloadingCriteria unloadingCriteria = UnloadingCriteria::Always;
    int memoryBudget = 0;                             // MiB that the whole game may take
    FIELDS(unloadingCriteria, memoryBudget)
};

// Serves one group. It keeps in mind who wants which bundle where, and does one thing after the other until all is as they want it.
//     worker.SetBundleAsDownloadable("sunrise", true);          on the disk, some time
//     worker.RequestLoadBundle("sunrise", this);                in memory: OnRequestedBundleLoaded tells when
//     worker.RequestUnloadBundle("sunrise", this);
// A name that was never declared does nothing, and answers false.
class AssetBundlesWorker : public Object, public IAssetBundlesExecutorListener {
public:
    using Operation = WorkerOngoingOperation::Operation;
    AssetBundlesWorker(AssetBundlesManager& manager, AssetBundlesGroupData group);
    ~AssetBundlesWorker() override { m_executor.Unsubscribe(m_group.Name, this); }
    void Work();                                      // once a frame

    // ---- The group ----
    void RequestUpdateManifest() { m_updateManifestRequested = true; }
    void RequestLoadGroup() { m_loadGroupRequested = true; }
    void ResetGroup(bool unloadAllGroupBundles);
    bool IsGroupLoaded() const { return m_groupLoaded; }
    bool IsWorking() const;
    PriorityLayer CurrentPriorityLayer() const;       // of what is done now

    bool autoDownload = false, autoLoad = false;      // for bundles that are declared from now on
    std::optional<RAMHandlingCriteria> ramHandlingCriteria;
    void EnableOnDemandUnloads(bool value);           // with the criteria OnDemand
    void EnableUnloadsOnDemandOnce();                 // until there is nothing left to do
    void FreeMemoryImmediate();                       // all that nobody wants goes now

    void AddListener(Object& listener);               // of any kind in bundle_listeners.h
    void RemoveListener(Object& listener);

    // ---- Which there are ----
    void DeclareBundle(std::string_view bundleName, bool managed, bool dependencyOnly = false);
    void SetActiveVariants(std::vector<std::string> variants, bool autoDownloadChangedBundles);                // the most wanted first
    void SetBundlePriority(const std::string& bundleName, PriorityLayer layer, int grade = -1, bool promoteOnly = false,
                           bool silentDeclare = false);

    // ---- On the disk ----
    bool SetBundleAsDownloadable(const std::string& bundleName, bool downloadable);
    void RequestClearBundle(const std::string& bundleName, bool deleteAllDependentBundlesFirst);
    void InterruptDownload();

    // ---- In memory ----
    bool RequestLoadBundle(const std::string& bundleName, const Ref<IBundleRequestor>& requestor);
    bool RequestUnloadBundle(const std::string& bundleName, const Ref<IBundleRequestor>& requestor);

    // ---- The same for many: all of them are GetDeclaredBundleNames(). True when each call said so ----
    using Names = std::vector<std::string>;
    void DeclareBundles(const Names& names, bool managed) {              // those that are known stay as they are
        for (auto& name : names) if (!BundleExists(name)) DeclareBundle(name, managed);
    }
    // Up to the first that is unknown, unless it is to be declared then.
    void SetBundlesPriority(const Names& names, PriorityLayer layer, int grade = -1, bool promoteOnly = false, bool silentDeclare = false) {
        for (auto& name : names) {
            if (!silentDeclare && !BundleExists(name)) return;
            SetBundlePriority(name, layer, grade, promoteOnly, silentDeclare);
        }
    }
    bool SetBundlesAsDownloadable(const Names& names, bool downloadable) {
        return Each(names, [&](auto& name) { return SetBundleAsDownloadable(name, downloadable); });
    }
    void RequestClearBundles(const Names& names, bool deleteAllDependentBundlesFirst) {
        for (auto& name : names) RequestClearBundle(name, deleteAllDependentBundlesFirst);
    }
    void RequestClearAllBundles() { RequestClearBundles(GetDeclaredBundleNames(), false); }
    bool RequestLoadBundles(const Names& names, const Ref<IBundleRequestor>& requestor) {
        return Each(names, [&](auto& name) { return RequestLoadBundle(name, requestor); });
    }
    bool RequestUnloadBundles(const Names& names, const Ref<IBundleRequestor>& requestor) {
        return Each(names, [&](auto& name) { return RequestUnloadBundle(name, requestor); });
    }
    bool AreBundlesInCache(const Names& names) const {
        return !names.empty() && std::ranges::all_of(names, [this](auto& name) { return IsBundleInCache(name); });
    }
    bool AreBundlesInRam(const Names& names) const {
        return !names.empty() && std::ranges::all_of(names, [this](auto& name) { return IsBundleInRam(name); });
    }

    // ---- Questions ----
    std::vector<std::string> GetDeclaredBundleNames() const { return NamesOfThose([](auto&) { return true; }); }
    std::vector<std::string> GetCachedBundleNames() const {
        return NamesOfThose([](auto& state) { return state.storingState == StoringState::InCache; });
    }
    std::vector<std::string> GetInRamBundleNames() const {
        return NamesOfThose([](auto& state) { return state.loadingState == LoadingState::InRam; });
    }
    std::vector<std::string> GetBundlesByPriority(PriorityLayer layer) const {
        return NamesOfThose([=](auto& state) { return state.priority.layer == layer; });
    }
    std::vector<std::string> GetBundleDependencies(const std::string& bundleName, bool directOnly) const;
    int GetDeclaredBundlesCount() const { return m_bundles.GetBundlesCount(); }
    bool BundleExists(const std::string& bundleName) const { return m_bundles.BundleExists(bundleName); }
    bool IsBundleInCache(const std::string& bundleName) const;           // with all that it needs
    bool IsBundleInRam(const std::string& bundleName) const;
    std::shared_ptr<AssetBundleLoadedData> GetBundleLoadedData(const std::string& bundleName) const;
    template<class Data> std::shared_ptr<Data> GetBundleLoadedData(const std::string& bundleName) const { // null when it is of another kind
        return std::dynamic_pointer_cast<Data>(GetBundleLoadedData(bundleName));
    }
    float GetOperationProgress(const std::vector<std::string>& bundleNames, Operation operation) const;        // 0 to 1, of all together
    bool HasCompromisedDownloads() const;
    bool HasCompromisedLoads() const;
    const AssetBundleState* GetBundleState(const std::string& bundleName) const { return m_bundles.GetBundle(bundleName); }
    static double GetUsedRam();                       // MiB, of the whole game

private:
    template<class F> static bool Each(const Names& names, F act) {
        return std::ranges::count_if(names, act) == std::ssize(names);
    }
    using Outcome = ExecutorOperationOutcome;
    using State = AssetBundleState;
    template<class F> std::vector<std::string> NamesOfThose(F wanted) const {
        std::vector<std::string> names;
        for (auto& state : m_bundles.GetAllBundles()) if (wanted(*state)) names.push_back(state->bundleName);
        return names;
    }

    // What is done next.
    void WorkOnGroup();
    void WorkOnBundles();
    void RefreshCacheOf(const std::string& bundleName);
    void ExecuteOperation();
    void EndOperation() { m_ongoing.ongoing = false; }
    bool ShouldResolvePendingUnload() const;

    // What the executor tells.
    void OnManifestUpdateStarted() override;
    void OnManifestUpdateOutcome(Outcome outcome, DownloadError error) override;
    void OnManifestLoadingStarted() override;
    void OnManifestLoadingOutcome(Outcome outcome) override;
    void OnManifestUnloadStarted() override;
    void OnManifestUnloadEnded() override;
    void OnDownloadBundleOutcome(const std::string& bundle, Outcome outcome, DownloadError error) override;
    void OnLoadBundleOutcome(const std::string& bundle, Outcome outcome, const BundleRamData& inRamData) override;
    void OnUnloadBundleEnded(const std::string& bundle, Outcome outcome) override;
    void OnRemoveBundleStarted(const std::string& bundle) override;
    void OnRemoveBundleOutcome(const std::string& bundle, Outcome outcome) override;
    State* Expected(const std::string& bundle, const char* report) const;       // null, and a line in the log, when it is another one

    void Downloaded(State& state, const std::string& variant);
    void DownloadFailed(State& state, DownloadError error);
    void GiveUpDownload(State& state);
    void LoadFailed(State& state);
    void NotifyLoadSuccess(State& state);
    void NotifyLoadFailure(State& state, BundleLoadingFailedReason reason);

    // What is true of a bundle.
    void RefreshState(State& state, bool computeVariant);
    std::string SelectVariant(const State& state) const;
    void EvaluateUnloadState(State& state, bool clearPropagatedDependencies);
    void RegisterBundleUnloaded(State& state);

    AssetBundlesManager& m_manager;
    AssetBundlesExecutor& m_executor;
    const AssetBundlesGroupData m_group;
    bool m_groupLoaded = false, m_isLoadingGroup = false, m_loadGroupRequested = false, m_isUpdatingManifest = false,
         m_updateManifestRequested = false;
    std::vector<std::string> m_activeVariants;
    BundleDataHolder m_bundles;
    std::deque<PackageUsage> m_usages;                // of each of them
    WorkerOngoingOperation m_ongoing;
    AssetBundlesOperationHelper m_election{m_bundles, m_ongoing};
    std::string m_refreshCacheBundle;                 // its copy doesn't load: it is fetched again
    bool m_hasSomethingToDo = true;
    bool m_onDemandUnloadEnabled = false, m_onDemandUnloadDisableWhenFinished = false;
    uint64_t m_lastFreeMemoryFrame = 0;
    bool m_freeMemoryImmediateOngoing = false;
    std::tuple<Listeners<IManifestListener>, Listeners<IBundleCacheStateListener>, Listeners<ILoadBundleErrorListener>,
               Listeners<ILoadManagedContentBundleListener>, Listeners<ILoadSceneBundleListener>, Listeners<ILoadUnmanagedBundleListener>,
               Listeners<IUnloadBundleListener>>
        m_listeners;
    template<class T> Listeners<T>& Those() { return std::get<Listeners<T>>(m_listeners); }
};

}  // namespace game
