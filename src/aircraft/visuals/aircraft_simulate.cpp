#include "aircraft/visuals/aircraft_simulate.h"
#include "app/master.h"
#include "app/quality.h"

namespace game {

COMPONENT(AircraftSimulate, ReplayObject)
COMPONENT(AircraftBrokeManager)
RECORD_AS(ObjectFrameAircraftSimulate, "ObjectFrameAircraftSimulate, Velmora")

void AircraftSimulate::OnCreate() {
    body = node->Get<Body>();
    smoke = node->Get<ParticleSystem>();
    if (auto emitter = node->Find("emitter")) terrianParticle = emitter->Get<ParticleSystem>();
    body->kinematic = true;
}
void AircraftSimulate::OnStart() {
    StartTime = Time::now;
    ReplayObject::OnStart();
}
void AircraftSimulate::OnFixedUpdate() {
    if (crashed || Master::Replay) return;
    const float t = Clamp01(float(Time::now - StartTime) / TimeToLand), astray = 10 * Clamp01((t - 0.9f) / 0.1f);
    const float high = node->Position().y;
    const Vec3 way = ToEuler(parentReference->Rotation());
    node->SetPosition(parentReference->ToWorld() * Vec4(-3 * astray, Discesa.Evaluate(t) * targetH, -targetD * Posizione.Evaluate(t), 1));
    node->SetLocalEuler({glm::clamp((high - targetH) / targetH, -1.f, 1.f) * 10 + way.x, way.y + astray, way.z - astray});
    if (t < 1) return;
    crashed = true;
    body->kinematic = false;
    body->velocity = node->Forward() * 60.f;
}
void AircraftSimulate::Smoke(bool on) {
    if (!smoke || on == smoke->Emitting()) return;
    if (on) smoke->Play(); else smoke->Stop();
}
void AircraftSimulate::OnContact(Collider&, std::span<const Vec3> points, Vec3 relativeVelocity) {
    const float hard = glm::length(relativeVelocity);
    if (hard > 60 && smoke && !smoke->Emitting()) {
        Smoke(true);
        if (auto sound = node->Get<AudioSource>()) sound->Play();
    }
    if (QualityController::Current().qualitySettingsIndex < 2 || !terrianParticle) return;
    terrianParticle->startSize = std::min(hard * (Master::Replay ? 0.25f : 1.15f), 20.f) * 6;
    for (Vec3 point : points) {
        terrianParticle->node->SetPosition(point);
        terrianParticle->Emit(1);
    }
}

std::shared_ptr<ObjectFrame> AircraftSimulate::RecordReplayFrame() {
    auto frame = std::make_shared<ObjectFrameAircraftSimulate>();
    frame->Position = node->Position();
    frame->EulerAngles = ToEuler(node->Rotation());
    frame->fumo = smoke && smoke->Emitting();
    return frame;
}
void AircraftSimulate::SetReplayFrame(const ObjectFrame& Frame) {
    ReplayObject::SetReplayFrame(Frame);
    Smoke(static_cast<const ObjectFrameAircraftSimulate&>(Frame).fumo);
}
void AircraftSimulate::InitReplay(const ObjectFrame& Frame) {
    body->kinematic = true;
    const bool fumo = static_cast<const ObjectFrameAircraftSimulate&>(Frame).fumo;
    if (smoke && !fumo) smoke->Clear();
    Smoke(fumo);
    if (auto sound = node->Get<AudioSource>()) sound->Stop();
    ReplayObject::InitReplay(Frame);
}

void AircraftBrokeManager::OnCreate() {
    for (Node* piece : node->Children()) pieces.push_back({piece, piece->LocalPosition(), piece->LocalRotation()});
    rigids = node->GetAllBelow<Body>();
}
void AircraftBrokeManager::Reset() {
    for (auto& piece : pieces) {
        if (!piece.node) continue;
        piece.node->SetLocalPosition(piece.position);
        piece.node->SetLocalRotation(piece.rotation);
        auto emitter = piece.node->Find("emitter");
        for (auto particles : {piece.node->Get<ParticleSystem>(), emitter ? emitter->Get<ParticleSystem>() : nullptr})
            if (particles) particles->Clear(), particles->Stop();
    }
    for (auto& body : rigids) body->kinematic = false, body->detectCollisions = true;
}
void AircraftBrokeManager::Scatter(Vec3 velocity) {
    node->SetActive(true);
    Reset();
    Random& random = Random::Shared();
    for (auto& body : rigids) {
        const Vec3 apart = body->node->Position() - node->Position();
        body->velocity = velocity * random.Range(0.1f, 0.5f) + apart * random.Range(0.5f, 1.5f) + Vec3(0, random.Range(2.f, 8.f), 0);
        body->angularVelocity = Vec3(random.Range(-5.f, 5.f), random.Range(-5.f, 5.f), random.Range(-5.f, 5.f));
        if (auto emitter = body->node->Find("emitter")) emitter->Get<ParticleSystem>()->Play();
    }
    constexpr float lies = 15;                         // seconds, until all do
    CancelCall(&AircraftBrokeManager::OffRigidBody);
    After(lies, &AircraftBrokeManager::OffRigidBody);
}
void AircraftBrokeManager::OffRigidBody() { for (auto& body : rigids) body->kinematic = true, body->detectCollisions = false; }

}  // namespace game
