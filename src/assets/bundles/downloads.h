#pragma once
#include "foundation/singleton.h"

#include <any>

namespace game {

// Why a file could not be had.
ENUM(ErrorReason, NetworkError, ArgumentError, InvalidRemoteUrl, InternalError, InsufficientSpace, Aborted, Timeout, IOException, IsOffline)
// The same, in the classes that decide how soon it is tried again.
ENUM(DownloadError, ServerError, InsufficientSpace, NetworkUnreachable, NetworkUnstable, Other, None)

struct DownloadErrorConverter {
    static DownloadError Convert(std::optional<ErrorReason> reason);
};

// Hears how its download has ended. An Object, so that one that is gone is not told. The argument comes back as it was given.
class IDownloadRequestor {
public:
    virtual ~IDownloadRequestor() = default;
    virtual void OnDownloadCompleted(const std::string& fileId, const std::any& customArgument, const std::string& fullLocalPath,
                                     const std::string& fullRemotePath) = 0;
    virtual void OnDownloadAborted(const std::string& fileId, const std::any& customArgument, const std::string& fullRemotePath) = 0;
    virtual void OnDownloadFailed(const std::string& fileId, const std::any& customArgument, const std::string& fullRemotePath,
                                  ErrorReason error) = 0;
};

// What a transfer and those who wait for it tell each other.
struct FileOperation {
    float progress = 0;                               // 0 to 1
    bool aborted = false, paused = false;             // asks it to stop, to rest
};

// One file from the network. It only gets its name once it is whole.
struct DownloadHelper {
    static inline int DownloadAttempts = 3;           // of answers that were errors; whoever doesn't answer is asked once
    static inline float MaxStartupDelay = 12;         // seconds until the first bytes
    static inline float MaxStopDelay = 7;             // seconds without another one; 0: no limit
    static inline size_t LargestFile = 1u << 30;      // bytes
    static inline bool IsTotallyPaused = false;

    static Task<std::optional<ErrorReason>> WaitForDownloadedFile(std::string localPath, std::string remotePath,
                                                                  std::shared_ptr<FileOperation> operation, int attempts = 0);
    static bool IsPaused(const std::shared_ptr<FileOperation>& operation) { return IsTotallyPaused || (operation && operation->paused); }
    static void PauseAllOperations() { IsTotallyPaused = true; }
    static void UnpauseAllOperations() { IsTotallyPaused = false; }
};

// Files by their place in the player's folder. Whoever asks for one that is on its way from the same address shares the transfer; from
// another address it waits until that one has ended.
class Downloader : public Component {
public:
    using CustomCallback = Callback<std::string, std::optional<ErrorReason>>;                    // the file, and why it failed

    void RequestDownload(std::string localFilePath, std::string remoteUrl, Ref<IDownloadRequestor> requestor, std::any customArgument = {},
                         CustomCallback customCallback = {});
    // Without force only when nobody else waits.
    void AbortDownload(const std::string& localFilePath, const Ref<IDownloadRequestor>& requestor, bool forceAbort);
    // 1 also for a file that is there.
    float GetDownloadProgress(const std::string& localFilePath, const Ref<IDownloadRequestor>& requestor) const;

private:
    struct RequestorContainer { Ref<IDownloadRequestor> Requestor; std::any CustomArgument; CustomCallback callback; };
    struct DownloadRequest {
        std::string LocalFileId, FullRemotePath;
        std::shared_ptr<FileOperation> operation = std::make_shared<FileOperation>();
        std::vector<RequestorContainer> Requestors;
        bool Has(const Ref<IDownloadRequestor>& requestor) const;
    };
    using Requests = std::map<std::string, std::shared_ptr<DownloadRequest>>;

    void RegisterToPendingDownloadRequest(const std::string& file, const std::string& url, RequestorContainer caller);
    Task<> StartRequest(std::shared_ptr<DownloadRequest> request);
    void End(const DownloadRequest& request, std::optional<ErrorReason> error);
    static void Tell(const DownloadRequest& request, std::optional<ErrorReason> error);
    Requests m_ongoing, m_pending;                    // by file
};

// The one downloader of the game.
class DownloadManager : public SceneSingleton<DownloadManager> {
public:
    void Initialize() override { m_downloader = &node->GetOrAdd<Downloader>(); }
    Downloader& GetDownloader() const { return *m_downloader; }
private:
    Ref<Downloader> m_downloader;
};

}  // namespace game
