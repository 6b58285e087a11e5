#pragma once
#include "test_airfield.h"

namespace game {

// Flies a circuit by hand, like a player: he looks four times a second, then presses keys or tilts his device. He knows the speeds of the
// type, and nothing else about it.
class Pilot {
public:
    enum Leg { Runway, Climb, Crosswind, Downwind, Base, Final, Flare, Rollout, Stopped };
    Leg leg = Runway;
    // m, m/s, degrees
    float liftOffAt = 0, touchdownAt = 0, stoppedAt = 0, liftOffSpeed = 0, touchdownSpeed = 0, mostBank = 0, offCentre = 0;

    Pilot(TestAirfield& field, bool tilts) : f(field), a(*field.a), VR(a.VR), VRef(a.VRef), tilts(tilts) { Master::InputKeyboard = !tilts; }

    // False once the airplane stands, or is lost.
    bool Fly() {
        if (++steps % 13 == 1) Look();
        if (--rollKey == 0) a.input.horizontal = 0;
        if (--pitchKey == 0) a.input.vertical = 0;
        return leg != Stopped && !a.IsWreck() && steps < 60'000;
    }

private:
    void Look() {
        const Vec3 at = f.At();
        const float turns = 1.2f * a.Velocita / 0.035f;    // m, that a turn by 90 degrees takes
        mostBank = std::max(mostBank, std::abs(f.Bank()));
        switch (leg) {
            case Runway:
                if (!power) a.SetFlaps(10), power = 1;
                pitch = a.Velocita > VR ? 8.f : 0.f;
                Steer();
                if (!a.Flies()) break;
                liftOffAt = at.z;
                liftOffSpeed = a.Velocita;
                leg = Climb;
                break;
            case Climb:
                ClimbBy(0.1f * a.Velocita);
                HeadFor(0);
                if (at.y > 30 && a.LandingGearState == eGearState::DOWN) a.SetLandingGearUp();
                if (at.y > 250 && a.Velocita > 1.35f * VR) a.SetFlaps(0), leg = Crosswind;
                break;
            case Crosswind:
                Cruise();
                HeadFor(-90);
                if (at.x < -1.6f * turns) leg = Downwind;
                break;
            case Downwind:
                Cruise();
                HeadFor(180);
                if (at.z < 0 && a.Flaps < 10) a.SetFlaps(10);
                if (at.z < -6500 - turns) leg = Base;
                break;
            case Base:
                Cruise();
                HeadFor(90);
                if (at.x > -turns) leg = Final, a.SetLandingGearDown(), a.SetFlaps(25);
                break;
            case Final: {
                if (a.Velocita < 1.3f * VRef) a.SetFlaps(40);
                const float path = std::max(300 - at.z, 1.f) * 0.0524f;              // 3 degrees, to 300 m behind the threshold
                Speed(VRef + 2);
                ClimbBy(at.y < path - 30 && at.z < -6000 ? 0 : -0.0524f * a.Velocita + glm::clamp((path - at.y) * 0.12f, -3.f, 3.f));
                HeadFor(glm::clamp(-at.x * 0.05f, -45.f, 45.f));
                if (at.y < 0.15f * VRef) leg = Flare;
                break;
            }
            case Flare:
                power = std::max(power - 0.06f, 0.f);
                ClimbBy(-1);
                HeadFor(-at.x * 0.05f);
                if (a.Flies() || a.Stato == eAereoState::ATTERRAGGIO) break;
                touchdownAt = at.z;
                touchdownSpeed = a.Velocita;
                leg = Rollout;
                break;
            case Rollout:
                power = 0;
                pitch = 0;
                a.GearBrake = a.AirBrake = 1;
                Steer();
                offCentre = std::max(offCentre, std::abs(at.x));
                if (a.Stands() && std::abs(a.Velocita) < 0.1f) {
                    stoppedAt = at.z;
                    leg = Stopped;
                }
                break;
            case Stopped: break;
        }
        a.SetPotenza(power);
        Hands();
    }

    void Cruise() {
        ClimbBy(glm::clamp((450 - f.At().y) * 0.05f, -4.f, 0.08f * a.Velocita));
        Speed(1.6f * VRef);
    }
    void Speed(float wanted) { power = Clamp01(power + glm::clamp((wanted - a.Velocita - 6 * a.DeltaSpeed) * 0.01f, -0.08f, 0.08f)); }
    void ClimbBy(float wanted) { pitch = glm::clamp(f.Pitch() + Degrees((wanted - a.VerticalSpeed) / a.Velocita) * 0.8f, -8.f, 12.f); }
    void HeadFor(float degrees) { bank = glm::clamp(WrapAngle(degrees - f.Heading()) * 1.5f, -25.f, 25.f); }
    void Steer() { bank = glm::clamp(-f.At().x * 0.5f - f.Heading() * 4, -30.f, 30.f); }

    void Hands() {
        const bool rolls = !a.Flies();
        if (tilts) {
            a.input.PitchYaw = {-pitch, 0, -bank};
            a.input.Pitch = -3 * pitch;
            a.input.YawNoSens = -bank;
            return;
        }
        auto tap = [](float off, float quick, float& input, int& steps) {            // degrees; degrees that a step of it brings
            steps = std::min(int(std::abs(off) / quick) + 1, 13);
            input = steps < 2 ? 0 : off > 0 ? 1.f : -1.f;
        };
        tap(f.Pitch() - pitch, 0.1f, a.input.vertical, pitchKey);
        if (rolls) a.input.horizontal = bank / 90, rollKey = 0; else tap(bank - f.Bank(), 0.3f, a.input.horizontal, rollKey);
    }

    TestAirfield& f;
    Aircraft& a;
    const float VR, VRef;
    const bool tilts;
    float power = 0, pitch = 0, bank = 0;
    int steps = 0, rollKey = 0, pitchKey = 0;          // steps that he still holds them
};

}  // namespace game
