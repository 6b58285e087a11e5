#pragma once
#include "app/loading/i_update_progress.h"
#include "world/places/rw_coordinate.h"
#include "world/terrain/land.h"

namespace game {

// What the three ways of showing the ground have in common. Each has land of its own, which it can build before it is needed: so in flight
// one takes over from another without anybody noticing.
class GroundManager : public Component {
public:
    bool Loaded = false, IsLoading = false;

    virtual void Prepare(const RW_Coordinate& around) = 0;               // builds the land there, unseen
    virtual bool Prepared() const { return m_prepared && m_index == Steps && m_land->Ready(); }
    virtual void LoadWorld(Ref<IUpdateProgress> updateProgress);         // around the world manager's place; at once when it was prepared
    void Finish();                                                       // what is being loaded, in this call
    bool Hurries() const { return m_hurries; }                           // Finish() runs
    // soon it is unloaded: what nobody sees can go, a little in each frame
    virtual Task<> Leave() { return {}; }
    virtual void Unload();
    // Metres in the scene, x east and z north.
    virtual Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const = 0;
    virtual RW_Coordinate CoordsFromWorldPosition(Vec3 position) const = 0;
    float North(const RW_Coordinate& at) const;                          // where it lies in the scene there, radians clockwise from z
    const Land& GetLand() const { return *m_land; }
    Land& GetLand() { return *m_land; }

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void Begin(Land::Frame frame, const RW_Coordinate& around);          // frame.pattern is added: as the present land has it
    virtual Land::Frame MakeFrame() const = 0;
    virtual void LoadStep(int step) {}                                   // unseen, one a frame, from 0 to Steps - 1
    virtual bool ElementsReady() const { return true; }                  // what else has to be there
    virtual void FinishElements() {}                                     // in this call
    virtual void Complete() {}                                           // all of it is
    virtual bool AllStands() const { return true; }                      // what Complete() began is there, too: the flight can begin
    virtual float Progress(float done) const { return done; }            // for the loading page
    float Done() const;                                                  // by the time that each part takes, 0 to 1
    static constexpr int Steps = 10;

    Ref<Land> m_land;
    int m_index = 0;
    bool m_prepared = false, m_hurries = false;
    Ref<IUpdateProgress> m_progress;
};

}  // namespace game
