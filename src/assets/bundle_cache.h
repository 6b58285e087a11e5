#pragma once
#include "engine/engine.h"
#include "engine/files/asset_bundle.h"

namespace game {

// Keeps the bundles in the player's folder open from their first use on: the textures and heights that the world takes from them.
// A name that a bundle does not have, and a bundle that is not there, give null.
class BundleCache {
public:
    static inline std::map<std::string, std::shared_ptr<AssetBundle>> assetBundles;

    static std::shared_ptr<AssetBundle> LoasAssetBundle(const std::string& assetBundle) {
        auto open = assetBundles.find(assetBundle);
        return open != assetBundles.end() ? open->second : Keep(assetBundle, AssetBundle::Open(Files::Path(assetBundle)));
    }
    // Of the game's own content: "rworld/textures", "grass".
    template<class T>
    static std::shared_ptr<T> LoadFromResourcesOrBundle(const std::string& path, const std::string& name, const std::string&) {
        return Resources::Load<T>(path + '/' + name);
    }
    template<class T> static Task<std::shared_ptr<T>> LoadFromBundleAsync(std::string, std::string name, std::string assetBundle) {
        if (!assetBundles.contains(assetBundle))
            Keep(assetBundle, co_await InBackground([file = Files::Path(assetBundle)] { return AssetBundle::Open(file); }));
        auto open = assetBundles.find(assetBundle);
        co_return open == assetBundles.end() ? nullptr : co_await open->second->LoadAsync<T>(name);
    }

private:
    // One that failed may be there later.
    static std::shared_ptr<AssetBundle> Keep(const std::string& name, std::shared_ptr<AssetBundle> bundle) {
        return bundle ? assetBundles.emplace(name, std::move(bundle)).first->second : nullptr;
    }
};

}  // namespace game
