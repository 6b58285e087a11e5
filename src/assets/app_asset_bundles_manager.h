#pragma once
#include "assets/async_asset_bundles_manager.h"

namespace game {

// Title data "AssetBundleConfig": which bundle holds an airport, an airplane or a skin. The first row of an id counts.
struct BundleConfig {
    std::string id, bundleName;
    bool preload = false;                             // fetched at the start, before anybody asks
    int priorityLayer = 1, priorityGrade = 0;         // the highest first
    int bundleType = 0;
    FIELDS(id, bundleName, preload, priorityLayer, priorityGrade, bundleType)
};

// Downloaded things by their ids in the game. All that it has loaded stays in memory until it is given back.
//     auto data = co_await AppAssetBundlesManger::Instance().RequestBundle(BundleType::Skins, "A320.Sunrise");
//     auto skin = data ? data->First<SkinDataSO>() : nullptr;
class AppAssetBundlesManger : public Singleton<AppAssetBundlesManger>, public IBundleRequestor {
public:
    // After the login. Ends when all that the menu shows is there, or can't be had soon; the rest comes behind it.
    Task<> Initialize();
    static inline std::vector<std::function<Task<>()>> Required;         // what the menu shows: features add it. A failure stops nobody
    static inline std::vector<std::function<Task<>()>> Wanted;           // what is shown behind it

    using Data = std::shared_ptr<ContentBundleLoadedData>;
    Task<Data> RequestBundle(BundleType type, std::string id);           // null: there is none, or it can't be had now
    void UnloadBundle(BundleType type, const std::string& id);
    std::string GetBundleName(const std::string& id) const;              // empty: there is none
    std::vector<std::string> GetIds(BundleType type) const;
    static bool IsBundleTypeEnabled(BundleType type);

private:
    static Ref<AsyncAssetBundlesManager> ManagerOf(BundleType type);
    void InitializeManager(BundleType type);
    static Task<> FetchPaints(std::vector<Task<>> first);                // after those
    void OnRequestedBundleLoaded(const std::string&, std::shared_ptr<AssetBundleLoadedData>) override {}
    void OnRequestedBundleLoadingFailed(const std::string&, BundleLoadingFailedReason reason) override {
        LogWarning("AB fail because of: " + Name(reason));
    }
};

}  // namespace game
