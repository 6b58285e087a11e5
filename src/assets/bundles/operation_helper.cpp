/*
 * Decides which bundle the next operation of a given kind works on, without carrying it out.
 * EvaluateNextOperation elects the best candidate among all bundles and, for downloads and loads,
 * walks down its dependencies to the one that must come first. On the way it enters each bundle as
 * a user of its dependencies, and takes that back when one of them can't be had. Bundles that
 * failed this way are excluded for the rest of the call. The choice ends up in the ongoing record,
 * which is held by reference and so shared with the owner.
 */
#include "assets/bundles/operation_helper.h"

#include <ranges>

namespace game {

using Operation = WorkerOngoingOperation::Operation;

std::string WorkerOngoingOperation::ToString() const {
    auto name = [](auto* state) { return state ? state->bundleName : std::string(); };
    return Format("Ongoing: {0}, Operation: {1}, ElectedCandidate: {2}, OperationalCandidate: {3}", ongoing, Name(operation),
                  name(electedCandidate), name(operationalCandidate));
}

// ---- Errors -----------------------------------------------------------------------------------------------------------------------------
const CumulativeErrors& AssetBundlesOperationHelper::ErrorsOf(const AssetBundleState& state, Operation operation) {
    // Static because a reference to it is returned. The operations that keep no errors of their
    // own, such as Unload, share this empty record.
    static const CumulativeErrors none;
    return operation == Operation::Download ? state.storingErrors : operation == Operation::Load ? state.loadingErrors : none;
}
void AssetBundlesOperationHelper::ClearErrors(AssetBundleState& state, Operation operation) {
    // The flag is used up here: if storing was what compromised loading, both groups are cleared,
    // whichever operation was named. Otherwise Load clears only the loading and refresh errors,
    // and any other operation only the storing errors.
    const bool both = std::exchange(state.loadingCompromizedBecauseOfStoring, false);
    if (both || operation == Operation::Load) state.loadingErrors.ClearErrorPoints(), state.cacheRefreshErrors.ClearErrorPoints();
    if (both || operation != Operation::Load) state.storingErrors.ClearErrorPoints();
}
void AssetBundlesOperationHelper::ClearErrorsForAllDependencies(AssetBundleState& state, Operation operation) const {
    ClearErrors(state, operation);
    for (auto* dependency : m_bundles.GetAllDependencies(state.bundleName)) ClearErrors(*dependency, operation);
}

// ---- Who needs whom ---------------------------------------------------------------------------------------------------------------------
void AssetBundlesOperationHelper::PropagateRamUsageToDependencies(AssetBundleState& state) {
    for (auto* dependency : m_bundles.GetDirectDependencies(state.bundleName)) AddIfNew(dependency->usage->ramDependentBundles, &state);
}
void AssetBundlesOperationHelper::RemoveRamUsageFromDependencies(AssetBundleState& state, bool propagateToNotLoadedDependencies) {
    for (auto* dependency : m_bundles.GetDirectDependencies(state.bundleName)) {
        auto& usage = *dependency->usage;
        // When nothing was erased, this bundle wasn't entered there and the walk stops. That also
        // ends it for bundles that need each other, since each entry can be removed only once.
        if (!std::erase(usage.ramDependentBundles, &state) || !propagateToNotLoadedDependencies) continue;
        // A dependency that isn't loaded and is no longer wanted may have entered itself with its
        // own dependencies while a load was planned. If A needs B and B needs C, dropping A from B
        // then drops B from C, too.
        if (dependency->loadingState == LoadingState::NotLoaded && !usage.ShouldBeInRam())
            RemoveRamUsageFromDependencies(*dependency, true);
    }
}
void AssetBundlesOperationHelper::PropagateCacheUsageToDependencies(AssetBundleState& state) {
    for (auto* dependency : m_bundles.GetDirectDependencies(state.bundleName)) AddIfNew(dependency->usage->cacheDependentBundles, &state);
}
void AssetBundlesOperationHelper::RemoveCacheUsageFromDependencies(AssetBundleState& state) {
    for (auto* dependency : m_bundles.GetDirectDependencies(state.bundleName)) {
        auto& usage = *dependency->usage;
        std::erase(usage.cacheDependentBundles, &state);
        // A bundle that is there only for others is marked for deletion as soon as the last bundle
        // that used it in the cache is gone.
        if (dependency->dependencyOnly && usage.cacheDependentBundles.empty()) usage.SetShouldBeDeleted(true);
    }
}
// Enters the bundle again according to where it is now. It only adds; stale entries have to be
// removed by the two Remove methods.
void AssetBundlesOperationHelper::RecomputePropagations(AssetBundleState& state) {
    if (state.storingState == StoringState::InCache) PropagateCacheUsageToDependencies(state);
    if (state.loadingState == LoadingState::InRam) PropagateRamUsageToDependencies(state);
}

// ---- What could be done -----------------------------------------------------------------------------------------------------------------
bool AssetBundlesOperationHelper::IsCandidate(const AssetBundleState& state, Operation operation, bool forceResolveUnloads) const {
    using enum LoadingState;
    const auto& usage = *state.usage;
    const bool isStored = state.storingState == StoringState::InCache;
    switch (operation) {
    case Operation::Download:
        return !state.storingErrors.IsCompromised() && state.storingState == StoringState::NotPresent && usage.ShouldBeDownloaded();
    case Operation::Load: {
        // One that waits for its unloading counts as absent, so a renewed wish can still turn it
        // back into a load.
        const bool isAbsent =
            state.loadingState == NotLoaded || state.loadingState == WaitForLoading || state.loadingState == WaitForUnloading;
        const bool isOnlyOpen = state.loadingState == InRam && state.managed && !state.loadedDataIsManaged; // all of it is wanted now
        // Loading needs the file in the cache. One that isn't stored has to pass through Download
        // first.
        return !state.loadingErrors.IsCompromised() && usage.ShouldBeInRam() && isStored && (isAbsent || isOnlyOpen);
    }
    case Operation::Unload: return state.loadingState == InRam && !usage.ShouldBeInRam();
    case Operation::Delete: return isStored && usage.ShouldBeDeleted();
    case Operation::ResolvePendingUnload:
        // Unless forced, the unload is put off as long as the current variant is loaded.
        return state.loadingState == WaitForUnloading && !usage.ShouldBeInRam() &&
               (forceResolveUnloads || !state.HasLoadedCurrentVariant());
    }
    return false;
}
// Is a dependency there, or can it be?
bool AssetBundlesOperationHelper::IsFeasible(const AssetBundleState& state, Operation operation) const {
    using enum LoadingState;
    // Being stored already is enough, even if storing errors were counted since.
    if (operation == Operation::Download) return state.storingState == StoringState::InCache || IsCandidate(state, operation, false);
    if (operation != Operation::Load || state.loadingState == InRam) return !IsCompromisedForOperation(state, operation);
    // A dependency that already waits for loading passes without being wanted; in the other two
    // states it must be wanted in memory. Descend has entered its dependent by the time it asks
    // here.
    const bool isWanted = state.usage->ShouldBeInRam() && (state.loadingState == NotLoaded || state.loadingState == WaitForUnloading);
    return !state.loadingErrors.IsCompromised() && state.storingState == StoringState::InCache &&
           (state.loadingState == WaitForLoading || isWanted);
}

// True only if `state` should replace `best`. The rules run from strongest to weakest, and the
// first that tells the two apart decides.
bool AssetBundlesOperationHelper::IsBetter(const AssetBundleState& state, const AssetBundleState& best, Operation operation) const {
    // False keeps the one that was found first.
    if (operation == Operation::ResolvePendingUnload) return false;      // in their order
    const auto &usage = *state.usage, &others = *best.usage;
    const auto &errors = ErrorsOf(state, operation), &bestErrors = ErrorsOf(best, operation);

    // What goes well comes before what goes wrong again and again.
    if (errors.HasConsecutiveErrors() != bestErrors.HasConsecutiveErrors()) return bestErrors.HasConsecutiveErrors();
    if (usage.VisiblePriority() != best.priority) return usage.VisiblePriority() > best.priority;
    if (!errors.HasErrors() && bestErrors.HasErrors()) return true;

    // A download that is also wanted in memory goes ahead of one that is only to be stored.
    if (operation == Operation::Download && usage.ShouldBeInRam() != others.ShouldBeInRam()) return usage.ShouldBeInRam();
    const bool isOnDisk = operation == Operation::Download || operation == Operation::Delete;
    // Last of all, the older request wins: by the cache change for downloads and deletions, by the
    // requestor change for the others.
    return isOnDisk ? usage.GetCacheChangeWasRequestedFirst(others) : usage.GetRequestorChangeHappenedFirst(others);
}
AssetBundleState* AssetBundlesOperationHelper::ElectCandidate(const States& excluded, Operation operation, bool forceResolveUnloads) const {
    AssetBundleState* best = nullptr;
    for (auto& state : m_bundles.GetAllBundles()) {
        const bool may = IsCandidate(*state, operation, forceResolveUnloads) && std::ranges::find(excluded, state.get()) == excluded.end();
        if (may && (!best || IsBetter(*state, *best, operation))) best = state.get();
    }
    return best;
}

// ---- The choice -------------------------------------------------------------------------------------------------------------------------
CandidateEvaluationResult AssetBundlesOperationHelper::EvaluateNextOperation(Operation operation, bool forceResolveUnloads,
                                                                             AssetBundleState* desired) {
    States excluded;
    while (auto* elected = desired ? desired : ElectCandidate(excluded, operation, forceResolveUnloads)) {
        const bool hasDependencies = operation == Operation::Download || operation == Operation::Load;
        auto* operational = hasDependencies ? Descend(*elected, operation, excluded) : elected;
        // Descend has excluded the elected bundle along with its chain, so the next ElectCandidate
        // passes over it.
        if (!operational) continue;

        // IsBetter puts bundles without consecutive errors first, so when one with them is
        // elected, no untroubled candidate was left to take instead.
        if (ErrorsOf(*elected, operation).HasConsecutiveErrors()) {
            constexpr double rest = 2;                // seconds
            // One clock for all bundles and operations: after such a try at 10.0, one at 11.5 is
            // refused and one at 12.0 goes ahead. The record stays untouched on a refusal.
            if (Time::real - m_lastOperationWithErrorsDoneAt < rest) return CandidateEvaluationResult::FoundWithErrors;
            m_lastOperationWithErrorsDoneAt = Time::real;
        }
        Record(operation, *elected, *operational);
        return CandidateEvaluationResult::Found;
    }
    // Excluded means that there were wishes, but each of them failed on a dependency.
    return excluded.empty() ? CandidateEvaluationResult::NotFound : CandidateEvaluationResult::Excluded;
}

// Down to the one that has to be there first. Null when one of them can't be had: then all that lead to it are excluded.
AssetBundleState* AssetBundlesOperationHelper::Descend(AssetBundleState& from, Operation operation, States& excluded) {
    States chain;
    for (AssetBundleState* at = &from; at;) {
        // Entered before the dependencies are looked at, so that IsFeasible and IsCandidate
        // already judge them with this usage in place.
        if (operation == Operation::Download) PropagateCacheUsageToDependencies(*at);
        else if (!at->loadedData) PropagateRamUsageToDependencies(*at);
        // The chain serves twice: it keeps a bundle from being visited again, which bounds the
        // walk, and it tells Withdraw what to undo.
        chain.push_back(at);

        AssetBundleState* next = nullptr;
        for (auto* dependency : m_bundles.GetDirectDependencies(at->bundleName)) {
            // Two that need each other: the one that was met first counts as ready.
            if (std::ranges::find(chain, dependency) != chain.end()) continue;
            if (std::ranges::find(excluded, dependency) != excluded.end() || !IsFeasible(*dependency, operation)) {
                Withdraw(chain, from, *dependency, operation, excluded);
                return nullptr;
            }
            // The first dependency that has work to do is followed at once; its siblings get their
            // turn in later evaluations. If A needs B, which is stored, and C, which is still to
            // be downloaded, then C is returned, and A only once C is there.
            if (IsCandidate(*dependency, operation, false)) { next = dependency; break; }
        }
        if (!next) return at;
        at = next;
    }
    return nullptr;
}
void AssetBundlesOperationHelper::Withdraw(const States& chain, AssetBundleState& elected, AssetBundleState& missing, Operation operation,
                                           States& excluded) {
    // Two cases: a compromised dependency spoils everything that leads to it, while one that is
    // merely not ready yet is given the priority of the elected bundle, to get it ready sooner.
    const bool isCompromised = IsCompromisedForOperation(missing, operation);
    if (!isCompromised) missing.usage->AddPriorityModifier(elected.priority);
    // From the deepest bundle back to the elected one. The conditions mirror those in Descend, so
    // a bundle whose data is loaded keeps its entries.
    for (auto* state : chain | std::views::reverse) {
        if (operation == Operation::Download) RemoveCacheUsageFromDependencies(*state);
        else if (!state->loadedData) RemoveRamUsageFromDependencies(*state, false);
        // IsCandidate then refuses these bundles in later calls as well, until their errors are
        // cleared.
        if (isCompromised) (operation == Operation::Download ? state->storingErrors : state->loadingErrors).Compromise();
        AddIfNew(excluded, state);
    }
}

void AssetBundlesOperationHelper::Record(Operation operation, AssetBundleState& elected, AssetBundleState& operational) {
    auto& usage = *operational.usage;
    // The higher priority of the two counts, so a dependency that matters little by itself is
    // handled as urgently as the bundle that needs it. It is read before the modifier is reset
    // below.
    m_ongoing = {.ongoing = true, .operation = operation, .electedCandidate = &elected, .operationalCandidate = &operational,
                 .priority = std::max(elected.usage->VisiblePriority(), usage.VisiblePriority())};
    if (operation == Operation::Download || operation == Operation::Delete) {
        usage.NotifyCacheOperationStarted();
        // The boost from Withdraw has served its purpose once the cache operation starts.
        usage.priorityModifier.reset();
    } else {
        usage.NotifyRamOperationStarted();
    }
}

}  // namespace game
