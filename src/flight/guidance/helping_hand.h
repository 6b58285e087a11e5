#pragma once
#include "engine/engine.h"

namespace game {

class Aircraft;
class RW_ILS;
class TextMessagePool;

// The co-pilot's hand on the yoke, beside that of somebody who lands for the first time. The airplane follows both: left alone it stays on
// the way down and flares. He can steer away from it, but never turns it over. Whoever doesn't steer at all is not landed: the flight is
// lost shortly before the runway, and he reads what his hands are for.
//
// It is switched on for who learns to fly; a lesson that begins with something else switches it on itself, and has it fly until then.
class HelpingHand : public Component {
public:
    static constexpr float Touchdown = 300;                              // metres behind the threshold
    bool HasCompany() const;                                             // he has begun to steer, too

protected:
    void OnCreate() override;
    void OnLateUpdate() override;                                        // after the pilot has moved his hands

private:
    struct Held { float bank, pitch; };                                  // degrees to the right, and up
    // metres to the right of the runway's line, above it, behind its threshold
    Vec3 Place() const;
    float Heading() const;                                               // of its nose: degrees to the right of the runway's
    float Track() const;                                                 // the same of its way through the air
    float WantedHeading() const;
    Held Wanted() const;
    Held Now() const;
    bool ComesDown() const;                                              // towards the runway, and not yet past where one lands
    Vec2 Pilot() const;                                                  // what his hands do, -1 to 1: to the right, nose down

    void Fly() const;                                                    // alone
    void Help() const;
    void Steer(Vec2 pilot) const;                                        // on the ground
    void Judge() const;                                                  // at the touchdown: the marks are for what he did himself
    bool LeavesHimAlone();                                               // he has done nothing, and it is too late to begin

    Ref<Aircraft> m_plane;
    Ref<RW_ILS> m_runway;                                                // of this frame
    float m_steered = 0, m_waited = 0;                                   // seconds for which he did, and didn't
    bool m_judged = false;
    std::shared_ptr<TextMessagePool> m_reminder;
};

}  // namespace game
