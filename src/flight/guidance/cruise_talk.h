#pragma once
#include "flight/overlay/text_message_entity.h"
#include "world/places/rw_coordinate.h"

#include <set>

namespace game {

// Company on a long way: what lies below, how the weather is where one lands, who flies past. Each thing is said once in a flight, while it
// is true, and only when nothing else matters; after a very long silence some are news again.
class CruiseTalk : public Component {
public:
    // Seconds of the player's own time from one remark to the next, and from what others say: fast time brings no more of them. What can
    // be said at any time waits for a longer silence, in fast time for half of it.
    static constexpr float Silence = 75, LongSilence = 300, AfterOthers = 12;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    bool NothingElseMatters() const;
    void LookAround();
    float WayLeft() const;                             // metres, to where he lands

    // Each has something to say, or not. The last ones are true for a long while.
    bool TellOfDescent();
    bool TellOfHalfWay();
    bool TellOfAirplane();
    bool TellOfCoast();
    bool TellOfMountain();
    bool TellOfCity();
    bool TellOfSun();
    bool TellOfHighLand();
    bool TellOfWeather();
    bool TellOfArrival();
    bool TellOfCabin();
    bool TellOfCold();

    float Aside(const RW_Coordinate& place) const;     // degrees from the nose, to the right
    bool Show(const std::string& name, const RW_Coordinate& place);      // the side on which it is seen
    bool Say(const std::string& subject, const char* key, std::vector<Arg> values = {},
        TextMessageEntity::Character who = TextMessageEntity::Character::CoPilot);

    RW_Coordinate m_here;
    float m_heading = 0;                               // degrees from north
    float m_silent = 0, m_untilLook = 0;               // seconds
    float m_sun = 0;                                   // its last height, degrees
    std::set<std::string> m_said;
};

}  // namespace game
