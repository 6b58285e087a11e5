#pragma once
#include "assets/bundles/bundle_states.h"

namespace game {

// Compromised: it couldn't be had, or couldn't be loaded, again and again. NotExist: nobody has declared it.
ENUM(BundleLoadingFailedReason, Unknown, NotExist, Compromised)

// Wants a bundle in memory. While one does, it stays there. An Object, so that one that is gone is not told.
class IBundleRequestor {
public:
    virtual ~IBundleRequestor() = default;
    virtual void OnRequestedBundleLoaded(const std::string& bundleName, std::shared_ptr<AssetBundleLoadedData> loadedData) = 0;
    virtual void OnRequestedBundleLoadingFailed(const std::string& bundleName, BundleLoadingFailedReason reason) = 0;
};

// Who wants a bundle on the disk, and who in memory. What was wished first is done first.
class PackageUsage {
public:
    INNER_ENUM(CacheCriteria, Keep, Add, Remove)      // no wish; fetch it; delete it
    using States = BundleDataHolder::States;

    PackageUsage(AssetBundleState& state, bool shouldDownload, bool shouldBeInRamByDefault)
        : shouldBeInRamByDefault(shouldBeInRamByDefault), m_state(&state),
          m_cacheCriteria(shouldDownload ? CacheCriteria::Add : CacheCriteria::Keep) {}
    void ReSetup(bool shouldDownload, bool inRamByDefault);              // it was only needed by others until now
    AssetBundleState& GetAssetBundleState() const { return *m_state; }

    // On the disk.
    bool ShouldBeDownloaded() const;
    bool ShouldBeDeleted() const;
    bool SetShouldBeDownloaded(bool value) { return Wish(CacheCriteria::Add, value); }           // true: that is new
    bool SetShouldBeDeleted(bool value) { return Wish(CacheCriteria::Remove, value); }
    CacheCriteria GetCacheCriteria() const { return m_cacheCriteria; }
    bool reDownloadRequired = false;                  // the copy there is to be replaced
    void NotifyCacheOperationStarted() { m_firstCacheChangeRequestTime = -1; }
    bool GetCacheChangeWasRequestedFirst(const PackageUsage& other) const {
        return IsFirst(m_firstCacheChangeRequestTime, other.m_firstCacheChangeRequestTime);
    }

    // In memory.
    bool ShouldBeInRam() const { return shouldBeInRamByDefault || !m_requestors.empty() || !ramDependentBundles.empty(); }
    bool shouldBeInRamByDefault;
    bool AddRequestor(const Ref<IBundleRequestor>& requestor);           // false: he is known
    bool RemoveRequestor(const Ref<IBundleRequestor>& requestor);
    bool HasRequestor(const Ref<IBundleRequestor>& requestor) const {
        return std::ranges::find(m_requestors, requestor.Key(), &Ref<IBundleRequestor>::Key) != m_requestors.end();
    }
    const std::vector<Ref<IBundleRequestor>>& GetRequestors() const { return m_requestors; }
    void NotifyRamOperationStarted() { m_firstRequestorChangeTime = -1; }
    bool GetRequestorChangeHappenedFirst(const PackageUsage& other) const {
        return IsFirst(m_firstRequestorChangeTime, other.m_firstRequestorChangeTime);
    }

    // Other bundles that are there, and need this one.
    States ramDependentBundles, cacheDependentBundles;

    // Lent by a bundle that waits for this one.
    std::optional<BundlePriority> priorityModifier;
    void AddPriorityModifier(const BundlePriority& priority);
    const BundlePriority& VisiblePriority() const { return priorityModifier ? *priorityModifier : m_state->priority; }

private:
    bool Wish(CacheCriteria criteria, bool value);
    static bool IsFirst(double mine, double others) { return mine > 0 && mine < others; }
    static void Note(double& time) { if (time <= 0) time = Time::real; }

    AssetBundleState* m_state;
    CacheCriteria m_cacheCriteria;
    std::vector<Ref<IBundleRequestor>> m_requestors;
    double m_firstCacheChangeRequestTime = -1, m_firstRequestorChangeTime = -1;      // of wishes that wait; seconds since the start
};

// Each at most once.
template<class T> bool AddIfNew(std::vector<T>& to, const T& one) {
    if (std::ranges::find(to, one) != to.end()) return false;
    to.push_back(one);
    return true;
}

}  // namespace game
