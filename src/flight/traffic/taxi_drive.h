#pragma once
#include "flight/guidance/curved_roll.h"

namespace game {

// Drives an airplane along a way over the airport, slowly around corners, and keeps it away from all others. As with trains, each has leave for a
// stretch before it, into which nobody else drives meanwhile. It gets more only if all could still come to their ends afterwards, one after the
// other: so nobody ever waits for somebody who waits for him. The player asks for no leave: the others keep out of his way.
class TaxiDrive {
public:
    TaxiDrive() = default;
    ~TaxiDrive() { End(); }
    TaxiDrive(const TaxiDrive&) = delete;

    void Begin(Node& airplane, std::vector<Vec3> path, float speed = 0); // m/s
    bool JumpTo(float run);                                              // metres along the path. False: there it would be in others' way, or they in its
    // Backwards, tail first; from there it will drive on along that path. False: others need that place.
    bool Push(Node& airplane, const RoundedWay& back, std::vector<Vec3> path);
    void End();
    void Drive(float fastest, float dt, float farthest = 1e6f);          // one step; m/s; metres that it may still drive for now
    bool Drives() const { return bool(m_airplane); }
    bool Arrived() const { return m_run >= m_way.Length() - 0.1f; }
    float Speed() const { return m_speed; }
    float Run() const { return m_run; }
    float Left() const { return m_way.Length() - m_run; }
    float Waits() const { return m_waits; }                              // seconds that it stands because of others
    bool FacesPlayer() const;                                            // who comes towards it, so that neither can go on
    bool IsStuck() const { return m_airplane && (Through(), !m_through); }           // it can't come to its end, whoever drives first
    const RoundedWay& Way() const { return m_way; }

    static float SizeOf(const Node& airplane);                           // metres from tip to tip, the longer way
    static float SpanOf(const Ref<Node>& airplane);                      // metres between its wing tips; of none: of a usual one

private:
    static constexpr float Apart = 12;                                   // metres between the places of a way
    using Places = std::vector<Vec2>;
    void Take(Node& airplane);
    void SetPlaces(std::initializer_list<const RoundedWay*> ways);
    void Place();
    void Look(float farthest);
    float Between(const TaxiDrive& other) const;                         // metres that their middles keep between each other
    bool IsFree(size_t place, std::optional<Vec2> from) const;
    bool GoesOn();                                                       // it has leave for one more place
    const TaxiDrive* First() const;                                      // of the others
    bool IsInWayOf(const TaxiDrive& other) const { return Through(nullptr, this), !other.m_through; }       // he can't come to his end before this one drives on
    bool StandsBefore(const TaxiDrive& other) const;                     // where its leave ends the other one can't pass
    void Settle();                                                       // who stands before whom, after its leave has changed
    static int Through(const TaxiDrive* without = nullptr, const TaxiDrive* stays = nullptr);            // how many come to their ends
    static int Stuck(const TaxiDrive* without = nullptr) { return int(all_.size()) - (without ? 1 : 0) - Through(without); }
    static void TakePlayer();

    float RoomBeforePlayer() const;
    float RoomBeforePlayersWay() const;
    float RoomBeforeRunways() const;
    Ref<Node> m_airplane;
    RoundedWay m_way;
    Places m_places;                                                     // on its whole way, also after a push
    size_t m_here = 0, m_leave = 0;                                      // of them: where it is, and how far it may drive
    std::vector<const TaxiDrive*> m_before;                              // who stands before it
    std::array<Vec3, 14> m_ahead{};                                      // where it will be soon
    float m_run = 0, m_speed = 0, m_size = 36, m_room = 0, m_corner = 0, m_waits = 0, m_untilLook = 0;
    bool m_backwards = false, m_refused = false, m_held = false;         // others don't let it go on; the player or a runway doesn't
    mutable bool m_through = false;
    static inline std::vector<TaxiDrive*> all_;                          // that drive now
};

}  // namespace game
