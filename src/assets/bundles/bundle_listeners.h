/*
 * Declares the calls by which a bundle manager reports manifest updates, changes to stored copies,
 * loads that worked or failed, and unloads. Each interface covers one kind of news with pure
 * virtual methods, so a class derives from those it needs and implements them in full. Each call
 * names its manager, so one listener can serve several.
 */
#pragma once
#include "assets/bundles/bundle_contents.h"
#include "assets/bundles/downloads.h"

namespace game {

// Declared only, which is enough for references. A listener that calls the manager needs its full
// definition.
class AssetBundlesManager;

// What a manager tells, to everybody who wants to hear it: AddListener takes any Object that is one or more of these.
class IManifestListener {
public:
    virtual ~IManifestListener() = default;
    virtual void OnManifestUpdateStarted(AssetBundlesManager& manager) = 0;
    virtual void OnManifestUpdateEnded(AssetBundlesManager& manager, bool succeeded, DownloadError error) = 0;
};
class IBundleCacheStateListener {
public:
    virtual ~IBundleCacheStateListener() = default;
    virtual void OnBundleDownloaded(AssetBundlesManager& manager, const std::string& bundleName) = 0;
    virtual void OnBundleDownloadFailed(AssetBundlesManager& manager, const std::string& bundleName) = 0;
    virtual void OnBundleCleared(AssetBundlesManager& manager, const std::string& bundleName) = 0;
};
class ILoadBundleErrorListener {
public:
    virtual ~ILoadBundleErrorListener() = default;
    virtual void OnBundleLoadingError(AssetBundlesManager& manager, const std::string& bundleName) = 0;
};
// This and the next two match the three forms of loaded data: a list of assets, scene names, or
// the bundle itself.
class ILoadManagedContentBundleListener {
public:
    virtual ~ILoadManagedContentBundleListener() = default;
    virtual void OnManagedContentBundleLoaded(AssetBundlesManager& manager, const std::string& bundleName,
                                              const std::vector<BundleAsset>& allAssets) = 0;
};
class ILoadSceneBundleListener {
public:
    virtual ~ILoadSceneBundleListener() = default;
    virtual void OnSceneBundleLoaded(AssetBundlesManager& manager, const std::string& bundleName,
                                     const std::vector<std::string>& sceneNames) = 0;
};
class ILoadUnmanagedBundleListener {
public:
    virtual ~ILoadUnmanagedBundleListener() = default;
    // A listener that copies the pointer keeps the bundle object alive beyond the call.
    virtual void OnUnmanagedBundleLoaded(AssetBundlesManager& manager, const std::string& bundleName,
                                         const std::shared_ptr<AssetBundle>& bundle) = 0;
};
class IUnloadBundleListener {
public:
    virtual ~IUnloadBundleListener() = default;
    virtual void OnBundleUnloaded(AssetBundlesManager& manager, const std::string& bundleName) = 0;
};

}  // namespace game
