#include "devtools/motion_board.h"

#include "ui/animators/transform_animators.h"

namespace game {

COMPONENT(MotionBoard, UIContent)

void MotionBoard::ContentDidLoad() {
    UIContent::ContentDidLoad();
    for (auto& item : m_items) m_selector->AddTarget(item);
    m_part->ValueChanged.Add(this, [this](float part) { m_number->SetText(Format("{0:P0}", part)); });
}
void MotionBoard::ContentDidAppear() {
    m_coin->SetCurrentTarget(*m_purse);
    Every(0, 3, &MotionBoard::TakeTurn, Clock::Real);
}
void MotionBoard::ContentWillDisappear() {
    UIContent::ContentWillDisappear();
    CancelCall(&MotionBoard::TakeTurn);
}
void MotionBoard::TakeTurn() {
    for (auto& animator : m_turns) animator->StartAnimation();
    m_coin->StartAnimation();
    m_grid->sorted = !m_grid->sorted;
    m_grid->repositionNow();
}

}  // namespace game
