/*
 * Lets a generator decide where the children of a layout group go. Generate settles the children,
 * shows them to the generator through an InnerCache and leaves the answer in m_data; Sizes and
 * Place each run it before they read their axis from there. TightGridLayoutGroup adds the settings
 * of its generator, which CopyParameters passes on before each run.
 */
#pragma once
#include "layouts/layout_generators.h"
#include "layouts/groups/layout_modifiers.h"

namespace game {

// A layout group whose children go where a generator says, each in its own size.
template<class T> class EngineLayoutWithGenerator : public PlacingLayoutGroup {
public:
    T& Generator() const { return node->GetOrAdd<T>(); }
    LayoutSizes Sizes(int axis) const override {
        Generate(axis);
        // The generator may leave a dimension unset; the group then asks for 0.
        const float size = (axis ? m_data.height : m_data.width).value_or(0);
        return {size, size, size};
    }
    void Place(int axis) override {
        const auto children = Generate(axis);
        // Elements and children match by index. Children for which the generator gave no element
        // are left where they are.
        for (size_t i = 0; i < std::min(children.size(), m_data.elements.size()); ++i)
            SetChild(*children[i], axis, axis ? m_data.elements[i].y : m_data.elements[i].x);
    }
protected:
    void OnCreate() override { Generator(); }          // nothing may join the node while it is laid out
    virtual void CopyParameters() const {}
private:
    // The children as they are.
    struct InnerCache : DynamicLayoutItemsSource, IDynamicLayoutElementValueReceiver {
        explicit InnerCache(std::vector<RectTransform*> c) : children(std::move(c)) {
            // Modifiers write their values before the generator asks for the first one. Those that
            // are switched off write none, so to the generator they don't exist.
            for (int i = 0; i < Count(); ++i)
                for (auto& modifier : children[size_t(i)]->node->template GetAll<LayoutModifier>())
                    if (modifier->IsEnabled()) modifier->CreateElementValues(*this, i);
        }
        int Count() const override { return int(children.size()); }
        Vec2 GetElementSize(int position) override { return children[size_t(position)]->Size(); }
        bool HasElementValue(int position, const std::string& key) const override { return values.contains({position, key}); }
        std::any GetElementValue(int position, const std::string& key) const override {
            // A missing value is an empty any; looking it up adds nothing to the map.
            const auto found = values.find({position, key});
            return found == values.end() ? std::any() : found->second;
        }
        // A later value for the same position and key replaces the earlier one.
        void SetItemValue(int position, const std::string& key, std::any value) override { values[{position, key}] = std::move(value); }
        std::vector<RectTransform*> children;
        std::map<std::pair<int, std::string>, std::any> values;
    };
    std::vector<RectTransform*> Generate(int axis) const {
        // Must come before the generator runs, as GetElementSize reads the sizes straight from the
        // children.
        const auto children = Settled(axis);
        CopyParameters();
        // The same m_data serves each run, so the elements of the last one have to go first.
        m_data.Clear();
        // The source takes a copy of the list, so Place can still walk the same children in the
        // same order.
        InnerCache source(children);
        Generator().Generate(RectTransform::Of(*node).Size(), source, m_data);
        return children;
    }
    // Mutable because Sizes is const and fills it too. It holds the last run only.
    mutable LayoutData m_data;
};

class TightGridLayoutGroup : public EngineLayoutWithGenerator<TightGridLayoutGenerator> {
public:
    using Direction = TightGridLayoutGenerator::Direction;
    void SetFillDirection(Direction value) { if (std::exchange(m_fillDirection, value) != value) Changed(); }
    void SetCellSize(Vec2 value) { if (std::exchange(m_cellSize, value) != value) Changed(); }
    Direction FillDirection() const { return m_fillDirection; }
    float CellWidth() const { return m_cellSize.x; }
    float CellHeight() const { return m_cellSize.y; }
protected:
    void CopyParameters() const override;
private:
    Direction m_fillDirection = Direction::Horizontal;
    Vec2 m_cellSize{0};                                                  // 0: its children stay where they are
    FIELDS(m_fillDirection, m_cellSize)
};

}  // namespace game
