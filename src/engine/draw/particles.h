#pragma once
#include "engine/core/random.h"
#include "engine/draw/swarm.h"
#include "engine/motion/curve.h"

namespace engine {

// Smoke, fire, sparks, spray: small pictures that fly, grow and fade. They start at the node, along its z axis.
// All settings may change at any time. What a particle begins with counts for the next ones; those in the air keep theirs.
class ParticleSystem : public Swarm {
public:
    // Each begins with these. `vary` is by which part they may be off: 0.2 is up to a fifth more or less.
    float lifetime = 2, startSpeed = 1, startSize = 1;                   // seconds, metres a second, metres across
    Vec3 vary{0.2f};                                                     // of lifetime, speed and size
    Color startColor;
    Vec3 area{0};                                                        // of the box that they start in, metres
    float angle = 10;                                                    // degrees that they may go astray; 180: in all directions
    float inherit = 0;                                                   // how much of the node's own speed they take along

    // How many
    bool emission = true;                                                // off: no new ones, whatever else is said
    float rate = 10, ratePerMetre = 0;                                   // a second; for each metre that the node moves
    int burst = 0;                                                       // at once when it begins to play
    float seconds = 0;                                                   // that it emits after Play; 0: until Stop
    int most = 500;                                                      // at a time
    bool playOnEnable = false;

    // On their way
    bool local = false;                                                  // they move along with the node, else they stay in the world
    float gravity = 0;                                                   // 1 falls, -0.1 rises slowly
    float drag = 0;                                                      // how fast the air takes them along: 1 is two thirds in a second
    float swirl = 0;                                                     // how strongly it whirls them, metres a second, each second
    float spin = 0;                                                      // up to so many degrees a second, either way
    float stretch = 0;                                                   // drawn out along their way: by what they fly in so many seconds
    bool grounded = false;                                               // they lie on the ground, and grow upwards from there
    Curve sizeOverLife;                                                  // 0 to 1; times the start size. Without keys it stays
    Gradient colorOverLife;                                              // times the start colour

    // A picture may hold several, in rows from the bottom up. Each particle shows one of them, or plays through them.
    int columns = 1, rows = 1;
    float cycles = 0;                                                    // how often in its life; 0: it keeps one, any
    int onlyRow = -1;                                                    // plays only this row
    // whose scale their size and speed follow: the world's, the node's own, none
    INNER_ENUM(Scaling, Hierarchy, Local, Shape)
    Scaling scaling = Scaling::Hierarchy;
    bool byHand = false;                                                 // time passes only in Simulate

    void Play();                                                         // these three: with all systems below
    void Stop();                                                         // no new ones; those in the air live on
    void Clear();                                                        // at once
    void Emit(int count);                                                // now, also while it does not play
    void Simulate(float seconds);
    bool Emitting() const { return playing_ && emission; }
    bool Playing() const { return Emitting() || !particles_.empty(); }
    int Count() const { return int(particles_.size()); }

    struct Particle { Vec3 at; float age; Vec3 velocity; float life, size, turn, spin, chance; Color color; };
    struct Look { float size, turn; Color color; Rect picture; };        // metres, radians, the part of the texture
    const std::vector<Particle>& Particles() const { return particles_; }        // in the world, or in the node's own frame
    Look LookOf(const Particle& particle) const;

    FIELDS(lifetime, startSpeed, startSize, vary, startColor, area, angle, inherit, emission, rate, ratePerMetre, burst, seconds, most,
        playOnEnable, local, gravity, drag, swirl, spin, stretch, grounded, sizeOverLife, colorOverLife, columns, rows, cycles, onlyRow,
        scaling, byHand)
    METHODS(Play, Stop, Clear, Emit)

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    void Fill() override;

private:
    void Start(float count, float dt);
    float Scale() const;

    std::vector<Particle> particles_;                                    // the oldest first
    Random random_{1};
    bool playing_ = false;
    float played_ = 0, owed_ = 0;                                        // seconds; particles, as a part of one
    Vec3 last_{0}, speed_{0};                                            // of the node
};

// The wind of a scene, along its node's z axis: it takes along what has drag.
class WindZone : public Drawn<WindZone> {
public:
    float strength = 0;                                                  // metres a second
    float turbulence = 0;                                                // how much it wavers, metres a second
    static Vec3 Now();                                                   // 0 without one
    FIELDS(strength, turbulence)
};

}  // namespace engine
