#include "flight/controls/level_cache.h"

#include "foundation/collections/list_extensions.h"

namespace game {

COMPONENT(LevelCache)

Ref<Node> LevelCache::Find(const std::string& shortName) const {
    for (auto& object : m_cachedObjects) if (object && object->name == shortName && !Contains(m_usedObjects, object)) return object;
    return {};
}
static void Place(const Ref<Node>& object, Vec3 position, Quat rotation) { object->SetPosition(position), object->SetRotation(rotation); }

Ref<Node> LevelCache::GetPreInstalledControls(const std::string& shortName) {
    auto object = Find(shortName);
    if (object) m_usedObjects.push_back(object);
    return object;
}
Ref<Node> LevelCache::GetInstance(const std::string& shortName, const std::string& resourcePath, Vec3 position, Quat rotation) {
    auto object = GetPreInstalledControls(shortName);
    if (!object && FindTemplate(resourcePath)) object = &Instantiate(resourcePath);
    if (object) Place(object, position, rotation);
    return object;
}
Ref<Node> LevelCache::GetCopy(const std::string& shortName, const std::string& resourcePath, Vec3 position, Quat rotation) {
    auto original = Find(shortName);
    if (!original) original = FindTemplate(resourcePath);
    if (!original) {
        LogError("resourcePath:" + resourcePath + " Non trovato!");
        return {};
    }
    Ref<Node> copy = &Instantiate(*original);
    Place(copy, position, rotation);
    return copy;
}
void LevelCache::FlushCache() { for (auto& object : m_cachedObjects) if (object && !Contains(m_usedObjects, object)) object->Destroy(); }

}  // namespace game
