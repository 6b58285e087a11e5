#pragma once
#include "ui/animators/number_animators.h"
#include "ui/ui_content.h"
#include "ui/widgets/scrollers.h"
#include "ui/widgets/ui_grid_custom.h"

namespace game {

class UIElementPopInAnimator;

// What moves, but has no place in the game yet, alive: ./play --page MotionBoard
class MotionBoard : public UIContent {
protected:
    void ContentDidLoad() override;
    void ContentDidAppear() override;
    void ContentWillDisappear() override;
private:
    void TakeTurn();                                  // every few seconds, for those that play only once
    void Choose(int item) { m_selector->Select(item); }
    std::vector<Ref<UISceneAnimator>> m_turns;
    Ref<UIElementPopInAnimator> m_coin;
    Ref<Node> m_purse;                                // where it flies to
    Ref<ItemSelector> m_selector;
    std::vector<Ref<SlideAnimator>> m_items;
    Ref<UIGridCustom> m_grid;
    Ref<FloatAnimator> m_part;
    Ref<Label> m_number;                              // that it writes
    FIELDS(m_turns, m_coin, m_purse, m_selector, m_items, m_grid, m_part, m_number)
    METHODS(Choose)
};

}  // namespace game
