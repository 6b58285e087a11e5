#pragma once
#include "layouts/dynamic_layout.h"

namespace game {

// Every element has a view, and a layout group on the same node places them: for short lists whose rows differ.
class EngineLayoutWrapper : public DynamicLayout {
public:
    int ElementsCount() const override { return int(m_created.size()); }
    ElementRect GetRectForElement(int position) const override;
    std::vector<DynamicLayoutCreatedElement> CreatedElements() const override { return m_created; }
protected:
    void BeforeAdapterChanged() override;
    void OnAdapterChanged() override;
    void FlushChanges() override;
    void SetManualPositioningMode(bool on) override;
private:
    std::vector<DynamicLayoutCreatedElement> m_created;
    bool m_changed = false;
};

}  // namespace game
