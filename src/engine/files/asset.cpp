/*
 * Finds assets by path and type, loads them on first request and keeps them on one shelf, so that
 * later requests share the same object. A request goes through FindAsset, which tries the places a
 * bundle allows, then FindOrLoad, which asks the shelf, and LoadAsset, which picks a registered
 * loader or reads JSON into a data class. Kinds and data classes must be registered before a
 * request can use them. The shelf itself holds a reference to each asset, so unused ones stay
 * until Release or ReleaseUnused takes them off.
 */
#include "engine/files/asset.h"
#include "engine/core/reader.h"
#include "engine/core/spare_time.h"
#include "engine/core/time.h"
#include "engine/files/asset_bundle.h"
#include "engine/files/files.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <mutex>
#include <typeindex>

namespace fs = std::filesystem;

namespace engine {

namespace {
struct FileKind { std::vector<std::string> extensions; Resources::Loader load; };
struct DataClass { std::string name; std::shared_ptr<DataAsset> (*make)(); const Type& (*fields)(); };

struct Shelf {                                         // everything loaded, and how it is loaded
    std::mutex lock;                                   // never held while a loader runs
    std::multimap<std::string, std::shared_ptr<Asset>, std::less<>> loaded;
    std::map<std::type_index, FileKind> kinds;
    std::map<std::type_index, DataClass> dataClasses;
    std::vector<std::string> folders{Files::Program() + "/content", Files::Content()};      // what was built from content/ goes first
};
Shelf& All() { static auto* shelf = new Shelf; return *shelf; }       // outlives every static that holds an asset

// Splits at spaces; several in a row yield no empty words. "png jpg" gives "png" and "jpg".
std::vector<std::string> Words(std::string_view text) {
    std::vector<std::string> words;
    while (!text.empty()) {
        auto space = std::min(text.find(' '), text.size());
        if (space) words.emplace_back(text.substr(0, space));
        text.remove_prefix(std::min(space + 1, text.size()));
    }
    return words;
}

// One path can stand for several assets of different classes, hence the multimap and the test by
// fits. The pointer leads into the shelf, so callers copy what it points to before they let go of
// the lock.
const std::shared_ptr<Asset>* FindLoaded(std::string_view path, bool (*fits)(const Object&)) {       // under the lock
    auto [first, last] = All().loaded.equal_range(path);
    for (; first != last; ++first) if (fits(*first->second)) return &first->second;
    return nullptr;
}

// A "type" in the file outranks the class that was asked for; whether the result suits the caller
// is checked in FindOrLoad. Without either there is nothing to make, and the answer is null.
std::shared_ptr<Asset> LoadData(const std::string& file, const DataClass* wanted) {
    const std::string text = Files::ReadText(file).value_or("");
    // While this lives, assets named by the fields are looked for in the bundle of this file
    // first.
    const detail::Reading from(file);
    JsonText json(text);
    Reader reader(file);
    JsonValue root = reader.Open(json);
    if (auto type = root["type"]) {
        const std::string name = type.AsText();
        wanted = nullptr;
        for (auto& [id, c] : All().dataClasses) if (c.name == name) wanted = &c;
        if (!wanted) reader.Problem(type, "unknown class \"" + name + '"');
    }
    if (!root || !wanted) return nullptr;
    auto asset = wanted->make();
    // The cast to void* yields the address of the whole object, whatever class the pointer has.
    // The field table belongs to that whole class.
    reader.ReadFields(root, dynamic_cast<void*>(asset.get()), wanted->fields());
    return asset;
}
}  // namespace

// A registered kind is settled by the first extension that has a file: if its loader answers null,
// the other extensions are not tried. Types without a loader are read as JSON.
static std::shared_ptr<Asset> LoadAsset(std::string_view path, const std::type_info& type) {
    if (auto kind = All().kinds.find(type); kind != All().kinds.end()) {
        for (auto& extension : kind->second.extensions)
            if (std::string file = Resources::File(path, extension); !file.empty()) {
                const detail::Reading from(file);
                return kind->second.load(file, path);
            }
        return nullptr;
    }
    const std::string file = Resources::File(path, "json");
    if (file.empty()) return nullptr;
    auto data = All().dataClasses.find(type);          // a base class is not among them: there the file names its own
    return LoadData(file, data == All().dataClasses.end() ? nullptr : &data->second);
}
static thread_local std::vector<std::shared_ptr<Asset>>* askedFor;       // of Resources::LoadedBy

// The lock is free while loading, since a loader may ask for further assets and come back here on
// the same thread. Failures are not remembered: the next request tries the files again.
static std::shared_ptr<Asset> FindOrLoad(std::string_view path, const std::type_info& type, bool (*fits)(const Object&)) {
    { std::lock_guard hold(All().lock); if (auto* loaded = FindLoaded(path, fits)) return *loaded; }

    using Key = std::pair<std::string, std::type_index>;
    static thread_local std::vector<Key> loading;      // assets can hold each other, but not in a circle
    // If A names B and B names A, the inner request for A gets null, and B is finished without it.
    if (std::find(loading.begin(), loading.end(), Key(path, type)) != loading.end()) return nullptr;
    loading.emplace_back(path, type);
    std::shared_ptr<Asset> asset;
    Guard(path, [&] { asset = LoadAsset(path, type); });
    loading.pop_back();

    // A file may name a class of its own, so the result can be of the wrong type even when loading
    // went well.
    if (!asset || !fits(*asset)) return nullptr;
    asset->path = path;
    asset->name = path.substr(path.rfind('/') + 1);
    // Runs before the asset is on the shelf, so no other thread can get it from there half
    // prepared.
    if (auto* data = dynamic_cast<DataAsset*>(asset.get())) data->OnLoaded();
    std::lock_guard hold(All().lock);
    if (auto* meanwhile = FindLoaded(path, fits)) return *meanwhile;   // another thread was faster: one object per path
    return All().loaded.emplace(path, asset)->second;
}
// No places means that the file being read is of no bundle, or that the path is already a full
// one; then the path is taken as it stands.
std::shared_ptr<Asset> FindAsset(std::string_view path, const std::type_info& type, bool (*fits)(const Object&)) {
    const auto places = detail::PlacesOf(path);
    std::shared_ptr<Asset> asset = places.empty() ? FindOrLoad(path, type, fits) : nullptr;
    for (size_t i = 0; i < places.size() && !asset; ++i) asset = FindOrLoad(places[i], type, fits);
    // Assets found on the shelf count as well as fresh ones. What a loader asks for on this thread
    // is listed before the asset that needed it, and repeated requests give repeated entries.
    if (asset && askedFor) askedFor->push_back(asset);
    return asset;
}
std::string PathOf(const Asset& asset) { return asset.path; }

std::vector<std::shared_ptr<Asset>> Resources::LoadedBy(const std::function<void()>& work) {
    std::vector<std::shared_ptr<Asset>> assets;
    // Calls can be nested: the inner one collects for itself, and the outer list is put back
    // afterwards.
    auto* before = std::exchange(askedFor, &assets);
    Guard("Resources::LoadedBy", work);
    askedFor = before;
    return assets;
}
// Takes the list by value, so the assets stay alive while the coroutine waits. Null entries are
// skipped, and spare time is checked before each single step of an asset.
Task<> Resources::Prepare(std::vector<std::shared_ptr<Asset>> assets) {
    for (auto& asset : assets)
        for (bool ready = !asset; !ready; ready = asset->Prepare()) while (!SpareTime::Left()) co_await NextFrame();
}

bool Resources::AddKind(const std::type_info& type, const char* extensions, Loader loader) {
    All().kinds[type] = {Words(extensions), loader};
    return true;
}
bool Resources::AddDataClass(const char* name, const std::type_info& type, std::shared_ptr<DataAsset> (*make)(), const Type& (*fields)()) {
    // Files name their class by this string, so it must be unique. The first class keeps the name.
    for (auto& [known, c] : All().dataClasses)
        if (c.name == name) return LogError("two classes of data are called " + c.name), false;
    All().dataClasses[type] = {name, make, fields};
    return true;
}
// Goes to the front: the folder added last is searched first.
void Resources::AddFolder(std::string folder) { All().folders.insert(All().folders.begin(), std::move(folder)); }

// A path with a leading slash is looked for in open bundles only. Otherwise the folders decide
// before the extensions: a jpg in an earlier folder beats a png in a later one, even for "png
// jpg".
std::string Resources::File(std::string_view path, std::string_view extensions) {
    if (path.starts_with('/')) {                       // of a bundle
        for (auto& extension : Words(extensions))
            if (std::string file = std::string(path) + '.' + extension; detail::InBundle(file)) return file;
        return {};
    }
    std::error_code error;
    for (auto& folder : All().folders)
        for (auto& extension : Words(extensions))
            if (std::string file = Files::Join(folder, std::string(path) + '.' + extension); fs::is_regular_file(file, error)) return file;
    return {};
}
// Names without a dot, or with only a leading one, are left out. The same path from several
// folders or with several extensions appears once: a.png and a.json give one "a". Exists relies on
// the sorting for its binary search.
std::vector<std::string> Resources::List(std::string_view folder) {
    std::vector<std::string> paths;
    for (auto& content : All().folders)
        for (auto& name : Files::List(Files::Join(content, folder)))
            if (auto dot = name.rfind('.'); dot != name.npos && dot) paths.push_back((fs::path(folder) / name.substr(0, dot)).string());
    std::sort(paths.begin(), paths.end());
    paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
    return paths;
}
// Fills the caller's own object; nothing goes on the shelf.
bool Resources::Read(std::string_view path, void* to, const ValueType& type) {
    const std::string file = File(path, "json");
    if (file.empty()) return false;
    const std::string text = Files::ReadText(file).value_or("");
    JsonText json(text);
    Reader reader(file);
    if (JsonValue root = reader.Open(json)) reader.Read(root, to, type);
    return reader.good;
}
bool Resources::Exists(std::string_view path) {
    auto all = List(fs::path(path).parent_path().string());
    return std::binary_search(all.begin(), all.end(), path);
}

void Resources::Release(const std::shared_ptr<Asset>& asset) {
    if (!asset) return;
    // Ends the asset's life even if others still hold it. Their pointers keep the memory, but the
    // next request for the path loads a new object.
    asset->Die();
    std::lock_guard hold(All().lock);
    std::erase_if(All().loaded, [&](auto& entry) { return entry.second == asset; });
}
static std::vector<std::string> Unused() {
    std::lock_guard hold(All().lock);
    std::vector<std::string> paths;
    // A count of 1 means that only the shelf holds it.
    for (auto& [path, asset] : All().loaded) if (asset.use_count() == 1) paths.push_back(path);
    return paths;
}
// The asset is handed out rather than dropped here, so its destructor runs in the caller, after
// the lock is free.
static std::shared_ptr<Asset> TakeUnused(const std::string& path) {      // nothing, if somebody wanted it meanwhile
    std::lock_guard hold(All().lock);
    auto [first, last] = All().loaded.equal_range(path);
    auto unused = std::find_if(first, last, [](auto& entry) { return entry.second.use_count() == 1; });
    return unused == last ? nullptr : All().loaded.extract(unused).mapped();
}
Task<> Resources::ReleaseUnused() {
    co_await NextFrame();
    // One by one, as frames have time for it. What only unused ones held is unused in the next round.
    for (std::vector<std::string> paths; !(paths = Unused()).empty();) {
        // If an unused asset holds the last other reference to a second one, this round frees the
        // first and the next round finds the second.
        for (auto& path : paths) {
            while (!SpareTime::Left()) co_await NextFrame();
            TakeUnused(path);
        }
    }
}

}  // namespace engine
