#pragma once
#include "flight/cameras/camera_manager.h"

namespace game {

class Aircraft;
class CameraSmooth;
class FadeCameraEffect;
class GameOverCameraEffect;

// A crash: the camera glides on for a while, time slows down, and the picture goes dark. OnEnd comes once it is.
class GameOverCameraBehaviourParams : public CameraBehaviourParams {
public:
    float m_cameraAnimationDuration = 4, m_fadeDuration = 1;             // seconds of game time
    Curve m_timeScaleAnimationCurve;                                     // the time scale over the first of them; ends above 0
    Ref<CameraSmooth> m_cameraSmooth;
    Ref<Aircraft> m_aircraft;
    Ref<FadeCameraEffect> m_fadeCameraEffect;
    Ref<GameOverCameraEffect> m_gameOverCameraEffect;
    FIELDS(BASE(CameraBehaviourParams), m_cameraAnimationDuration, m_fadeDuration, m_timeScaleAnimationCurve)
};
class GameOverCameraBehaviour : public CameraBehaviourOf<GameOverCameraBehaviourParams> {
public:
    static constexpr std::string_view TypeName = "GAME_OVER";
    using CameraBehaviourOf::CameraBehaviourOf;
    std::string_view GetTypeName() const override { return TypeName; }
protected:
    void StartShot() override;
    void UpdateShot() override;
    void StopShot() override;
private:
    float m_executionTime = 0, m_startFollowSpeed = 0, m_cameraYPosition = 0;        // seconds, m/s, metres
    Vec3 m_startFollowDirection{0};
    bool m_fadeStarted = false;
};

// A flight that is won: the airplane goes on, and the camera stays behind.
class LevelCompletedCameraBehaviourParams : public CameraBehaviourParams {
public:
    float m_duration = 2;                                                // seconds until it stands
    Ref<CameraSmooth> m_cameraSmooth;
    Ref<Aircraft> m_aircraft;
};
class LevelCompletedCameraBehaviour : public CameraBehaviourOf<LevelCompletedCameraBehaviourParams> {
public:
    static constexpr std::string_view TypeName = "LEVEL_COMPLETED";
    using CameraBehaviourOf::CameraBehaviourOf;
    std::string_view GetTypeName() const override { return TypeName; }
protected:
    void StartShot() override;
    void UpdateShot() override;
private:
    float m_executionTime = 0, m_startFollowSpeed = 0;
    Vec3 m_startFollowDirection{0};
};

// Circles the airplane, or one of its doors, until it is stopped. It looks down on it, but through a lens that is shifted upwards: so the
// terminal, its lamps and the sky stand behind it.
class ParkingCompletedCameraBehaviourParams : public CameraBehaviourParams {
public:
    Ref<CameraSmooth> m_cameraSmooth;
    Ref<Aircraft> m_aircraft;
    Ref<Node> m_doorTarget;
    float m_cameraHeight = 20, m_cameraRotationSpeed = 2;                // metres above it, degrees/s
};
class ParkingCompletedCameraBehaviour : public CameraBehaviourOf<ParkingCompletedCameraBehaviourParams> {
public:
    static constexpr std::string_view TypeName = "PARKING_COMPLETED";
    using CameraBehaviourOf::CameraBehaviourOf;
    std::string_view GetTypeName() const override { return TypeName; }
protected:
    void StartShot() override;
    void UpdateShot() override;
    void StopShot() override { m_params->m_camera->frame = Camera::Whole; }
private:
    void Place();
    void FrameAirplane() const;
    float m_rotation = 0, m_tailwards = 1;                               // degrees; the sense in which it turns
    Vec3 m_doorForward{0};                                               // from the door to the camera, at first
};

}  // namespace game
