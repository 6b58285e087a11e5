/*
 * Moves the sea, clouds and small objects of a scene, plays the sonic boom, and switches renderers
 * on and off below chosen nodes. What depends on the flight asks Airplane anew at each step and
 * does nothing without one, though the clouds log an error; the rest works on its own node.
 */
#include "world/props/small_effects.h"

#include "app/master.h"
#include "world/terrain/world_flight.h"

namespace game {

COMPONENT(OceanMove)
COMPONENT(KavrinCloudsMove)
COMPONENT(SonicBoom)
COMPONENT(Montacarichi)
COMPONENT(MontacarichiTranslate)
COMPONENT(SimpleRotation)

void MeshHelper::Set(Node& main, bool visible) { for (auto& renderer : main.GetAllBelow<MeshRenderer>()) renderer->SetEnabled(visible); }
// Names that are not found are passed over silently.
void MeshHelper::SetEach(Node& transform, const std::vector<std::string>& meshes, bool visible) {
    for (auto& name : meshes) if (auto found = transform.Find(name)) Set(*found, visible);
}
void MeshHelper::SetNamed(const std::vector<std::string>& names, bool visible) {
    for (auto& name : names) if (auto found = Node::FindActive(name)) Set(*found, visible);
}

static Ref<Node> Airplane() { return WorldFlight::Active ? WorldFlight::Active->Aircraft() : Ref<Node>(); }

void OceanMove::OnUpdate() {
    auto airplane = Airplane();
    // In a replay the sea follows even while paused.
    if (!airplane || (Master::Paused() && !Master::Replay)) return;
    const Vec3 at = airplane->Position();
    // Only x and z are taken over, so the sea keeps its own height.
    node->SetPosition({at.x, node->Position().y, at.z});
}

// Switches itself off without a material, since OnFixedUpdate uses mat unchecked.
void KavrinCloudsMove::OnStart() {
    if (auto renderer = node->Get<MeshRenderer>(); renderer && !renderer->materials.empty()) mat = renderer->materials.front();
    if (mat) return;
    LogError("KavrinCloudsMove Error: mat is null!");
    SetEnabled(false);
}
void KavrinCloudsMove::OnFixedUpdate() {
    if (Master::Replay) return;
    auto airplane = Airplane();
    if (!airplane) { LogError(WorldFlight::Active ? "Level.ActiveLevel.ActiveAircraft is null!" : "Level.ActiveLevel is null!"); return; }
    // exchange stores the new place and gives back the last one, so this is the way since the last
    // step: 100 m are 0.02 of a picture.
    const Vec3 at = airplane->Position(), way = (at - std::exchange(lastPosition, at)) / 5000.0f;
    offset4 -= Vec4(way.x, way.z, way.x, way.z);
    // Whole pictures are dropped, as they would look the same: -0.02 becomes 0.98.
    mat->vectors["_WaveOffset"] = offset4 - glm::floor(offset4);
}

// The gap between 320 and 330 keeps a speed that wavers around one limit from booming again and
// again. Match1 starts true, so a flight that begins faster stays silent until it has been below
// 320.
void SonicBoom::OnFixedUpdate() {
    if (!Airplane()) return;
    const float speed = WorldFlight::Active->Speed();  // m/s
    if (speed < 320) Match1 = false;
    if (speed <= 330 || Match1) return;
    Match1 = true;
    if (sonicBoom) sonicBoom->Play();
    if (auto mist = node->Get<ParticleSystem>()) mist->Play();
}

// Without an object no timer is set either, so the round never starts.
void Montacarichi::MontacarichiSpawn() {
    if (!MontacarichiObject) return;
    Node& made = Instantiate(*MontacarichiObject, node);
    made.SetPosition(node->Position());
    made.SetRotation(node->Rotation());
    After(30, &Montacarichi::RespawnMontacarichi);
}
// Clears first, so copies do not pile up; everything else below this node goes, too.
void Montacarichi::RespawnMontacarichi() { node->Clear(), MontacarichiSpawn(); }

// m/s
void MontacarichiTranslate::OnUpdate() {
    // The node's rotation turns the step, so it moves along its own -x, wherever that points.
    node->SetLocalPosition(node->LocalPosition() + node->LocalRotation() * Vec3(-5.4f * Time::dt, 0, 0));
}

// Multiplied on the right to turn about its own axes; on the left it would be the parent's. At -1
// degree a second a full turn takes six minutes.
void SimpleRotation::OnUpdate() { node->SetLocalRotation(node->LocalRotation() * FromEuler(angle * Time::dt)); }

}  // namespace game
