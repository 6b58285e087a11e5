#pragma once
#include "engine/engine.h"

namespace game {

// A row of cabin windows. Their shades rise one after another as loading goes on.
class LoadingWindows : public Component {
public:
    void Show(float progress);                                           // 0 to 1

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::shared_ptr<Texture> View() const;                               // all windows look at the same
    Task<> ShowView();
    std::vector<Ref<RectTransform>> m_shades;                            // each fills its window when closed, and is anchored to its top
    FIELDS(m_shades)
};

}  // namespace game
