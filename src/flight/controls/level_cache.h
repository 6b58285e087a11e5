#pragma once
#include "engine/engine.h"

namespace game {

// Objects that stand ready in the flight scene, so that nothing has to be loaded in flight.
class LevelCache : public Component {
public:
    static inline Ref<LevelCache> instance;

    Ref<Node> GetPreInstalledControls(const std::string& shortName);     // the object itself, which is then taken; none: there is none
    // The same, or else a new copy of the template. None, where neither is there.
    Ref<Node> GetInstance(
        const std::string& shortName, const std::string& resourcePath, Vec3 position = Vec3(0), Quat rotation = {1, 0, 0, 0});
    // Always a copy, of the object or of the template.
    Ref<Node> GetCopy(const std::string& shortName, const std::string& resourcePath, Vec3 position = Vec3(0), Quat rotation = {1, 0, 0, 0});
    void FlushCache();                                                   // destroys what nobody has taken

protected:
    void OnCreate() override { instance = this; }

private:
    Ref<Node> Find(const std::string& shortName) const;
    std::vector<Ref<Node>> m_cachedObjects, m_usedObjects;
    FIELDS(m_cachedObjects)
};

}  // namespace game
