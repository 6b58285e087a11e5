#pragma once
#include "foundation/collections/object_pooler_auto_resize.h"
#include "ui/scene_object_extension.h"

// Lists that use their rows again. A class for each use only names the row:
//     class SkillTreeCostContainer : public ViewPoolContainer<MissionReward> {};    COMPONENT(SkillTreeCostContainer)
namespace game {

// For lists that are filled anew as a whole.
template<class T> class ViewPoolContainer : public Component {
public:
    ObjectPoolerAutoResize<T>& Pool() {
        if (!m_pool) m_pool = std::make_unique<ObjectPoolerAutoResize<T>>(m_viewTemplate, m_viewContainer);
        return *m_pool;
    }
    T& TakeFromPool() {                                                  // as the last of them
        Ref<T> view = Pool().TakeFromPool();
        Activate(view);
        view->node->SetLast();
        return *m_cachedViews.emplace_back(view);
    }
    void ReleaseToPool(T& view) {
        if (!std::erase(m_cachedViews, &view)) return;
        view.node->SetActive(false);
        Pool().ReleaseToPool(view);
    }
    void ReleaseAll() { for (auto& view : std::vector(m_cachedViews)) if (view) ReleaseToPool(*view); }

private:
    Ref<T> m_viewTemplate;
    Ref<Node> m_viewContainer;
    std::unique_ptr<ObjectPoolerAutoResize<T>> m_pool;
    std::vector<Ref<T>> m_cachedViews;                                    // in use, the one that was taken first in front
    FIELDS(m_viewTemplate, m_viewContainer)
};

// For lists whose rows come and go, with some made beforehand.
template<class T> class ViewSpawnerBase : public Component {
public:
    std::vector<Ref<T>> SpawnedObjects;                                  // in use

    T& GetInstance(bool activateImmediately = true) {
        Ref<T> instance;
        while (!instance && !instances.empty()) instance = Dequeue(instances);
        if (!instance) instance = &CreateInstance();
        if (activateImmediately) Activate(instance);
        return *SpawnedObjects.emplace_back(instance);
    }
    void ReleaseInstance(T& instance) { if (std::erase(SpawnedObjects, &instance)) ReturnToPool(instance); }
    void Clear() { for (auto& instance : std::exchange(SpawnedObjects, {})) if (instance) ReturnToPool(*instance); }

protected:
    void OnCreate() override { PrewarmPool(); }
    void PrewarmPool() {
        for (int i = 0; i < prewarmCount; ++i) {
            T& instance = CreateInstance();
            instance.node->SetActive(true);                              // so that it is created, too
            ReturnToPool(instance);
        }
    }
    T& CreateInstance() { return Instantiate(*itemTemplate, container.Get()); }
    void ReturnToPool(T& instance) {
        instance.node->SetActive(false);
        instance.node->SetParent(container.Get(), Node::KeepWorld);
        instances.push_back(&instance);
    }
    Ref<T> itemTemplate;
    Ref<Node> container;
    int prewarmCount = 0;
    std::vector<Ref<T>> instances;                                       // back and waiting, the oldest in front
    FIELDS(itemTemplate, container, prewarmCount)
};

}  // namespace game
