#pragma once
#include "live_flight.h"
#include "manner.h"
#include "aircraft/state_manager.h"
#include "flight/controls/input_manager.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"

namespace game {

// Lands from a few miles out: he looks four times a second, and moves the stick of a controller and the levers.
class LandingPilot {
public:
    explicit LandingPilot(const Manner& manner) :
        m(manner), a(*Level::ActiveLevel->ActiveAircraft), hands(*InputManager::ActiveInputManager) {
        Input::Events::Plug({.id = 7, .name = "Stick", .guid = "", .axes = std::vector<float>(6), .buttons = std::vector<bool>(15)});
        const auto& arrival = RW_Main::Flight->arrivalAirport();
        for (auto& end : RW_ILS::OfAirport(arrival->Ident)) if (end->runwayIdent == RW_Main::Flight->AssignedLandingRunway()) runway = end;
        if (!runway) throw std::runtime_error(arrival->Ident + " has no runway " + RW_Main::Flight->AssignedLandingRunway());
    }
    ~LandingPilot() { Input::Events::Key("B", false), Input::Events::Unplug(7); }

    // metres behind the threshold: the end of his glide path; where he wants to stand, if that matters
    float aim = 300, stop = 0;
    void StopAt(Vec3 place) { stop = Along(place).z; }

    // False once the flight is over.
    bool Fly() {
        if (++steps % 13 == 1) Look();
        Move();
        return Master::GameState == eGameState::PLAYING && steps < 15'000;
    }

private:
    // z along the runway
    Vec3 Along(Vec3 place) const { return glm::inverse(runway->node->Rotation()) * (place - runway->node->Position()); }
    Vec3 At() const { return Along(a.node->Position()); }
    float Heading() const { return WrapAngle(a.node->LocalEuler().y - ToEuler(runway->node->Rotation()).y); }
    float Pitch() const { return -WrapAngle(a.node->LocalEuler().x); }
    float Bank() const { return -WrapAngle(a.node->LocalEuler().z); }

    void Look() {
        const Vec3 at = At();
        const float v = std::max(a.Velocita, 1.f), height = at.y - a.HeightFromTerrainAtStart;
        const bool onGround = !a.Flies() && a.Stato != eAereoState::ATTERRAGGIO;
        if (a.LandingGearState == eGearState::UP) hands.AnimLandingGearDown();
        if (a.Velocita < 1.3f * a.VRef && hands.Flaps() < 40) hands.SetFlapTo(40); else if (hands.Flaps() < 25) hands.SetFlapTo(25);
        const float far = std::max(aim - at.z, 1.f), near = Clamp01((height - 170) / 50);
        auto climbBy = [&](float wanted) { pitch = glm::clamp(Pitch() + Degrees((wanted - a.VerticalSpeed) / v) * 1.2f, -8.f, 12.f); };
        if (onGround) {
            const float left = stop - at.z;
            power = stop && left > 50 && v < 9 ? 0.3f : 0;
            pitch = 0;
            brakes = !stop || Square(v) / 4 > left - 10;
            bank = glm::clamp(-at.x * 0.5f - Heading() * 4, -30.f, 30.f);
            return;
        }
        const float swing = std::sin(float(steps) * 0.014f) * Clamp01((height - 80) / 40);
        bank = glm::clamp((WrapAngle(glm::clamp((m.aside * near - at.x) * 0.06f, -15.f, 15.f) - Heading())) * 1.5f, -25.f, 25.f) +
            m.rocks * swing;
        if (height < 0.25f * a.VRef) {                 // he flares
            if (height < 3) power = std::max(power - 0.1f, 0.f);
            return climbBy(-std::max(m.sink, 0.2f * height));
        }
        power = Clamp01(power + glm::clamp((a.VRef + 2 - a.Velocita - 6 * a.DeltaSpeed) * 0.01f, -0.08f, 0.08f));
        const float before = pitch;
        climbBy(-0.0524f * v + glm::clamp((far * 0.0524f + m.above * near - height) * 0.12f, -6.f, 3.f));
        pitch = MoveTowards(before, pitch, 0.4f) + m.jerks * (swing - swung);                // gently, if he is gentle
        swung = swing;
    }
    void Move() {
        hands.SetPotenza(power);
        const bool onGround = !a.Flies();
        Input::Events::Axis(7, 0, onGround ? bank / 90 : glm::clamp((bank - Bank()) * 0.12f, -1.f, 1.f));
        Input::Events::Axis(7, 1, glm::clamp((pitch - Pitch()) * 0.3f, -1.f, 1.f));        // towards him lifts the nose
        const bool flies = a.Flies(), rolls = a.Stato == eAereoState::ATERRA || a.Stato == eAereoState::ATTERRATO;
        Input::Events::Key("B", (rolls && brakes) || (flies && a.Altitude > 40 && a.Velocita > a.VRef + 8));
        if (rolls && !brakes) hands.SetAirbrake(0);    // the lever stays where the key has left it
    }

    const Manner m;
    Aircraft& a;
    InputManager& hands;
    Ref<RW_ILS> runway;
    float power = 0.3f, pitch = 0, bank = 0, swung = 0;
    int steps = 0;
    bool brakes = true;
};

}  // namespace game
