#pragma once
#include "assets/asset_bundle_manager.h"
#include "foundation/singleton.h"

namespace game {

ENUM(BundleType, Airports, Airplanes, Skins)

// Title data "AssetBundleConfig": which bundle holds an airport, an airplane or a skin. The first row of an id counts.
struct BundleConfig {
    std::string id, bundleName;
    bool preload = false;                             // fetched at the start, before anybody asks
    int priorityLayer = 1, priorityGrade = 0;         // the highest first
    int bundleType = 0;
    FIELDS(id, bundleName, preload, priorityLayer, priorityGrade, bundleType)
};

// Downloaded things by their ids in the game.
//     if (auto bundle = co_await AppAssetBundlesManger::Instance().RequestBundle(BundleType::Skins, id)) paint = bundle->Load<Texture>(id);
class AppAssetBundlesManger : public Singleton<AppAssetBundlesManger> {
public:
    // After the login. Ends when all that the menu shows is there; the rest comes behind it.
    Task<> Initialize();
    static inline std::vector<std::function<Task<>()>> Required;         // what the menu shows: features add it. A failure stops nobody

    Task<std::shared_ptr<AssetBundle>> RequestBundle(BundleType type, std::string id);       // null: there is none, or it can't be had
    void UnloadBundle(const std::string& id);
    std::vector<std::string> GetIds(BundleType type) const;
    static bool IsBundleTypeEnabled(BundleType type);

private:
    const BundleConfig* Find(const std::string& id) const;
    Task<> Preload(std::vector<BundleConfig> rows);
};

}  // namespace game
