#pragma once
#include "engine/engine.h"

namespace game {

// Does one piece of work at once and reports it at the end of the frame. Work that fails is logged and reported, too: whoever waits
// for the report looks at what came out.
class ThreadRunner {
public:
    ThreadRunner(std::function<void()> work, std::function<void()> result) : m_work(std::move(work)), m_result(std::move(result)) {}

    void Start();
    void Stop() { m_isDone = true; }                  // whatever the work is doing, nobody waits for it any more
    bool isRunning() const { return !m_isDone; }

private:
    std::function<void()> m_work, m_result;
    bool m_isDone = true;
};

}  // namespace game
