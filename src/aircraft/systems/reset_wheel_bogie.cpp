#include "aircraft/systems/reset_wheel_bogie.h"

namespace game {

COMPONENT(ResetWheelBogie)

void ResetWheelBogie::OnCreate() { for (auto& bogie : m_bogies) m_bogieInitialRotation.push_back(bogie->LocalRotation()); }
void ResetWheelBogie::Reset() { for (auto& bogie : m_bogies) bogie->SetLocalRotation(Quat(1, 0, 0, 0)); }
void ResetWheelBogie::SetToInitPosition() {
    for (size_t i = 0; i < m_bogieInitialRotation.size(); ++i) m_bogies[i]->SetLocalRotation(m_bogieInitialRotation[i]);
}

}  // namespace game
