#pragma once
#include "engine/engine.h"

namespace game {

// Who loses his controller in flight shall not lose the airplane: the flight pauses if he was steering with it, and he reads why. He also
// reads when it is there again.
class ControllerWatch : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    void Came(int id);
    void Went(int id);
    std::map<int, std::string> m_known;                                  // their names
};

}  // namespace game
