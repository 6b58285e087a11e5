#pragma once
#include "engine/engine.h"

namespace game {

// Refreshes a few times a second instead of every frame. The first delay is random, so that many made together take turns.
class UpdateEveryBase : public Component {
public:
    float updateEvery = 0.2f;                                            // seconds of game time
protected:
    virtual void UpdateEvery() {}
    void OnEnable() override;                                            // who overrides these two calls them first
    void OnDisable() override;
    FIELDS(updateEvery)
};

}  // namespace game
