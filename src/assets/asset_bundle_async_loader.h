#pragma once
#include "assets/asset_bundle_manager.h"

#include <deque>

namespace game {

// An asset that somebody wants from a bundle. Two are the same when they want the same, whoever it is for.
template<class T> struct AssetBundleAsyncLoaderData {
    INNER_ENUM(States, WAITING, QUEUED, LOADING, LOADED, CANCELLED)
    std::string assetBundlePath, assetName;           // the bundle's name, and the asset's in it
    Callback<std::shared_ptr<T>> onLoadCompleteCallback;                 // null when it can't be had
    States state = States::WAITING;
    std::shared_ptr<T> loadedObject;
    friend bool operator==(const AssetBundleAsyncLoaderData& a, const AssetBundleAsyncLoaderData& b) {
        return a.assetBundlePath == b.assetBundlePath && a.assetName == b.assetName;
    }
};

// Loads assets one after the other, and keeps the last ones. Whoever scrolls through pictures tells it anew each time what he wants now:
//     loader.Load({{"skins", "sunrise", {this, &Page::Show}}, {"skins", "aurora", {this, &Page::ShowNext}}});
template<class T> class AssetBundleAsyncLoader : public Object {
public:
    using Data = AssetBundleAsyncLoaderData<T>;
    using States = typename Data::States;
    AssetBundleAsyncLoader(AssetBundleManager& bundles, size_t cacheSize) : m_bundles(&bundles), m_cacheSize(cacheSize) {}

    void PrepareAssetBundle(const std::string& uri) { m_bundles->LoadAssetBundle(uri); }

    // In place of all earlier wishes. What is kept is given at once; what is being loaded goes on.
    void Load(std::vector<Data> wishes) {
        if (m_current) {
            m_current->state = States::CANCELLED;
            if (auto again = std::ranges::find(wishes, *m_current); again != wishes.end()) {
                m_current->onLoadCompleteCallback = again->onLoadCompleteCallback;
                m_current->state = States::LOADING;
                wishes.erase(again);
            }
        }
        std::vector<Data> known;
        std::erase_if(wishes, [&](const Data& wish) {
            auto kept = std::ranges::find(m_loaded, wish);
            if (kept == m_loaded.end()) return false;
            kept->onLoadCompleteCallback = wish.onLoadCompleteCallback;
            known.push_back(*kept);
            m_loaded.erase(kept);
            return true;
        });
        m_loaded.insert(m_loaded.end(), known.begin(), known.end());     // used last: they stay the longest
        m_pending.assign(wishes.begin(), wishes.end());
        for (auto& one : known) one.onLoadCompleteCallback(one.loadedObject);
        ScheduleNext();
    }

private:
    void ScheduleNext() {
        if (m_current || m_pending.empty()) return;
        m_current = std::move(m_pending.front());
        m_pending.pop_front();
        m_current->state = States::LOADING;
        Fetch(m_current->assetBundlePath, m_current->assetName);
    }
    Task<> Fetch(std::string bundle, std::string name) {
        auto loaded = m_bundles ? co_await m_bundles->template LoadFromBundleAsync<T>(bundle, name) : nullptr;
        if (this->Alive()) OnLoadComplete(std::move(loaded));
    }
    void OnLoadComplete(std::shared_ptr<T> loaded) {
        Data done = *std::exchange(m_current, {});
        const bool isWanted = done.state != States::CANCELLED;
        done.loadedObject = std::move(loaded);
        done.state = States::LOADED;
        m_loaded.push_back(done);
        while (m_loaded.size() > m_cacheSize) m_loaded.pop_front();
        if (isWanted) done.onLoadCompleteCallback(done.loadedObject);
        ScheduleNext();
    }

    Ref<AssetBundleManager> m_bundles;
    size_t m_cacheSize;
    std::deque<Data> m_pending, m_loaded;             // the next first; the oldest first
    std::optional<Data> m_current;
};

}  // namespace game
