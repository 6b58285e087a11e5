/*
 * Hands out copies of a template from a stack of free ones and books them as busy until they
 * return. Get and Free move objects between the two; Make adds copies and counts them in m_total,
 * which never falls.
 */
#include "foundation/scene/scene_object_pool.h"
#include "engine/ui_kit.h"

#include "foundation/logger.h"

namespace game {

SceneObjectPool::SceneObjectPool(Ref<Node> sceneObject, Ref<Node> parent, int size, std::shared_ptr<ISceneObjectDisposer> disposer,
                                 PoolResizePolicy resize, PoolObjManipulationPolicy manipulation)
    : m_template(std::move(sceneObject)), m_parent(std::move(parent)), m_disposer(std::move(disposer)), m_resize(resize),
      m_manipulation(manipulation) {
    Make(size);
}

Ref<Node> SceneObjectPool::Get() {
    if (m_free.empty()) Make(GrownSize() - m_total);
    while (!m_free.empty()) {
        Ref<Node> object = m_free.back();
        m_free.pop_back();
        // A destroyed object is dropped here and the next free one is tried.
        if (!object) { LogError(typeid(SceneObjectPool), "SceneObjectPool: somebody destroyed an object of the pool"); continue; }
        Show(*object, true);
        m_busy.insert(object);
        return object;
    }
    LogError(typeid(SceneObjectPool), "No Free SceneObject in pool");
    return {};
}
void SceneObjectPool::Free(Node& object) {
    // The disposer runs while the object is still shown and booked as busy.
    if (m_disposer) m_disposer->Dispose(object);
    Show(object, false);
    m_busy.erase(&object);
    m_free.push_back(&object);
}
void SceneObjectPool::Clear() {
    // Destroyed objects are skipped and do not come back.
    for (auto& object : m_busy) if (object) Show(*object, false), m_free.push_back(object);
    m_busy.clear();
}

void SceneObjectPool::Make(int count) {
    for (; count > 0; --count, ++m_total) {
        Node& object = Instantiate(*m_template, m_parent.Get());
        Show(object, false);
        m_free.push_back(&object);
    }
}
// Gives the new total, not the number to add: from 4 it is 36, 16 or 8. Squaring a total of 1 adds
// nothing, and Get then returns none.
int SceneObjectPool::GrownSize() const {
    switch (m_resize) {
    case PoolResizePolicy::CONST: return m_total + 32;
    case PoolResizePolicy::QUADRATIC: return m_total * m_total;
    default: return m_total * 2;
    }
}
void SceneObjectPool::Show(Node& object, bool show) const {
    switch (m_manipulation) {
    // True becomes a scale of 1 and false 0, so a scale of the template's own is not kept.
    case PoolObjManipulationPolicy::SCALE: return object.SetLocalScale(Vec3(show));
    case PoolObjManipulationPolicy::CGROUP_ALPHA: return object.Get<CanvasGroup>()->SetAlpha(show);
    default: object.SetActive(show);
    }
}

}  // namespace game
