#include "aircraft/visuals/menu_animations.h"
#include "aircraft/hinge.h"

namespace game {

COMPONENT(AircraftAnimationMenu)
COMPONENT(AircraftMenuAnimationScript)
COMPONENT(AileronClone)

void AircraftAnimationMenu::OnStart() {
    m_nexttime = Time::now + 8;
    m_nextTimeGuide = Time::now + 2;
}
void AircraftAnimationMenu::OnUpdate() {
    for (auto& fan : m_engines) fan->SetLocalRotation(fan->LocalRotation() * glm::angleAxis(2 * Pi * Time::dt, Vec3(0, 0, 1)));
    auto ease = [](const Ref<Node>& part, float target) {
        if (!part) return 0.f;
        const float now = WrapAngle(part->LocalEuler().z), next = Lerp(now, target, Clamp01(4 * Time::dt));
        const float angle = std::abs(target - next) < 0.1f ? target : next;
        TurnHinge(part, angle);
        return angle;
    };
    ease(m_rudder, m_rudderTarget);
    TurnHinge(m_elevatorB, ease(m_elevatorA, m_elevatorTarget));
    TurnHinge(m_ailB, -ease(m_ailA, m_ailTarget));
    if (!m_freni.empty()) for (const float angle = ease(m_freni.front(), m_freniTarget); auto& panel : m_freni) TurnHinge(panel, angle);
    MoveControls();
}
void AircraftAnimationMenu::MoveControls() {
    Random& random = Random::Shared();
    auto often = [&](int percent) { return random.Range(0, 100) > 100 - percent; };
    if (Time::now > m_nextTimeGuide) {
        if (often(50)) m_rudderTarget = random.Range(-25.f, 25.f);
        if (often(50)) m_elevatorTarget = random.Range(-15.f, 15.f);
        if (often(70)) m_ailTarget = random.Range(-35.f, 35.f);
        if (often(70)) m_freniTarget = m_freniTarget > 0 ? 0 : random.Range(5.f, 45.f);
        m_nextTimeGuide = Time::now + random.Range(1.6f, 2.4f);
    }
    if (Time::now <= m_nexttime) return;
    if (often(50)) {
        for (auto& leg : m_gears) goAnimation(leg, m_gearsOn);
        m_gearsOn = !m_gearsOn;
    }
    if (often(50)) {
        goAnimation("flaps", m_flapsOn);
        m_flapsOn = !m_flapsOn;
    }
    m_nexttime = Time::now + 15;
}
void AircraftAnimationMenu::goAnimation(const std::string& anim, bool verso) {
    if (auto player = node->Get<ClipPlayer>()) player->Blend(anim, verso ? 1 : -1);
}

void AircraftMenuAnimationScript::OnCreate() { if (!m_animation) m_animation = node->GetBelow<ClipPlayer>(); }
void AircraftMenuAnimationScript::Income() { if (m_animation) m_animation->Play("menuAircraftIncoming"); }
void AircraftMenuAnimationScript::Leave() {
    if (!m_animation) return;
    m_animation->Play("menuAircraftLeaving");
    StartRoutine(DestroyRoutine(m_animation->Length("menuAircraftLeaving")));
}
Routine AircraftMenuAnimationScript::DestroyRoutine(float delayInSeconds) {
    co_await Seconds(delayInSeconds);
    node->Destroy();
}

}  // namespace game
