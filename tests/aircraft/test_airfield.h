#pragma once
#include "aircraft/aircraft.h"
#include "aircraft/systems/fuel_manager.h"
#include "aircraft/systems/wheel.h"
#include "app/master.h"

namespace game {

// A runway of 4 km to the north, with grass around it and a taxiway to the east, and one airplane on it.
struct TestAirfield {
    Aircraft* a = nullptr;
    float high = 0;                                    // of the airplane's middle above the ground it stands on

    TestAirfield() {
        Master::GameState = eGameState::PLAYING;
        Master::InputKeyboard = true;
        Random::Shared() = Random(7);
        Node& field = Node::Make("EGXX");
        Box("runway", {0, -0.5f, 2000}, {60, 1, 4000}, &field).node->layer = 25;
        Box("over_runway", {0, 5, 2000}, {60, 20, 4000}, &field).isTrigger = true;
        Box("street", {530, -0.5f, 2000}, {1000, 1, 60}, &field).node->layer = 25;
        Box("over_street", {530, 5, 2000}, {1000, 20, 60}, &field).isTrigger = true;
        Box("grass", {0, -0.6f, 0}, {80'000, 1, 80'000}).node->layer = 15;
    }
    ~TestAirfield() { Master::GameState = eGameState::MENU; }

    static BoxCollider& Box(const char* name, Vec3 at, Vec3 size, Node* parent = nullptr) {
        Node& node = Node::Make(name, parent);
        node.SetLocalPosition(at);
        auto& box = node.Add<BoxCollider>();
        box.Set(Vec3(0), size);
        return box;
    }

    // Half fuelled, with running engines. `at` is the ground below it.
    Aircraft& Place(const std::string& type, Vec3 at) {
        if (a) a->node->DestroyNow();
        a = &Instantiate<Aircraft>("rworld/Airplanes/" + type + "/" + type + "_Aircraft");
        high = a->HeightFromTerrainAtStart;
        a->SetPosition(at + Vec3(0, high, 0));
        for (auto& engine : a->goEngineManager->engines) engine->initFromState(game::Engine::EngineState::Started);
        a->fuelManager->SetInitialQuantity(0.5f, 0.5f);
        return *a;
    }
    Aircraft& PlaceInTheAir(const std::string& type, Vec3 at, float speed, float flaps = 0) {       // to the north
        Place(type, at);
        a->Stato = eAereoState::INVOLO;
        a->Velocita = speed;
        a->SetFlaps(flaps);
        return *a;
    }
    template<class F> bool Until(F done, float seconds) {
        for (float t = 0; t < seconds; t += Time::step) if (World::Get().Step(Time::step), done()) return true;
        return false;
    }
    void Fly(float seconds) { Until([] { return false; }, seconds); }
    void Hold(float climb, float speed = 0) {          // to the north, m/s
        a->AutoPilot.SetHdgOn(true);
        a->AutoPilot.SetVsOn(true);
        a->AutoPilot.vsTarget = climb;
        a->AutoPilot.spdOn = speed > 0;
        a->AutoPilot.spdTarget = speed;
    }

    Vec3 At() const { return a->node->Position() - Vec3(0, high, 0); }
    float Heading() const { return WrapAngle(a->node->LocalEuler().y); }
    float Pitch() const { return -WrapAngle(a->node->LocalEuler().x); }              // nose up
    float Bank() const { return -WrapAngle(a->node->LocalEuler().z); }               // to the right
};

}  // namespace game
