#include "flight/traffic/taxi_drive.h"

#include "flight/levels/level_live_base.h"
#include "world/navigation/rw_ils.h"

namespace game {

static constexpr float kCorner = 30, kGap = 12, kFree = 1e6f;            // metres: radius of its turns; between two that wait
static constexpr float kRunway = 60;                                     // from a runway's middle: who is farther doesn't disturb it

float TaxiDrive::SizeOf(const Node& airplane) {
    auto body = airplane.Get<Body>();
    return body ? std::max({body->size.x, body->size.z, 15.f}) : 36;
}

void TaxiDrive::Begin(Node& airplane, std::vector<Vec3> path, float size, float run) {
    m_airplane = &airplane, m_size = size, m_run = run, m_backwards = false;
    m_way.Set(std::move(path), kCorner);
    m_speed = m_waits = 0;
    Look();
    Place();
}
void TaxiDrive::Push(Node& airplane, const RoundedWay& back, float size) {
    m_airplane = &airplane, m_size = size, m_run = m_speed = m_waits = 0, m_way = back, m_backwards = true;
    Look();
}

// ---- Driving ---------------------------------------------------------------------------------------------------------------------------------------
void TaxiDrive::Drive(float fastest, float dt) {
    if (!m_airplane) return;
    if ((m_untilLook -= dt) <= 0) Look();
    constexpr float brakes = 2.5f, pulls = 1.2f;       // m/s2
    const float wanted = std::min({fastest, m_corner, std::sqrt(2 * brakes * std::max(m_room, 0.f)), std::sqrt(2 * brakes * std::max(Left(), 0.f)) + 0.3f});
    m_speed = MoveTowards(m_speed, wanted, (wanted < m_speed ? 2 * brakes : pulls) * dt);
    m_waits = m_speed < 0.1f && m_room < 1 ? m_waits + dt : 0;
    const float way = std::min(m_speed * dt, Left());
    m_run += way, m_room -= way;
    Place();
}
void TaxiDrive::Place() {
    Vec3 way;
    m_airplane->SetPosition(m_way.At(m_run, way));
    if (m_backwards) way = -way;
    m_airplane->SetRotation(FromEuler({0, Degrees(std::atan2(way.x, way.z)), 0}));
}

// ---- The others ---------------------------------------------------------------------------------------------------------------------------------------
// As far as it may drive without coming near to any of these places, unless it comes first there.
float TaxiDrive::RoomBefore(const Vec3* others, int count, float size, float order) const {
    const float near = (m_size + size) / 2 + kGap;
    int mine = Samples, his = count;
    for (int i = 0; i < Samples; ++i)
        for (int j = 0; j < count; ++j) {
            const Vec3 way = others[j] - m_ahead[size_t(i)];
            if (way.x * way.x + way.z * way.z < near * near) mine = std::min(mine, i), his = std::min(his, j);
        }
    if (mine == Samples) return kFree;
    if (mine == 0 && his == 0) {                       // side by side: whoever has the other before him waits
        const Vec3 to = others[0] - m_ahead[0];
        const bool before = glm::dot(to, m_ahead[1] - m_ahead[0]) > 0, seesMe = glm::dot(to, others[1] - others[0]) < 0;
        return before && (!seesMe || order > 0) ? 0 : kFree;
    }
    const bool first = float(mine) < float(his) || (mine == his && order < 0);
    return first ? kFree : float(mine - 1) * Apart;
}

void TaxiDrive::Look() {
    m_untilLook = 0.2f;
    Vec3 way;
    for (int i = 0; i < Samples; ++i) m_ahead[size_t(i)] = m_way.At(m_run + float(i) * Apart, way);
    m_corner = kFree;
    for (size_t i = 1; i < 4; ++i) {
        const float turn = std::abs(CurvedRoll::signedAngle(m_ahead[i] - m_ahead[i - 1], m_ahead[i + 1] - m_ahead[i]));
        if (turn > 3) m_corner = std::min(m_corner, std::sqrt(1.6f * Apart / Radians(turn)));
    }

    m_room = kFree;
    for (TaxiDrive* other : all_) {
        if (other == this || !other->m_airplane || glm::distance(other->m_ahead[0], m_ahead[0]) > 2 * Samples * Apart) continue;
        m_room = std::min(m_room, RoomBefore(other->m_ahead.data(), Samples, other->m_size, m_number < other->m_number ? -1.f : 1.f));
    }
    auto level = Level::ActiveLevel;
    if (auto player = level ? level->ActiveAircraft : Ref<Aircraft>(); player && player->Stato != eAereoState::INVOLO) {
        Vec3 places[6];                                // he goes on as he does now; while he stands he lets others pass
        const int count = player->Velocita < 1 ? 1 : 6;
        for (int i = 0; i < count; ++i) places[i] = player->node->Position() + player->node->Forward() * (float(i) * Apart);
        const float size = SizeOf(*player->node), near = (m_size + size) / 2 + kGap;
        for (int i = 0; i < Samples; ++i)
            for (int j = 0; j < count; ++j) {
                const Vec3 off = places[j] - m_ahead[size_t(i)];
                if (off.x * off.x + off.z * off.z < near * near && (i || glm::dot(places[0] - m_ahead[0], m_ahead[1] - m_ahead[0]) > 0)) m_room = std::min(m_room, float(std::max(i - 1, 0)) * Apart);
            }
    }
    for (auto& ils : RW_ILS::AllILSs) {                // nor onto a runway that the player needs
        if (!ils || !ils->IsRunwayBusy) continue;
        auto runway = ils->node->Parent() ? ils->node->Parent()->Get<BoxCollider>() : Ref<BoxCollider>();
        if (!runway) continue;
        const Vec3 middle = runway->node->Position(), axis = runway->node->Forward();
        auto on = [&](Vec3 at) {
            const float along = glm::dot(at - middle, axis);
            return std::abs(along) < runway->Size().z / 2 + kRunway && glm::length(Vec3(at.x - middle.x, 0, at.z - middle.z) - axis * along) < kRunway + m_size / 2;
        };
        for (int i = 1; i < Samples && !on(m_ahead[0]); ++i) if (on(m_ahead[size_t(i)])) { m_room = std::min(m_room, float(i - 1) * Apart); break; }
    }
}

// ---- Before it starts ------------------------------------------------------------------------------------------------------------------------------------
static bool Opposed(const std::vector<Vec3>& path, const std::vector<Vec3>& other, size_t from) {
    auto same = [](Vec3 a, Vec3 b) { return std::abs(a.x - b.x) + std::abs(a.z - b.z) < 1; };
    for (size_t i = 1; i < path.size(); ++i)
        for (size_t j = from + 1; j < other.size(); ++j) if (same(path[i - 1], other[j]) && same(path[i], other[j - 1])) return true;
    return false;
}
bool TaxiDrive::IsClear(const std::vector<Vec3>& path) {
    for (TaxiDrive* other : all_) if (other->m_airplane && !other->Arrived() && Opposed(path, other->m_way.points, size_t(std::max(other->m_way.LastBefore(other->m_run), 0)))) return false;
    auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    using Phase = Level_LiveBase::Status;
    if (!live || (live->AircraftStatus() != Phase::TAXI_START_GATE && live->AircraftStatus() != Phase::TAXI_START && live->AircraftStatus() != Phase::TAXI_END)) return true;
    std::vector<Vec3> player;
    for (int i = std::max(Level_LiveBase::NextTaxiwayPointIndex - 1, 0); i < live->TaxiwayPointCount(); ++i) player.push_back(live->GetTaxyWayPoint(i));
    return !Opposed(path, player, 0);
}
bool TaxiDrive::IsFree(Vec3 place, float room) {
    for (TaxiDrive* other : all_) if (other->m_airplane) for (int i = 0; i < 5; ++i) if (glm::distance(other->m_ahead[size_t(i)], place) < room + other->m_size / 2) return false;
    auto level = Level::ActiveLevel;
    return !level || !level->ActiveAircraft || glm::distance(level->ActiveAircraft->node->Position(), place) > room + 60;
}

}  // namespace game
