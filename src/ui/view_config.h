#pragma once
#include "foundation/object_pooler_auto_resize.h"
#include "ui/scene_object_extension.h"

#include <deque>

namespace game {

// Authored looks for the values of an enumeration, with one for all that have none of their own. A class per use:
//     struct CargoLooks : ViewConfigBase<CargoLook, CargoType> { FIELDS(_default, _views) };   DATA_ASSET(CargoLooks)
template<class TData, class TEnum> struct ViewConfigElement {
    TEnum _type{};
    std::optional<TData> _data;
    FIELDS(_type, _data)
};
template<class TData, class TEnum> class ViewConfigBase : public DataAsset {
public:
    using Element = ViewConfigElement<TData, TEnum>;
    virtual const TData& GetViewData(TEnum type) const {
        for (auto& view : _views) if (view._type == type && view._data) return *view._data;
        return _default;
    }
    void OnLoaded() override {
        for (size_t i = 0; i < _views.size(); ++i) for (size_t k = 0; k < i; ++k) if (_views[i]._type == _views[k]._type)
            LogError(path + ": two views for " + Name(_views[i]._type));
    }
    TData _default{};
    std::vector<Element> _views;
};

// Authored objects by id, with a default. The first of an id that stands there twice wins.
template<class T> struct BaseObjectData {
    std::string _id;
    T _object{};
    FIELDS(_id, _object)
};
template<class T> class BaseObjectContainer : public DataAsset {
public:
    bool Contains(std::string_view id) const { return Find(id) != nullptr; }
    const T& Get(std::string_view id) const { auto* found = Find(id); return found ? found->_object : _default; }
    T _default{};
    std::vector<BaseObjectData<T>> _container;
private:
    const BaseObjectData<T>* Find(std::string_view id) const {
        for (auto& item : _container) if (item._id == id) return &item;
        return nullptr;
    }
};

// Rows of one template from a pool, all released at once. Derive to name the row's class.
template<class T> class ViewPoolContainer : public Component {
public:
    ObjectPoolerAutoResize<T>& Pool() {
        if (!_pool) _pool = std::make_unique<ObjectPoolerAutoResize<T>>(_viewTemplate, _viewContainer);
        return *_pool;
    }
    T& TakeFromPool() {
        auto view = Pool().TakeFromPool();
        Activate(view);
        view->node->SetLast();
        _cachedViews.push_back(view);
        return *view;
    }
    void ReleaseToPool(T& view) {
        Deactivate(Ref<T>(&view));
        Pool().ReleaseToPool(view);
        std::erase(_cachedViews, &view);
    }
    void ReleaseAll() { while (!_cachedViews.empty()) if (auto view = _cachedViews.front()) ReleaseToPool(*view); else _cachedViews.erase(_cachedViews.begin()); }

protected:
    Ref<T> _viewTemplate;
    Ref<Node> _viewContainer;
    std::unique_ptr<ObjectPoolerAutoResize<T>> _pool;
    std::vector<Ref<T>> _cachedViews;                                    // in use, oldest first
};

// A list that reuses its rows: take one for each item, ReleaseAll before the next fill. Derive to name the row's class.
template<class T> class ViewSpawnerBase : public Component {
public:
    T& GetInstance(bool activateImmediately = true) {
        Ref<T> item;
        while (!instances.empty() && !item) { item = instances.front(); instances.pop_front(); }
        if (!item) item = &Instantiate(*itemTemplate, container.Get());
        if (activateImmediately) Activate(item);
        SpawnedObjects.push_back(item);
        return *item;
    }
    void ReleaseInstance(T& instance) {
        ReturnToPool(instance);
        std::erase(SpawnedObjects, &instance);
    }
    void Clear() {
        for (auto& item : SpawnedObjects) if (item) ReturnToPool(*item);
        SpawnedObjects.clear();
    }
    std::vector<Ref<T>> SpawnedObjects;                                  // in use, oldest first

protected:
    void OnCreate() override {
        std::vector<Ref<T>> made;
        for (int i = 0; i < prewarmCount; ++i) made.push_back(&GetInstance());
        for (auto& item : made) ReleaseInstance(*item);
    }
    void ReturnToPool(T& instance) {
        Deactivate(Ref<T>(&instance));
        if (instance.node->Parent() != container.Get()) instance.node->SetParent(container.Get(), Node::KeepWorld);
        instances.push_back(&instance);
    }
    Ref<T> itemTemplate;
    Ref<Node> container;
    int prewarmCount = 0;
    std::deque<Ref<T>> instances;
};

}  // namespace game
