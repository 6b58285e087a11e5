#pragma once
#include "assets/bundles/bundle_contents.h"
#include "assets/bundles/listeners.h"
#include "assets/bundles/multi_download.h"

namespace game {

ENUM(ExecutorOperationOutcome, Succeeded, Failed, Aborted)

// A text for each platform that the content is made for.
struct RuntimePlatformContent {
    std::string windowsContent, macOsContent, androidContent, iOsContent, linuxContent, defaultContent;
    const std::string& Get() const { return Get(App::DataPlatform()); }
    const std::string& Get(std::string_view platform) const;
    FIELDS(windowsContent, macOsContent, androidContent, iOsContent, linuxContent, defaultContent)
};

// Hears what becomes of a group and its bundles. Bundles by their full names, "oslo.hd". An Object.
class IAssetBundlesExecutorListener {
public:
    using Outcome = ExecutorOperationOutcome;
    virtual ~IAssetBundlesExecutorListener() = default;
    virtual void OnManifestUpdateStarted() {}
    virtual void OnManifestUpdateOutcome(Outcome outcome, DownloadError error) {}
    virtual void OnManifestLoadingStarted() {}
    virtual void OnManifestLoadingOutcome(Outcome outcome) {}
    virtual void OnManifestUnloadStarted() {}
    virtual void OnManifestUnloadEnded() {}
    virtual void OnDownloadBundleStarted(const std::string& bundle) {}
    virtual void OnDownloadBundleOutcome(const std::string& bundle, Outcome outcome, DownloadError error) {}
    virtual void OnLoadBundleStarted(const std::string& bundle) {}
    virtual void OnLoadBundleOutcome(const std::string& bundle, Outcome outcome, const BundleRamData& inRamData) {}
    virtual void OnUnloadBundleStarted(const std::string& bundle) {}
    virtual void OnUnloadBundleEnded(const std::string& bundle, Outcome outcome) {}
    virtual void OnRemoveBundleStarted(const std::string& bundle) {}
    virtual void OnRemoveBundleOutcome(const std::string& bundle, Outcome outcome) {}
};

// "AssetBundleManifest" in a group's own bundle: what the host has.
class AssetBundleManifest : public DataAsset {
public:
    struct Bundle {
        std::string Hash;                             // of its file
        std::vector<std::string> Dependencies;        // other bundles that it needs
        FIELDS(Hash, Dependencies)
    };
    OrderedMap<std::string, Bundle> Bundles;
    FIELDS(Bundles)
};

// Does one thing with one bundle, or with the list of a group, and tells the group's listeners. What is busy refuses: then a call answers
// false, and nothing is kept for later. Whoever wants order asks a manager.
//     "SkinsGroup" from https://host/skins to AssetBundles/Skins: the list "Skins", the bundle "sunrise", and beside it "sunrise.cache"
class AssetBundlesExecutor : public Singleton<AssetBundlesExecutor> {
public:
    std::string sourceUrlHost;                        // before all addresses

    // ---- Groups ----
    bool DeclareGroup(const std::string& groupName, const std::string& sourceUrl, const std::string& localRootFolderPath,
                      const std::string& manifestName);
    bool UpdateManifest(const std::string& groupName);                   // fetches it. A loaded group stays as it is
    bool IsUpdatingManifest(const std::string& groupName) const { return IsManifestBusy(groupName, OpType::Download); }
    float GetUpdatingManifestProgress(const std::string& groupName) const;
    bool LoadGroup(const std::string& groupName);                        // from the list that was fetched last
    bool IsLoadingGroup(const std::string& groupName) const { return IsManifestBusy(groupName, OpType::Load); }
    bool IsGroupLoaded(const std::string& groupName) const;
    void UnloadGroup(const std::string& groupName, bool unloadAllGroupBundles);
    bool AbortLoadGroup(const std::string& groupName);
    void Subscribe(const std::string& groupName, const Ref<IAssetBundlesExecutorListener>& listener);
    void Unsubscribe(const std::string& groupName, const Ref<IAssetBundlesExecutorListener>& listener);

    // ---- Bundles ----
    bool DownloadBundle(const std::string& groupName, const std::string& bundleName);
    bool LoadBundle(const std::string& groupName, const std::string& bundleName, bool loadAllAssets);
    bool UnloadBundle(const std::string& groupName, const std::string& bundleName, bool unloadAllAssets);     // at once
    bool RemoveBundle(const std::string& groupName, const std::string& bundleName);                          // from the disk, at once
    bool AbortDownload(const std::string& groupName, const std::string& bundleName);
    bool AbortLoad(const std::string& groupName, const std::string& bundleName);

    bool IsBundleInCache(const std::string& groupName, const std::string& bundleName) const; // in the version that the list names
    bool IsDownloadingBundle(const std::string& groupName, const std::string& bundleName) const {
        return IsBusy(groupName, bundleName, OpType::Download);
    }
    float GetDownloadProgress(const std::string& groupName, const std::string& bundleName) const;
    bool IsBundleInRam(const std::string& groupName, const std::string& bundleName) const;
    bool IsLoadingBundle(const std::string& groupName, const std::string& bundleName) const {
        return IsBusy(groupName, bundleName, OpType::Load);
    }
    float GetLoadProgress(const std::string& groupName, const std::string& bundleName) const;

    bool IsUnloadingBundle(const std::string& groupName, const std::string& bundleName) const {
        return IsBusy(groupName, bundleName, OpType::Unload);
    }
    float GetUnloadProgress(const std::string& groupName, const std::string& bundleName) const;

    std::vector<std::string> GetDirectDependencies(
        const std::string& groupName, const std::string& bundleName, bool includeVariants = false) const;
    std::vector<std::string> GetVariants(const std::string& groupName, const std::string& bundleName) const; // "" for the plain one

    static bool IsBundleName(std::string_view name);  // and no way out of its group's folder

private:
    enum class OpType { Download, Removal, Load, Unload };
    struct ExecutorOperation {
        OpType Type;
        std::shared_ptr<float> progress = std::make_shared<float>(0.f);  // of all that it offers
        bool isOpen = false, AsynchAbortionRequested = false;
    };
    struct InRamBundle { std::shared_ptr<AssetBundle> RawBundle; BundleRamData RamData; };
    struct Group {
        std::string Name, SourceUrl, LocalRootFolderPath, ManifestName;
        Listeners<IAssetBundlesExecutorListener> listeners;
        std::optional<ExecutorOperation> ManifestOperation;
        std::shared_ptr<AssetBundle> ManifestBundle;
        std::shared_ptr<AssetBundleManifest> LoadedManifest;             // while the group is loaded
        std::map<std::string, ExecutorOperation> OngoingOperations;      // by bundle
        std::map<std::string, InRamBundle> InRamBundles;
        std::map<std::string, std::vector<std::string>, std::less<>> variants;           // on the list, by bundle
        std::map<std::string, std::string> stored; // the hashes of those on the disk, read with the group: no frame asks the disk

        std::string LocalPath(const std::string& name) const { return IsBundleName(name) ? LocalRootFolderPath + '/' + name : ""; }
    };
    using Hashes = std::map<std::string, std::string>;

    Group* Find(const std::string& name) const;
    const ExecutorOperation* OperationOf(const std::string& groupName, const std::string& bundleName) const;
    bool IsBusy(const std::string& groupName, const std::string& bundleName, OpType with) const;
    bool IsManifestBusy(const std::string& groupName, OpType with) const;
    std::string Address(const Group& group, const std::string& file) const;
    MultiDownloadRequestor& Downloads();

    Task<> OpenManifest(Group* group);
    Task<> FinishDownload(Group* group, std::string name, std::optional<ErrorReason> error);
    Task<> OpenBundle(Group* group, std::string name, bool loadAllAssets);
    static Hashes ReadHashes(const std::string& folder);
    mutable std::map<std::string, Group> m_groups;    // they stay for ever
    std::unique_ptr<MultiDownloadRequestor> m_downloads;
};

}  // namespace game
