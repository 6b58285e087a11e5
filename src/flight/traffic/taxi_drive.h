#pragma once
#include "flight/guidance/curved_roll.h"

namespace game {

// Drives an airplane along a way over the airport, slowly around corners, and keeps it away from all others. As with trains, each has leave for a
// stretch before it, into which nobody else drives meanwhile. It gets more only if all could still come to their ends afterwards, one after the
// other: so nobody ever waits for somebody who waits for him. The player is one of them and asks for nothing: he has leave for as much as is free
// before him, and as soon as he has to wait he comes first. Where he has driven against the stream, those who face him are towed back.
class TaxiDrive {
public:
    TaxiDrive() = default;
    ~TaxiDrive() { End(); }
    TaxiDrive(const TaxiDrive&) = delete;

    void Begin(Node& airplane, std::vector<Vec3> path, float speed = 0); // m/s. From a runway it has leave to get off it at once
    // The same for one who has not landed yet: others make room in time. False: there would be none.
    bool Expect(Node& airplane, std::vector<Vec3> path);
    bool JumpTo(float run);                                              // metres along the path. False: there it would be in others' way, or they in its
    // First backwards, tail first, and from there along that path. False: others need that place.
    bool Push(Node& airplane, const RoundedWay& back, std::vector<Vec3> path);
    void End();
    void Drive(float fastest, float dt, float farthest = 1e6f);          // one step; m/s; metres that it may still drive for now
    bool Drives() const { return bool(m_airplane); }
    bool Arrived(float almost = 0.1f) const { return m_run >= m_way.Length() - almost; }
    float Speed() const { return std::abs(m_speed); }
    float Run() const { return m_run; }                                  // below 0 it is still being pushed
    float Left() const { return m_way.Length() - m_run; }
    float Waits() const { return m_waits; }                              // seconds that it stands because of others
    bool IsBack() const { return m_push.Length() > 0 && m_here == 0 && m_leave == 0; }           // at the gate from which it was pushed
    bool TakesAll();                                                     // leave for all of its way at once. False: others need it
    void Leaves();                                                       // its gate: it can't be towed back there
    const RoundedWay& Way() const { return m_way; }

    // The player was told to stop there: what lies behind it is free for others. None: he may go on.
    static void StopPlayer(std::optional<Vec3> there);
    static bool PlayerIsStuck();                                         // he has stood behind others for so long that they won't get away
    static std::vector<Ref<Node>> AgainstPlayer();                       // airplanes that would meet him nose to nose, and those that keep him from going on
    static int To(uint32_t runway);                                      // how many drive there,
    static int From(uint32_t runway);                                    // or come from there
    static bool IsCrossed(uint32_t runway);                              // somebody has leave to drive across it
    static float SizeOf(const Node& airplane);                           // metres from tip to tip, the longer way
    static float SpanOf(const Ref<Node>& airplane);                      // metres between its wing tips; of none: of a usual one

private:
    static constexpr float Apart = 12;                                   // metres between the places of a way
    struct Spot {
        Vec2 at;
        float run;
        bool stops;                                                      // it may wait there: not half out of its gate, and on no runway
        uint32_t runway;                                                 // on which it lies; 0: none
    };
    void Take(Node& airplane);
    void SetWay(std::vector<Vec3> path);
    void IsPushed(const RoundedWay& back, std::vector<Vec3> path);       // with leave for all of that
    void SetPlaces();
    size_t PlaceAt(float run) const;                                     // the last one before it
    Vec3 At(float run, Vec3& way) const;                                 // also a little before and behind its way
    void Place();
    void Look(float farthest);
    float Between(const TaxiDrive& other) const;                         // metres that their middles keep between each other
    size_t NextNear(Vec2 there, float metres, size_t i) const;
    bool IsFree(size_t place, size_t from) const;
    bool GoesOn(const TaxiDrive* first);                                 // it has leave up to the next place where it may wait
    void MakeRoom(const TaxiDrive& first);
    const TaxiDrive* First() const;                                      // of the others
    bool IsInWayOf(const TaxiDrive& other) const { return Through(nullptr, this), !other.m_through; }       // he can't come to his end before this one drives on
    bool IsStuck() const { return Through(), !m_through; }               // it can't come to its end, whoever drives first
    bool StandsBefore(const TaxiDrive& other) const;                     // where its leave ends the other one can't pass
    void Settle();                                                       // who stands before whom, after its leave has changed
    // How many come to their ends, if those two are not there and that one stays where it is.
    static int Through(const TaxiDrive* without = nullptr, const TaxiDrive* stays = nullptr, const TaxiDrive* orThis = nullptr);
    static int Trouble(const TaxiDrive* without = nullptr);              // more of it: more who can't come to their ends. What the player does is no excuse
    static void TakePlayer();
    bool MeetsPlayer(size_t from, size_t to) const;                      // driving on there it would come onto his way, and be against him before it has left that
    static TaxiDrive& Player();

    float RoomBeforePlayer() const;
    float RoomBeforeRunways() const;
    Ref<Node> m_airplane;
    RoundedWay m_way, m_push;
    std::vector<Spot> m_places;                                          // on its whole way, the push included
    size_t m_here = 0, m_leave = 0, m_first = 0;                         // of them: where it is; how far it may drive, also backwards; the first that is left
    std::vector<const TaxiDrive*> m_before;                              // who stands before it
    std::array<Vec3, 14> m_ahead{};                                      // where it will be soon
    float m_run = 0, m_speed = 0, m_pull = 0, m_size = 36, m_room = 0, m_corner = 0, m_waits = 0, m_untilLook = 0;
    bool m_refused = false, m_held = false;                              // others don't let it go on; the player or a runway doesn't
    mutable bool m_through = false;
    static inline std::vector<TaxiDrive*> all_;                          // that drive now
};

}  // namespace game
