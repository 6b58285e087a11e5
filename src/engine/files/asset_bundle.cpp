/*
 * Keeps downloaded zip archives open in memory and makes their files readable under made-up folder
 * names. Open registers an archive under such a folder, and the destructor removes it; InBundle
 * and ReadFromBundle find the archive again by the start of a path. The second half remembers, for
 * each thread, which bundle's file is being read, so that PlacesOf can look for the assets it
 * names in the right order. One lock guards all the tables.
 */
#include "engine/files/asset_bundle.h"
#include "engine/files/files.h"

#include <algorithm>
#include <map>
#include <mutex>

namespace engine {

namespace {
struct OpenBundles {
    std::mutex lock;                                  // an archive serves one reader at a time
    std::map<std::string, std::unique_ptr<ZipReader>> archives;          // by folder
    std::map<std::string, std::vector<std::string>> needs;               // folders by folder
    int opened = 0;
};
OpenBundles& Open() { static auto* bundles = new OpenBundles; return *bundles; }

// The lock is held while use runs, so the archive cannot be closed under it; use must not take the
// lock again. A path in no open bundle gives an empty value: false or no text.
template<class F> auto InArchive(const std::string& path, F use) -> decltype(use(std::declval<const ZipReader&>(), "")) {
    std::lock_guard hold(Open().lock);
    for (auto& [folder, archive] : Open().archives) if (path.starts_with(folder)) return use(*archive, path.substr(folder.size()));
    return {};
}
}  // namespace

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::string& file) {
    // Read before the lock is taken, because Files::Read may itself look into the bundles and need
    // it.
    auto bytes = Files::Read(file);
    if (!bytes) return nullptr;
    auto archive = std::make_unique<ZipReader>(std::move(*bytes));
    if (!archive->Valid()) return LogError("not an asset bundle, or a damaged one: " + file), nullptr;
    auto& open = engine::Open();
    std::lock_guard hold(open.lock);
    // The number sets two openings of one file apart, and the closing slash keeps "#1/" from
    // matching "#12/".
    std::string folder = Files::Path(file) + '#' + std::to_string(++open.opened) + '/';       // a newer file of that name has other assets
    open.archives[folder] = std::move(archive);
    return std::shared_ptr<AssetBundle>(new AssetBundle(folder));
}
// needs_ is destroyed after this body, when the lock is free again. Bundles that only it held can
// then lock in their own destructors.
AssetBundle::~AssetBundle() {
    std::lock_guard hold(engine::Open().lock);
    engine::Open().archives.erase(folder_);
    engine::Open().needs.erase(folder_);
}

void AssetBundle::Needs(const std::vector<std::shared_ptr<AssetBundle>>& others) {
    // Before the lock, since letting go of a former bundle may run its destructor, which locks.
    needs_ = others;
    std::lock_guard hold(engine::Open().lock);
    auto& folders = engine::Open().needs[folder_];
    for (auto& other : others) folders.push_back(other->folder_);
}

void (*detail::forgetTemplates)(std::string_view folder) = nullptr;
void AssetBundle::ForgetTemplates() { if (detail::forgetTemplates) detail::forgetTemplates(folder_); }

std::vector<std::string> AssetBundle::Names() const {
    std::lock_guard hold(engine::Open().lock);
    return engine::Open().archives.at(folder_)->Names();
}

bool detail::InBundle(const std::string& path) {
    return InArchive(path, [](const ZipReader& archive, const std::string& name) {
        return std::find(archive.Names().begin(), archive.Names().end(), name) != archive.Names().end();
    });
}
std::optional<std::string> detail::ReadFromBundle(const std::string& path) {
    return InArchive(path, [](const ZipReader& archive, const std::string& name) { return archive.Read(name); });
}

// ---- What belongs together ------------------------------------------------------------------------------------------------
static thread_local std::string readFrom;             // the folder of the bundle whose file is being read; mostly none

static std::string FolderOf(const std::string& file) {
    // Ordinary files are told apart here without waiting for the lock.
    if (file.find('#') == file.npos) return {};
    std::lock_guard hold(Open().lock);
    for (auto& [folder, archive] : Open().archives) if (file.starts_with(folder)) return folder;
    return {};
}
// Readings nest: a file of no bundle sets the folder to empty for its own time, and the destructor
// brings the outer one back.
detail::Reading::Reading(const std::string& file) : before_(std::exchange(readFrom, FolderOf(file))) {}
detail::Reading::~Reading() { readFrom = std::move(before_); }

// For "tower" named in a bundle: its own folder, then those it needs in the order given, then
// plain "tower". The needs of those are not followed.
std::vector<std::string> detail::PlacesOf(std::string_view path) {
    if (readFrom.empty() || path.starts_with('/')) return {};
    std::vector<std::string> places{readFrom + std::string(path)};
    std::lock_guard hold(Open().lock);
    if (auto needs = Open().needs.find(readFrom); needs != Open().needs.end())
        for (auto& folder : needs->second) places.push_back(folder + std::string(path));
    places.emplace_back(path);
    return places;
}

}  // namespace engine
