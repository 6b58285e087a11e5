/*
 * Reads and writes files, with relative paths taken from the program's home folder. Path turns
 * each given name into a full one, and the other calls build on it. Reading falls back to the open
 * bundles when the disk has no such file. Write goes through a second file and Rename, so that a
 * failed attempt leaves the old content in place. Failed writes and renames are logged and
 * answered with false.
 */
#include "engine/files/files.h"
#include "engine/core/log.h"
#include "engine/files/asset_bundle.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace engine {

// An absolute XDG_DATA_HOME wins, then an absolute HOME, then the user's entry in the password
// database. This is worked out once; SetHome overwrites the result.
static std::string& HomeFolder() {
    static std::string folder = [] {
        if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return std::string(data) + "/flight";
        const char* user = std::getenv("HOME");
        const passwd* own = user && *user == '/' ? nullptr : getpwuid(getuid());
        return std::string(own ? own->pw_dir : user && *user == '/' ? user : "") + "/.local/share/flight";
    }();
    return folder;
}
const std::string& Files::Home() { return HomeFolder(); }
void Files::SetHome(std::string folder) { HomeFolder() = fs::absolute(folder).string(); }

Files::Claim Files::ClaimHome() {
    static int held = -1;
    // An earlier claim is given up first. A second descriptor for the same file would otherwise
    // run into this program's own lock and report it as taken.
    if (held >= 0) close(std::exchange(held, -1));
    std::error_code error;
    fs::create_directories(Home(), error);
    // With O_CLOEXEC a program started from this one does not inherit the descriptor, which would
    // keep the lock alive after this one has ended.
    held = open(Path("running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);            // the lock ends with the program, however it ends
    if (held >= 0 && flock(held, LOCK_EX | LOCK_NB) == 0) return Claim::Ours;
    // EWOULDBLOCK means that somebody else holds the lock; whatever else goes wrong counts as
    // unwritable.
    return held >= 0 && errno == EWOULDBLOCK ? Claim::Taken : Claim::Unwritable;
}

const std::string& Files::Program() {
    static const std::string folder = [] {
        std::error_code error;
        return fs::read_symlink("/proc/self/exe", error).parent_path().string();
    }();
    return folder;
}
const std::string& Files::Content() {
    static const std::string folder = [] {
        // From /src/build/debug two steps up lead to /src/content. If there is no such folder, the
        // one beside the program is used.
        fs::path built = fs::path(Program()).parent_path().parent_path() / "content";       // the program lies in build/PRESET/
        std::error_code error;
        return fs::is_directory(built, error) ? built.string() : Program() + "/content";
    }();
    return folder;
}

std::string Files::Path(std::string_view relative) {
    return relative.starts_with('/') ? std::string(relative) : Home() + '/' + std::string(relative);
}
// The inner path is tidied first: "a/../b" becomes "b". One that still leads out of the folder, is
// absolute or contains a zero byte gives an empty string.
std::string Files::Join(std::string_view folder, std::string_view inside) {
    std::string path = fs::path(inside).lexically_normal().string();
    bool leaves = path.starts_with('/') || path == ".." || path.starts_with("../") || path.find('\0') != path.npos;
    return leaves ? std::string() : std::string(folder) + '/' + path;
}

bool Files::Exists(std::string_view path) {
    std::error_code error;
    return fs::exists(Path(path), error);
}
std::optional<std::string> Files::Read(std::string_view path) {
    std::string name = Path(path);
    std::error_code error;
    auto size = fs::file_size(name, error);            // an error for folders, too
    std::ifstream file(name, std::ios::binary);
    if (error || !file) return detail::ReadFromBundle(name);
    std::string bytes(size, 0);
    file.read(bytes.data(), std::streamsize(size));
    // The file may have become shorter since its size was asked; only what was really read is
    // kept.
    bytes.resize(size_t(file.gcount()));
    return bytes;
}
std::optional<std::string> Files::ReadText(std::string_view path) {
    auto text = Read(path);
    // Drops the UTF-8 byte order mark, which is no part of the text.
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}

// Returns false, so that callers can log and leave in one expression.
static bool Fail(const char* what, const std::string& path, const std::string& why) {
    LogError(path + ": cannot be " + what + ": " + why);
    return false;
}
static bool WriteAll(const std::string& path, std::string_view bytes, int flags) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0644);
    if (file < 0) return Fail("written", path, std::strerror(errno));
    while (!bytes.empty()) {
        // One call may take only part of the bytes, so the rest goes round again; a call
        // interrupted by a signal is simply repeated.
        ssize_t done = write(file, bytes.data(), bytes.size());
        if (done < 0 && errno == EINTR) continue;
        if (done < 0) break;
        bytes.remove_prefix(size_t(done));
    }
    // Only what has reached the disk may take the place of an old file. Some disks report only here that they are full.
    bool good = bytes.empty() && (flags & O_APPEND || fsync(file) == 0);
    // Kept now, because close may overwrite errno.
    int why = errno;
    good &= close(file) == 0;
    return good || Fail("written", path, std::strerror(why));
}
// The new file lies in the same folder, where a rename replaces the old one in a single step:
// readers find either the old content or the whole new one.
bool Files::Write(std::string_view path, std::string_view bytes) {
    std::string beside = Path(path) + ".new";
    if (WriteAll(beside, bytes, O_TRUNC) && Rename(beside, path)) return true;
    unlink(beside.c_str());
    return false;
}
bool Files::Append(std::string_view path, std::string_view bytes) { return WriteAll(Path(path), bytes, O_APPEND); }

// Also false when there was nothing to delete, and nothing is logged.
bool Files::Delete(std::string_view path) {
    std::error_code error;
    return fs::remove(Path(path), error);
}
bool Files::Rename(std::string_view from, std::string_view to) {
    std::error_code error;
    // Missing folders on the way to the new name are made first; if that fails, the rename below
    // fails and reports it.
    fs::create_directories(fs::path(Path(to)).parent_path(), error);
    fs::rename(Path(from), Path(to), error);
    return !error || Fail("renamed", Path(from), error.message());
}
// Bare names, those of subfolders included. A folder that cannot be opened gives an empty list.
// Sorted, since the system hands them out in no fixed order.
std::vector<std::string> Files::List(std::string_view folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(Path(folder), error), end; !error && entry != end; entry.increment(error))
        names.push_back(entry->path().filename().string());
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace engine
