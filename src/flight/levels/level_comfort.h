#pragma once
#include "engine/engine.h"

namespace game {

// The passengers. They note how rough it gets, and complain.
class LevelComfort : public Component {
public:
    bool IsEmergency() const;                                            // the tower wants quick manoeuvres: nobody counts now
protected:
    void OnFixedUpdate() override;
private:
    void RaiseLevel();
    int m_alertLevel = 0, m_alertLevelShowed = 0;                        // 0 to 3
    float m_alertLevelTime = 0, m_timerComfort = 0;                      // seconds
};

}  // namespace game
