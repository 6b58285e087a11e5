#pragma once
#include "ui/update_every_base.h"

namespace engine { class Label; }

namespace game {

// Refreshes twice a second, the first time at once.
class GUI_UpdateEvery : public Component {
public:
    float updateEvery = 0.5f;                                            // seconds of game time
    void UpdateNow() { UpdateEvery(); }
protected:
    virtual void UpdateEvery() {}
    void OnEnable() override;
    void OnDisable() override;
    FIELDS(updateEvery)
};

// The base of what the cockpit writes: five times a second, taking turns.
class GUI_UpdateEvery_Label : public UpdateEveryBase {
protected:
    void OnCreate() override;
    Ref<engine::Label> label;                                            // on the same object
};

}  // namespace game
