#include "aircraft/visuals/aircraft_simulate.h"
#include "app/master.h"
#include "app/quality.h"

namespace game {

COMPONENT(AircraftSimulate, ReplayObject)
COMPONENT(AircraftBrokeManager)
RECORD_AS(ObjectFrameAircraftSimulate, "ObjectFrameAircraftSimulate, Velmora")

void AircraftSimulate::OnCreate() {
    m_body = node->Get<Body>();
    m_smoke = node->Get<ParticleSystem>();
    if (auto emitter = node->Find("emitter")) m_terrianParticle = emitter->Get<ParticleSystem>();
    m_body->kinematic = true;
}
void AircraftSimulate::OnStart() {
    m_startTime = Time::now;
    ReplayObject::OnStart();
}
void AircraftSimulate::OnFixedUpdate() {
    if (m_crashed || Master::Replay) return;
    const float t = Clamp01(float(Time::now - m_startTime) / m_TimeToLand), astray = 10 * Clamp01((t - 0.9f) / 0.1f);
    const float high = node->Position().y;
    const Vec3 way = ToEuler(m_parentReference->Rotation());
    const Vec3 from{-3 * astray, m_Discesa.Evaluate(t) * m_targetH, -m_Posizione.Evaluate(t) * m_targetD};
    node->SetPosition(m_parentReference->ToWorld() * Vec4(from, 1));
    node->SetLocalEuler({glm::clamp((high - m_targetH) / m_targetH, -1.f, 1.f) * 10 + way.x, way.y + astray, way.z - astray});
    if (t < 1) return;
    m_crashed = true;
    m_body->kinematic = false;
    m_body->velocity = node->Forward() * 60.f;
}
void AircraftSimulate::Smoke(bool on) {
    if (!m_smoke || on == m_smoke->Emitting()) return;
    if (on) m_smoke->Play(); else m_smoke->Stop();
}
void AircraftSimulate::OnContact(Collider&, std::span<const Vec3> points, Vec3 relativeVelocity) {
    const float hard = glm::length(relativeVelocity);
    if (hard > 60 && m_smoke && !m_smoke->Emitting()) {
        Smoke(true);
        if (auto sound = node->Get<AudioSource>()) sound->Play();
    }
    if (QualityController::Current().qualitySettingsIndex < 2 || !m_terrianParticle) return;
    m_terrianParticle->startSize = std::min(hard * (Master::Replay ? 0.25f : 1.15f), 20.f) * 6;
    for (Vec3 point : points) {
        m_terrianParticle->node->SetPosition(point);
        m_terrianParticle->Emit(1);
    }
}

std::shared_ptr<ObjectFrame> AircraftSimulate::RecordReplayFrame() {
    auto frame = std::make_shared<ObjectFrameAircraftSimulate>();
    frame->Position = node->Position();
    frame->EulerAngles = ToEuler(node->Rotation());
    frame->fumo = m_smoke && m_smoke->Emitting();
    return frame;
}
void AircraftSimulate::SetReplayFrame(const ObjectFrame& Frame) {
    ReplayObject::SetReplayFrame(Frame);
    Smoke(static_cast<const ObjectFrameAircraftSimulate&>(Frame).fumo);
}
void AircraftSimulate::InitReplay(const ObjectFrame& Frame) {
    m_body->kinematic = true;
    const bool fumo = static_cast<const ObjectFrameAircraftSimulate&>(Frame).fumo;
    if (m_smoke && !fumo) m_smoke->Clear();
    Smoke(fumo);
    if (auto sound = node->Get<AudioSource>()) sound->Stop();
    ReplayObject::InitReplay(Frame);
}

void AircraftBrokeManager::OnCreate() {
    for (Node* piece : node->Children()) m_pieces.push_back({piece, piece->LocalPosition(), piece->LocalRotation()});
    m_rigids = node->GetAllBelow<Body>();
}
void AircraftBrokeManager::Reset() {
    for (auto& piece : m_pieces) {
        if (!piece.node) continue;
        piece.node->SetLocalPosition(piece.position);
        piece.node->SetLocalRotation(piece.rotation);
        auto emitter = piece.node->Find("emitter");
        for (auto particles : {piece.node->Get<ParticleSystem>(), emitter ? emitter->Get<ParticleSystem>() : nullptr})
            if (particles) particles->Clear(), particles->Stop();
    }
    for (auto& body : m_rigids) {
        body->kinematic = false;
        body->detectCollisions = true;
    }
}
void AircraftBrokeManager::Scatter(Vec3 velocity) {
    node->SetActive(true);
    Reset();
    Random& random = Random::Shared();
    for (auto& body : m_rigids) {
        const Vec3 apart = body->node->Position() - node->Position();
        body->velocity = velocity * random.Range(0.1f, 0.5f) + apart * random.Range(0.5f, 1.5f) + Vec3(0, random.Range(2.f, 8.f), 0);
        body->angularVelocity = Vec3(random.Range(-5.f, 5.f), random.Range(-5.f, 5.f), random.Range(-5.f, 5.f));
        if (auto emitter = body->node->Find("emitter")) emitter->Get<ParticleSystem>()->Play();
    }
    constexpr float lies = 15;                         // seconds, until all do
    CancelCall(&AircraftBrokeManager::OffRigidBody);
    After(lies, &AircraftBrokeManager::OffRigidBody);
}
void AircraftBrokeManager::OffRigidBody() { for (auto& body : m_rigids) body->kinematic = true, body->detectCollisions = false; }

}  // namespace game
