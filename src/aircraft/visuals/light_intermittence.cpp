#include "aircraft/visuals/light_intermittence.h"

namespace game {

COMPONENT(LightIntermittence)

void LightIntermittence::OnStart() {
    if (!lamp && !node->Children().empty()) lamp = node->Children().front();
    nextTime = Time::now + Random::Shared().Range(every, 2 * every);
}
void LightIntermittence::OnUpdate() {
    if (Time::now <= nextTime || !lamp) return;
    lamp->SetActive(!lamp->ActiveSelf());
    nextTime = Time::now + (lit > 0 && lamp->ActiveSelf() ? lit : Random::Shared().Range(every, 1.1f * every));
}

}  // namespace game
