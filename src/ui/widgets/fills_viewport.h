#pragma once
#include "engine/ui_kit.h"

namespace game {

// On the content of a row that scrolls sideways: it is at least as wide as what shows it, so that a few things stand in the middle.
class FillsViewport : public Component {
protected:
    void OnCreate() override {
        m_viewport = node->Parent()->Rectangle();
        m_viewport->sizeChanged.Add(this, &FillsViewport::Fit);
        Fit();
    }
private:
    void Fit() { node->GetOrAdd<LayoutElement>().Set(0, {m_viewport->Size().x, -1, -1}); }
    Ref<RectTransform> m_viewport;
};

}  // namespace game
