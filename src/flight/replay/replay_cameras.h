#pragma once
#include "aircraft/replay_object.h"
#include "flight/cameras/looking.h"

namespace game {

// A place from which a replay can be watched: it borrows the flight's main camera while it is enabled. This one stands still.
class ReplayCamera : public Component {
public:
    bool AlwaysInclude = false;                                          // it finds its own place: neither distance nor sight count
    bool Important = false;                                              // a replay begins with the first of these
    float InitialFieldOfView = 60;                                       // degrees
    std::string ReplayCameraName;

    virtual bool CanShow(Vec3 place) const { return true; }              // most turn to whatever they show
    virtual void AnimationStep() {}                                      // the replay has moved on
    virtual void SetZoom(float Zoom);                                    // -1 to 1; above 0 is wider
    virtual void SeekToCurrentFrame() {}

protected:
    void OnEnable() override;
    void TakeCamera(const Ref<Node>& holder);
    void SetFieldOfView(float degrees);                                  // of the main camera, when it is the one that shows
    FIELDS(AlwaysInclude, Important, InitialFieldOfView, ReplayCameraName)
};

// Circles a point ahead of the airplane, and finds a new one every few seconds.
class ReplayCameraDynamic : public ReplayCamera {
public:
    void Reset();                                                        // a new shot
    void AnimationStep() override;
    void SetZoom(float) override {}
    void SeekToCurrentFrame() override { UpdateCamera(); }

protected:
    void OnEnable() override;

private:
    void UpdateCamera();
    Ref<Node> m_CameraHolder;
    bool m_Zoom = true;                                                  // closes in on what is far
    CircleShot m_shot;
    double m_lastUpdateTime = 0;
    Ref<Node> m_lastTarget;
    FIELDS(m_CameraHolder, m_Zoom)
};

// Stands still and turns after the airplane, closing in on it as it flies away.
class ReplayCameraLookAt : public ReplayCamera {
public:
    void SetZoom(float Zoom) override;
protected:
    void OnEnable() override;
    void OnLateUpdate() override;                                        // the airplane has its place by then
private:
    bool m_Zoom = true;
    float m_currentFieldOfView = 0;
    FIELDS(m_Zoom)
};

// The one above on the gallery of a control tower, on whichever side the airplane is.
class ReplayCameraTower : public ReplayCameraLookAt {
protected:
    void OnLateUpdate() override;
};

// Flies beside the airplane.
class ReplayCameraSide : public ReplayCamera {
public:
    void SetZoom(float Zoom) override;
protected:
    void OnLateUpdate() override;
};

// Looks at one place, through a long lens with a frame drawn in its view. Once the airplane has left the picture another one takes over.
class ReplayCameraZoom : public ReplayCamera {
public:
    bool CanShow(Vec3 place) const override;
    void SetZoom(float) override {}
protected:
    void OnEnable() override;
    void OnDisable() override { ShowGuide(false); }
    void OnLateUpdate() override;
private:
    float Lens(Vec3 place) const;                                        // degrees, for something there
    float FromMiddle(Vec3 place) const;                                  // in halves of the picture's height
    void ShowGuide(bool on);
    Ref<Node> m_GUICameraGuide;                                          // on the replay's page
};

// On the cameras' node: records where the flight was seen from, and lets who watches it look around.
class CameraGroupReplayController : public ReplayObject {
public:
    void SetPanAngle(Vec2 PanAngle) { m_angleX = PanAngle.x, m_angleY = PanAngle.y; } // -1 to 1

    std::shared_ptr<ObjectFrame> RecordReplayFrame() override;
    void SetReplayFrame(const ObjectFrame& Frame) override;
    void ShowBetween(const ObjectFrame& from, const ObjectFrame& to, float t) override;
    void InitReplay(const ObjectFrame& Frame) override;
    void InitTimeTravel(const ObjectFrame& frame) override;

private:
    void FixedUpdate1(float localDeltaTime);
    float m_angleX = 0, m_angleY = 0, m_currentX = 0, m_currentY = 0;    // the latter in degrees, as they are by now
    float m_TimeBack = 3, m_timeBack = -1;                               // seconds that the way back takes; that are left of it
    double m_lastUpdateTime = 0;
    Vec3 m_rotationCenter{0};
    Ref<Node> m_cameraObject;
    FIELDS(m_TimeBack)
};

struct ObjectFrameCameraGroup : ObjectFrame {
    Vec3 RotationCenter{0};
    FIELDS(BASE(ObjectFrame), RotationCenter)
};

// Keeps its size on the screen, and faces who looks.
class LookatCamera : public Component {
protected:
    void OnLateUpdate() override;
private:
    float m_objectScale = 1;                                             // in parts of the picture's height
    FIELDS(m_objectScale)
};

// How far a replay is, as a bar that grows upwards.
class ReplayBar : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;
};

}  // namespace game
