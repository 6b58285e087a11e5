#pragma once
#include "assets/bundles/asset_bundles_manager.h"
#include "foundation/playfab_server_config.h"

namespace game {

ENUM(BundleType, Airports, Airplanes, Skins)

// Serves the bundles of one type from one backend: "Skins_Production". Who asks for a bundle can wait for it:
//     auto data = co_await manager->WaitForLoadedBundle("sunrise", this);
class AsyncAssetBundlesManager : public AssetBundlesManager {
public:
    using Data = std::shared_ptr<AssetBundleLoadedData>;
    static constexpr float GroupLoadRetryCooldown = 60;                  // seconds until a list that could not be had is asked for again
    static std::string NameFor(BundleType type);                         // on this build

    // Fetches it if it isn't here, and loads it. Null: it can't be had. Cancelled when it is given back meanwhile.
    Task<Data> WaitForLoadedBundle(std::string bundleName, Ref<IBundleRequestor> requestor);
    void RequestLoadGroup();                          // anew

protected:
    void OnCreate() override;
    void OnGroupLoadingEnded(bool success) override;
    void OnBundleDownloadFailed(const std::string& bundleName) override;
    void OnBundleDownloadSucceeded(const std::string& bundleName) override;
    void OnBundleLoadRequested(const std::string& bundleName) override;
    void OnBundleLoadRequestCancelled(const std::string& bundleName) override;
    void OnBundleLoadInRamFailed(const std::string& bundleName) override;
    void OnBundleLoadInRamSucceeded(const std::string& bundleName, const Data& loadedData) override;
    void OnBundleUnloaded(const std::string& bundleName) override;

private:
    struct Awaiter { Ref<IBundleRequestor> requestor; Source<Data> source; };
    using Awaiters = std::map<std::string, std::vector<Awaiter>>;        // by bundle
    std::vector<Awaiter> Take(const std::string& bundleName);
    void Answer(const std::string& bundleName, const Data& data);
    void FailPendingRequests();

    BundleType m_bundleType = BundleType::Airports;
    PlayFabServerType m_serverType = PlayFabServerType::Production;
    FIELDS(m_bundleType, m_serverType)
    Awaiters m_awaiters;
    bool m_groupLoadFailed = false;
    double m_groupLoadFailedTime = 0;                 // real seconds since the start
};

}  // namespace game
