#pragma once
#include "flight/guidance/curved_roll.h"

namespace game {

// Drives an airplane along a way over the airport, slowly around corners, and keeps it away from all others: whoever is nearer to where two
// ways meet goes first, the others wait. The player always goes first.
class TaxiDrive {
public:
    static constexpr int Samples = 14;                                   // places that it will be at, this far apart:
    static constexpr float Apart = 12;                                   // metres

    TaxiDrive() { all_.push_back(this); }
    ~TaxiDrive() { std::erase(all_, this); }
    TaxiDrive(const TaxiDrive&) = delete;

    void Begin(Node& airplane, std::vector<Vec3> path, float size, float run = 0);   // metres from tip to tip, the longer way; along the path
    void Push(Node& airplane, const RoundedWay& back, float size);       // backwards, tail first
    void End() { m_airplane = nullptr; }
    void Drive(float fastest, float dt);                                 // one step; m/s
    bool Drives() const { return bool(m_airplane); }
    bool Arrived() const { return m_run >= m_way.Length() - 0.1f; }
    float Speed() const { return m_speed; }
    float Run() const { return m_run; }
    float Waits() const { return m_waits; }                              // seconds that it stands because of others
    float Left() const { return m_way.Length() - m_run; }
    const RoundedWay& Way() const { return m_way; }

    // Does nobody come the other way on it, who couldn't be passed? Nor the player.
    static bool IsClear(const std::vector<Vec3>& path);
    static bool IsFree(Vec3 place, float room);                          // nobody stands there, or is about to
    static float SizeOf(const Node& airplane);

private:
    void Place();
    void Look();
    float RoomBefore(const Vec3* others, int count, float size, float order) const;
    Ref<Node> m_airplane;
    RoundedWay m_way;
    std::array<Vec3, Samples> m_ahead{};
    float m_run = 0, m_speed = 0, m_size = 36, m_room = 0, m_corner = 0, m_waits = 0, m_untilLook = 0;
    bool m_backwards = false;
    static inline std::vector<TaxiDrive*> all_;
    static inline int made_ = 0;
    const int m_number = ++made_;                                        // the older one goes first where nothing else decides
};

}  // namespace game
