#pragma once
#include "engine/engine.h"
#include "world/ground.h"

// How cameras look at things, and where they may stand: never in the ground, never in an airplane.
namespace game {

class Aircraft;

inline constexpr uint32_t kGroundLayers = OnLayers(Layer::Building, Layer::Land);

Quat LookRotation(Vec3 direction, float roll = 0);                       // degrees; upright without a roll
void LookAt(Node& node, Vec3 target);                                    // stays as it is when it stands there
// Turned about a point: over it by degrees about the airplane's right side, then around it by degrees about `up`.
void Swing(Node& node, Vec3 pivot, float over, Vec3 right, float around, Vec3 up);

Vec3 AboveGround(Vec3 at, float metres, uint32_t layers = kGroundLayers);            // raised where it is lower
Vec3 BeforeWalls(Vec3 at, Vec3 seen);                                    // nearer to what is seen where a building stands between
// Who looks on from over a roof would see little else: how much of the way back a camera may go, from above what it sees.
float BesideRoofs(Vec3 above, Vec3 back);
// Whether nobody has to take a step aside for his picture: no wall or other airplane hides what is seen, no roof lies below the lens, and no
// lorry fills the foreground. `lens` in degrees. Not for every frame.
bool IsFreeView(Vec3 from, const Node& seen, float lens);
inline constexpr float kAsideOthers = 45;                                // metres from the middle of another airplane
// Moved away from those of the flight that are too near. `over`: metres above the others that are enough.
Vec3 OutsideAirplanes(Vec3 at, float over = kAsideOthers);
Vec3 WithinSight(Vec3 at, Vec3 seen);                                    // nearer to what is seen where fog or snow would hide it

// degrees of a lens that shows all of it with some air around, from so far away
float WholeAirplane(const Aircraft& plane, float metres);
// The same lens or a longer one, down to the given degrees, so that nothing is just a dot in the sky.
float Closer(float lens, const Aircraft& plane, float metres, float least);

// A slow circle around a point that the airplane is about to pass. The lens closes in on it while it is far.
class CircleShot {
public:
    struct Kind { int seconds[2], speed[2], distance[2], view[2]; };     // from, below: seconds, degrees/s, metres, degrees
    // Around where something will be that moves so fast now, or around a place. Returns the seconds that it should last. What lies in the
    // direction `behind` is then seen behind it; without one it may be anything.
    float Begin(const Kind& kind, Vec3 from, Vec3 velocity = Vec3(0), Vec3 behind = Vec3(0));
    void Advance(float dt);
    Vec3 Position() const { return m_position; }
    Vec3 Middle() const { return m_initialPosition; }
    float FieldOfView(float metres, float least) const;                  // for what is so far away; degrees

private:
    float Free(Vec3 from, Vec3 to, float seconds) const;                 // the part of the shot in which no mountain or roof hides it
    Vec3 m_initialPosition{0}, m_position{0};
    float m_currentFieldOfView = 60, m_speed = 10, m_distance = 250, m_view = 15, m_angle = 0, m_direction = 1, m_angleStart = 0;
};

}  // namespace game
