/*
 * Declares a layout element whose sizes are scales of another size, not fixed numbers. The setters
 * go through Set and end in Changed, which marks the rectangle for layout. Sizes holds no result
 * of its own and computes from the scales at each call.
 */
#pragma once
#include "engine/ui_kit.h"

namespace game {

// Asks for parts of its parent's size: 0.5 is half of it. Below 0: no say.
class ScaledLayoutElement : public LayoutElement {
public:
    float minWidthScale() const { return m_MinWidthScale; }
    float minHeightScale() const { return m_MinHeightScale; }
    float preferredWidthScale() const { return m_PreferredWidthScale; }
    float preferredHeightScale() const { return m_PreferredHeightScale; }
    void SetMinWidthScale(float scale) { Set(m_MinWidthScale, scale); }
    void SetMinHeightScale(float scale) { Set(m_MinHeightScale, scale); }
    void SetPreferredWidthScale(float scale) { Set(m_PreferredWidthScale, scale); }
    void SetPreferredHeightScale(float scale) { Set(m_PreferredHeightScale, scale); }

    LayoutSizes Sizes(int axis) const override;

protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    // Takes the field by reference so that the setters share one check; an equal value marks
    // nothing.
    void Set(float& field, float scale);
    void Changed() { Layout::Mark(*node->Rectangle()); }
    Vec2 ParentSize() const;
    // Starts below 0, so a new element has no say until a scale is set.
    float m_MinWidthScale = -1, m_MinHeightScale = -1, m_PreferredWidthScale = -1, m_PreferredHeightScale = -1;
    FIELDS(m_MinWidthScale, m_MinHeightScale, m_PreferredWidthScale, m_PreferredHeightScale)
};

}  // namespace game
