#pragma once
#include "foundation/singleton.h"

namespace game {

// Moves the world's clock on, frame by frame, and decides what happens when the player comes back to the game: after some minutes it starts
// again, as the day's flights and offers have changed.
class TimeManager : public SingletonScript<TimeManager> {
public:
    static constexpr double LIMIT_SECONDS = 300, TOLLERANCE = 2;         // the second: by which clock and counter may differ

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void CatchUp();
    void OnPaused(bool paused);
    void ComeBack();
    bool m_isBack = false;
    double m_onPauseRealTimeSinceStartUp = 0;
    std::optional<DateTime> m_onPauseSystemDate;
};

}  // namespace game
