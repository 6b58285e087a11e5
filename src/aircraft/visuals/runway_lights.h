#pragma once
#include "ui/update_every_base.h"

namespace game {

// Landing lights dazzle whoever stands before them, so they are on only in the air and on a runway. The nose wheel's light waits until the
// airplane rolls by itself.
class RunwayLights : public UpdateEveryBase {
protected:
    void UpdateEvery() override;

private:
    Ref<Node> m_taxi;                                  // what its nose wheel's light throws on the ground
    FIELDS(BASE(UpdateEveryBase), m_taxi)
};

}  // namespace game
