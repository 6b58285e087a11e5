#pragma once
#include "flight/controls/input_manager.h"
#include "flight/guidance/guidance_ribbon.h"
#include "flight/levels/level.h"

#include "../manner.h"
#include "../pointer.h"

#include <set>

namespace game {

class Level_LiveBase;

// Flies any flight of the schedule from its start to the debrief, as a player does: he looks at the way ahead, the instruments and the
// messages four times a second, and moves sticks, levers and switches.
class Player {
public:
    explicit Player(Level& flight);                    // of the schedule
    ~Player();
    void Fly();                                        // once a frame
    bool Done() const { return Master::GameState == eGameState::WIN || Master::GameState == eGameState::GAMEOVER; }
    std::string Report() const;                        // where he is, and what he is doing

    Manner manner;                                     // usually he does his best
    float mostBank = 0, offCentre = 0;                 // degrees; metres from the middle of the runway, rolling
    std::set<std::string> notThere;                    // controls that he was asked for, and didn't find on the screen

private:
    void Look();
    void TakeOff();
    void FollowWay();
    void Land(const RW_ILS& runway);
    void RollOut();
    void Taxi();
    void Park();
    void StartEngines();
    void StopEngines();
    void Listen();                                     // to what he is told
    bool KnowsTo(const char* pattern) const;           // he does it by himself, or somebody has said so in this flight
    bool Heard(const char* key) const;                 // and has had time to find the switch
    bool Finds(const std::string& control);            // on the screen
    void FollowHand();                                 // what it points at on the screen, he moves as the words say
    void Mend();                                       // what has failed and can be mended from his seat
    void RestartLeakingEngine();
    void MoveFuel();
    void Escape();
    bool ObeyTower();                                  // true: it wants something else than the way

    void Speed(float wanted);
    void Thrust(float wanted);                         // 0 to 1
    void MindThrust(float above);                      // metres that he has to climb
    void Climb(float wanted);                          // m/s
    float Swing() const;                               // -1 to 1
    void Heading(float wanted);                        // degrees
    void DriveTo(Vec3 point, float speed);
    std::optional<Vec3> Ahead(const GuidanceRibbon& band, float metres) const;       // where the band leads that he sees
    void Stick(float across, float down);              // -1 to 1: to the right, nose down
    void Roll(float right);
    void Pull(float up);
    void Tilt(Vec2 held);                              // degrees to the right, and up
    void Tap(float since);                             // 0 to 1: how much of the time between two looks has passed
    void Brakes(float value);
    bool AllEnginesRun() const;
    float Bank() const;
    float Pitch() const;
    float Nose() const;                                // degrees, the heading
    Ref<RW_ILS> Runway() const;                        // that he is to land on

    Level_LiveBase& level;
    Aircraft& plane;
    InputManager& hands;
    std::string doing;
    float power = 0, askedPower = 1;
    int frames = 0;
    std::optional<Pointer> pointer;
    Vec2 taps{0};                                      // parts of that time for which he holds a key
    Vec2 held{0};                                      // degrees that he wants the airplane to lie, to the right and up
    bool flared = false, landsLong = false, goesAround = false, goesBack = false, rejects = false, stalls = false, dives = false,
         escapes = false, turnsKnobs = false, crossed = false;
    float drift = 0;                                   // degrees that he steers against, since he does not get onto the runway's line
    float climbsUntil = 0;                             // seconds of the level: once more round
    float waitsUntil = 0;                              // seconds of the level: for his clearance
    RoundedWay taxiway;                                // the yellow line goes on where the band ends
    bool isToStop = false;                             // at the signs: somebody crosses his way
    std::string heard;                                 // the key of the last message
    struct Message { float at; std::string key, text; };                 // seconds of the level
    std::vector<Message> told;                         // all of them
    float searches = 0;                                // seconds
    std::shared_ptr<LevelStep> order;                  // that the tower has given him last
    float orderedAt = 0;
};

}  // namespace game
