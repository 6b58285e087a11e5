#include "flight/cameras/camera_animation_player.h"

#include "flight/cameras/camera_effects.h"
#include "flight/cameras/looking.h"
#include "foundation/collections/list_extensions.h"
#include "foundation/jobs/routine_job.h"

namespace game {

COMPONENT(CameraAnimationPlayer)

void CameraAnimationPlayer::OnCreate() {
    m_camera = node->Get<Camera>();
    if (!m_fadeCameraEffect) m_fadeCameraEffect = node->Get<FadeCameraEffect>();
}

void CameraAnimationPlayer::Play(const Ref<CameraAnimationDatas>& shots, bool editTarget) {
    Stop();
    m_playRoutine = RoutineJobManager::Instance().GetDefaultPersistentRunner().StartRoutine(Playing(shots, editTarget));
}
void CameraAnimationPlayer::Stop() { m_playRoutine.Stop(); }
// For who keeps the camera: that of the hangar goes with its scene, and all this with it.
void CameraAnimationPlayer::Dispose() {
    Stop();
    if (m_fadeCameraEffect) m_fadeCameraEffect->Dispose();
}

Routine CameraAnimationPlayer::Playing(Ref<CameraAnimationDatas> shots, bool editTarget) {
    bool again = true;
    while (again) {
        std::vector<CameraAnimationData> list = shots->m_cameraAnimationDatas;
        if (shots->m_shuffle) Shuffle(list);
        again = false;
        for (size_t i = 0; i < list.size(); ++i) {
            const CameraAnimationData& shot = list[i];
            if (!shot.m_enabled || (editTarget && !shot.m_editTargetEnabled)) continue;
            if (m_fadeCameraEffect) { if (i) m_fadeCameraEffect->FadeInImmediately(); else m_fadeCameraEffect->FadeIn(shots->m_fadeTime); }
            for (const double start = Time::now;;) {
                const float passed = float(Time::now - start);
                if (passed > shot.m_duration) break;
                Show(shot, *shots->node, shot.m_duration > 0 ? passed / shot.m_duration : 0);
                co_await EndOfFrame();
                if (!Alive() || !shots) co_return;
            }
            again = shots->m_looping;                  // a list that shows nothing never comes to an end otherwise
        }
    }
}
void CameraAnimationPlayer::Show(const CameraAnimationData& shot, const Node& of, float part) {
    const float t = Clamp01(shot.m_animationCurve.Evaluate(part));
    auto place = [&](Vec3 from, Vec3 to) {
        const Vec3 at = Lerp(from, to, t);
        return shot.m_worldSpacePositions ? at : of.Position() + of.Rotation() * at;
    };
    node->SetPosition(place(shot.m_startPosition, shot.m_endPosition));
    LookAt(*node, place(shot.m_startLookPosition, shot.m_endLookPosition));

    // Half of the screen has to do for it. Half of a wide one is nearly as much as all of another.
    const float shape = std::max(float(Screen::width) / float(Screen::height), m_camera ? m_camera->keepWidth : 0);
    const float wider = glm::clamp(1.5f * 1.78f / shape, 1.f, 1.5f);
    const float view = Lerp(shot.m_startFOV, shot.m_endFOV, t) * glm::mix(1.f, wider, aside);
    if (m_camera) m_camera->fieldOfView = view;

    // A quarter of the screen to the right brings it that far to the left.
    const float width = std::tan(Radians(view / 2)) * shape;
    const Vec3 ahead = ToEuler(node->Rotation());
    if (aside > 0) node->SetRotation(FromEuler({ahead.x, ahead.y + Degrees(std::atan(width * 0.5f * aside)), ahead.z}));
}

}  // namespace game
