#pragma once
#include "engine/ui_kit.h"
#include "foundation/i_setupable.h"

#include <any>

namespace game {

struct IDynamicLayoutElementValueReceiver {
    virtual ~IDynamicLayoutElementValueReceiver() = default;
    virtual void SetItemValue(int position, const std::string& key, std::any value) = 0;
};

// Stands on one element and changes how its group places it.
class LayoutModifier : public Component, public ISetupable<bool> {
public:
    bool IsEnabled() const { return isEnabled; }
    void Setup(const bool& on) override { if (std::exchange(isEnabled, on) != on) Refresh(); }
    virtual void CreateElementValues(IDynamicLayoutElementValueReceiver& receiver, int myPosition) const {}
protected:
    void OnCreate() override { Refresh(); }
    void OnDestroy() override { Refresh(); }
    void Refresh() { Layout::Mark(RectTransform::Of(*node)); }
    bool isEnabled = true;
    FIELDS(isEnabled)
};

class LayoutOrder : public LayoutModifier {                              // lower ones come first, whatever their order among the children
public:
    int Order() const { return m_order; }
    void SetOrder(int value) { m_order = value; Refresh(); }
private:
    int m_order = 0;
    FIELDS(m_order)
};
class LayoutBreakLineAfterMe : public LayoutModifier {};
class LayoutPutMeInNewLine : public LayoutModifier {
public:
    void CreateElementValues(IDynamicLayoutElementValueReceiver& receiver, int myPosition) const override;
};

// The base of groups that only give places: their children are as large as they are, or as they fit themselves.
class PlacingLayoutGroup : public LayoutGroup {
public:
    bool GivesSize(int axis) const override { return false; }
protected:
    std::vector<RectTransform*> Settled(int axis) const;                 // those that take part, in their own size
};

// Covers its parent, once, when it appears first.
class ParentFitter : public Component {
public:
    bool DoesParentExists() const;
    void SetDirty() { UpdateRect(); }
protected:
    void OnEnable() override;
    void OnStart() override { SetEnabled(false); }
private:
    void UpdateRect();
};

}  // namespace game
