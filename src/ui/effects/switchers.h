#pragma once
#include "engine/engine.h"

namespace game {

// Children with one of these, and all below them, keep their own look.
class ColorSwitcherBlocker : public Component {};
class MaterialSwitcherBlocker : public Component {};

// Gives a whole tree of graphics another colour, and back: a list row that is not available.
class ColorSwitcher : public Component {
public:
    bool IsSwitched() const { return m_current == m_switched; }
    void SetSwitched(bool value) { if (value != IsSwitched()) value ? Switch() : Clear(); }
    void Switch() { Apply(*m_switched); }
    void Clear() { Apply(*m_original); }
protected:
    void OnCreate() override;
private:
    void Apply(Color color);
    std::optional<Color> m_original, m_switched;                           // when one is not given: what the tree has
    Color m_current;
    int m_depth = 0;                                                      // levels of children; below 0: all
    FIELDS(m_original, m_switched, m_depth)
};

// The same with a material, on graphics and 3D renderers: the grey look of what is locked.
class MaterialSwitcher : public Component {
public:
    bool IsSwitched() const { return m_current == m_switched; }
    void SetSwitched(bool value) { if (value != IsSwitched()) value ? Switch() : Clear(); }
    void Switch() { Apply(m_switched); }
    void Clear() { Apply(m_original); }
    void Reapply(Node* target = nullptr);                                // after children were added
protected:
    void OnCreate() override { Clear(); }
private:
    void Apply(const std::shared_ptr<Material>& material);
    std::shared_ptr<Material> m_original, m_switched, m_current;            // null: the plain look
    int m_depth = 0;
    FIELDS(m_original, m_switched, m_depth)
};

}  // namespace game
