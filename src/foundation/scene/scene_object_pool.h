#pragma once
#include "engine/engine.h"

#include <unordered_set>

namespace game {

// Puts an object back in order when it returns to its pool.
struct ISceneObjectDisposer {
    virtual ~ISceneObjectDisposer() = default;
    virtual void Dispose(Node& object) = 0;
};

// Copies of one object, made ahead and hidden until somebody needs one. Grows when it runs out, never destroys any.
class SceneObjectPool {
public:
    INNER_ENUM(PoolResizePolicy, CONST, LINEAR, QUADRATIC)               // 32 more; twice as many; their square
    INNER_ENUM(PoolObjManipulationPolicy, ACTIVATION, SCALE, CGROUP_ALPHA)           // how the free ones are hidden

    static constexpr int kDefaultStartSize = 2;

    explicit SceneObjectPool(Ref<Node> sceneObject, Ref<Node> parent = {}, int size = kDefaultStartSize,
                             std::shared_ptr<ISceneObjectDisposer> disposer = {}, PoolResizePolicy resize = PoolResizePolicy::LINEAR,
                             PoolObjManipulationPolicy manipulation = PoolObjManipulationPolicy::ACTIVATION);

    Ref<Node> Get();                                  // the one that was freed last; none when there is none, and the pool does not grow
    void Free(Node& object);                          // once for each Get
    void Clear();                                     // all that are out come back, without the disposer
    bool IsSceneObjectBusy(const Node& object) const { return m_busy.contains(const_cast<Node*>(&object)); }

private:
    void Make(int count);
    int GrownSize() const;
    void Show(Node& object, bool show) const;

    Ref<Node> m_template, m_parent;
    std::shared_ptr<ISceneObjectDisposer> m_disposer;
    PoolResizePolicy m_resize;
    PoolObjManipulationPolicy m_manipulation;
    std::vector<Ref<Node>> m_free;
    std::unordered_set<Ref<Node>> m_busy;
    int m_total = 0;
};

}  // namespace game
