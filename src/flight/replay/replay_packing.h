#pragma once
#include "flight/replay/replay_serialization.h"

namespace game {

// A recording has thirty frames a second. A file leaves out what an object was like wherever a straight line between its neighbours tells
// it.
class ReplayPacking {
public:
    static constexpr int LongestGap = 15;                                // frames
    // the rest is rounded; the recording stays as it is
    static std::vector<ReplayFrame_Ser> ThinOut(const std::vector<ReplayFrame_Ser>& replay);
    static void FillIn(std::vector<ReplayFrame_Ser>& replay);            // what was left out
    static bool IsSound(const ObjectFrame& frame);                       // no number that no flight can have
};

}  // namespace game
