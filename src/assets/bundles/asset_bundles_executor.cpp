/*
 * Does the work on groups of bundles: fetches their manifests and files, checks and stores them,
 * opens them into memory and lets them go. A group is declared first, then its manifest is updated
 * and loaded; what is cached and what depends on what can be told only after that. Manifest work
 * takes the group's ManifestOperation and bundle work an entry in OngoingOperations, so a second
 * start for the same one returns false. Slow steps run in the background, and the group's
 * listeners hear how they ended.
 */
#include "assets/bundles/asset_bundles_executor.h"

#include "assets/bundles/caching_system.h"

#include <filesystem>

namespace game {

DATA_ASSET(AssetBundleManifest)

using Listener = IAssetBundlesExecutorListener;
using Outcome = ExecutorOperationOutcome;

// Names are matched exactly, letter case included: "android" gets defaultContent, like a platform
// that isn't listed.
const std::string& RuntimePlatformContent::Get(std::string_view platform) const {
    return platform == "Android" ? androidContent : platform == "iOS" ? iOsContent : platform == "Windows" ? windowsContent :
           platform == "macOS" ? macOsContent : platform == "Linux" ? linuxContent : defaultContent;
}

static Outcome ToOutcome(std::optional<ErrorReason> error) {
    return !error ? Outcome::Succeeded : error == ErrorReason::Aborted ? Outcome::Aborted : Outcome::Failed;
}
// An abort outranks a good result: what was opened after the abort was asked for still counts as
// aborted.
static Outcome ToOutcome(bool aborted, bool good) { return aborted ? Outcome::Aborted : good ? Outcome::Succeeded : Outcome::Failed; }
// Cuts at the first dot: "trees.hd" gives "trees", and a name without a dot stays whole.
static std::string_view WithoutVariant(std::string_view name) { return name.substr(0, name.find('.')); }

// ---- Places -----------------------------------------------------------------------------------------------------------------------------
// Names come from the host: they may choose a file in their group's folder, and no other.
bool AssetBundlesExecutor::IsBundleName(std::string_view name) {
    // The name is joined to a trial folder and has to come out unchanged: "trees/oak" must give
    // "folder/trees/oak". One that Join refuses or rewrites is turned down. Whatever makes a path
    // from a bundle's name has to ask this first, as loading, downloading and removing do.
    const std::string path = Files::Join("folder", name);
    return !name.empty() && !path.empty() && path == "folder/" + std::string(name) && !name.ends_with('/') && name != ".";
}
std::string AssetBundlesExecutor::Address(const Group& group, const std::string& file) const {
    auto trim = [](std::string_view text, bool front) {
        while (!text.empty() && std::string_view("/\\").find(front ? text.front() : text.back()) != std::string_view::npos)
            front ? text.remove_prefix(1) : text.remove_suffix(1);
        return std::string(text);
    };
    // Slashes at the seams are cut, so that one stands between the parts: host "host/", source
    // "/maps/" and file "a" give "host/maps/a". Without a host the front stays as it is:
    // "/maps/a".
    const std::string address = trim(group.SourceUrl, false) + '/' + file;
    return sourceUrlHost.empty() ? address : trim(sourceUrlHost, false) + '/' + trim(address, true);
}

// Callbacks and coroutines keep the pointer across their waits, so a group must neither move nor
// be erased while work on it goes on.
AssetBundlesExecutor::Group* AssetBundlesExecutor::Find(const std::string& name) const {
    auto found = m_groups.find(name);
    return found == m_groups.end() ? nullptr : &found->second;
}
const AssetBundlesExecutor::ExecutorOperation* AssetBundlesExecutor::OperationOf(const std::string& groupName,
                                                                                 const std::string& bundleName) const {
    const auto* group = Find(groupName);
    if (!group) return nullptr;
    auto found = group->OngoingOperations.find(bundleName);
    return found == group->OngoingOperations.end() ? nullptr : &found->second;
}
bool AssetBundlesExecutor::IsBusy(const std::string& groupName, const std::string& bundleName, OpType with) const {
    const auto* operation = OperationOf(groupName, bundleName);
    return operation && operation->Type == with;
}
bool AssetBundlesExecutor::IsManifestBusy(const std::string& groupName, OpType with) const {
    const auto* group = Find(groupName);
    return group && group->ManifestOperation && group->ManifestOperation->Type == with;
}
MultiDownloadRequestor& AssetBundlesExecutor::Downloads() {
    if (!m_downloads) m_downloads = std::make_unique<MultiDownloadRequestor>(DownloadManager::Instance().GetDownloader());
    return *m_downloads;
}

// ---- A group ----------------------------------------------------------------------------------------------------------------------------
bool AssetBundlesExecutor::DeclareGroup(const std::string& name, const std::string& sourceUrl, const std::string& folder,
                                        const std::string& manifestName) {
    std::string place;                                // always below the player's folder
    // Drops the root and each "..", but doesn't resolve them: "/../packs/air" becomes "packs/air",
    // and "a/../b" becomes "a/b".
    for (auto& part : std::filesystem::path(folder).relative_path())
        if (!part.empty() && part != "..") place += (place.empty() ? "" : "/") + part.string();
    Group group{.Name = name, .SourceUrl = sourceUrl, .LocalRootFolderPath = place, .ManifestName = manifestName};
    // A name can be declared once: a second call returns false and leaves the first group with its
    // address and folder.
    return m_groups.try_emplace(name, std::move(group)).second;
}
void AssetBundlesExecutor::Subscribe(const std::string& groupName, const Ref<Listener>& listener) {
    // The group has to be declared before: for an unknown name nothing happens, and the listener
    // isn't kept.
    if (auto* group = Find(groupName)) group->listeners.Add(listener);
}
void AssetBundlesExecutor::Unsubscribe(const std::string& groupName, const Ref<Listener>& listener) {
    if (auto* group = Find(groupName)) group->listeners.Remove(listener);
}

static std::shared_ptr<AssetBundleManifest> ReadManifest(const std::shared_ptr<AssetBundle>& bundle) {
    return bundle ? bundle->Load<AssetBundleManifest>("AssetBundleManifest") : nullptr;
}
// A network that wants a login first answers with its own page: the list that is here stays.
static bool IsList(const std::vector<std::string>& file) {
    const auto bytes = Files::Read(file[0]);
    // The look at the first two bytes comes first, so that a page of text is turned down before
    // anything tries to open it as a bundle.
    const bool good = bytes && bytes->starts_with("PK") && ReadManifest(AssetBundle::Open(file[0]));
    if (!good) LogWarning(file[0] + " is no list of bundles");
    return good;
}
// Brings the file to the disk and no further: the manifest in memory stays the same until the next
// LoadGroup. True means that the download was started, not that it succeeded.
bool AssetBundlesExecutor::UpdateManifest(const std::string& groupName) {
    auto* group = Find(groupName);
    if (!group || group->ManifestOperation) return false;
    group->ManifestOperation = {OpType::Download};
    group->listeners.Tell(&Listener::OnManifestUpdateStarted);
    Downloads().RequestMultiDownload(groupName, [group](auto&, std::optional<ErrorReason> error) {
        // The place is freed before the outcome is told, so that a listener can call LoadGroup
        // from there; while it is taken, that call returns false.
        if (!std::exchange(group->ManifestOperation, {})) return;
        group->listeners.Tell(&Listener::OnManifestUpdateOutcome, ToOutcome(error), DownloadErrorConverter::Convert(error));
    }, {{group->LocalPath(group->ManifestName), Address(*group, group->ManifestName)}}, IsList);
    return true;
}
float AssetBundlesExecutor::GetUpdatingManifestProgress(const std::string& groupName) const {
    return IsUpdatingManifest(groupName) && m_downloads ? m_downloads->GetMultiDownloadProgress(groupName) : 0;
}

bool AssetBundlesExecutor::LoadGroup(const std::string& groupName) {
    auto* group = Find(groupName);
    if (!group || group->ManifestOperation) return false;
    group->ManifestOperation = {OpType::Load};
    group->listeners.Tell(&Listener::OnManifestLoadingStarted);
    OpenManifest(group);
    return true;
}
AssetBundlesExecutor::Hashes AssetBundlesExecutor::ReadHashes(const std::string& folder) {
    Hashes hashes;
    const std::string below = Files::Path(folder) + '/';
    std::error_code error;
    // Goes through subfolders too, and the path below the group's folder becomes the bundle's
    // name, such as "trees/oak". Files without a readable hash are left out. A folder that isn't
    // there sets `error` and gives an empty map.
    for (std::filesystem::recursive_directory_iterator entry(below, error), end; !error && entry != end; entry.increment(error)) {
        const std::string bundle = entry->path().string().substr(below.size());
        if (auto hash = CachingSystem::ReadBundleHash(folder + '/' + bundle)) hashes[bundle] = BundleHash(*hash);
    }
    return hashes;
}
Task<> AssetBundlesExecutor::OpenManifest(Group* group) {
    struct Read {
        std::shared_ptr<AssetBundle> bundle;
        std::shared_ptr<AssetBundleManifest> manifest;
        Hashes stored;
        decltype(Group::variants) variants;
    };
    // The background part gets copies of the paths and hands back one value. The group itself is
    // read and changed only before and after the wait, not from the other thread.
    const Read read =
        co_await InBackground([file = Files::Path(group->LocalPath(group->ManifestName)), folder = group->LocalRootFolderPath] {
            Read read{.bundle = AssetBundle::Open(file)};
            read.manifest = ReadManifest(read.bundle);
            if (!read.manifest) return read;
            read.stored = ReadHashes(folder);
            for (auto& [name, bundle] : read.manifest->Bundles) {
                const std::string_view plain = WithoutVariant(name);
                // "trees.hd" adds "hd" under "trees", and a plain "trees" adds an empty text
                // there, so the plain one is counted among the variants.
                read.variants[std::string(plain)].push_back(name.size() > plain.size() ? name.substr(plain.size() + 1) : "");
            }
            return read;
        });
    // The group belongs to the executor, so after the wait neither may be touched unless the
    // executor is still there.
    if (!Alive()) co_return;
    const bool aborted = std::exchange(group->ManifestOperation, {})->AsynchAbortionRequested;
    // The four change together or not at all. If loading again fails or is aborted, the group
    // keeps the manifest it had.
    if (read.manifest && !aborted) {
        group->ManifestBundle = read.bundle;
        group->LoadedManifest = read.manifest;
        group->stored = read.stored;
        group->variants = read.variants;
    }
    group->listeners.Tell(&Listener::OnManifestLoadingOutcome, ToOutcome(aborted, bool(read.manifest)));
}
bool AssetBundlesExecutor::IsGroupLoaded(const std::string& groupName) const {
    const auto* group = Find(groupName);
    return group && group->LoadedManifest;
}
bool AssetBundlesExecutor::AbortLoadGroup(const std::string& groupName) {
    if (!IsLoadingGroup(groupName)) return false;
    // Sets a mark and stops nothing: the reading runs to its end, and OpenManifest then throws
    // away what it read and reports the abort.
    return Find(groupName)->ManifestOperation->AsynchAbortionRequested = true;
}

void AssetBundlesExecutor::UnloadGroup(const std::string& groupName, bool unloadAllGroupBundles) {
    auto* group = Find(groupName);
    if (!group) return;
    // Without a manifest in memory there is at most a load to abort. Open bundles and listeners
    // are left alone.
    if (!group->LoadedManifest) { AbortLoadGroup(groupName); return; }
    if (unloadAllGroupBundles) {
        const auto ongoing = group->OngoingOperations;                   // whoever hears of it may change them
        for (auto& [bundle, operation] : ongoing) AbortDownload(groupName, bundle), AbortLoad(groupName, bundle);
        const auto open = group->InRamBundles;
        // What was loaded with all its assets loses them too. For a plain bundle, the assets that
        // others took from it are not unloaded along with it.
        for (auto& [bundle, inRam] : open) UnloadBundle(groupName, bundle, std::holds_alternative<std::vector<BundleAsset>>(inRam.RamData));
    }
    group->LoadedManifest = nullptr;
    // While the manifest is being updated or loaded again, that work keeps its place and the
    // listeners hear nothing of the unloading. Otherwise the place is taken until the end, so a
    // LoadGroup called from OnManifestUnloadStarted is refused.
    const bool tells = !group->ManifestOperation;
    if (tells) group->ManifestOperation = {OpType::Unload}, group->listeners.Tell(&Listener::OnManifestUnloadStarted);
    group->ManifestBundle = nullptr;
    if (tells) group->ManifestOperation.reset(), group->listeners.Tell(&Listener::OnManifestUnloadEnded);
}

// ---- On the disk ------------------------------------------------------------------------------------------------------------------------
// A bundle that isn't what its manifest says never gets its name: half of one, or that of a network that wants a login first.
static bool IsWhole(const std::vector<std::string>& manifestAndBundle) {
    // Relies on the order in which DownloadBundle lists its files: the manifest first, then the
    // bundle. The hash the manifest states has to equal the one worked out from the bundle's
    // bytes; if either file can't be read, the pair is turned down.
    const auto hash = CachingSystem::GetLocalBundleHashFromManifest(manifestAndBundle[0]);
    const auto bytes = Files::Read(manifestAndBundle[1]);
    const bool good = hash && bytes && BundleHash(*hash) == BundleHashOf(*bytes);
    if (!good) LogWarning(manifestAndBundle[1] + " is not what its manifest says");
    return good;
}

bool AssetBundlesExecutor::DownloadBundle(const std::string& groupName, const std::string& bundleName) {
    auto* group = Find(groupName);
    // try_emplace tests and takes the place in one step: if anything is going on with this bundle,
    // it changes nothing and the call returns false. The name is tested before, so that a bad one
    // doesn't get an entry.
    if (!group || !IsBundleName(bundleName) ||
        !group->OngoingOperations.try_emplace(bundleName, ExecutorOperation{OpType::Download}).second)
        return false;
    group->listeners.Tell(&Listener::OnDownloadBundleStarted, bundleName);

    const std::string place = group->LocalPath(bundleName), manifest = bundleName + CachingSystem::MANIFEST_FILE_EXTENSION;
    auto finish = [this, group, bundleName](auto&, std::optional<ErrorReason> error) { FinishDownload(group, bundleName, error); };
    // AbortDownload and GetDownloadProgress build this same key from the group and the bundle, so
    // the three have to be changed together.
    Downloads().RequestMultiDownload(groupName + '_' + bundleName, finish,
                                     {{group->LocalPath(manifest), Address(*group, manifest)}, {place, Address(*group, bundleName)}},
                                     IsWhole);
    return true;
}
Task<> AssetBundlesExecutor::FinishDownload(Group* group, std::string name, std::optional<ErrorReason> error) {
    if (!error) {
        // Writes the cache file from the downloaded manifest, then reads the hash back from it. If
        // that can't be written, the download counts as failed with an IOException, although the
        // files did arrive.
        const std::string hash = co_await InBackground([place = group->LocalPath(name), now = CachingSystem::GetCurrentUnixTimestamp()] {
            return CachingSystem::GenerateCacheFileFromManifest(place, now) ? BundleHash(*CachingSystem::ReadBundleHash(place)) : "";
        });
        if (!Alive()) co_return;
        if (hash.empty()) error = ErrorReason::IOException;
        else group->stored[name] = hash;
    }
    // By now the hash is stored. With the place freed as well, a listener that hears of the
    // success finds the bundle in the cache and can load it at once.
    group->OngoingOperations.erase(name);
    group->listeners.Tell(&Listener::OnDownloadBundleOutcome, name, ToOutcome(error), DownloadErrorConverter::Convert(error));
}
bool AssetBundlesExecutor::AbortDownload(const std::string& groupName, const std::string& bundleName) {
    if (IsDownloadingBundle(groupName, bundleName)) Downloads().AbortMultiDownload(groupName + '_' + bundleName);
    // Tells whether the group is known, not whether there was a download to abort.
    return Find(groupName);
}
float AssetBundlesExecutor::GetDownloadProgress(const std::string& groupName, const std::string& bundleName) const {
    if (IsDownloadingBundle(groupName, bundleName)) return m_downloads->GetMultiDownloadProgress(groupName + '_' + bundleName);
    return IsBundleInCache(groupName, bundleName) ? 1.f : 0.f;
}
bool AssetBundlesExecutor::IsBundleInCache(const std::string& groupName, const std::string& bundleName) const {
    if (!IsGroupLoaded(groupName) || IsBusy(groupName, bundleName, OpType::Download) || IsBusy(groupName, bundleName, OpType::Removal))
        return false;
    const auto& group = *Find(groupName);
    auto listed = group.LoadedManifest->Bundles.find(bundleName);
    auto stored = group.stored.find(bundleName);
    if (listed == group.LoadedManifest->Bundles.end() || stored == group.stored.end() || stored->second.empty()) return false;
    // A file alone is not enough: its stored hash has to be the one that the loaded manifest
    // lists. After a manifest with a new hash is loaded, the old file no longer counts, and the
    // bundle is due for download.
    return stored->second == BundleHash(listed->second.Hash);
}

bool AssetBundlesExecutor::RemoveBundle(const std::string& groupName, const std::string& bundleName) {
    auto* group = Find(groupName);
    if (!group || !IsBundleName(bundleName) || !group->OngoingOperations.try_emplace(bundleName, ExecutorOperation{OpType::Removal}).second)
        return false;
    group->listeners.Tell(&Listener::OnRemoveBundleStarted, bundleName);
    const bool done = CachingSystem::ClearBundleFile(group->LocalPath(bundleName));
    // Forgotten even if the file could not be deleted, so the bundle no longer counts as cached.
    // The call returns true in that case too; the outcome told to the listeners says whether it
    // worked.
    group->stored.erase(bundleName);
    group->OngoingOperations.erase(bundleName);
    group->listeners.Tell(&Listener::OnRemoveBundleOutcome, bundleName, done ? Outcome::Succeeded : Outcome::Failed);
    return true;
}

// ---- In memory --------------------------------------------------------------------------------------------------------------------------
bool AssetBundlesExecutor::LoadBundle(const std::string& groupName, const std::string& bundleName, bool loadAllAssets) {
    auto* group = Find(groupName);
    // A bundle that is already open is refused, so a caller that gets false has to ask
    // IsBundleInRam to tell this from a real obstacle.
    if (!group || !IsBundleName(bundleName) || group->InRamBundles.contains(bundleName)) return false;
    if (!group->OngoingOperations.try_emplace(bundleName, ExecutorOperation{OpType::Load}).second) return false;
    group->listeners.Tell(&Listener::OnLoadBundleStarted, bundleName);
    OpenBundle(group, bundleName, loadAllAssets);
    return true;
}
Task<> AssetBundlesExecutor::OpenBundle(Group* group, std::string name, bool loadAllAssets) {
    auto bundle = co_await InBackground([file = Files::Path(group->LocalPath(name))] { return AssetBundle::Open(file); });
    if (!Alive()) co_return;
    // The entry is still there, since an unload, a download or a removal is refused while it
    // exists. The reference is used again after the next wait, so entries must stay where they are
    // when others are added or erased.
    auto& operation = group->OngoingOperations.at(name);
    BundleRamData data;
    if (bundle && !operation.AsynchAbortionRequested) {
        operation.isOpen = true;
        std::vector<std::shared_ptr<AssetBundle>> needs;
        // Only dependencies that are open by now are tied to the bundle, so they have to be loaded
        // before it. The open one is compared without its variant: "trees.hd" serves for "trees".
        for (auto& dependency : GetDirectDependencies(group->Name, name))
            for (auto& [other, open] : group->InRamBundles) if (WithoutVariant(other) == dependency) needs.push_back(open.RawBundle);
        bundle->Needs(needs);
        // What the listeners get depends on the content: the names of the scenes if it has some,
        // even when all assets were asked for; else the loaded assets; else the bundle itself.
        if (auto scenes = ScenesOf(*bundle); !scenes.empty()) data = std::move(scenes);
        else if (loadAllAssets) data = co_await LoadAllAssets(bundle, operation.progress);
        else data = bundle;
        if (!Alive()) co_return;
    }
    // Read once more, because an abort may have come while the assets were loading. These are then
    // unloaded here, as no listener gets them. The copy is needed since erasing the entry below
    // ends `operation`.
    const bool aborted = operation.AsynchAbortionRequested;
    if (auto* assets = std::get_if<std::vector<BundleAsset>>(&data); assets && aborted) UnloadAssets(*bundle, *assets);
    const bool good = bundle && !aborted;
    // First the bundle is entered, then its place is freed, then the listeners are told: from
    // within the outcome they can already find it in memory or unload it.
    if (good) group->InRamBundles[name] = {bundle, data};
    group->OngoingOperations.erase(name);
    group->listeners.Tell(&Listener::OnLoadBundleOutcome, name, ToOutcome(aborted, good), good ? data : BundleRamData());
}
bool AssetBundlesExecutor::AbortLoad(const std::string& groupName, const std::string& bundleName) {
    // The mark takes effect when OpenBundle comes back from its waits; the opening or loading that
    // is under way runs to its end.
    if (IsLoadingBundle(groupName, bundleName)) Find(groupName)->OngoingOperations.at(bundleName).AsynchAbortionRequested = true;
    return Find(groupName);
}
float AssetBundlesExecutor::GetLoadProgress(const std::string& groupName, const std::string& bundleName) const {
    if (IsLoadingBundle(groupName, bundleName)) {
        const auto* operation = OperationOf(groupName, bundleName);
        // Opening the file counts for nothing until it is done, then for a fifth, and the assets
        // fill the rest: with half of them loaded it is 0.2 + 0.8 * 0.5 = 0.6.
        return operation->isOpen ? 0.2f + 0.8f * *operation->progress : 0;
    }
    const auto* group = Find(groupName);
    return group && group->InRamBundles.contains(bundleName) ? 1.f : 0.f;
}
bool AssetBundlesExecutor::IsBundleInRam(const std::string& groupName, const std::string& bundleName) const {
    // Needs the group's manifest as well: after UnloadGroup has left the bundles open, this says
    // false, while GetLoadProgress still gives 1 for them.
    return IsGroupLoaded(groupName) && Find(groupName)->InRamBundles.contains(bundleName) && !IsLoadingBundle(groupName, bundleName);
}

bool AssetBundlesExecutor::UnloadBundle(const std::string& groupName, const std::string& bundleName, bool unloadAllAssets) {
    auto* group = Find(groupName);
    if (!group || OperationOf(groupName, bundleName)) return false;
    // Takes the entry out before the listeners hear of it, so they no longer find the bundle in
    // memory. `open` keeps the bundle and its data alive for the steps below.
    const auto open = group->InRamBundles.extract(bundleName);
    if (!open) return false;
    group->OngoingOperations.emplace(bundleName, ExecutorOperation{OpType::Unload});
    group->listeners.Tell(&Listener::OnUnloadBundleStarted, bundleName);
    const auto& [bundle, data] = open.mapped();
    const auto* assets = std::get_if<std::vector<BundleAsset>>(&data);
    // A bundle of scenes is cleared even if the caller wanted to keep the assets. It has no list
    // of loaded assets, so an empty one is passed, as for a plain bundle.
    if (unloadAllAssets || std::holds_alternative<std::vector<std::string>>(data))
        UnloadAssets(*bundle, assets ? *assets : std::vector<BundleAsset>());
    group->OngoingOperations.erase(bundleName);
    group->listeners.Tell(&Listener::OnUnloadBundleEnded, bundleName, Outcome::Succeeded);
    return true;
}
float AssetBundlesExecutor::GetUnloadProgress(const std::string& groupName, const std::string& bundleName) const {
    const auto* group = Find(groupName);
    if (!group || group->InRamBundles.contains(bundleName)) return 0;
    // One half is what listeners see between the start and the end of UnloadBundle. A bundle that
    // was never loaded gives 1, the same as one that is gone.
    return IsUnloadingBundle(groupName, bundleName) ? 0.5f : 1;
}

// ---- What the list says -----------------------------------------------------------------------------------------------------------------
std::vector<std::string> AssetBundlesExecutor::GetDirectDependencies(
    const std::string& groupName, const std::string& bundleName, bool includeVariants) const {
    std::vector<std::string> names;
    if (!IsGroupLoaded(groupName)) return names;
    const auto& listed = Find(groupName)->LoadedManifest->Bundles;
    auto bundle = listed.find(bundleName);
    if (bundle == listed.end()) return names;
    if (includeVariants) return bundle->second.Dependencies;
    // Variants of one bundle become a single name, in the order of the list: "trees.hd",
    // "trees.sd" and "rock" give "trees" and "rock". Dependencies of these are not followed.
    for (auto& dependency : bundle->second.Dependencies)
        if (std::string name(WithoutVariant(dependency)); std::ranges::find(names, name) == names.end()) names.push_back(std::move(name));
    return names;
}
std::vector<std::string> AssetBundlesExecutor::GetVariants(const std::string& groupName, const std::string& bundleName) const {
    if (!IsGroupLoaded(groupName)) return {};
    const auto& all = Find(groupName)->variants;
    // Has to be asked by the plain name: "trees" finds its variants, "trees.hd" finds none.
    auto found = all.find(bundleName);
    return found == all.end() ? std::vector<std::string>() : found->second;
}

}  // namespace game
