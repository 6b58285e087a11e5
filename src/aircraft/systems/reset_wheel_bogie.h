#pragma once
#include "engine/engine.h"

namespace game {

// The wheels of an airplane that stands or lands are level, those of a flying one hang as its model has them.
class ResetWheelBogie : public Component {
public:
    void Reset();                                                        // level
    void SetToInitPosition();
protected:
    void OnCreate() override;
private:
    std::vector<Ref<Node>> m_bogies;
    std::vector<Quat> m_bogieInitialRotation;
    FIELDS(m_bogies)
};

}  // namespace game
