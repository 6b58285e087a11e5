/*
 * Does the work inside Start itself and leaves the report to a coroutine, which owns a copy of the
 * callback.
 */
#include "foundation/jobs/thread_runner.h"

namespace game {

static Task<> Report(std::function<void()> result) {
    co_await EndOfFrame();
    if (result) result();
}

void ThreadRunner::Start() {
    m_isDone = false;
    if (m_work) Guard("work", m_work);
    m_isDone = true;
    Report(m_result);
}

}  // namespace game
