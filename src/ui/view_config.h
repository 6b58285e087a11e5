#pragma once
#include "engine/engine.h"

// Authored data by key, with one for whatever has none of its own: {"default": ..., "views": {"Mail": ..., "Food": ...}}
namespace game {

// By the value of an enumeration. A class for each use only names the types:
//     class CargoVisualConfig : public ViewConfigBase<CargoVisualData, CargoType> {};    DATA_ASSET(CargoVisualConfig)
template<class TData, class TEnum> class ViewConfigBase : public DataAsset {
public:
    virtual TData GetViewData(TEnum type) const {
        auto view = m_views.find(type);
        return view == m_views.end() || IsNull(view->second) ? m_default : view->second;
    }
protected:
    static bool IsNull(const TData& data) {
        if constexpr (requires { data == nullptr; }) return data == nullptr; else return false;
    }
    TData m_default{};
    std::map<TEnum, TData> m_views;
    FIELDS(m_default, m_views)
};

// By an id.
template<class T> class BaseObjectContainer : public DataAsset {
public:
    bool Contains(std::string_view id) const { return m_container.contains(id); }
    const T& Get(std::string_view id) const {
        auto found = m_container.find(id);
        return found == m_container.end() ? m_default : found->second;
    }
private:
    T m_default{};
    std::map<std::string, T, std::less<>> m_container;
    FIELDS(m_default, m_container)
};

}  // namespace game
