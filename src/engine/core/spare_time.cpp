#include "engine/core/spare_time.h"
#include "engine/core/time.h"

#include <chrono>
#include <utility>

namespace engine {

bool SpareTime::Left() {
    using Machine = std::chrono::steady_clock;
    static uint64_t frame = 0;
    static Machine::time_point until;
    if (isEndless) return true;
    if (std::exchange(frame, Time::frame) == Time::frame) return Machine::now() < until;
    until = Machine::now() + std::chrono::duration_cast<Machine::duration>(std::chrono::duration<double>(share));
    return true;
}

}  // namespace engine
