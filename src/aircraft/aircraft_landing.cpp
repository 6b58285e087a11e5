#include "aircraft/flying_aircraft.h"
#include "aircraft/state_manager.h"
#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/reset_wheel_bogie.h"
#include "aircraft/systems/wheel.h"
#include "app/master.h"
#include "world/ground.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

// Lifting off, touching down, and where it did; and being put somewhere.
namespace game {

static constexpr float PARALLEL_RUNWAY_ANGLE_TOLERANCE = 5;              // degrees

void FlyingAircraft::UpdateDecollo() {
    if (_resetWheelBogie) _resetWheelBogie->SetToInitPosition();
    GroundSpeedForward = 0;
    if (node->Parent()) node->SetParent(nullptr, Node::KeepWorld);
    Velocity = RigidBody->velocity;
    RigidBody->angularDrag = 3;
    Stato = eAereoState::INVOLO;
    SmoothIn();
    AtterratoIn.clear();
    LandedOnRunway.clear();
    tookOff();
}
void FlyingAircraft::UpdateAtterraggio() {
    if (LandingGearState != eGearState::DOWN && LandingGearState != eGearState::UNLOCK) return AircraftLandingCrashEvent();
    if (_resetWheelBogie) _resetWheelBogie->Reset();
    Stallo = false;
    wheelTouchesTimeLeft = 0.3f;
    GroundSpeedForward = glm::length(Vec2(Velocity.x, Velocity.z));
    const Vec3 track = glm::inverse(node->Rotation()) * (RigidBody->velocity + m_drift);
    m_crab = track.z > 30 ? Degrees(std::atan(track.x / track.z)) : 0;
    Stato = eAereoState::ATERRA;
    RigidBody->drag = 0.1f;
    RigidBody->angularDrag = 0.2f;
}

// What is paved lies together in a group of its airport.
static const Node* AirportOf(const Collider& paved) {
    const Node* group = paved.node->Parent();
    return group ? group->Parent() : nullptr;
}

void Aircraft::Atterraggio(Wheel& wheel, Collider& ground) {
    if (Stato >= eAereoState::PARCHEGGIATO) return;
    const std::string_view surface = AircraftOver ? AircraftOver->node->name : ground.node->name;
    // A runway's edges and ends lie outside its zone: one may touch down there, and rolls as on a street.
    const bool runway = surface == "over_runway", edge = surface == "runway",
               street = edge || surface == "over_street" || surface == "street";
    const Node* airport = AircraftOver ? AircraftOver->node->Parent() : edge ? AirportOf(ground) : nullptr;
    if (AtterratoIn.empty() && Stato >= eAereoState::ATERRA && airport) {
        AtterratoIn = airport->name;
        if (auto end = GetLandedIls()) LandedOnRunway = end->runwayIdent;
    }
    if (!runway && RW_Main::Activity && RW_Main::Activity->isChallenge())
        return missionFailed("mission_end_challenge_failed_runway_exited");
    auto touchDown = [&] { if (VerticalLandingSpeed == -999) VerticalLandingSpeed = RigidBody->velocity.y; };
    if (Flies()) {
        if (runway || edge || (street && Velocita < 50)) {
            wheelTouches = 0;
            Stato = eAereoState::ATTERRAGGIO;
            touchDown();
            touchedDown();
        } else wheel.addBrokenFactor(10'000);
    } else if (Stato == eAereoState::ATTERRAGGIO) touchDown();
    else {
        ++wheelTouches;
        Stato = GroundSpeedForward < 2 ? eAereoState::ATTERRATOFERMO : Velocita < 30 ? eAereoState::ATTERRATO : eAereoState::ATERRA;
    }
    float limit = -5000;                                                 // m/s: any speed is too fast there
    if (runway) {
        limit = MaxLandingSpeed;
        fattoreAerodinamicoTerreno = 1;
    }
    if (street) {
        limit = wheel.isAsphalt ? MaxTaxiSpeed : 0.8f * MaxTaxiSpeed;
        fattoreAerodinamicoTerreno = wheel.isAsphalt ? 15 : 100;
    }

    const float down = std::abs(Velocity.y);
    const Vec3 v = RigidBody->velocity;
    const float speed = glm::length(v), sideways = std::abs(glm::dot(v, node->Right()));
    float harm = glm::clamp(10 * down + 10 * (Velocita - limit), 0.f, 100'000.f) + (down > MaxVerticalLandingSpeed ? 10'000 : 0);
    if (!damageManager.wheelDeflated.isCurrentyDamaged && speed > 30 && sideways / speed > MinDriftTolerance)
        harm += sideways * DriftDamageMul * Time::step;
    if (harm > 0) wheel.addBrokenFactor(harm);
    if (wheel.touchCount++ == 0 && Velocita > 30 && wheel.isAsphalt) wheel.Skid(Velocita / 15);
    if (wheel.Health() < 0 && !wheel.broken) {
        if (goAudioCrash) goAudioCrash->Play();
        wheel.Break();
    }
}

// ---- On which runway --------------------------------------------------------------------------------------------------------------------
static float AngleTo(const Node& marker, Vec3 forward) {
    return Degrees(std::acos(glm::clamp(glm::dot(marker.Forward(), forward), -1.f, 1.f)));
}

Ref<RW_ILS> Aircraft::GetLandedIls() const {
    Ref<RW_ILS> best;
    float smallest = 60;
    for (auto& [id, zone] : AircraftOverList) {
        if (!zone || zone->node->name != "over_runway") continue;
        for (auto& end : zone->node->GetAllBelow<RW_ILS>())
            if (const float angle = AngleTo(*end->node, node->Forward()); angle < smallest) {
                smallest = angle;
                best = end;
            }
    }
    if (best) return best;
    std::vector<Ref<RW_ILS>> ends;
    for (auto& end : RW_ILS::AllILSs) if (end && end->AirportIdent() == AtterratoIn) ends.push_back(end);
    return GetClosestAlignedIls(ends);
}
Ref<RW_ILS> Aircraft::GetClosestAlignedIls(const std::vector<Ref<RW_ILS>>& runwayIlss) const {
    float smallest = 60, nearest = std::numeric_limits<float>::max();
    for (auto& end : runwayIlss) smallest = std::min(smallest, AngleTo(*end->node, node->Forward()));
    Ref<RW_ILS> best;
    for (auto& end : runwayIlss) {                                       // parallel runways differ only in how far they lie to the side
        const float angle = AngleTo(*end->node, node->Forward());
        if (angle >= 60 || angle > smallest + PARALLEL_RUNWAY_ANGLE_TOLERANCE) continue;
        const Vec3 f = end->node->Forward(), away = node->Position() - end->node->Position();
        const float beside = std::abs(f.x * away.z - f.z * away.x) / std::max(std::hypot(f.x, f.z), 0.0001f);
        if (beside < nearest) {
            nearest = beside;
            best = end;
        }
    }
    return best;
}

// ---- Stalling ---------------------------------------------------------------------------------------------------------------------------
float Aircraft::GetNearToStallSpeed() const {
    return (StallSpeed + std::min(0.15f * StallSpeed, 7.f)) * (damageManager.IceCondition ? 1 + 2 * IceAccumFactor : 1);
}
float Aircraft::GetCurrentNearToStallAngle(float tolerance) const {
    const float x = node->LocalEuler().x, c = GetNearToStallSpeed() * tolerance / glm::length(RigidBody->velocity);
    if (!(c <= 1)) return x;
    return x + Clamp01(2 * Time::step) * WrapAngle(360 - Degrees(std::acos(c)) - x);
}

// ---- Being put somewhere ----------------------------------------------------------------------------------------------------------------
void Aircraft::SetPosition(Vec3 position) {
    node->SetPosition(position);
    lastPosition = position;
}
void Aircraft::SetPosition(float latitude, float longitude, float altitude) {
    const auto world = RW_WorldManager::instance;
    if (!world) return LogError("an aircraft can't be put on a map without a world");
    const Vec3 place = world->WorldPositionFromCoords(latitude, longitude);
    if (!world->IsLoading())                           // else the land that he leaves still lies there
        if (auto ground = Ground::At(place); ground && altitude < *ground + 50) altitude = *ground + 1000;
    SetPosition({place.x, altitude, place.z});
}
// It keeps its speed along its nose, whichever way that points now.
void Aircraft::SetPositionAndHeading(float latitude, float longitude, float altitude, float heading) {
    const Quat before = glm::inverse(node->Rotation());
    SetPosition(latitude, longitude, altitude);
    node->SetLocalEuler({0, heading, 0});
    ResetStartEulerAngles();
    const Quat turn = node->Rotation() * before;
    Velocity = turn * Velocity;
    RigidBody->velocity = turn * RigidBody->velocity;
    if (StateManager::ActiveStateManager) StateManager::ActiveStateManager->lastAircraftPosition = lastPosition;
}
void Aircraft::AgganciatoCavo(int wireNumber) {
    if (Agganciato) return;
    RigidBody->drag = 0.3f;
    RigidBody->angularDrag = 2;
    if (!node->Get<SpringJoint>()) {
        auto& wire = node->Add<SpringJoint>();
        wire.connectedTo = Node::FindActive("cavo" + std::to_string(wireNumber));
        wire.anchor = {0, -2, -8};
        wire.spring = wire.damper = 2000;
        wire.maxDistance = 40;
    }
    Agganciato = true;
    WireNumber = wireNumber;
}

}  // namespace game
