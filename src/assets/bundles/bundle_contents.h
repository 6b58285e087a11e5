#pragma once
#include "engine/engine.h"
#include "engine/files/asset_bundle.h"

#include <variant>

namespace game {

// One thing that a bundle offers: a template, or an asset such as a record, a picture, a sound.
struct BundleAsset {
    std::string name;                                 // "A320_Cockpit"
    Ref<Node> node;
    std::shared_ptr<Asset> asset;
    template<class T> std::shared_ptr<T> As() const { return std::dynamic_pointer_cast<T>(asset); }
};

// What came into memory: all that a bundle offers, the scenes in it, or the bundle itself for whoever takes single things from it.
using BundleRamData = std::variant<std::monostate, std::vector<BundleAsset>, std::vector<std::string>, std::shared_ptr<AssetBundle>>;

// The same for those who asked for it.
class AssetBundleLoadedData {
public:
    virtual ~AssetBundleLoadedData() = default;
    static std::shared_ptr<AssetBundleLoadedData> Create(const BundleRamData& data, bool& isManagedData);    // null for none
};
struct ContentBundleLoadedData : AssetBundleLoadedData {
    std::vector<BundleAsset> allAssets;               // as they were packed
    template<class T> std::shared_ptr<T> First() const {                 // what such a bundle is about; null when it is something else
        return allAssets.empty() ? nullptr : allAssets[0].As<T>();
    }
    explicit ContentBundleLoadedData(std::vector<BundleAsset> assets) : allAssets(std::move(assets)) {}
};
struct SceneBundleLoadedData : AssetBundleLoadedData {
    std::vector<std::string> sceneNames;              // for Scenes::Load
    explicit SceneBundleLoadedData(std::vector<std::string> names) : sceneNames(std::move(names)) {}
};
struct UnmanagedBundleLoadedData : AssetBundleLoadedData {
    std::shared_ptr<AssetBundle> assetBundleReference;
    explicit UnmanagedBundleLoadedData(std::shared_ptr<AssetBundle> bundle) : assetBundleReference(std::move(bundle)) {}
};

// What a bundle offers lies at its top; its folders hold what that is made of. Scenes lie in "Scenes/".
std::vector<std::string> ScenesOf(const AssetBundle& bundle);
Task<std::vector<BundleAsset>> LoadAllAssets(std::shared_ptr<AssetBundle> bundle, std::shared_ptr<float> progress);          // 0 to 1
void UnloadAssets(AssetBundle& bundle, const std::vector<BundleAsset>& assets);               // every Ref to them reads null from now on

}  // namespace game
