#pragma once

namespace engine {

// For work that can wait. It gets a little of each frame, all of it together, so that no frame takes much longer than those around it:
//     for (auto& row : rows) {
//         while (!SpareTime::Left()) co_await NextFrame();
//         Show(row);
//     }
struct SpareTime {
    static constexpr double Usual = 0.002, InFlight = 0.00005;           // seconds of a frame
    static inline double share = Usual;
    static inline bool isEndless = false;              // for tests: a frame brings the same on each machine, however busy that is
    static bool Left();                                // in this frame, for one more step; always for one
};

}  // namespace engine
