/*
 * Unpacks an archive held in memory into a folder, after its size has been checked as a whole; the
 * first file that can't be read or written ends the work.
 */
#include "foundation/net/zip_helper.h"

#include "foundation/logger.h"

namespace game {

std::optional<std::vector<std::string>> ZipHelper::UnzipFile(std::string zipData, const std::string& outputPath) {
    std::vector<std::string> written;
    if (outputPath.find_first_not_of(" \t\r\n") == outputPath.npos) {
        LogError(typeid(ZipHelper), "The output folder must be an absolute path and not empty!");
        return written;
    }
    ZipReader archive(std::move(zipData));
    if (!archive.Valid()) return {};
    constexpr uint64_t most = 256u << 20, each = 1u << 16;               // bytes; a small file takes its time, too
    // Each name counts as 65,536 bytes, so 4,096 names alone use up the limit of 268,435,456.
    if (archive.Size() + archive.Names().size() * each > most) {
        LogError(typeid(ZipHelper), "An archive is too large to be unpacked");
        return {};
    }
    for (auto& name : archive.Names()) {
        // "a/b/" has nothing behind its last slash and is a folder. Without a slash, npos + 1 is 0
        // and the whole name is looked at.
        bool folder = name.substr(name.rfind('/') + 1).find_first_not_of(" \t\r\n") == name.npos;
        std::string path = Files::Join(outputPath, name);                // empty when it would lead out of the folder
        if (folder || path.empty() || name.find(".ini") != name.npos) continue;
        auto bytes = archive.Read(name);
        if (!bytes || !Files::Write(path, *bytes)) return {};
        written.push_back(std::move(path));
    }
    return written;
}

}  // namespace game
