/*
 * Brings the bundles of one group into the state that their users want, on the disk and in memory.
 * Requests mostly note a wish in the usage of a bundle and wake the worker; Work sees to the
 * group's list first, then lets the election pick one operation at a time for the executor. The
 * executor reports back through the On... methods, which write the outcome into the bundle's
 * state, end the operation and tell manager, requestors and listeners. Bundle operations wait for
 * a loaded list, because RefreshState derives states and dependencies from it.
 */
#include "assets/bundles/asset_bundles_worker.h"

#include "assets/bundles/asset_bundles_manager.h"

#include <malloc.h>

namespace game {

using Operation = WorkerOngoingOperation::Operation;
using Outcome = ExecutorOperationOutcome;

// "oslo.hd" gives "oslo". Without a dot find answers npos, and substr then takes the whole name.
static std::string BundleOf(const std::string& fullName) { return fullName.substr(0, fullName.find('.')); }
static std::string VariantOf(const std::string& fullName) {
    const size_t dot = fullName.find('.');
    return dot == fullName.npos ? "" : fullName.substr(dot + 1);
}
static bool Contains(const auto& all, const auto& one) { return std::ranges::find(all, one) != all.end(); }

AssetBundlesWorker::AssetBundlesWorker(AssetBundlesManager& manager, AssetBundlesGroupData group)
    : m_manager(manager), m_executor(AssetBundlesExecutor::Instance()), m_group(std::move(group)) {
    m_executor.DeclareGroup(m_group.Name, m_group.RemotePaths.Get(), m_group.LocalRootPath, m_group.ManifestNames.Get());
    m_executor.Subscribe(m_group.Name, this);
}
void AssetBundlesWorker::AddListener(Object& listener) {
    std::apply([&](auto&... lists) { (lists.Add(listener), ...); }, m_listeners);
}
void AssetBundlesWorker::RemoveListener(Object& listener) {
    std::apply([&](auto&... lists) { (lists.Remove(listener), ...); }, m_listeners);
}

// ---- What is done next ------------------------------------------------------------------------------------------------------------------
void AssetBundlesWorker::Work() {
    // The group goes first: without a loaded list, or with an update asked for, no new bundle
    // operation begins. One that already runs is not stopped by this.
    if (!m_groupLoaded || m_updateManifestRequested) WorkOnGroup();
    else if (m_hasSomethingToDo && !m_ongoing.ongoing) WorkOnBundles();
}
void AssetBundlesWorker::WorkOnGroup() {
    if (m_isLoadingGroup || m_isUpdatingManifest) return;
    if (m_updateManifestRequested) {
        // The executor's answer becomes the busy flag. A refusal leaves it false with the request
        // still set, so the next call tries again. An update is served before a load, which
        // thereby gets the newer list.
        m_isUpdatingManifest = m_executor.UpdateManifest(m_group.Name);
    } else if (m_loadGroupRequested) {
        const bool isThere = m_executor.IsGroupLoaded(m_group.Name) || m_executor.IsLoadingGroup(m_group.Name);
        if (isThere) m_executor.UnloadGroup(m_group.Name, false);        // and is loaded in a later frame
        else m_isLoadingGroup = m_executor.LoadGroup(m_group.Name);
    }
}
void AssetBundlesWorker::WorkOnBundles() {
    if (!m_refreshCacheBundle.empty()) return RefreshCacheOf(std::exchange(m_refreshCacheBundle, {}));

    using enum Operation;
    // Usually memory is released before anything is loaded, and files are deleted before others
    // are fetched. Right after a release the loads get their turn first; otherwise a long row of
    // pending unloads would run to its end before a load could start.
    static constexpr std::array usual{ResolvePendingUnload, Unload, Load, Delete, Download},
        afterRelease{Load, Delete, Download, Unload, ResolvePendingUnload};
    const bool hasJustReleased = m_ongoing.operationalCandidate && m_ongoing.operation == ResolvePendingUnload;
    const bool forced = ShouldResolvePendingUnload();
    bool waits = false;
    for (Operation operation : hasJustReleased ? afterRelease : usual) {
        const auto found = m_election.EvaluateNextOperation(operation, forced);
        if (found == CandidateEvaluationResult::Found) return ExecuteOperation();
        // An answer other than Found and NotFound means that something is still pending: the
        // worker then stays awake and doesn't report its work as finished.
        waits |= found != CandidateEvaluationResult::NotFound;
    }
    if (waits) return;

    // Cleared before the callback, because a request made inside OnCurrentWorkFinished sets it
    // again and would otherwise be lost.
    m_hasSomethingToDo = false;
    m_manager.OnCurrentWorkFinished();
    if (std::exchange(m_onDemandUnloadDisableWhenFinished, false)) m_onDemandUnloadEnabled = false;
}
void AssetBundlesWorker::RefreshCacheOf(const std::string& bundleName) {
    auto* state = m_bundles.GetBundle(bundleName);
    if (!state || !state->usage->ShouldBeDeleted()) return;
    if (m_election.EvaluateNextOperation(Operation::Delete, false, state) == CandidateEvaluationResult::Found) ExecuteOperation();
}

// Its end is reported, some of it inside the call. A refusal is not: then it is tried again in a later frame.
void AssetBundlesWorker::ExecuteOperation() {
    State& state = *m_ongoing.operationalCandidate;
    const auto storing = state.storingState;
    const auto loading = state.loadingState;
    bool started = false;
    // Variants can differ during a change: a download asks for the desired one, a load or a
    // removal for the current one, an unload for the one in memory. With "oslo.hd" stored and "sd"
    // desired, Download fetches "oslo.sd" while Delete removes "oslo.hd".
    switch (m_ongoing.operation) {
    case Operation::Download:
        // Set before the call, since an outcome that arrives inside it writes the state as well
        // and must have the last word.
        state.storingState = StoringState::Downloading;
        started = m_executor.DownloadBundle(m_group.Name, state.DesiredVariantBundleName());
        break;
    case Operation::Load:
        // Its unload was announced but not carried out, so the data is still held. Telling the
        // users again is enough, and the executor isn't asked.
        if (loading == LoadingState::WaitForUnloading) {                 // it never went
            state.loadingState = LoadingState::InRam;
            NotifyLoadSuccess(state);
            return EndOperation();
        }
        // This round just closes it. OnUnloadBundleEnded then marks it NotLoaded and leaves the
        // real load to a later round.
        if (loading == LoadingState::InRam) {                            // it was only opened: it comes anew, with all that it offers
            started = m_executor.UnloadBundle(m_group.Name, state.LoadedVariantBundleName(), false);
            break;
        }
        state.loadingState = LoadingState::Loading;
        started = m_executor.LoadBundle(m_group.Name, state.CurrentVariantBundleName(), state.managed);
        break;
    case Operation::Unload:
        // Announces the unload but frees nothing yet: the bundle becomes WaitForUnloading, and
        // ResolvePendingUnload does the rest.
        EvaluateUnloadState(state, false);
        return EndOperation();
    case Operation::Delete:
        state.storingState = StoringState::Clearing;
        started = m_executor.RemoveBundle(m_group.Name, state.CurrentVariantBundleName());
        break;
    case Operation::ResolvePendingUnload:
        state.loadingState = LoadingState::Unloading;
        started = m_executor.UnloadBundle(m_group.Name, state.LoadedVariantBundleName(), state.managed);
        break;
    }
    // A true answer means that a report ends the operation, perhaps one that has already come, so
    // the state isn't touched any more. A refusal puts both states back and frees the worker.
    if (started) return;
    state.storingState = storing;
    state.loadingState = loading;
    EndOperation();
}

// ---- Memory -----------------------------------------------------------------------------------------------------------------------------
double AssetBundlesWorker::GetUsedRam() {
    // uordblks counts the bytes in use on the heap, hblkhd those in separately mapped blocks. The
    // shift makes whole KiB, the division MiB: 1572864 bytes become 1536, then 1.5. So
    // memoryBudget is in MiB too.
    const auto heap = mallinfo2();
    return double((heap.uordblks + heap.hblkhd) >> 10) / 1024;
}
bool AssetBundlesWorker::ShouldResolvePendingUnload() const {
    using enum RAMHandlingCriteria::UnloadingCriteria;
    if (!ramHandlingCriteria) return true;
    switch (ramHandlingCriteria->unloadingCriteria) {
    case Always: return true;
    // Exactly on the budget isn't over it: with a budget of 300, a use of 300.0 forces nothing and
    // 300.5 does.
    case IfExceedMemoryBudget: return GetUsedRam() > ramHandlingCriteria->memoryBudget;
    case OnDemand: return m_onDemandUnloadEnabled;
    case Never: return false;
    }
    return true;
}
void AssetBundlesWorker::EnableOnDemandUnloads(bool value) {
    m_onDemandUnloadEnabled = value;
    m_onDemandUnloadDisableWhenFinished = false;
    m_hasSomethingToDo |= value;
}
// The permission lasts until WorkOnBundles runs out of work, not just for one bundle.
void AssetBundlesWorker::EnableUnloadsOnDemandOnce() {
    m_onDemandUnloadEnabled = m_onDemandUnloadDisableWhenFinished = m_hasSomethingToDo = true;
}

void AssetBundlesWorker::FreeMemoryImmediate() {
    if (std::exchange(m_lastFreeMemoryFrame, Time::frame) == Time::frame) return;
    // While this is set OnUnloadBundleEnded ignores the reports that come from inside
    // UnloadBundle. The loop does their bookkeeping itself, and no running operation is ended by
    // them.
    m_freeMemoryImmediateOngoing = true;
    for (bool released = true; released;) {           // what only they needed goes in the next round
        released = false;
        for (auto& state : m_bundles.GetAllBundles()) {
            if (!state->stateComputed || state->loadingState != LoadingState::WaitForUnloading) continue;
            if (!m_executor.UnloadBundle(m_group.Name, state->LoadedVariantBundleName(), state->managed)) continue;
            released = true;
            // The usage has to be taken off the dependencies first; otherwise they would still
            // seem to be needed when EvaluateUnloadState looks at them.
            RegisterBundleUnloaded(*state);
            for (auto* dependency : m_bundles.GetDirectDependencies(state->bundleName)) EvaluateUnloadState(*dependency, false);
        }
    }
    m_freeMemoryImmediateOngoing = false;
}

// ---- The group --------------------------------------------------------------------------------------------------------------------------
void AssetBundlesWorker::ResetGroup(bool unloadAllGroupBundles) {
    if (m_executor.IsGroupLoaded(m_group.Name) || m_executor.IsLoadingGroup(m_group.Name))
        m_executor.UnloadGroup(m_group.Name, unloadAllGroupBundles);
}
bool AssetBundlesWorker::IsWorking() const {
    return m_hasSomethingToDo || m_ongoing.ongoing || m_isLoadingGroup || m_isUpdatingManifest || (!m_groupLoaded && m_loadGroupRequested);
}
PriorityLayer AssetBundlesWorker::CurrentPriorityLayer() const {
    if (!m_groupLoaded && IsWorking()) return PriorityLayer::High;
    const bool works = m_hasSomethingToDo || m_ongoing.ongoing;
    return works && m_ongoing.priority ? m_ongoing.priority->layer : PriorityLayer::Low;
}

void AssetBundlesWorker::OnManifestUpdateStarted() {
    m_manager.OnManifestUpdateStarted();
    Those<IManifestListener>().Tell(&IManifestListener::OnManifestUpdateStarted, m_manager);
}
void AssetBundlesWorker::OnManifestUpdateOutcome(Outcome outcome, DownloadError error) {
    // Both flags fall on a failure too: there is no retry by itself, and a requested load goes on
    // with the list that was fetched last.
    m_isUpdatingManifest = m_updateManifestRequested = false;
    const bool succeeded = outcome == Outcome::Succeeded;
    // Without a network that is a normal start.
    if (outcome == Outcome::Failed) LogWarning("OnManifestUpdateOutcome error: " + Name(error) + " (" + m_group.Name + ')');
    m_manager.OnManifestUpdateEnded(succeeded, error);
    Those<IManifestListener>().Tell(&IManifestListener::OnManifestUpdateEnded, m_manager, succeeded, error);
}
void AssetBundlesWorker::OnManifestLoadingStarted() {
    // The new list may name other versions and dependencies. Without this RefreshState would
    // return at its first line and keep the old view.
    for (auto& state : m_bundles.GetAllBundles()) state->stateComputed = false;
    m_manager.OnGroupLoadingStarted();
}
void AssetBundlesWorker::OnManifestLoadingOutcome(Outcome) {
    m_isLoadingGroup = m_loadGroupRequested = false;
    m_groupLoaded = m_executor.IsGroupLoaded(m_group.Name);
    m_manager.OnGroupLoadingEnded(m_groupLoaded);
    if (!m_groupLoaded) return;
    // The count is taken beforehand although RefreshState can add dependencies: DeclareBundle
    // refreshes those itself, as m_groupLoaded is already true.
    for (int i = 0, count = m_bundles.GetBundlesCount(); i < count; ++i) RefreshState(*m_bundles.GetBundle(i), true);
    m_hasSomethingToDo = true;
    if (!m_manager.IsPaused()) Work();
}
void AssetBundlesWorker::OnManifestUnloadStarted() {
    m_groupLoaded = false;
    m_manager.OnGroupUnloadStarted();
}
void AssetBundlesWorker::OnManifestUnloadEnded() { m_manager.OnGroupUnloadEnded(); }

// ---- Which there are --------------------------------------------------------------------------------------------------------------------
void AssetBundlesWorker::DeclareBundle(std::string_view bundleName, bool managed, bool dependencyOnly) {
    constexpr const char* blanks = " \t\r\n";
    // Blanks around the name are cut: " oslo\n" starts at 1, ends at 4 and gives 4 characters. For
    // nothing but blanks first becomes the size, and substr answers an empty string.
    const size_t first = std::min(bundleName.find_first_not_of(blanks), bundleName.size());
    const std::string name(bundleName.substr(first, bundleName.find_last_not_of(blanks) + 1 - first));
    if (name.empty()) return;
    // The dot sets off a variant, and variants are chosen by SelectVariant, so "oslo" can be
    // declared but "oslo.hd" can't.
    if (!AssetBundlesExecutor::IsBundleName(name) || name.find('.') != name.npos)
        return LogWarning('"' + name + "\" can't be the name of a bundle");

    if (auto* known = m_bundles.GetBundle(name)) {
        // A second declaration can just add: a bundle becomes managed, or stops being a mere
        // dependency, and doesn't go back this way. In the latter case ReSetup passes on the
        // automatic wishes that it was denied at first.
        if (managed && !known->managed) known->managed = m_hasSomethingToDo = true;
        if (known->dependencyOnly && !dependencyOnly) known->dependencyOnly = false, known->usage->ReSetup(autoDownload, autoLoad);
        return;
    }
    m_bundles.AddBundle(std::make_unique<State>(name, managed, dependencyOnly));
    State& state = *m_bundles.GetBundle(name);
    // The state keeps a plain pointer into m_usages, so that container must not move its elements
    // when it grows. A mere dependency gets no automatic wish of its own.
    state.usage = &m_usages.emplace_back(state, autoDownload && !dependencyOnly, autoLoad && !dependencyOnly);
    if (!m_groupLoaded) return;
    RefreshState(state, true);
    m_hasSomethingToDo = true;
}

// As the executor sees it: what is there, in which variant, and what it needs.
void AssetBundlesWorker::RefreshState(State& state, bool computeVariant) {
    if (state.stateComputed) return;
    for (auto* errors : {&state.loadingErrors, &state.storingErrors, &state.cacheRefreshErrors}) errors->ClearErrorPoints();
    state.loadingCompromizedBecauseOfStoring = false;
    if (computeVariant) state.desiredVariant = SelectVariant(state);

    auto name = [&] { return state.currentVariantIsInUse ? state.CurrentVariantBundleName() : state.DesiredVariantBundleName(); };
    const bool isStored = m_executor.IsBundleInCache(m_group.Name, name());
    state.storingState = isStored ? StoringState::InCache : StoringState::NotPresent;
    // A file found for a bundle without a variant in use is adopted: with "hd" desired and
    // "oslo.hd" on the disk, "hd" becomes the current variant. From here on name() answers with
    // the current one.
    if (isStored && !std::exchange(state.currentVariantIsInUse, true)) state.currentVariant = state.desiredVariant;

    // Both names are asked, since the copy in memory can be of another variant than the one on the
    // disk. WaitForUnloading survives a refresh: the users were already told that the bundle is
    // gone, and InRam would contradict that.
    const bool isInRam =
        m_executor.IsBundleInRam(m_group.Name, name()) || m_executor.IsBundleInRam(m_group.Name, state.LoadedVariantBundleName());
    if (!isInRam) {
        state.loadingState = LoadingState::NotLoaded;
        state.loadedData = nullptr;
    } else if (state.loadingState != LoadingState::WaitForUnloading) state.loadingState = LoadingState::InRam;

    const auto dependencies = m_executor.GetDirectDependencies(m_group.Name, name());
    // DeclareBundle refreshes the newcomer in turn, so a chain of dependencies is declared to its
    // end. A circle ends as well, because a bundle is added before it is refreshed and isn't
    // declared again.
    for (auto& dependency : dependencies) if (!m_bundles.BundleExists(dependency)) DeclareBundle(dependency, false, true);
    m_bundles.AddDependencies(state.bundleName, dependencies);
    m_election.RecomputePropagations(state);
    state.stateComputed = true;
}
std::string AssetBundlesWorker::SelectVariant(const State& state) const {
    const auto offered = m_executor.GetVariants(m_group.Name, state.bundleName);
    // The active variants are in order of rank: {"hd", "sd"} against an offer of "" and "sd" gives
    // "sd". Without a match the plain bundle wins, and if there are just variants, the first one
    // offered.
    for (auto& variant : m_activeVariants) if (Contains(offered, variant)) return variant;
    return offered.empty() || Contains(offered, "") ? "" : offered[0];
}
void AssetBundlesWorker::SetActiveVariants(std::vector<std::string> variants, bool autoDownloadChangedBundles) {
    m_activeVariants = std::move(variants);
    for (int i = 0; i < m_bundles.GetBundlesCount(); ++i) {
        State& state = *m_bundles.GetBundle(i);
        state.desiredVariant = SelectVariant(state);
        if (state.IsUsingDesiredVariant() && state.currentVariantIsInUse) continue;
        // With no variant in use and none on its way the bundle is simply looked at again. The
        // false keeps the variant that was just chosen.
        if (!state.currentVariantIsInUse && !m_executor.IsDownloadingBundle(m_group.Name, state.CurrentVariantBundleName())) {
            state.stateComputed = false;
            RefreshState(state, false);
        } else if (autoDownloadChangedBundles) {
            state.usage->reDownloadRequired = m_hasSomethingToDo = true;
        }
    }
}
void AssetBundlesWorker::SetBundlePriority(const std::string& bundleName, PriorityLayer layer, int grade, bool promoteOnly,
                                           bool silentDeclare) {
    if (silentDeclare && !BundleExists(bundleName)) DeclareBundle(bundleName, true);
    if (auto* state = m_bundles.GetBundle(bundleName)) state->priority.Set(layer, grade, promoteOnly);
}

// ---- On the disk ------------------------------------------------------------------------------------------------------------------------
bool AssetBundlesWorker::SetBundleAsDownloadable(const std::string& bundleName, bool downloadable) {
    auto* state = m_bundles.GetBundle(bundleName);
    if (!state) return false;
    if (downloadable) m_election.ClearErrorsForAllDependencies(*state, Operation::Download);     // a new try
    else m_executor.AbortDownload(m_group.Name, state->DesiredVariantBundleName());
    // SetShouldBeDownloaded stands on the left so that it runs in both cases. A true wakes the
    // worker even if the wish is old, because the cleared errors allow another try.
    m_hasSomethingToDo |= state->usage->SetShouldBeDownloaded(downloadable) || downloadable;
    return true;
}
void AssetBundlesWorker::RequestClearBundle(const std::string& bundleName, bool deleteAllDependentBundlesFirst) {
    std::vector<State*> all;
    if (auto* state = m_bundles.GetBundle(bundleName)) all.push_back(state);
    // The list grows during the walk, hence the index. If "shops" depends on "oslo", clearing
    // "oslo" appends "shops", then those that depend on "shops". AddIfNew has to refuse repeats,
    // or a circle would never end.
    for (size_t i = 0; i < all.size(); ++i) {
        auto& usage = *all[i]->usage;
        usage.SetShouldBeDownloaded(false);
        usage.SetShouldBeDeleted(true);
        m_executor.AbortDownload(m_group.Name, all[i]->DesiredVariantBundleName());
        if (deleteAllDependentBundlesFirst) for (auto* dependent : usage.cacheDependentBundles) AddIfNew(all, dependent);
        m_hasSomethingToDo = true;
    }
}
void AssetBundlesWorker::InterruptDownload() {
    // Stops the running transfer alone; the wish for the bundle isn't withdrawn here.
    if (m_ongoing.ongoing && m_ongoing.operation == Operation::Download)
        m_executor.AbortDownload(m_group.Name, m_ongoing.operationalCandidate->DesiredVariantBundleName());
}

// Matches a report with the operation that the worker has in hand, by the name without its
// variant. Other reports are logged and give null, and the callers then leave the states alone.
AssetBundleState* AssetBundlesWorker::Expected(const std::string& bundle, const char* report) const {
    auto* state = m_ongoing.operationalCandidate;
    if (state && state->bundleName == BundleOf(bundle)) return state;
    LogError(std::string(report) + " error! " + bundle);
    return nullptr;
}
void AssetBundlesWorker::OnDownloadBundleOutcome(const std::string& bundle, Outcome outcome, DownloadError error) {
    auto* state = Expected(bundle, "OnDownloadBundleOutcome");
    if (!state) return;
    // Ends first, so that callbacks find the operation closed. EndOperation has to leave the
    // elected candidate in place, as the code below and DownloadFailed still read it.
    EndOperation();
    if (outcome == Outcome::Succeeded) return Downloaded(*state, VariantOf(bundle));
    state->storingState = StoringState::NotPresent;
    if (outcome == Outcome::Failed) return DownloadFailed(*state, error);
    m_election.RemoveCacheUsageFromDependencies(*state);
    if (m_ongoing.electedCandidate) m_election.RemoveCacheUsageFromDependencies(*m_ongoing.electedCandidate);
}
void AssetBundlesWorker::Downloaded(State& state, const std::string& variant) {
    // Taken from the report, since the desired variant may have changed during the transfer: if
    // "oslo.hd" arrives when "sd" is desired by now, reDownloadRequired stays as it is.
    state.currentVariant = variant;
    state.currentVariantIsInUse = true;
    state.storingState = StoringState::InCache;
    AssetBundlesOperationHelper::ClearErrors(state, Operation::Download);
    if (state.IsUsingDesiredVariant()) state.usage->reDownloadRequired = false;
    m_manager.OnBundleDownloadSucceeded(state.bundleName);
    Those<IBundleCacheStateListener>().Tell(&IBundleCacheStateListener::OnBundleDownloaded, m_manager, state.bundleName);
}
void AssetBundlesWorker::DownloadFailed(State& state, DownloadError error) {
    switch (error) {
    case DownloadError::ServerError: case DownloadError::InsufficientSpace:
    case DownloadError::Other: state.storingErrors.AddBigError(); break;             // it has no address: asking again doesn't help
    case DownloadError::NetworkUnreachable: state.storingErrors.AddMediumError(); break;
    case DownloadError::NetworkUnstable: state.storingErrors.AddSmallError(); break;
    case DownloadError::None: break;
    }
    // It was fetched for the sake of another one, which can't go without it.
    State* elected = m_ongoing.electedCandidate == &state ? nullptr : m_ongoing.electedCandidate;
    if (elected) elected->storingErrors.AddSmallError();
    LogWarning("a download failed (" + Name(error) + "). " + state.ToString());
    // Until the errors add up to a compromise the failure is just logged, and listeners hear
    // nothing. Then the elected bundle is given up as well, whatever its own count.
    if (!state.storingErrors.IsCompromised()) return;
    GiveUpDownload(state);
    if (elected) elected->storingErrors.Compromise(), GiveUpDownload(*elected);
}
void AssetBundlesWorker::GiveUpDownload(State& state) {
    m_manager.OnBundleDownloadFailed(state.bundleName);
    Those<IBundleCacheStateListener>().Tell(&IBundleCacheStateListener::OnBundleDownloadFailed, m_manager, state.bundleName);
    // What can't be fetched can't be loaded either. The flag notes that the download is the cause,
    // and RefreshState resets both.
    state.loadingErrors.Compromise();
    state.loadingCompromizedBecauseOfStoring = true;
    if (state.usage->ShouldBeInRam() && state.loadingState != LoadingState::InRam)
        NotifyLoadFailure(state, BundleLoadingFailedReason::Compromised);
}
void AssetBundlesWorker::OnRemoveBundleStarted(const std::string& bundle) {
    m_manager.OnBundleRemoved(bundle);
    Those<IBundleCacheStateListener>().Tell(&IBundleCacheStateListener::OnBundleCleared, m_manager, bundle);
}
void AssetBundlesWorker::OnRemoveBundleOutcome(const std::string& bundle, Outcome) {
    auto* state = Expected(bundle, "OnRemoveBundleOutcome");
    if (!state) return;
    state->currentVariantIsInUse = false;
    state->storingState = StoringState::NotPresent;
    m_election.RemoveCacheUsageFromDependencies(*state);
    EndOperation();
}

// ---- In memory --------------------------------------------------------------------------------------------------------------------------
bool AssetBundlesWorker::RequestLoadBundle(const std::string& bundleName, const Ref<IBundleRequestor>& requestor) {
    auto* state = m_bundles.GetBundle(bundleName);
    if (!state) return false;
    auto& usage = *state->usage;
    // Read before the requestor is added, so that OnBundleLoadRequested is told for the first wish
    // and not for later ones.
    const bool wasWanted = usage.ShouldBeInRam();
    m_election.ClearErrorsForAllDependencies(*state, Operation::Load);
    if (usage.AddRequestor(requestor)) {
        if (!wasWanted) m_manager.OnBundleLoadRequested(bundleName);
        // Already in memory: the answer comes inside this call. A bundle in WaitForUnloading is
        // answered later, when its Load is elected.
        if (state->loadingState == LoadingState::InRam && requestor) requestor->OnRequestedBundleLoaded(bundleName, state->loadedData);
    }
    return m_hasSomethingToDo = true;
}
bool AssetBundlesWorker::RequestUnloadBundle(const std::string& bundleName, const Ref<IBundleRequestor>& requestor) {
    auto* state = m_bundles.GetBundle(bundleName);
    if (!state) return false;
    auto& usage = *state->usage;
    // Read before the requestor goes: a cancellation is told if the bundle was wanted but hadn't
    // arrived, and nobody else wants it now.
    const bool wasSettled = !usage.ShouldBeInRam() || state->loadingState == LoadingState::InRam;
    if (!usage.RemoveRequestor(requestor)) return false;
    EvaluateUnloadState(*state, true);
    if (!wasSettled && !usage.ShouldBeInRam()) m_manager.OnBundleLoadRequestCancelled(bundleName);
    return m_hasSomethingToDo = true;
}
void AssetBundlesWorker::EvaluateUnloadState(State& state, bool clearPropagatedDependencies) {
    // As long as someone wants it, nothing happens. Otherwise a bundle in memory is announced as
    // gone and waits; one that is loading is aborted, and OnLoadBundleOutcome clears up; else its
    // claims on its dependencies are dropped if the caller asks for that.
    if (state.usage->ShouldBeInRam()) return;
    if (state.loadingState == LoadingState::InRam) {
        m_manager.OnBundleUnloaded(state.bundleName);
        Those<IUnloadBundleListener>().Tell(&IUnloadBundleListener::OnBundleUnloaded, m_manager, state.bundleName);
        state.loadingState = LoadingState::WaitForUnloading;
        m_hasSomethingToDo = true;
    } else if (m_executor.IsLoadingBundle(m_group.Name, state.CurrentVariantBundleName())) {
        m_executor.AbortLoad(m_group.Name, state.CurrentVariantBundleName());
    } else if (clearPropagatedDependencies) {
        m_election.RemoveRamUsageFromDependencies(state, true);
    }
}
void AssetBundlesWorker::RegisterBundleUnloaded(State& state) {
    state.loadingState = LoadingState::NotLoaded;
    state.loadedVariant.clear();
    state.loadedData = nullptr;
    state.loadedDataIsManaged = false;
    m_election.RemoveRamUsageFromDependencies(state, true);
}

void AssetBundlesWorker::OnLoadBundleOutcome(const std::string& bundle, Outcome outcome, const BundleRamData& inRamData) {
    auto* state = Expected(bundle, "OnLoadBundleOutcome");
    if (!state) return;
    EndOperation();
    if (outcome == Outcome::Aborted) return RegisterBundleUnloaded(*state);
    if (outcome == Outcome::Failed) return LoadFailed(*state);
    state->loadingState = LoadingState::InRam;
    state->loadingErrors.ClearErrorPoints();
    state->cacheRefreshErrors.ClearErrorPoints();
    // The name for a later unload is built from this and not from the current variant, which a
    // download can change meanwhile.
    state->loadedVariant = VariantOf(bundle);
    state->loadedData = AssetBundleLoadedData::Create(inRamData, state->loadedDataIsManaged);
    NotifyLoadSuccess(*state);
}
// A copy that doesn't load, time after time, is fetched anew. When that doesn't help either it is given up.
void AssetBundlesWorker::LoadFailed(State& state) {
    state.loadingState = state.loadedData ? LoadingState::InRam : LoadingState::NotLoaded;
    // cacheRefreshErrors remembers a refresh until a load succeeds or RefreshState clears it.
    // After a refresh a failure weighs more, and the file isn't fetched anew once more.
    const bool wasRefreshed = state.cacheRefreshErrors.HasConsecutiveErrors();
    if (wasRefreshed) state.loadingErrors.AddMediumError(); else state.loadingErrors.AddSmallError();
    LogWarning("a bundle can't be loaded. " + state.ToString());
    if (state.loadingErrors.IsCompromised()) return NotifyLoadFailure(state, BundleLoadingFailedReason::Compromised);
    if (!state.loadingErrors.HasConsecutiveErrors() || wasRefreshed) return;

    auto& usage = *state.usage;
    usage.reDownloadRequired = true;
    // Loaded as a dependency, it takes on the priority of the bundle that waits for it.
    if (m_ongoing.electedCandidate != &state) usage.AddPriorityModifier(m_ongoing.electedCandidate->priority);
    m_refreshCacheBundle = state.bundleName;
    state.cacheRefreshErrors.AddSmallError();
}
void AssetBundlesWorker::OnUnloadBundleEnded(const std::string& bundle, Outcome outcome) {
    if (m_freeMemoryImmediateOngoing) return;
    auto* state = m_ongoing.operationalCandidate;
    // ongoing is tested first, because without an operation the candidate may be null. Other
    // bundles must not reach EndOperation, which belongs to the one in hand.
    if (!m_ongoing.ongoing || state->bundleName != BundleOf(bundle)) {     // the whole group goes
        if (auto* other = m_bundles.GetBundle(BundleOf(bundle))) RegisterBundleUnloaded(*other);
        return;
    }
    RegisterBundleUnloaded(*state);
    EndOperation();
}

void AssetBundlesWorker::NotifyLoadSuccess(State& state) {
    const std::string& name = state.bundleName;
    const auto data = state.loadedData;
    m_manager.OnBundleLoadInRamSucceeded(name, data);
    // The list is copied, since a callback may add or withdraw requestors. HasRequestor is asked
    // right before the call, so one that withdrew meanwhile isn't told.
    const auto requestors = state.usage->GetRequestors();
    for (auto& requestor : requestors)
        if (requestor && state.usage->HasRequestor(requestor)) requestor->OnRequestedBundleLoaded(name, data);

    // The class of the data picks the kind of listener that is told. Null data matches none of
    // them.
    if (auto* content = dynamic_cast<ContentBundleLoadedData*>(data.get()))
        Those<ILoadManagedContentBundleListener>().Tell(&ILoadManagedContentBundleListener::OnManagedContentBundleLoaded, m_manager, name,
                                                        content->allAssets);
    else if (auto* scenes = dynamic_cast<SceneBundleLoadedData*>(data.get()))
        Those<ILoadSceneBundleListener>().Tell(&ILoadSceneBundleListener::OnSceneBundleLoaded, m_manager, name, scenes->sceneNames);
    else if (auto* bundle = dynamic_cast<UnmanagedBundleLoadedData*>(data.get()))
        Those<ILoadUnmanagedBundleListener>().Tell(&ILoadUnmanagedBundleListener::OnUnmanagedBundleLoaded, m_manager, name,
                                                   bundle->assetBundleReference);
}
void AssetBundlesWorker::NotifyLoadFailure(State& state, BundleLoadingFailedReason reason) {
    m_manager.OnBundleLoadInRamFailed(state.bundleName);
    const auto requestors = state.usage->GetRequestors();
    for (auto& requestor : requestors)
        if (requestor && state.usage->HasRequestor(requestor)) requestor->OnRequestedBundleLoadingFailed(state.bundleName, reason);
    Those<ILoadBundleErrorListener>().Tell(&ILoadBundleErrorListener::OnBundleLoadingError, m_manager, state.bundleName);
}

// ---- Questions --------------------------------------------------------------------------------------------------------------------------
std::vector<std::string> AssetBundlesWorker::GetBundleDependencies(const std::string& bundleName, bool directOnly) const {
    std::vector<std::string> names;
    for (auto* state : directOnly ? m_bundles.GetDirectDependencies(bundleName) : m_bundles.GetAllDependencies(bundleName))
        names.push_back(state->bundleName);
    return names;
}
bool AssetBundlesWorker::IsBundleInCache(const std::string& bundleName) const {
    // A bundle counts when all that it needs is there too: if "shops" is stored but its dependency
    // "oslo" isn't, the answer for "shops" is false. So it is for an undeclared name.
    auto isThere = [](const State* state) { return state && state->storingState == StoringState::InCache; };
    return isThere(m_bundles.GetBundle(bundleName)) && std::ranges::all_of(m_bundles.GetAllDependencies(bundleName), isThere);
}
bool AssetBundlesWorker::IsBundleInRam(const std::string& bundleName) const {
    // WaitForUnloading counts as gone, although memory still holds it.
    auto isThere = [](const State* state) { return state && state->loadingState == LoadingState::InRam; };
    return isThere(m_bundles.GetBundle(bundleName)) && std::ranges::all_of(m_bundles.GetAllDependencies(bundleName), isThere);
}
std::shared_ptr<AssetBundleLoadedData> AssetBundlesWorker::GetBundleLoadedData(const std::string& bundleName) const {
    auto* state = m_bundles.GetBundle(bundleName);
    // The pointer outlives the announced unload, so that the bundle can come back without a load;
    // hence the state is checked as well.
    return state && state->loadingState == LoadingState::InRam ? state->loadedData : nullptr;
}
bool AssetBundlesWorker::HasCompromisedDownloads() const {
    return std::ranges::any_of(m_bundles.GetAllBundles(), [](auto& state) {
        // A download that was given up doesn't matter while a copy is on the disk.
        return state->storingErrors.IsCompromised() && state->storingState != StoringState::InCache;
    });
}
bool AssetBundlesWorker::HasCompromisedLoads() const {
    return std::ranges::any_of(m_bundles.GetAllBundles(), [](auto& state) {
        return state->loadingErrors.IsCompromised() && state->loadingState != LoadingState::InRam &&
               state->loadingState != LoadingState::WaitForUnloading;
    });
}
float AssetBundlesWorker::GetOperationProgress(const std::vector<std::string>& bundleNames, Operation operation) const {
    auto progress = [&](const State& state) -> float {
        using enum LoadingState;
        switch (operation) {
        case Operation::Download:
            if (state.storingState == StoringState::Downloading)
                return m_executor.GetDownloadProgress(m_group.Name, state.DesiredVariantBundleName());
            return state.storingState == StoringState::InCache;
        case Operation::Load:
            if (state.loadingState == Loading) return m_executor.GetLoadProgress(m_group.Name, state.CurrentVariantBundleName());
            return state.loadingState == InRam;
        case Operation::Delete: return state.storingState == StoringState::Clearing ? 0.5f : state.storingState == StoringState::NotPresent;
        case Operation::Unload:
        // WaitForUnloading and Unloading give 0, since the memory isn't free yet.
        case Operation::ResolvePendingUnload: return state.loadingState == Undefined || state.loadingState == NotLoaded;
        }
        return 0;
    };
    float sum = 0;
    int count = 0;
    // Undeclared names fall out of the mean: one bundle done and one at 0.5 give 0.75, also with
    // an unknown third. If none is known the answer is 0.
    for (auto& name : bundleNames) if (auto* state = m_bundles.GetBundle(name)) sum += progress(*state), ++count;
    return count ? sum / float(count) : 0;
}

}  // namespace game
