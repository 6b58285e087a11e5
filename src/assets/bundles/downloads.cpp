/*
 * Fetches files for many requestors and tells each how it ended. RequestDownload starts a
 * transfer, joins one or queues behind it; StartRequest runs it through WaitForDownloadedFile, and
 * End tells the requestors and turns to the request that waited. Both maps are keyed by the local
 * file, so two ongoing transfers never write to the same one. The FileOperation is shared between
 * a request and its transfer: progress comes out through it, and the wish to abort goes in.
 */
#include "assets/bundles/downloads.h"

#include "foundation/net/engine_web_request.h"

namespace game {

COMPONENT(Downloader)
COMPONENT(DownloadManager)

DownloadError DownloadErrorConverter::Convert(std::optional<ErrorReason> reason) {
    if (!reason) return DownloadError::None;
    switch (*reason) {
    case ErrorReason::NetworkError: case ErrorReason::Timeout: return DownloadError::NetworkUnstable;
    case ErrorReason::ArgumentError: case ErrorReason::InternalError: case ErrorReason::IOException: return DownloadError::ServerError;
    case ErrorReason::InsufficientSpace: return DownloadError::InsufficientSpace;
    case ErrorReason::IsOffline: return DownloadError::NetworkUnreachable;
    // These two end as Other below. They are listed instead of a default, so that a compiler can
    // warn when a new reason is not handled.
    case ErrorReason::InvalidRemoteUrl: case ErrorReason::Aborted: break;
    }
    return DownloadError::Other;
}

// ---- One transfer -----------------------------------------------------------------------------------------------------------------------
static bool IsFile(const std::string& address) { return address.starts_with("file://"); }
// Neither a proxy nor the host's own cache may answer with an older one.
static std::string NoCache(const std::string& address) { return address + "?p=" + std::to_string(Random::Shared().Range(0, 999'999'999)); }

// The order matters: trouble with the data is looked for first, whatever the status says. Then a
// 404 gives InternalError, and whatever else is no success gives NetworkError.
static std::optional<ErrorReason> GetHttpError(const WebRequest& request) {
    if (request.Result() == WebResult::DataProcessingError) return ErrorReason::IOException;      // too long, or the disk is full
    if (request.Status() >= 400 && request.Status() < 500) return ErrorReason::InternalError;
    if (request.Result() != WebResult::Success) return ErrorReason::NetworkError;
    return {};
}

// Until it is done, or there is a reason to give it up. Real seconds: a player who flies faster doesn't hurry the network.
static Task<std::optional<ErrorReason>> Watch(WebRequest request, std::shared_ptr<FileOperation> operation) {
    // Up to one hundredth of the file the transfer counts as not begun, and the startup delay
    // applies instead of the stop delay.
    constexpr float begun = 0.01f;
    float best = 0, waited = 0;
    while (!request.Done()) {
        if (operation->aborted) co_return ErrorReason::Aborted;
        const float progress = operation->progress = request.Progress();
        // Only progress beyond the best so far resets the clock. A transfer that stays at 0.3 uses
        // up its patience, and one that falls back and climbs to 0.3 again gains nothing.
        if (progress > best) best = progress, waited = 0; else waited += Time::unscaledDt;
        const float patience = best > begun ? DownloadHelper::MaxStopDelay : DownloadHelper::MaxStartupDelay;
        // A delay of 0 or less means waiting without limit.
        if (patience > 0 && waited >= patience) co_return ErrorReason::Timeout;
        co_await NextFrame();
    }
    co_return std::nullopt;
}

// Fetches a file in up to the given number of attempts, or DownloadAttempts if that is 0 or less.
// Errors of the answer, a 404 included, lead to the next attempt; a timeout or an abort ends it
// all at once. The parameters are values, so they last through all the waits.
Task<std::optional<ErrorReason>> DownloadHelper::WaitForDownloadedFile(std::string localPath, std::string remotePath,
                                                                       std::shared_ptr<FileOperation> operation, int attempts) {
    while (IsPaused(operation)) co_await NextFrame();
    if (localPath.empty() || remotePath.empty()) co_return ErrorReason::ArgumentError;
    // The random number is drawn once, so all attempts use the same address. Local files are read
    // as they are.
    const std::string address = IsFile(remotePath) ? remotePath : NoCache(remotePath);
    if (!IsFile(address) && !IsWebAddress(address)) co_return ErrorReason::InvalidRemoteUrl;

    std::optional<ErrorReason> error;
    for (int left = attempts > 0 ? attempts : DownloadAttempts; left > 0; --left) {
        if (operation->aborted) co_return ErrorReason::Aborted;
        auto request = EngineWebRequestAssetBundle::GetAssetBundle(address);
        request.headers = {{"Cache-Control", "max-age=0, no-cache, no-store"}, {"Pragma", "no-cache"}};
        request.saveTo = localPath;
        request.most = LargestFile;
        auto sent = request.SendWebRequest();
        if (error = co_await Watch(request, operation); error) {
            // The request is still running here, as Watch gave up on it before it was done.
            request.Dispose();
            co_return error;
        }
        error = GetHttpError(request);
        // Trouble with the data isn't tried again. With 3 attempts and a 404 each time, the loop
        // runs out and the last error is kept.
        if (!error || error == ErrorReason::IOException) break;
        LogWarning(remotePath + " was not fetched: " + request.Error());
    }
    while (IsPaused(operation) && !operation->aborted) co_await NextFrame();          // what came meanwhile is told afterwards
    // Set after failed attempts, too: 1 means that the transfer is over, not that the file came.
    operation->progress = 1;
    if (!operation->aborted) co_return error;
    Files::Delete(localPath);                         // it came in the very moment in which nobody wanted it any more
    co_return ErrorReason::Aborted;
}

// ---- All of them ------------------------------------------------------------------------------------------------------------------------
static bool Same(const Ref<IDownloadRequestor>& a, const Ref<IDownloadRequestor>& b) { return a.Key() == b.Key(); }
bool Downloader::DownloadRequest::Has(const Ref<IDownloadRequestor>& requestor) const {
    return std::ranges::any_of(Requestors, [&](auto& known) { return Same(known.Requestor, requestor); });
}

// A request that already waits for this file takes the caller in, even while another is ongoing.
// Otherwise the caller starts a transfer, shares the ongoing one if the address is the same, or
// waits for its end.
void Downloader::RequestDownload(std::string file, std::string url, Ref<IDownloadRequestor> requestor, std::any argument,
                                 CustomCallback callback) {
    RequestorContainer caller{requestor, std::move(argument), std::move(callback)};
    if (m_pending.contains(file)) return RegisterToPendingDownloadRequest(file, url, std::move(caller));

    auto ongoing = m_ongoing.find(file);
    if (ongoing == m_ongoing.end()) {
        auto request = std::make_shared<DownloadRequest>(
            DownloadRequest{.LocalFileId = file, .FullRemotePath = url, .Requestors = {std::move(caller)}});
        // Entered before the start, because End takes it out of this map.
        m_ongoing[file] = request;
        StartRequest(request);
        return;
    }
    // Who asks for it once more wants it anew.
    DownloadRequest& request = *ongoing->second;
    if (request.Has(requestor)) {
        std::erase_if(request.Requestors, [&](auto& known) { return Same(known.Requestor, requestor); });
        // With nobody left the transfer is given up, and its End starts the one registered next.
        // The caller hears nothing of the one it left.
        if (request.Requestors.empty()) request.operation->aborted = true;
        RegisterToPendingDownloadRequest(file, url, std::move(caller));
    } else if (request.FullRemotePath == url) {
        request.Requestors.push_back(std::move(caller));
    } else {
        RegisterToPendingDownloadRequest(file, url, std::move(caller));
    }
}

// Holds one waiting request per file, and the latest address wins. Whoever waited for another
// address is told that it was aborted.
void Downloader::RegisterToPendingDownloadRequest(const std::string& file, const std::string& url, RequestorContainer caller) {
    auto& pending = m_pending[file];
    if (!pending) pending = std::make_shared<DownloadRequest>(DownloadRequest{.LocalFileId = file, .FullRemotePath = url});
    // A requestor stands in the list once, with its latest argument and callback. It goes before
    // the addresses are compared, so it isn't told of an abort that it caused itself.
    std::erase_if(pending->Requestors, [&](auto& known) { return Same(known.Requestor, caller.Requestor); });
    if (pending->FullRemotePath == url) return pending->Requestors.push_back(std::move(caller));

    // From elsewhere now: that is nothing for those who wanted the other one.
    const DownloadRequest given = std::exchange(*pending, {.LocalFileId = file, .FullRemotePath = url, .Requestors = {std::move(caller)}});
    Tell(given, ErrorReason::Aborted);
}

// The request is held by value, so it outlives its place in the map. An empty place counts as an
// IOException and nothing is sent.
Task<> Downloader::StartRequest(std::shared_ptr<DownloadRequest> request) {
    const std::string place = Files::Join(Files::Home(), request->LocalFileId);
    const auto error = place.empty() ? ErrorReason::IOException
                                     : co_await DownloadHelper::WaitForDownloadedFile(place, request->FullRemotePath, request->operation);
    // The component may have gone during the wait, and End works on its members.
    if (Alive()) End(*request, error);
}
void Downloader::End(const DownloadRequest& request, std::optional<ErrorReason> error) {
    const std::string file = request.LocalFileId;
    // If it were still in the map, a requestor asking again from its callback would be handled as
    // part of a transfer that is already over.
    const auto kept = m_ongoing.extract(file);        // who hears of it may ask for the next one
    Tell(request, error);
    if (auto next = m_pending.extract(file); next && !m_ongoing.contains(file)) {
        // Copied now, as the insert below empties the node.
        auto started = next.mapped();
        m_ongoing.insert(std::move(next));
        StartRequest(started);
    }
}
// Calls one of three methods: completed without an error, aborted for Aborted, failed with the
// reason for the rest. The requestor's own callback follows in each case. Requestors that no
// longer exist are passed over, together with their callbacks.
void Downloader::Tell(const DownloadRequest& request, std::optional<ErrorReason> error) {
    const auto all = request.Requestors;
    for (auto& [requestor, argument, callback] : all) {
        if (!requestor) continue;
        if (!error) requestor->OnDownloadCompleted(request.LocalFileId, argument, Files::Path(request.LocalFileId), request.FullRemotePath);
        else if (error == ErrorReason::Aborted) requestor->OnDownloadAborted(request.LocalFileId, argument, request.FullRemotePath);
        else requestor->OnDownloadFailed(request.LocalFileId, argument, request.FullRemotePath, *error);
        callback(request.LocalFileId, error);
    }
}

// Needs a requestor that is on the list. Without force nothing happens to a download that others
// share; with force it ends for all of them.
void Downloader::AbortDownload(const std::string& file, const Ref<IDownloadRequestor>& requestor, bool forceAbort) {
    auto may = [&](const Requests& all) {
        auto found = all.find(file);
        return found != all.end() && found->second->Has(requestor) && (forceAbort || found->second->Requestors.size() == 1);
    };
    // Only sets the flag. The transfer notices it later, and its End tells the requestors.
    if (may(m_ongoing)) m_ongoing[file]->operation->aborted = true;
    // Nothing runs for a waiting request, so it is taken out and told at once.
    if (may(m_pending)) Tell(*m_pending.extract(file).mapped(), ErrorReason::Aborted);
}
// Gives the progress of the ongoing transfer if the requestor has a part in it, and 0 while it
// waits. For anybody else it depends on whether the file exists: 1 or 0.
float Downloader::GetDownloadProgress(const std::string& file, const Ref<IDownloadRequestor>& requestor) const {
    if (auto found = m_ongoing.find(file); found != m_ongoing.end() && found->second->Has(requestor))
        return found->second->operation->progress;
    if (auto found = m_pending.find(file); found != m_pending.end() && found->second->Has(requestor)) return 0;
    return Files::Exists(file) ? 1.f : 0.f;
}

}  // namespace game
