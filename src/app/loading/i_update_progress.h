#pragma once

namespace game {

// Whoever shows how far something is: the world and the boot page report to it.
struct IUpdateProgress {
    virtual ~IUpdateProgress() = default;
    virtual void UpdateProgress(float complete) = 0;                     // 0 to 1
    virtual void Completed() = 0;
};

}  // namespace game
