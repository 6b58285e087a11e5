#pragma once
#include "engine/ui_kit.h"
#include "foundation/i_setupable.h"
#include "layouts/adapters/reorder_list.h"

#include <any>

namespace game {

// How often elements are measured: each time, once for each position, once for each type; custom ones know their size.
ENUM(SizeCacheType, Never, PerItem, PerType, Custom)

// What a list shows: how many elements, what each looks like, and how a view is filled. The layout makes as many views as it needs.
//     m_list->Setup(std::make_shared<UniformListAdapter<Flight>>(*m_row, flights));
class Adapter : public Object {
public:
    Event<const ReorderList&> reordered;                                 // the elements have changed already

    virtual int Count() const = 0;
    virtual int GetType(int position) const { return 0; }                // views serve again within their type
    virtual Ref<RectTransform> GetTemplateForType(int type) const = 0;
    virtual void Setup(RectTransform& element, int position) {}
    virtual SizeCacheType GetSizeCache(int position) const { return SizeCacheType::PerType; }
    virtual Vec2 GetCustomElementSize(int position) const { return Vec2(0); }
    virtual float GetElementScale(int position) const { return 1; }
    virtual bool HasElementValue(int position, const std::string& key) const { return false; }   // for extensions
    virtual std::any GetElementValue(int position, const std::string& key) const { return {}; }
    virtual bool UseOriginalObject(int position) const { return false; }                                  // the template itself, not a copy

protected:
    void NotifyReordered(const ReorderList& order) { reordered(order); }
};
using AdapterRef = std::shared_ptr<Adapter>;

// What some adapters can do besides. The list moves its elements to their new places.
struct ReorderableAdapter {
    virtual ~ReorderableAdapter() = default;
    virtual void Reorder(const ReorderList& newOrder) = 0;
};
template<class T> struct ExpandableAdapter {
    virtual ~ExpandableAdapter() = default;
    virtual void AddElement(int index, T model) = 0;
    virtual void AddElement(T model) = 0;                                // at the end
};
struct ShrinkableAdapter {
    virtual ~ShrinkableAdapter() = default;
    virtual void RemoveElement(int index) = 0;
};

struct AdapterHelper {
    // Where the element stands that is the `number`th with such a value, from 0. -1: there are not that many.
    static int GetPositionWithItemValue(const Adapter& adapter, const std::string& key, int number);
};

}  // namespace game
