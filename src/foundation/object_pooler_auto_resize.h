#pragma once
#include "foundation/list_extensions.h"

namespace game {

// Copies of one component's object, made whenever none has come back. Its owner shows and hides them, on the events.
template<class T> class ObjectPoolerAutoResize {
public:
    ObjectPoolerAutoResize(Ref<T> sceneObject, Ref<Node> parent) : _template(std::move(sceneObject)), _parent(std::move(parent)) {}
    Event<T&> OnCreate, OnTake, OnRelease;

    Ref<T> TakeFromPool() {                           // the one that is back the longest; none without a template
        Ref<T> instance;
        while (!instance && !_available.empty()) instance = Dequeue(_available);
        if (!instance) {
            if (!_template) return {};
            instance = &Instantiate(*_template, _parent.Get());
            OnCreate(*instance);
        }
        OnTake(*instance);
        return instance;
    }
    void ReleaseToPool(T& instance) {
        _available.push_back(&instance);
        OnRelease(instance);
    }

private:
    Ref<T> _template;
    Ref<Node> _parent;
    std::vector<Ref<T>> _available;
};

}  // namespace game
