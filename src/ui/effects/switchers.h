#pragma once
#include "engine/engine.h"

namespace game {

// Children with one of these, and all below them, keep their own look.
class ColorSwitcherBlocker : public Component {};
class MaterialSwitcherBlocker : public Component {};

// Gives a whole tree of graphics another colour, and back: a list row that is not available.
class ColorSwitcher : public Component {
public:
    bool IsSwitched() const { return _current == _switched; }
    void SetSwitched(bool value) { if (value != IsSwitched()) value ? Switch() : Clear(); }
    void Switch() { Apply(*_switched); }
    void Clear() { Apply(*_original); }
protected:
    void OnCreate() override;
private:
    void Apply(Color color);
    std::optional<Color> _original, _switched;                           // when one is not given: what the tree has
    Color _current;
    int _depth = 0;                                                      // levels of children; below 0: all
    FIELDS(_original, _switched, _depth)
};

// The same with a material, on graphics and 3D renderers: the grey look of what is locked.
class MaterialSwitcher : public Component {
public:
    bool IsSwitched() const { return _current == _switched; }
    void SetSwitched(bool value) { if (value != IsSwitched()) value ? Switch() : Clear(); }
    void Switch() { Apply(_switched); }
    void Clear() { Apply(_original); }
    void Reapply(Node* target = nullptr);                                // after children were added
protected:
    void OnCreate() override { Clear(); }
private:
    void Apply(const std::shared_ptr<Material>& material);
    std::shared_ptr<Material> _original, _switched, _current;            // null: the plain look
    int _depth = 0;
    FIELDS(_original, _switched, _depth)
};

}  // namespace game
