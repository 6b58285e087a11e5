#include "flight/cameras/camera_behaviours.h"

#include "aircraft/aircraft.h"
#include "flight/base_level.h"
#include "flight/cameras/camera_effects.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/cameras/level_views.h"
#include "flight/cameras/looking.h"

namespace game {

DATA_ASSET(GameOverCameraBehaviourParams)

// ---- A crash ----------------------------------------------------------------------------------------------------------------------------
void GameOverCameraBehaviour::StartShot() {
    m_executionTime = 0;
    m_fadeStarted = false;
    m_startFollowSpeed = m_params->m_aircraft->Velocita;
    m_startFollowDirection = m_params->m_aircraft->node->Forward();
    m_cameraYPosition = m_params->m_cameraSmooth->node->Position().y;
    m_params->m_gameOverCameraEffect->StartEffect(m_params->m_cameraAnimationDuration);
}
void GameOverCameraBehaviour::UpdateShot() {
    const float duration = m_params->m_cameraAnimationDuration;
    if (m_executionTime < duration) {
        constexpr float glide = 100;                   // metres until it stands
        const float speed = m_startFollowSpeed * (1 - Clamp01(m_executionTime * m_startFollowSpeed / (2 * glide)));
        Node& rig = *m_params->m_cameraSmooth->node;
        const Aircraft& plane = *m_params->m_aircraft;
        const Vec3 from = rig.Position(), wreck = plane.node->Position();
        Vec3 to = from + m_startFollowDirection * (speed * Time::dt);
        to.y = m_cameraYPosition;
        // It stops before a wreck that lies in its way, and doesn't lose it from its eyes.
        auto beside = [&](Vec3 at) { return glm::length(Vec2(at.x - wreck.x, at.z - wreck.z)); };
        if (beside(to) > std::min(plane.CameraDistance * 0.8f, beside(from)) && OutsideAirplanes(to) == to)
            rig.SetPosition(AboveGround(to, 2));
        rig.SetRotation(glm::slerp(rig.Rotation(), LookRotation(wreck - rig.Position()), Clamp01(2 * Time::dt)));
        Time::scale = m_params->m_timeScaleAnimationCurve.Evaluate(Clamp01(m_executionTime / duration));
        m_executionTime += Time::dt;
    } else if (!std::exchange(m_fadeStarted, true)) {
        m_params->m_fadeCameraEffect->onFadeOutEnded.Once(this, &CameraBehaviour::End);
        m_params->m_fadeCameraEffect->FadeOut(m_params->m_fadeDuration);
    }
}
void GameOverCameraBehaviour::StopShot() {
    m_params->m_fadeCameraEffect->onFadeOutEnded.Remove(this, &CameraBehaviour::End);
    m_params->m_gameOverCameraEffect->SetEnabled(false);
    m_params->m_fadeCameraEffect->SetEnabled(false);
}

// ---- A flight that is won ---------------------------------------------------------------------------------------------------------------
void LevelCompletedCameraBehaviour::StartShot() {
    const Aircraft& plane = *m_params->m_aircraft;
    m_executionTime = 0;
    Master::SetCameraView(0);
    m_params->m_cameraSmooth->SetEnabled(false);
    m_startFollowSpeed = plane.Velocita;
    m_startFollowDirection = plane.node->Forward();
    Node& camera = *m_params->m_camera->node;
    if (glm::dot(plane.node->Forward(), camera.Forward()) >= 0) return;
    const Vec3 behind(0, plane.CameraHeight, -plane.CameraDistance);
    camera.SetPosition(AboveGround(plane.node->Position() + plane.node->Rotation() * behind, 2));
    camera.SetRotation(plane.node->Rotation() * LookRotation(-behind));
}
void LevelCompletedCameraBehaviour::UpdateShot() {
    const float duration = m_params->m_duration;
    if (m_executionTime >= duration) return End();
    const float speed = m_startFollowSpeed * (1 - Clamp01(m_executionTime / duration));
    Node& rig = *m_params->m_cameraSmooth->node;
    rig.SetPosition(AboveGround(rig.Position() + m_startFollowDirection * (speed * Time::dt), 2));
    m_executionTime += Time::dt;
}

// ---- At the gate ------------------------------------------------------------------------------------------------------------------------
void ParkingCompletedCameraBehaviour::StartShot() {
    m_rotation = 0;
    const Node& plane = *m_params->m_aircraft->node;
    if (FlownLevel()) FlownLevel()->views.SetView(0);
    m_params->m_cameraSmooth->SetEnabled(false);
    const bool left = (glm::inverse(plane.Rotation()) * (m_params->m_doorTarget->Position() - plane.Position())).x < 0;
    m_doorForward = plane.Right() * (left ? -1.f : 1.f);
    m_tailwards = left ? -1 : 1;                       // before its nose there is a terminal, whose roof would fill the picture
    Place();
}
void ParkingCompletedCameraBehaviour::UpdateShot() {
    m_rotation += m_tailwards * m_params->m_cameraRotationSpeed * Time::dt;
    Place();
}
void ParkingCompletedCameraBehaviour::Place() {
    const Vec3 door = m_params->m_doorTarget->Position(), aside = FromEuler({0, m_rotation, 0}) * m_doorForward;
    Node& camera = *m_params->m_camera->node;
    camera.SetPosition(AboveGround(door + aside * m_params->m_aircraft->CameraDistance + Vec3(0, m_params->m_cameraHeight, 0), 3));
    LookAt(camera, door);
    FrameAirplane();
}
void ParkingCompletedCameraBehaviour::FrameAirplane() const {
    // The tips of its fin, tailplane, wings and nose, in parts of its size.
    constexpr Vec3 ends[] = {{0, 0.23f, -0.56f}, {-0.2f, 0, -0.6f}, {0.2f, 0, -0.6f}, {-0.5f, 0, -0.05f}, {0.5f, 0, -0.05f}, {0, 0, 0.5f}};
    constexpr float air = 0.05f, sky = 0.17f;          // around it, and over the horizon; of the picture
    const Aircraft& plane = *m_params->m_aircraft;
    Camera& camera = *m_params->m_camera;
    camera.frame = Camera::Whole;

    Vec2 low(FLT_MAX), high(-FLT_MAX);
    for (Vec3 end : ends) {
        const Vec2 seen(camera.WorldToViewport(plane.node->Position() + plane.node->Rotation() * end * plane.CameraDistance));
        low = glm::min(low, seen);
        high = glm::max(high, seen);
    }
    const Vec3 look = camera.node->Forward();
    const float horizon = camera.WorldToViewport(camera.node->Position() + Vec3(look.x, 0, look.z)).y;

    const float wide = (high.x - low.x) / (1 - 2 * air), needed = (horizon - low.y) / (1 - sky - air);
    const float tall = std::max({1.f, wide, needed});

    // What a wide airplane leaves over goes to the sky and to the ground.
    const float middle = (low.x + high.x) / 2, foot = low.y - air * needed - (tall - needed) / 2;
    camera.frame = {{middle - tall / 2, foot}, {middle + tall / 2, foot + tall}};
}

}  // namespace game
