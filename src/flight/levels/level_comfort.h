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
    int _alertLevel = 0, _alertLevelShowed = 0;                          // 0 to 3
    float _alertLevelTime = 0, _timerComfort = 0;                        // seconds
};

}  // namespace game
