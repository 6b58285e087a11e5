#pragma once
#include "assets/bundles/package_usage.h"

namespace game {

// What the worker does now, or did last.
struct WorkerOngoingOperation {
    // Unload: nobody wants it in memory any more. ResolvePendingUnload: it really goes.
    INNER_ENUM(Operation, Download, Load, Unload, Delete, ResolvePendingUnload)
    bool ongoing = false;
    Operation operation = Operation::Download;
    AssetBundleState* electedCandidate = nullptr;     // for whose sake it is done
    AssetBundleState* operationalCandidate = nullptr; // on which: the same, or one that it needs
    std::optional<BundlePriority> priority;
    std::string ToString() const;
};

// With errors: not yet again. Excluded: what they need isn't to be had.
ENUM(CandidateEvaluationResult, Found, FoundWithErrors, NotFound, Excluded)

// Chooses what is done next: the wish of the highest priority, and for its sake first what that bundle needs.
class AssetBundlesOperationHelper {
public:
    using Operation = WorkerOngoingOperation::Operation;
    AssetBundlesOperationHelper(BundleDataHolder& bundles, WorkerOngoingOperation& ongoing) : m_bundles(bundles), m_ongoing(ongoing) {}

    // On Found the ongoing record tells what is to be done.
    CandidateEvaluationResult EvaluateNextOperation(Operation operation, bool forceResolveUnloads, AssetBundleState* desired = nullptr);

    static bool IsCompromisedForOperation(const AssetBundleState& state, Operation operation) {
        return ErrorsOf(state, operation).IsCompromised();
    }
    static void ClearErrors(AssetBundleState& state, Operation operation);
    void ClearErrorsForAllDependencies(AssetBundleState& state, Operation operation) const;      // and its own

    // A bundle that is there needs its dependencies there, too.
    void PropagateRamUsageToDependencies(AssetBundleState& state);
    void RemoveRamUsageFromDependencies(AssetBundleState& state, bool propagateToNotLoadedDependencies);
    void PropagateCacheUsageToDependencies(AssetBundleState& state);
    void RemoveCacheUsageFromDependencies(AssetBundleState& state);
    void RecomputePropagations(AssetBundleState& state);

private:
    using States = BundleDataHolder::States;
    static const CumulativeErrors& ErrorsOf(const AssetBundleState& state, Operation operation);
    bool IsCandidate(const AssetBundleState& state, Operation operation, bool forceResolveUnloads) const;
    bool IsFeasible(const AssetBundleState& state, Operation operation) const;
    bool IsBetter(const AssetBundleState& state, const AssetBundleState& best, Operation operation) const;
    AssetBundleState* ElectCandidate(const States& excluded, Operation operation, bool forceResolveUnloads) const;
    AssetBundleState* Descend(AssetBundleState& from, Operation operation, States& excluded);
    void Withdraw(const States& chain, AssetBundleState& elected, AssetBundleState& missing, Operation operation, States& excluded);
    void Record(Operation operation, AssetBundleState& elected, AssetBundleState& operational);

    BundleDataHolder& m_bundles;
    WorkerOngoingOperation& m_ongoing;
    double m_lastOperationWithErrorsDoneAt = -1e9;    // seconds since the start
};

}  // namespace game
