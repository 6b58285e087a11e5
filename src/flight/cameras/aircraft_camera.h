#pragma once
#include "flight/cameras/looking.h"

namespace game {

class Aircraft;
class ControlTower;

// A further place on the airplane from which it can be seen, with a view of its own from 3 on. It trembles as the airplane gets faster.
class AircraftCamera : public Component {
public:
    virtual void Init();                                                 // takes the flight's main camera

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void Take(Node& holder, float degrees);
    static Aircraft* Plane();                                            // null outside a flight
    static Camera* MainCamera();
    Vec3 startPosition{0}, startAngle{0};

private:
    float m_FieldOfView = 60, m_range = 8, m_ratio = 300;                // degrees; degrees of trembling; m/s of the strongest
    FIELDS(m_FieldOfView, m_range, m_ratio)
};

// Beside the airplane, and upright: its banking shows.
class AircraftCameraRoll : public AircraftCamera {
protected:
    void OnUpdate() override {}                                          // it trembles with nothing
    void OnLateUpdate() override;
};

// Flies along beside the airplane. On the ground it waits ahead and watches it pass by, unless it is dark or foggy. Then it goes to the next
// place.
class AircraftCameraDynamic : public AircraftCamera {
public:
    void Init() override;
    virtual void Reset();                                                // a new shot

protected:
    void OnLateUpdate() override;
    virtual Vec3 Stand() const;
    virtual float Lens(float metres) const;                              // degrees, for what is so far away

private:
    float Begin(Vec3 light);                           // seconds that the shot should last
    Vec3 From() const;
    bool IsFree() const;
    float Along() const;
    Vec3 Waiting() const;
    Vec3 Beside() const;

    Ref<Node> m_CameraHolder;
    float m_InitialFieldOfView = 60;                                     // degrees
    CircleShot m_shot;
    float m_town = 0;                                                    // how large the one is over which the shot began, 0 to 1
    bool m_low = false;                                                  // the airplane is on the ground, or comes down to it
    float m_untilLook = 0;                                               // seconds until it asks whether something has come before the lens
    FIELDS(m_CameraHolder, m_InitialFieldOfView)
};

// Follows it from the tower of an airport that is near; elsewhere as the one above.
class AircraftCameraTower : public AircraftCameraDynamic {
public:
    void Reset() override;

protected:
    Vec3 Stand() const override;
    float Lens(float metres) const override;

private:
    const ControlTower* Tower() const;                                   // null: nobody sees it from there
    bool m_hidden = false;                                               // something stands between
};

}  // namespace game
