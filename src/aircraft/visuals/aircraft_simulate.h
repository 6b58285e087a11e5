#pragma once
#include "aircraft/replay_object.h"

namespace game {

struct ObjectFrameAircraftSimulate : ObjectFrame {
    bool fumo = false;                                                   // it smokes
    FIELDS(BASE(ObjectFrame), fumo)
};

// Somebody else's airplane that comes down before the player's eyes: along two curves towards a place, and then as its weight pulls it.
class AircraftSimulate : public ReplayObject, public TouchListener {
public:
    std::shared_ptr<ObjectFrame> RecordReplayFrame() override;
    void SetReplayFrame(const ObjectFrame& Frame) override;
    void InitReplay(const ObjectFrame& Frame) override;
    void OnContact(Collider& other, std::span<const Vec3> points, Vec3 relativeVelocity) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFixedUpdate() override;

private:
    void Smoke(bool on);
    float m_targetH = 1000, m_targetD = 5000, m_TimeToLand = 90;         // metres above and before the place; seconds
    Curve m_Discesa, m_Posizione;                                        // height and distance over the whole time, 0 to 1
    Ref<Node> m_parentReference;                                         // the place, and the way it comes from
    Ref<ParticleSystem> m_terrianParticle, m_smoke;
    Ref<Body> m_body;
    bool m_crashed = false;
    double m_startTime = 0;
    FIELDS(m_targetH, m_targetD, m_TimeToLand, m_Discesa, m_Posizione, m_parentReference)
};

// The pieces of a broken airplane. They can be put together again, or lie where they are.
class AircraftBrokeManager : public Component {
public:
    void Reset();
    void OffRigidBody();
    void Scatter(Vec3 velocity);                                         // of the airplane that they tear off from, m/s
protected:
    void OnCreate() override;
private:
    struct Piece { Ref<Node> node; Vec3 position; Quat rotation; };
    std::vector<Piece> m_pieces;
    std::vector<Ref<Body>> m_rigids;
    METHODS(Reset, OffRigidBody)
};

}  // namespace game
