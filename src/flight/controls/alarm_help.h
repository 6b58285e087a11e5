#pragma once
#include "engine/engine.h"

namespace game {

// What helps against an alarm: a panel, and on it a control with the way to move it.
struct AlarmHelp {
    int panel = 0;
    std::string control = "", verb = "click0";
    bool isDone = false;                                                 // or is being done: nobody has to be led there any more
    std::function<void()> byCoPilot = {};                                // where it can't wait for who doesn't find it

    bool operator==(const AlarmHelp& other) const { return control == other.control && verb == other.verb; }
    static std::optional<AlarmHelp> Against(const std::string& alarm);   // a key of GUI_Alarm_Manager
};

}  // namespace game
