#include "assets/bundles/package_usage.h"

namespace game {

void PackageUsage::ReSetup(bool shouldDownload, bool inRamByDefault) {
    if (shouldDownload && m_cacheCriteria == CacheCriteria::Keep) m_cacheCriteria = CacheCriteria::Add;
    shouldBeInRamByDefault = inRamByDefault;
}

// ---- On the disk ------------------------------------------------------------------------------------------------------------------------
bool PackageUsage::ShouldBeDownloaded() const {
    const bool isAbsent = m_state->storingState == StoringState::NotPresent;
    return m_cacheCriteria == CacheCriteria::Add || (isAbsent && (reDownloadRequired || !cacheDependentBundles.empty()));
}
bool PackageUsage::ShouldBeDeleted() const {
    const bool isThere = m_state->storingState == StoringState::InCache;
    if (reDownloadRequired && isThere) return true;
    return m_cacheCriteria == CacheCriteria::Remove && (cacheDependentBundles.empty() || !isThere);
}
bool PackageUsage::Wish(CacheCriteria criteria, bool value) {
    if (value == (m_cacheCriteria == criteria)) return false;
    m_cacheCriteria = value ? criteria : CacheCriteria::Keep;
    Note(m_firstCacheChangeRequestTime);
    return true;
}

// ---- In memory --------------------------------------------------------------------------------------------------------------------------
// Compared by who they are, not by whether they live: one that is gone can still be taken out.
bool PackageUsage::AddRequestor(const Ref<IBundleRequestor>& requestor) {
    if (HasRequestor(requestor)) return false;
    m_requestors.push_back(requestor);
    Note(m_firstRequestorChangeTime);
    return true;
}
bool PackageUsage::RemoveRequestor(const Ref<IBundleRequestor>& requestor) {
    if (!std::erase_if(m_requestors, [&](auto& known) { return known.Key() == requestor.Key(); })) return false;
    if (m_requestors.empty()) Note(m_firstRequestorChangeTime);
    return true;
}

void PackageUsage::AddPriorityModifier(const BundlePriority& priority) {
    if (m_state->priority >= priority) return;
    if (priorityModifier) priorityModifier->Set(priority.layer, priority.grade, true);
    else priorityModifier = priority;
}

}  // namespace game
