#pragma once
#include "engine/engine.h"

// Authored data by key, with one for whatever has none of its own: {"_default": ..., "_views": {"Mail": ..., "Food": ...}}
namespace game {

// By the value of an enumeration. A class for each use only names the types:
//     class CargoVisualConfig : public ViewConfigBase<CargoVisualData, CargoType> {};    DATA_ASSET(CargoVisualConfig)
template<class TData, class TEnum> class ViewConfigBase : public DataAsset {
public:
    virtual TData GetViewData(TEnum type) const {
        auto view = _views.find(type);
        return view == _views.end() || IsNull(view->second) ? _default : view->second;
    }
protected:
    static bool IsNull(const TData& data) {
        if constexpr (requires { data == nullptr; }) return data == nullptr; else return false;
    }
    TData _default{};
    std::map<TEnum, TData> _views;
    FIELDS(_default, _views)
};

// By an id.
template<class T> class BaseObjectContainer : public DataAsset {
public:
    bool Contains(std::string_view id) const { return _container.contains(id); }
    const T& Get(std::string_view id) const {
        auto found = _container.find(id);
        return found == _container.end() ? _default : found->second;
    }
private:
    T _default{};
    std::map<std::string, T, std::less<>> _container;
    FIELDS(_default, _container)
};

}  // namespace game
