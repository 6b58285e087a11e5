#pragma once
#include "foundation/collections/list_extensions.h"

namespace game {

// Copies of one component's object, made whenever none has come back. Its owner shows and hides them, on the events.
template<class T> class ObjectPoolerAutoResize {
public:
    ObjectPoolerAutoResize(Ref<T> sceneObject, Ref<Node> parent) : m_template(std::move(sceneObject)), m_parent(std::move(parent)) {}
    Event<T&> OnCreate, OnTake, OnRelease;

    Ref<T> TakeFromPool() {                           // the one that is back the longest; none without a template
        Ref<T> instance;
        while (!instance && !m_available.empty()) instance = Dequeue(m_available);
        if (!instance) {
            if (!m_template) return {};
            instance = &Instantiate(*m_template, m_parent.Get());
            OnCreate(*instance);
        }
        OnTake(*instance);
        return instance;
    }
    void ReleaseToPool(T& instance) {
        m_available.push_back(&instance);
        OnRelease(instance);
    }

private:
    Ref<T> m_template;
    Ref<Node> m_parent;
    std::vector<Ref<T>> m_available;
};

}  // namespace game
