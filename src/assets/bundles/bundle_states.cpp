/*
 * Keeps a group's bundles by name together with the links between them, and writes a bundle's
 * state as text. AddBundle must come first for both ends of a link, as AddDependency refuses names
 * it doesn't know. m_all owns the states, while the name map and the dependency lists hold plain
 * pointers to them.
 */
#include "assets/bundles/bundle_states.h"

namespace game {

std::string AssetBundleState::ToString() const {
    // typeid on a null pointer's target would throw, hence the check below. With data it names the
    // derived class.
    const auto* data = loadedData.get();
    return Format(
        "BundleName: {0}, StateComputed: {1}, StoringState: {2}, StoringErrors: {3}, LoadingState:{4}, LoadingErrors: {5}, Priority: {6}, "
        "Managed: {7}, LoadedData: {8}",
        bundleName, stateComputed, Name(storingState), storingErrors.ToString(), Name(loadingState), loadingErrors.ToString(),
        priority.ToString(), managed, data ? NameOf(typeid(*data)) : "");
}

bool BundleDataHolder::AddBundle(std::unique_ptr<AssetBundleState> state) {
    // When the name is taken, the first state stays and the new one is destroyed with the
    // parameter.
    if (!m_byName.emplace(state->bundleName, state.get()).second) return false;
    m_all.push_back(std::move(state));
    return true;
}
bool BundleDataHolder::AddDependency(std::string_view bundleName, std::string_view dependencyName) {
    auto* dependency = GetBundle(dependencyName);
    if (!BundleExists(bundleName) || !dependency) return false;
    auto& known = m_dependencies[std::string(bundleName)];
    if (std::ranges::find(known, dependency) != known.end()) return false;
    known.push_back(dependency);
    return true;
}
int BundleDataHolder::AddDependencies(std::string_view bundleName, const std::vector<std::string>& names) {
    if (!BundleExists(bundleName)) return -1;
    for (auto& name : names) AddDependency(bundleName, name);
    // Counts known names, not new links: "a" and "b" known and "x" unknown give 2, on a second
    // call as well.
    return int(std::ranges::count_if(names, [this](auto& name) { return BundleExists(name); }));
}

AssetBundleState* BundleDataHolder::GetBundle(std::string_view name) const {
    auto found = m_byName.find(name);
    return found == m_byName.end() ? nullptr : found->second;
}
const BundleDataHolder::States& BundleDataHolder::GetDirectDependencies(std::string_view name) const {
    static const States none;
    auto found = m_dependencies.find(name);
    return found == m_dependencies.end() ? none : found->second;
}
BundleDataHolder::States BundleDataHolder::GetAllDependencies(std::string_view name) const {
    States all;
    auto walk = [&](auto& self, std::string_view of) -> void {
        for (auto* dependency : GetDirectDependencies(of)) {
            // Looking before going deeper ends rings: if a needs b and b needs a, the walk from a
            // gives b, a and stops.
            if (std::ranges::find(all, dependency) != all.end()) continue;
            all.push_back(dependency);
            self(self, dependency->bundleName);
        }
    };
    walk(walk, name);
    return all;
}

}  // namespace game
