#pragma once
#include "flight/guidance/curved_roll.h"

namespace game {

// Drives an airplane along a way over the airport, slowly around corners, and keeps it away from all others. Whoever is nearer to where two
// ways meet goes first, the others wait. Where one would come towards another, only one of them drives, and the other one waits before it:
// as trains do on a single track. The player always goes first.
class TaxiDrive {
public:
    static constexpr int Samples = 14;                                   // places that it will be at, this far apart:
    static constexpr float Apart = 12;                                   // metres

    TaxiDrive() { all_.push_back(this); }
    ~TaxiDrive() { End(), std::erase(all_, this); }
    TaxiDrive(const TaxiDrive&) = delete;

    void Begin(Node& airplane, std::vector<Vec3> path, float run = 0, float speed = 0);       // metres along the path; m/s
    // Backwards, tail first; from there it will drive on along that path. False: others come along there.
    bool Push(Node& airplane, const RoundedWay& back, std::vector<Vec3> path);
    void End();
    void Drive(float fastest, float dt);                                 // one step; m/s
    bool Drives() const { return bool(m_airplane); }
    bool Arrived() const { return m_run >= m_way.Length() - 0.1f; }
    float Speed() const { return m_speed; }
    float Run() const { return m_run; }
    float Left() const { return m_way.Length() - m_run; }
    float Waits() const { return m_waits; }                              // seconds that it stands because of others
    bool FacesPlayer() const;                                            // who comes towards it, so that neither can go on
    const RoundedWay& Way() const { return m_way; }

    bool MayStandAt(float run) const;                                    // nobody is about to come towards it there
    static bool IsFree(Vec3 place, float room);                          // nobody stands there, or is about to
    static float SizeOf(const Node& airplane);                           // metres from tip to tip, the longer way
    static float SpanOf(const Ref<Node>& airplane);                      // metres between its wing tips; of none: of a usual one

private:
    struct Single {                                    // a stretch that two drive on in opposite directions; metres along the way of each
        TaxiDrive *a, *b;
        float aFrom, aTo, bFrom, bTo;
        TaxiDrive* first = nullptr;                    // who may drive there
    };
    void Take(Node& airplane);
    void Place();
    void Look();
    void FindTracks();
    const RoundedWay& Track() const { return m_backwards ? m_next : m_way; }         // it drives there forwards, now or later,
    float RunOfTrack() const { return m_backwards ? m_run - m_way.Length() : m_run; }        // and is so far along it
    float RoomBefore(const TaxiDrive& other) const;
    float RoomBeforeTracks();
    float RoomBeforePlayer() const;
    float RoomBeforePlayersWay() const;
    float RoomBeforeRunways() const;
    Ref<Node> m_airplane;
    RoundedWay m_way, m_next;
    std::array<Vec3, Samples> m_ahead{};
    float m_run = 0, m_speed = 0, m_size = 36, m_room = 0, m_corner = 0, m_waits = 0, m_untilLook = 0;
    bool m_backwards = false;
    const int m_number = ++made_;                      // the older one goes first where nothing else decides
    static inline std::vector<TaxiDrive*> all_;
    static inline std::vector<Single> tracks_;
    static inline int made_ = 0;
};

}  // namespace game
