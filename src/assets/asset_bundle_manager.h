#pragma once
#include "engine/engine.h"
#include "engine/files/asset_bundle.h"

namespace game {

struct AssetBundlesData;

// Bundles of assets from the content host. Each version is fetched once and stays in the player's folder, and what was loaded stays open.
//     if (auto oslo = co_await bundles->LoadAssetBundle(url, 3)) tower = oslo->Load<Mesh>("tower");
class AssetBundleManager : public Component {
public:
    // Whoever asks for the same one meanwhile waits with the others. Null: it can't be had; after a minute it is tried again.
    Task<std::shared_ptr<AssetBundle>> LoadAssetBundle(const std::string& uri, int version = 1);
    std::shared_ptr<AssetBundle> Loaded(std::string_view name) const;
    void Unload(std::string_view name);               // what was loaded from it stays
    template<class T> std::shared_ptr<T> LoadFromBundle(std::string_view name, const std::string& resource) const {
        auto bundle = Loaded(name);
        return bundle ? bundle->Load<T>(resource) : nullptr;
    }
    template<class T> Task<std::shared_ptr<T>> LoadFromBundleAsync(std::string name, std::string resource) const {
        auto bundle = Loaded(name);
        co_return bundle ? co_await bundle->LoadAsync<T>(resource) : nullptr;
    }
    static bool IsAssetBundleCached(const std::string& uri, int version = 1);
    static std::string GetAssetBundleNameFromUri(std::string_view uri);  // its last part, in lower case

private:
    struct Load { Task<std::shared_ptr<AssetBundle>> bundle; double begun = 0; };
    static Task<std::shared_ptr<AssetBundle>> Fetch(std::string uri, int version);
    std::map<std::string, Load, std::less<>> m_assetBundles;
};

// Which airports the game fetches: the player's own.
class App_AssetBundleManager : public AssetBundleManager {
public:
    // Opens those that are here, and fetches one that is not. Airports by their idents, in any case.
    Task<> Initialize(std::vector<AssetBundlesData> data, std::vector<std::string> neededAirports);
    void OnAirportUpdated(const std::string& ident);  // he has a new one: fetches it and its neighbour in the list

private:
    std::vector<AssetBundlesData> m_assetBundlesData;
};

}  // namespace game
