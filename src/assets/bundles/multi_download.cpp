/*
 * Fetches a group of files through the downloader and moves them to their places only after the
 * last one has arrived. Each group is a shared set that travels with its requests as their
 * argument, which is how an answer finds its way back. An answer counts only while its set is
 * listed in m_ongoing. It marks its part, and the one that settles the set leads, through an
 * optional check, to Finish, which cleans up and reports the outcome.
 */
#include "assets/bundles/multi_download.h"

namespace game {

void MultiDownloadRequestor::RequestMultiDownload(std::string id, CustomCallback callback, std::vector<File> files, Check check) {
    // An empty list succeeds at once and never becomes a set, so GetMultiDownloadProgress can
    // divide by the number of files.
    if (files.empty()) return callback ? callback(id, {}) : void();
    auto set = std::make_shared<MultiDownloadData>(
        MultiDownloadData{.Id = std::move(id), .customCallback = std::move(callback), .check = std::move(check)});
    for (auto& file : files) set->DownloadFiles.push_back({file.remoteUrl, file.localPath, file.localPath + MULTI_DOWNLOAD_SUFFIX});
    // Listed before the first request goes out, because Ongoing drops an answer whose set isn't in
    // the list.
    m_ongoing.push_back(set);
    for (auto& file : set->DownloadFiles) m_downloader->RequestDownload(file.LocalPathMd, file.RemoteUrl, this, set);
}

MultiDownloadRequestor::Set MultiDownloadRequestor::Find(const std::string& id) const {
    auto found = std::ranges::find(m_ongoing, id, &MultiDownloadData::Id);
    return found == m_ongoing.end() ? nullptr : *found;
}
MultiDownloadRequestor::Set MultiDownloadRequestor::Ongoing(const std::any& argument) const {
    // The pointer form of any_cast gives null for an argument of another type instead of throwing.
    auto* set = std::any_cast<Set>(&argument);
    return set && std::ranges::find(m_ongoing, *set) != m_ongoing.end() ? *set : nullptr;
}

// ---- What the downloader tells ----------------------------------------------------------------------------------------------------------
void MultiDownloadRequestor::OnDownloadCompleted(const std::string& file, const std::any& argument, const std::string&,
                                                 const std::string&) {
    const Set set = Ongoing(argument);
    if (!set) return;
    for (auto& part : set->DownloadFiles) if (part.LocalPathMd == file) part.done = true;
    if (std::ranges::all_of(set->DownloadFiles, &DownloadFileSpec::done)) LookAndFinish(set);
    else if (std::ranges::all_of(set->DownloadFiles, [](auto& part) { return part.done || part.aborted; }))
        Finish(set, ErrorReason::Aborted);
}
void MultiDownloadRequestor::OnDownloadAborted(const std::string& file, const std::any& argument, const std::string&) {
    const Set set = Ongoing(argument);
    if (!set) return;
    for (auto& part : set->DownloadFiles) if (part.LocalPathMd == file) part.aborted = true;
    // One aborted part doesn't end the set: with three files, one aborted and one done, it still
    // waits for the third.
    if (std::ranges::all_of(set->DownloadFiles, [](auto& part) { return part.done || part.aborted; })) Finish(set, ErrorReason::Aborted);
}
void MultiDownloadRequestor::OnDownloadFailed(const std::string& file, const std::any& argument, const std::string&, ErrorReason error) {
    const Set set = Ongoing(argument);
    if (!set) return;
    std::erase(m_ongoing, set);                       // the others will tell that they were aborted: that is no news
    for (auto& part : set->DownloadFiles) if (part.LocalPathMd == file) part.aborted = true;
    AbortOthers(*set);
    Finish(set, error);
}

// ---- The end ----------------------------------------------------------------------------------------------------------------------------
Task<> MultiDownloadRequestor::LookAndFinish(Set set) {
    bool good = true;
    if (set->check) {
        std::vector<std::string> files;
        for (auto& part : set->DownloadFiles) files.push_back(Files::Path(part.LocalPathMd));
        good = co_await InBackground([set, files] { return set->check(files); });
        // The requestor may have gone during the wait, so its members must not be touched before
        // this test.
        if (!Alive()) co_return;
    }
    // An abort outweighs a good check, and then nothing is renamed.
    if (set->aborted) Finish(set, ErrorReason::Aborted);
    else Finish(set, good && CommitFiles(*set) ? std::nullopt : std::optional(ErrorReason::IOException));
}
void MultiDownloadRequestor::Finish(Set set, std::optional<ErrorReason> error) {
    // Unlisted before the callback runs, so a callback that asks for the same id again doesn't
    // meet the old set.
    std::erase(m_ongoing, set);
    if (error) for (auto& part : set->DownloadFiles) Files::Delete(part.LocalPathMd);
    if (set->customCallback) set->customCallback(set->Id, error);
}
// Each takes the place of the old one in a single step: a crash leaves one of both, never none.
bool MultiDownloadRequestor::CommitFiles(const MultiDownloadData& set) {
    return std::ranges::all_of(set.DownloadFiles, [](auto& part) { return Files::Rename(part.LocalPathMd, part.LocalPath); });
}

void MultiDownloadRequestor::AbortOthers(const MultiDownloadData& set) {
    for (auto& part : set.DownloadFiles) if (!part.done && !part.aborted) m_downloader->AbortDownload(part.LocalPathMd, this, false);
}
void MultiDownloadRequestor::AbortMultiDownload(const std::string& id) {
    const Set set = Find(id);
    if (!set) return;
    // Once all parts are done, AbortOthers has nothing to stop, and LookAndFinish learns of the
    // abort only from this flag.
    set->aborted = true;
    AbortOthers(*set);
}
float MultiDownloadRequestor::GetMultiDownloadProgress(const std::string& id) {
    const Set set = Find(id);
    if (!set) return 0;
    float sum = 0;
    for (auto& part : set->DownloadFiles) {
        if (part.aborted) return 0;
        sum += part.done ? 1 : m_downloader->GetDownloadProgress(part.LocalPathMd, this);
    }
    // The mean over all parts: of four files, two done, one at 0.5 and one at 0 give 2.5 / 4 =
    // 0.625.
    return std::clamp(sum / float(set->DownloadFiles.size()), 0.f, 1.f);
}

}  // namespace game
