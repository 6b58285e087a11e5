#include "flight/traffic/taxi_drive.h"

#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"
#include "world/navigation/rw_ils.h"

namespace game {

static constexpr float kCorner = 30, kGap = 12, kFree = 1e6f;            // metres: radius of its turns; between two that wait
static constexpr float kRunway = 60;                                     // from a runway's middle: who is farther doesn't disturb it
static bool Near(Vec3 a, Vec3 b, float metres) { return Square(a.x - b.x) + Square(a.z - b.z) < metres * metres; }

float TaxiDrive::SizeOf(const Node& airplane) {
    auto body = airplane.Get<Body>();
    return body ? std::max({body->size.x, body->size.z, 15.f}) : 36;
}

void TaxiDrive::Take(Node& airplane) {
    End();
    m_airplane = &airplane, m_size = SizeOf(airplane);
    m_run = m_speed = m_waits = 0;
}
void TaxiDrive::Begin(Node& airplane, std::vector<Vec3> path, float run, float speed) {
    Take(airplane);
    m_run = run, m_speed = speed, m_backwards = false;
    m_way.Set(std::move(path), kCorner);
    FindTracks();
    Look();
    Place();
}
void TaxiDrive::Push(Node& airplane, const RoundedWay& back) {
    Take(airplane);
    m_way = back, m_backwards = true;
    Look();
}
void TaxiDrive::End() {
    m_airplane = nullptr;
    std::erase_if(tracks_, [this](auto& track) { return track.a == this || track.b == this; });
}

// ---- Driving ---------------------------------------------------------------------------------------------------------------------------------------
void TaxiDrive::Drive(float fastest, float dt) {
    if (!m_airplane) return;
    if ((m_untilLook -= dt) <= 0) Look();
    constexpr float brakes = 2.5f, pulls = 1.2f;       // m/s2
    auto before = [&](float metres) { return std::sqrt(2 * brakes * std::max(metres, 0.f)); };
    const float wanted = std::min({fastest, m_corner, before(m_room), before(Left()) + 0.3f});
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

void TaxiDrive::Look() {
    m_untilLook = 0.2f;
    Vec3 way;
    for (int i = 0; i < Samples; ++i) m_ahead[size_t(i)] = m_way.At(m_run + float(i) * Apart, way);
    m_corner = kFree;
    for (size_t i = 1; i < 4; ++i) {
        const float turn = std::abs(CurvedRoll::signedAngle(m_ahead[i] - m_ahead[i - 1], m_ahead[i + 1] - m_ahead[i]));
        if (turn > 3) m_corner = std::min(m_corner, std::sqrt(1.6f * Apart / Radians(turn)));
    }
    m_room = std::min({RoomBeforeTracks(), RoomBeforePlayer(), RoomBeforePlayersWay(), RoomBeforeRunways()});
    for (TaxiDrive* other : all_)
        if (other != this && other->m_airplane && Near(other->m_ahead[0], m_ahead[0], 2 * Samples * Apart))
            m_room = std::min(m_room, RoomBefore(other->m_ahead.data(), Samples, other->m_size, m_number < other->m_number));
}

// ---- The others ---------------------------------------------------------------------------------------------------------------------------------------
// As far as it may drive without coming near to any of these places, unless it comes first there.
float TaxiDrive::RoomBefore(const Vec3* others, int count, float size, bool older) const {
    const float near = (m_size + size) / 2 + kGap;
    int mine = Samples, his = count;
    for (int i = 0; i < Samples; ++i)
        for (int j = 0; j < count; ++j) if (Near(others[j], m_ahead[size_t(i)], near)) mine = std::min(mine, i), his = std::min(his, j);
    if (mine == Samples) return kFree;
    if (mine == 0 && his == 0) {                       // side by side: whoever has the other before him waits
        const Vec3 to = others[0] - m_ahead[0];
        const bool before = glm::dot(to, m_ahead[1] - m_ahead[0]) > 0, seesMe = count > 1 && glm::dot(to, others[1] - others[0]) < 0;
        return before && (!seesMe || !older) ? 0 : kFree;
    }
    return mine < his || (mine == his && older) ? kFree : float(std::max(mine - 1, 0)) * Apart;
}

float TaxiDrive::RoomBeforePlayer() const {
    auto level = Level::ActiveLevel;
    auto player = level ? level->ActiveAircraft : Ref<Aircraft>();
    if (!player || player->Stato == eAereoState::INVOLO) return kFree;
    const Vec3 here = player->node->Position();
    auto* live = dynamic_cast<Level_LiveBase*>(level.Get());
    auto band = live ? live->taxiwayPathRibbon : nullptr;
    const auto at = band && band->IsActive ? band->Way().Nearest(here, 20) : RoundedWay::Place();
    Vec3 places[10], way;                              // he goes on along the band, elsewhere straight on; while he stands he lets others pass
    const int count = player->Velocita < 1 ? 1 : at.segment < 0 ? 6 : 10;
    for (int i = 0; i < count; ++i) places[i] = i && at.segment >= 0 ? band->Way().At(at.run + float(i) * Apart, way) : here + player->node->Forward() * (float(i) * Apart);
    const float near = (m_size + SizeOf(*player->node)) / 2 + kGap;
    const bool before = glm::dot(places[0] - m_ahead[0], m_ahead[1] - m_ahead[0]) > 0;
    for (int i = 0; i < Samples; ++i)
        for (int j = 0; j < count; ++j) if (Near(places[j], m_ahead[size_t(i)], near) && (i || before)) return float(std::max(i - 1, 0)) * Apart;
    return kFree;
}

// None drives onto a runway that the player needs.
float TaxiDrive::RoomBeforeRunways() const {
    for (auto& ils : RW_ILS::AllILSs) {
        if (!ils || !ils->IsRunwayBusy) continue;
        auto runway = ils->node->Parent() ? ils->node->Parent()->Get<BoxCollider>() : Ref<BoxCollider>();
        if (!runway) continue;
        const Vec3 middle = runway->node->Position(), axis = runway->node->Forward();
        auto on = [&](Vec3 at) {
            const float along = glm::dot(at - middle, axis);
            return std::abs(along) < runway->Size().z / 2 + kRunway && glm::length(Vec3(at.x - middle.x, 0, at.z - middle.z) - axis * along) < kRunway + m_size / 2;
        };
        for (int i = 1; i < Samples && !on(m_ahead[0]); ++i) if (on(m_ahead[size_t(i)])) return float(i - 1) * Apart;
    }
    return kFree;
}

// ---- Towards each other ---------------------------------------------------------------------------------------------------------------------------------
// Both ways go over the same points, but one of them backwards.
static bool Opposed(const std::vector<Vec3>& a, const std::vector<Vec3>& b, size_t (&from)[2], size_t (&to)[2]) {
    for (size_t i = 1; i < a.size(); ++i)
        for (size_t j = 1; j < b.size(); ++j) {
            if (!Near(a[i - 1], b[j], 1) || !Near(a[i], b[j - 1], 1)) continue;
            from[0] = i - 1, to[1] = j;
            while (i + 1 < a.size() && j > 1 && Near(a[i + 1], b[j - 2], 1)) ++i, --j;
            to[0] = i, from[1] = j - 1;
            return true;
        }
    return false;
}
void TaxiDrive::FindTracks() {
    size_t from[2], to[2];
    for (TaxiDrive* other : all_) {
        if (other == this || !other->m_airplane || other->m_backwards || !Opposed(m_way.points, other->m_way.points, from, to)) continue;
        tracks_.push_back({this, other, m_way.lenghts[from[0]], m_way.lenghts[to[0]], other->m_way.lenghts[from[1]], other->m_way.lenghts[to[1]]});
    }
}
float TaxiDrive::RoomBeforeTracks() {
    float room = kFree;
    for (Track& track : tracks_) {
        if (track.a != this && track.b != this) continue;
        const bool isA = track.a == this;
        TaxiDrive& other = isA ? *track.b : *track.a;
        const float near = (m_size + other.m_size) / 2 + kGap, from = isA ? track.aFrom : track.bFrom, hisFrom = isA ? track.bFrom : track.aFrom;
        if (other.m_run > (isA ? track.bTo : track.aTo) + near || m_run > (isA ? track.aTo : track.bTo)) continue;               // one is through
        const float left = from - near - m_run, his = hisFrom - near - other.m_run;
        constexpr float decide = 300;                  // metres before it
        if (!track.first && std::min(left, his) < decide) track.first = left < his || (left == his && m_number < other.m_number) ? this : &other;
        if (track.first && track.first != this) room = std::min(room, left);
    }
    return room;
}

// Before a stretch on which the player will come towards it, unless it is through long before him.
float TaxiDrive::RoomBeforePlayersWay() const {
    auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    using Phase = Level_LiveBase::Status;
    if (m_backwards || !live || !live->ActiveAircraft || (live->AircraftStatus() != Phase::TAXI_START && live->AircraftStatus() != Phase::TAXI_END)) return kFree;
    std::vector<Vec3> player;
    for (int i = std::max(Level_LiveBase::NextTaxiwayPointIndex - 1, 0); i < live->TaxiwayPointCount(); ++i) player.push_back(live->GetTaxyWayPoint(i));
    size_t from[2], to[2];
    if (!Opposed(m_way.points, player, from, to)) return kFree;
    const float left = m_way.lenghts[from[0]] - m_size - kGap - m_run, through = m_way.lenghts[to[0]] - m_run;
    if (left < 0) return kFree;
    constexpr float fast = 15, spare = 15;             // m/s, seconds
    const float speed = live->ActiveAircraft->Velocita, way = glm::distance(live->ActiveAircraft->node->Position(), player[from[1]]);
    return speed < 0.5f || through / fast + spare < way / std::max(speed, 8.f) ? kFree : left;
}
bool TaxiDrive::FacesPlayer() const {
    auto level = Level::ActiveLevel;
    if (!m_airplane || !level || !level->ActiveAircraft) return false;
    const Node& player = *level->ActiveAircraft->node;
    const Vec3 way = player.Position() - m_airplane->Position();
    return glm::length(way) < 150 && glm::dot(way, m_airplane->Forward()) > 0 && glm::dot(player.Forward(), m_airplane->Forward()) < -0.5f;
}

bool TaxiDrive::MayStandAt(float run) const {
    for (const Track& track : tracks_) {
        const bool isA = track.a == this;
        if (!isA && track.b != this) continue;
        const TaxiDrive& other = isA ? *track.b : *track.a;
        const float near = (m_size + other.m_size) / 2 + kGap;
        if (other.m_run < (isA ? track.bTo : track.aTo) + near && run > (isA ? track.aFrom : track.bFrom) - near && run < (isA ? track.aTo : track.bTo)) return false;
    }
    return true;
}
bool TaxiDrive::IsFree(Vec3 place, float room) {
    for (TaxiDrive* other : all_) if (other->m_airplane) for (int i = 0; i < 5; ++i) if (Near(other->m_ahead[size_t(i)], place, room + other->m_size / 2)) return false;
    auto level = Level::ActiveLevel;
    return !level || !level->ActiveAircraft || !Near(level->ActiveAircraft->node->Position(), place, room + 60);
}
bool TaxiDrive::IsQuiet(Vec3 place, float room) {
    constexpr float soon = 500;                        // metres
    for (TaxiDrive* other : all_) {
        if (!other->m_airplane) continue;
        for (size_t i = 0; i < other->m_way.points.size(); ++i)
            if (Near(other->m_way.points[i], place, room) && other->m_way.lenghts[i] > other->m_run - room && other->m_way.lenghts[i] < other->m_run + soon) return false;
    }
    return IsFree(place, room);
}

}  // namespace game
