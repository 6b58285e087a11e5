#pragma once
#include "flight/cameras/camera_animation_datas.h"

namespace game {

class FadeCameraEffect;

// Moves its camera as a list of shots says. It goes on while the camera is switched off.
class CameraAnimationPlayer : public Component {
public:
    float aside = 0;                                                     // 1: what it shows stands in the left half, beside a panel
    void Play(const Ref<CameraAnimationDatas>& shots, bool editTarget);  // editTarget: only those for painting the airplane
    void Stop();
    void Dispose();                                                      // also of its fade

protected:
    void OnCreate() override;

private:
    Routine Playing(Ref<CameraAnimationDatas> shots, bool editTarget);
    void Show(const CameraAnimationData& shot, const Node& of, float part);
    Ref<FadeCameraEffect> m_fadeCameraEffect;
    Ref<Camera> m_camera;
    Routine m_playRoutine;
    FIELDS(m_fadeCameraEffect)
};

}  // namespace game
