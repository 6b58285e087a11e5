/*
 * Repeats UpdateEvery while enabled, after a first delay of up to a quarter of the interval.
 */
#include "ui/update_every_base.h"

namespace game {

COMPONENT(UpdateEveryBase)

void UpdateEveryBase::OnEnable() { Every(Random::Shared().Range(0.0f, updateEvery / 4), updateEvery, &UpdateEveryBase::UpdateEvery); }
void UpdateEveryBase::OnDisable() { CancelCall(&UpdateEveryBase::UpdateEvery); }

}  // namespace game
