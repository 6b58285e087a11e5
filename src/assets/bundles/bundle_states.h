#pragma once
#include "assets/bundles/bundle_contents.h"
#include "assets/bundles/bundle_priority.h"

namespace game {

ENUM(StoringState, Undefined, NotPresent, Downloading, InCache, Clearing)
// WaitForUnloading: there, but not wanted.
ENUM(LoadingState, Undefined, NotLoaded, WaitForLoading, Loading, InRam, WaitForUnloading, Unloading)

class PackageUsage;

// One bundle: where it is, and which variant of it. A variant is the same in another make, such as "hd"; its full name is "oslo.hd".
struct AssetBundleState {
    const std::string bundleName;                     // without variant
    bool stateComputed = false;                       // by what the group's manifest says
    std::string desiredVariant;                       // the best one for this player
    bool currentVariantIsInUse = false;
    std::string currentVariant;                       // of the stored copy
    StoringState storingState = StoringState::Undefined;
    CumulativeErrors storingErrors;
    LoadingState loadingState = LoadingState::Undefined;
    CumulativeErrors loadingErrors, cacheRefreshErrors; // the second: of copies that were fetched again because they didn't load
    std::string loadedVariant;                        // of the copy in memory
    BundlePriority priority;
    PackageUsage* usage = nullptr;                    // who wants it, and where
    bool managed;                                     // all that it offers is read with it
    std::shared_ptr<AssetBundleLoadedData> loadedData;
    bool loadedDataIsManaged = false;
    bool dependencyOnly;                              // nobody asked for it but another bundle
    bool loadingCompromizedBecauseOfStoring = false;  // it can't be loaded because it can't be had

    AssetBundleState(std::string name, bool managed, bool dependencyOnly)
        : bundleName(std::move(name)), managed(managed), dependencyOnly(dependencyOnly) {}
    std::string DesiredVariantBundleName() const { return With(desiredVariant); }
    std::string CurrentVariantBundleName() const { return currentVariant.empty() ? DesiredVariantBundleName() : With(currentVariant); }
    std::string LoadedVariantBundleName() const { return With(loadedVariant); }
    bool IsUsingDesiredVariant() const { return CurrentVariantBundleName() == DesiredVariantBundleName(); }
    bool HasLoadedCurrentVariant() const {
        return LoadedVariantBundleName() == (currentVariantIsInUse ? CurrentVariantBundleName() : DesiredVariantBundleName());
    }
    std::string ToString() const;                     // for the log

private:
    std::string With(const std::string& variant) const { return variant.empty() ? bundleName : bundleName + '.' + variant; }
};

// All bundles of a group, and which need which others. They stay for as long as it lives.
class BundleDataHolder {
public:
    using States = std::vector<AssetBundleState*>;

    bool AddBundle(std::unique_ptr<AssetBundleState> state);             // false: there is one of that name
    bool AddDependency(std::string_view bundleName, std::string_view dependencyName);
    // How many of them are known; -1: the bundle is not.
    int AddDependencies(std::string_view bundleName, const std::vector<std::string>& names);

    int GetBundlesCount() const { return int(m_all.size()); }
    bool BundleExists(std::string_view name) const { return GetBundle(name) != nullptr; }
    const std::vector<std::unique_ptr<AssetBundleState>>& GetAllBundles() const { return m_all; }
    AssetBundleState* GetBundle(int index) const { return index >= 0 && index < GetBundlesCount() ? m_all[size_t(index)].get() : nullptr; }
    AssetBundleState* GetBundle(std::string_view name) const;
    const States& GetDirectDependencies(std::string_view name) const;
    States GetAllDependencies(std::string_view name) const; // depth first, each once. In a ring the bundle itself is among them

private:
    std::vector<std::unique_ptr<AssetBundleState>> m_all;                // in the order in which they are looked through
    std::map<std::string, AssetBundleState*, std::less<>> m_byName;
    std::map<std::string, States, std::less<>> m_dependencies;           // the direct ones
};

}  // namespace game
