#pragma once
#include "assets/bundles/downloads.h"

namespace game {

// Several files that only make sense together: all of them arrive, or none. Until then they lie beside their places.
class MultiDownloadRequestor : public Object, public IDownloadRequestor {
public:
    static constexpr const char* MULTI_DOWNLOAD_SUFFIX = "_md_";
    struct File { std::string localPath, remoteUrl; };                   // below the player's folder
    using CustomCallback = std::function<void(const std::string& id, std::optional<ErrorReason> error)>;

    explicit MultiDownloadRequestor(Downloader& downloader) : m_downloader(&downloader) {}
    // `check` looks at the files before they take their places, beside the game. It gets the names under which they lie then.
    using Check = std::function<bool(const std::vector<std::string>& files)>;
    void RequestMultiDownload(std::string id, CustomCallback customCallback, std::vector<File> files, Check check = {});
    void AbortMultiDownload(const std::string& id);
    float GetMultiDownloadProgress(const std::string& id);               // 0 to 1

private:
    struct DownloadFileSpec {
        std::string RemoteUrl, LocalPath, LocalPathMd;
        bool done = false, aborted = false;
    };
    struct MultiDownloadData {
        std::string Id;
        std::vector<DownloadFileSpec> DownloadFiles;
        CustomCallback customCallback;
        Check check;
        bool aborted = false;                         // while its files are looked at
    };
    using Set = std::shared_ptr<MultiDownloadData>;

    void OnDownloadCompleted(const std::string& fileId, const std::any& customArgument, const std::string&, const std::string&) override;
    void OnDownloadAborted(const std::string& fileId, const std::any& customArgument, const std::string&) override;
    void OnDownloadFailed(const std::string& fileId, const std::any& customArgument, const std::string&, ErrorReason error) override;
    Set Find(const std::string& id) const;
    Set Ongoing(const std::any& argument) const;      // none when its outcome is known already
    void AbortOthers(const MultiDownloadData& set);
    Task<> LookAndFinish(Set set);
    void Finish(Set set, std::optional<ErrorReason> error);
    static bool CommitFiles(const MultiDownloadData& set);

    Ref<Downloader> m_downloader;
    std::vector<Set> m_ongoing;                       // in the order of their start
};

}  // namespace game
