/*
 * Moves small pictures through the air and hands them to the swarm they are drawn with. Playing
 * and emitting put particles into one list. Each step moves and ages them, drops those whose life
 * is over and only then starts new ones; filling turns the rest into places, sizes and texture
 * parts. New particles rely on the node's last place and speed, so these must be current before
 * any start.
 */
#include "engine/draw/particles.h"

#include "engine/scene/world.h"

#include <algorithm>

namespace engine {

COMPONENT(Swarm)
COMPONENT(ParticleSystem, Swarm)
COMPONENT(WindZone)

Vec3 WindZone::Now() {
    if (All().empty()) return Vec3(0);
    const WindZone& w = *All().front();
    // The wrap keeps t small enough for a float to resolve the waves after a long run. The weights
    // 0.6 and 0.4 hold the gust within the turbulence: strength 5 with turbulence 2 blows 3 to 7
    // ahead and up to 1 sideways.
    const float t = float(std::fmod(Time::now, 1000)), gust = w.turbulence * (0.6f * std::sin(t * 0.7f) + 0.4f * std::sin(t * 1.9f + 1));
    return w.node->Forward() * (w.strength + gust) + w.node->Right() * (w.turbulence * 0.5f * std::sin(t * 1.1f + 2));
}

template<class F> static void WithAllBelow(Node& node, F f) {
    for (Component* c : node.Components()) if (auto* system = As<ParticleSystem>(c)) f(*system);
    for (Node* child : node.Children()) WithAllBelow(*child, f);
}
void ParticleSystem::Play() {
    WithAllBelow(*node, [](ParticleSystem& p) {
        // One that already plays keeps its time and gives no second burst; the systems below it
        // still get their turn.
        if (p.playing_) return;
        p.playing_ = true;
        p.played_ = p.owed_ = 0;
        p.last_ = p.node->Position();
        p.speed_ = Vec3(0);
        if (p.emission) p.Emit(p.burst);
    });
}
void ParticleSystem::Stop() { WithAllBelow(*node, [](ParticleSystem& p) { p.playing_ = false; }); }
void ParticleSystem::Clear() { WithAllBelow(*node, [](ParticleSystem& p) { p.particles_.clear(); }); }

void ParticleSystem::OnEnable() {
    Swarm::OnEnable();
    Vec3 at = node->Position();                       // two alike side by side differ, and every run shows the same
    random_ = Random(TextHash(reinterpret_cast<const char*>(&at), sizeof at));
    // Only after the seeding, because the burst already draws random numbers.
    if (playOnEnable) Play();
}
void ParticleSystem::OnDisable() {
    Swarm::OnDisable();
    playing_ = false;
    particles_.clear();
}

void ParticleSystem::OnLateUpdate() { if (!byHand) Simulate(Time::dt); }

float ParticleSystem::Scale() const {
    switch (scaling) {
        case Scaling::Hierarchy: return glm::length(Vec3(node->ToWorld()[0]));
        case Scaling::Local: return node->LocalScale().x;
        case Scaling::Shape: break;
    }
    return 1;
}

void ParticleSystem::Emit(int count) {
    // An idle system skips its steps, so the node may have moved far since `last_`; without this
    // the next step would take that way for speed.
    if (particles_.empty() && !playing_) {
        last_ = node->Position();
        speed_ = Vec3(0);
    }
    Start(float(count), 0);
}

// `count` new ones, spread over the time and the way since the last step: whatever flies fast leaves no gaps.
void ParticleSystem::Start(float count, float dt) {
    // Drops the fraction, which Simulate carries over. If `most` was lowered below the present
    // count, the room is negative and nothing starts.
    const int whole = std::min(int(count), most - Count());
    if (whole <= 0) return;
    if (particles_.capacity() < size_t(most)) particles_.reserve(size_t(most));
    const Mat4& toWorld = node->ToWorld();
    const Quat rotation = node->Rotation();
    const Vec3 here(toWorld[3]);
    const float scale = Scale(), narrowest = std::cos(Radians(std::min(angle, 180.0f)));
    auto varied = [&](float value, float by) { return value * (1 + by * random_.Range(-1.0f, 1.0f)); };
    for (int i = 0; i < whole; ++i) {
        // Four in a step of 0.04 s get 0.03, 0.02, 0.01 and 0, which keeps the oldest first.
        const float late = dt * float(whole - 1 - i) / float(whole);     // seconds that it has already been there
        // Drawing the height evenly, not the angle, spreads the directions evenly over the
        // sphere's cap: angle 60 gives 0.5 to 1.
        const float up = random_.Range(narrowest, 1.0f), aside = std::sqrt(std::max(0.0f, 1 - up * up)),
                    around = random_.Range(0.0f, 2 * Pi);
        Vec3 way(aside * std::cos(around), aside * std::sin(around), up);
        Vec3 at = area * Vec3(random_.Range(-0.5f, 0.5f), random_.Range(-0.5f, 0.5f), random_.Range(-0.5f, 0.5f));
        if (!local) {
            way = rotation * way;
            at = here - speed_ * late + Vec3(toWorld * Vec4(at, 0));
        }
        Particle& p = particles_.emplace_back();
        p.velocity = way * (varied(startSpeed, vary.y) * scale) + (local ? Vec3(0) : speed_ * inherit);
        p.at = at + p.velocity * late;
        p.age = late;
        p.life = std::max(varied(lifetime, vary.x), 0.01f);
        p.size = varied(startSize, vary.z) * scale;
        p.turn = stretch > 0 ? 0 : random_.Range(0.0f, 2 * Pi);
        p.spin = Radians(spin) * random_.Range(-1.0f, 1.0f);
        p.chance = random_.Range(0.0f, 0.9999f);
        p.color = startColor;
    }
}

void ParticleSystem::Simulate(float dt) {
    if ((!playing_ && particles_.empty()) || dt <= 0) return;
    const Vec3 here = node->Position();
    Vec3 moved = here - last_;
    if (WorldMoved(moved)) {
        // Particles shift by the jump without the node's own way: at speed 5, dt 0.1 and moved
        // 1000.5 they shift by 1000, and 0.5 counts as movement.
        if (!local) for (Particle& p : particles_) p.at += moved - speed_ * dt;
        moved = speed_ * dt;
    }
    last_ = here;
    speed_ = moved / dt;

    Vec3 wind = drag > 0 && !local ? WindZone::Now() : Vec3(0), fall(0, -9.81f * gravity * dt, 0);
    if (local && gravity != 0) fall = glm::inverse(node->Rotation()) * fall;
    // The exponential gives the same slowing over a second at any frame rate, and never overshoots
    // the wind in a long step.
    const float taken = 1 - std::exp(-drag * dt), whirl = swirl * dt;
    for (Particle& p : particles_) {
        p.velocity += fall + (wind - p.velocity) * taken;
        if (whirl > 0) {
            const float t = p.age * 1.7f + p.chance * 100;
            p.velocity += whirl * Vec3(std::sin(t), 0.6f * std::sin(t * 1.3f + 1), std::cos(t * 0.8f));
        }
        p.at += p.velocity * dt;
        p.turn += p.spin * dt;
        p.age += dt;
    }
    std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });

    if (!playing_) return;
    if (emission) {
        owed_ += rate * dt + ratePerMetre * glm::length(moved);
        // After the loop above, since new ones already contain their share of this step.
        Start(owed_, dt);
        // 2.5 owed starts 2 and keeps 0.5. Whole ones that `most` refused are forgotten, so no
        // backlog bursts out later.
        owed_ -= std::floor(owed_);
    }
    played_ += dt;
    // With neither rate there is only the burst, so playing ends after one step.
    if ((seconds > 0 && played_ >= seconds) || (rate <= 0 && ratePerMetre <= 0)) playing_ = false;
}

ParticleSystem::Look ParticleSystem::LookOf(const Particle& p) const {
    const float part = std::min(p.age / p.life, 1.0f);
    Look look{p.size, p.turn, p.color * colorOverLife.Evaluate(part), {{0, 0}, {1, 1}}};
    if (!sizeOverLife.Empty()) look.size *= sizeOverLife.Evaluate(part);
    if (const int pictures = columns * rows; pictures > 1) {
        const float way = part * cycles - std::floor(part * cycles);
        // `chance` stays below 1, so the index stays below the number of pictures.
        int which = int(p.chance * float(pictures));
        if (cycles > 0) which = onlyRow < 0 ? int(way * float(pictures)) : onlyRow * columns + int(way * float(columns));
        // With 4 columns and 2 rows, picture 5 is column 1, row 1: its corner is at 0.25, 0.5.
        const Vec2 size(1 / float(columns), 1 / float(rows)), corner = Vec2(which % columns, which / columns % rows) * size;
        look.picture = {corner, corner + size};
    }
    return look;
}

void ParticleSystem::Fill() {
    const Mat4& toWorld = node->ToWorld();
    for (const Particle& p : particles_) {
        const Look look = LookOf(p);
        Vec3 at = p.at, way = p.velocity * stretch;
        if (local) {
            at = Vec3(toWorld * Vec4(at, 1));
            way = Vec3(toWorld * Vec4(way, 0));
        }
        if (grounded) at.y += look.size * 0.4f;
        const Vec2 size = look.picture.Size();
        Swarm::Add({Vec4(at, look.size * 0.5f), Vec4(way, look.turn), {look.color.r, look.color.g, look.color.b, look.color.a},
                    {look.picture.min.x, look.picture.min.y, size.x, size.y}}, at, look.size + glm::length(way));
    }
}

}  // namespace engine
