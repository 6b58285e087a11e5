#pragma once
#include "engine/engine.h"

namespace game {

// The end of a runway in the scene: its node stands on the threshold and looks the way one lands.
class RW_ILS : public Component {
public:
    static inline std::vector<Ref<RW_ILS>> AllILSs;                      // of all loaded airports, the latest last

    bool IsRunwayBusy = false;                         // others keep off: the player is on it
    int runwayIndex = 0;                               // both ends of a runway share it
    std::string runwayIdent;                           // "27L"
    std::string ILS_ID;                                // "EGLL_0_27L"
    int runwayOrder = 0;                               // even: the first end, odd: the other
    FIELDS(runwayIndex, runwayIdent, ILS_ID, runwayOrder)

    static constexpr float Far = 12'000;              // metres that landings begin before it
    static constexpr float UsualSlope = 0.0524f;                         // three degrees, as a tangent
    static constexpr float Settles = 3000;             // metres that one flies level first
    float GlideSlope(float from = Far) const;          // of who comes from so far: steeper where hills stand before it
    float AboveHills(float from) const;                // metres above it: so high none of them is in his way
    float Obstacle() const { return (GlideSlope() - UsualSlope) * Far; }            // metres that the way begins higher; 0 where it is free
    static constexpr float LittleObstacle = 30;        // so much more of it nobody minds

    void KeepFree(bool his = true);                    // from now on it is the player's, from both ends, until he has left it
    Vec3 Seen(Vec3 place) const;                       // from its threshold: metres right of the runway's middle, above it, and along it
    Vec3 InScene(Vec3 seen) const;                     // and back again
    float Length() const;                              // metres to the threshold at its other end, behind which there may be more of it
    float LengthFrom(Vec3 place) const;                // what is left of them there
    float Width() const;                               // metres from edge line to edge line

    std::string AirportIdent() const { return ILS_ID.substr(0, ILS_ID.find('_')); }
    static std::vector<Ref<RW_ILS>> OfAirport(const std::string& ident); // in the list's order
    // "EGLL", "27L"; null: it isn't in the scene. Two airports there may have one of that name: without an ident it is the first of them.
    static Ref<RW_ILS> OfRunway(const std::string& airport, const std::string& runway);

protected:
    void OnEnable() override;                          // takes the place of one with the same ILS_ID
    void OnDestroy() override;

private:
    float Lowest(float out) const;                     // metres above it that one has to be, so far before it
};

// A thing of the scene with a name, that missions lead to.
class TargetTag : public Component {
public:
    static inline std::vector<Ref<TargetTag>> AllTargetTags;

    std::string Name;
    bool IsWaypoint = false;
    float Distance = 10000;                            // metres
    bool IsMainTarget = false, IsAirTarget = false;
    float OnDistance = 1500;
    FIELDS(Name, IsWaypoint, Distance, IsMainTarget, IsAirTarget, OnDistance)

    void SetIsWaypoint() { IsWaypoint = true; }

protected:
    void OnEnable() override;
    void OnDestroy() override;
};

}  // namespace game
