/*
 * Lets coroutines wait for bundles whose worker answers through callbacks. WaitForLoadedBundle
 * files an awaiter under the bundle's name and asks the worker to load it; the callbacks later
 * take out the awaiters of that name and answer with data, null or a cancellation. When the
 * group's list fails, all who wait get null and a pause begins, after which the next request asks
 * for the list again.
 */
#include "assets/async_asset_bundles_manager.h"

namespace game {

COMPONENT(AsyncAssetBundlesManager, AssetBundlesManager)

static std::string NameFor(BundleType type, PlayFabServerType server) { return Name(type) + '_' + Name(server); }
std::string AsyncAssetBundlesManager::NameFor(BundleType type) { return game::NameFor(type, PlayFabServerConfig::GetServerType()); }
void AsyncAssetBundlesManager::OnCreate() {
    // Comes before the base class's OnCreate, so that the name is there for whatever that does.
    // The default fields give "Airports_Production".
    identifierName = game::NameFor(m_bundleType, m_serverType);
    AssetBundlesManager::OnCreate();
    node->KeepAcrossLoads();
}

Task<AsyncAssetBundlesManager::Data> AsyncAssetBundlesManager::WaitForLoadedBundle(std::string name, Ref<IBundleRequestor> requestor) {
    auto& worker = Worker();
    if (!worker.BundleExists(name)) {
        if (requestor) requestor->OnRequestedBundleLoadingFailed(name, BundleLoadingFailedReason::NotExist);
        co_return nullptr;
    }
    // A list that failed at 100 gives null at once to who asks at 130. Who asks at 160 starts it
    // anew and goes on below to wait like the others; the flag is cleared by then, so the next one
    // doesn't start it again.
    if (m_groupLoadFailed) {
        if (Time::real - m_groupLoadFailedTime < GroupLoadRetryCooldown) {
            LogWarning("Group " + identifierName + " is not loaded, bundle " + name + " not available");
            co_return nullptr;
        }
        LogInfo("Loading group " + identifierName + " again");
        worker.RequestUpdateManifest();
        RequestLoadGroup();
    }
    if (auto data = worker.GetBundleLoadedData(name)) {
        worker.RequestLoadBundle(name, requestor);
        co_return data;
    }

    auto& awaiters = m_awaiters[name];
    auto known = std::ranges::find(awaiters, requestor.Key(), [](auto& one) { return one.requestor.Key(); });
    if (known != awaiters.end()) co_return co_await known->source.Result();          // one wait for all who ask in the same name
    // The awaiter is filed and its source copied before the worker is asked: if the worker answers
    // within the call, the callback takes this list out of the map, and `awaiters` must not be
    // used after that.
    const Source<Data> source = awaiters.emplace_back(Awaiter{requestor, {}}).source;
    worker.SetBundleAsDownloadable(name, true);
    worker.RequestLoadBundle(name, requestor);
    co_return co_await source.Result();
}

// ---- Those who wait ---------------------------------------------------------------------------------------------------------------------
std::vector<AsyncAssetBundlesManager::Awaiter> AsyncAssetBundlesManager::Take(const std::string& name) {
    // Taken out of the map before anyone is answered, so that who asks again for the same name
    // begins a new list and doesn't change the one being walked. A name nobody waits for gives an
    // empty list.
    auto found = m_awaiters.extract(name);
    return found ? std::move(found.mapped()) : std::vector<Awaiter>();
}
void AsyncAssetBundlesManager::Answer(const std::string& name, const Data& data) {
    for (auto& awaiter : Take(name)) awaiter.source.Set(data);
}

void AsyncAssetBundlesManager::OnBundleLoadRequested(const std::string& name) { LogInfo("Bundle " + name + " was requested to load"); }
void AsyncAssetBundlesManager::OnBundleDownloadSucceeded(const std::string& name) {
    LogInfo("Bundle " + name + " was downloaded successfully!");
}
void AsyncAssetBundlesManager::OnBundleUnloaded(const std::string& name) { LogInfo("Bundle " + name + " was unloaded"); }
void AsyncAssetBundlesManager::OnBundleDownloadFailed(const std::string& name) {
    LogWarning("Could not download bundle " + name);
    Answer(name, nullptr);
}
void AsyncAssetBundlesManager::OnBundleLoadInRamFailed(const std::string& name) {
    LogWarning("Bundle " + name + " could not be loaded to RAM!");
    Answer(name, nullptr);
}
void AsyncAssetBundlesManager::OnBundleLoadInRamSucceeded(const std::string& name, const Data& data) {
    LogInfo("Bundle " + name + " successfully loaded in RAM");
    Answer(name, data);
}
void AsyncAssetBundlesManager::OnBundleLoadRequestCancelled(const std::string& name) {
    LogInfo("Bundle " + name + " load request was cancelled");
    for (auto& awaiter : Take(name)) awaiter.source.Cancel();
}

// ---- The list of the group --------------------------------------------------------------------------------------------------------------
void AsyncAssetBundlesManager::RequestLoadGroup() {
    // Cleared before the worker is asked, so that a failure told within the call isn't wiped out
    // afterwards.
    m_groupLoadFailed = false;
    Worker().RequestLoadGroup();
}
void AsyncAssetBundlesManager::OnGroupLoadingEnded(bool success) {
    m_groupLoadFailed = !success;
    if (success) return;
    // The time is set before the waiting ones hear of the failure: who asks again at once then
    // runs into the pause and gets null.
    m_groupLoadFailedTime = Time::real;
    LogWarning("Group " + identifierName + " could not be loaded");
    FailPendingRequests();
}
void AsyncAssetBundlesManager::FailPendingRequests() {
    const auto all = std::exchange(m_awaiters, {});   // who hears of it may ask again
    for (auto& [name, awaiters] : all) for (auto& awaiter : awaiters) {
        // The request is taken back before null is handed out, so that it can't undo a new request
        // made by the one who gets the answer.
        Worker().RequestUnloadBundle(name, awaiter.requestor);
        awaiter.source.Set(nullptr);
    }
}

}  // namespace game
