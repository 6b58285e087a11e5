#pragma once
#include "engine/engine.h"

namespace game {

// Refreshes a few times a second instead of every frame. The first delay is random, so that many made together take turns.
class UpdateEveryBase : public Component {
public:
    float updateEvery = 0.2f;                                            // seconds of game time
    virtual void UpdateEvery() {}
protected:
    void OnEnable() override { Every(Random::Shared().Range(0.0f, updateEvery / 4), updateEvery, &UpdateEveryBase::UpdateEvery); }
    void OnDisable() override { CancelCall(&UpdateEveryBase::UpdateEvery); }
    FIELDS(updateEvery)
};

}  // namespace game
