#pragma once
#include "backend/titledata/level_data.h"

namespace game {

// One of the player's long goals: three levels, each with a reward to collect. Something to do with him again and again, so pages show how
// far he is.
class AchievementInfo {
public:
    INNER_ENUM(LevelStatus, NOT_COMPLETED, LEVEL_1, LEVEL_2, LEVEL_3)
    static inline Event<AchievementInfo&> AchievementUnlocked, AchievementUpdated;       // a level was reached; it was collected

    AchievementInfo(std::shared_ptr<AchievementData> data, LevelStatus collected) :
        id(data->AchievementID), status(collected), m_data(std::move(data)) {}
    std::string id;
    LevelStatus status;                               // what was collected
    int currProgress = 0, targetProgress = 0;         // towards the next level
    float normalizedProgress = 0;
    int reward = 0;                                   // hard currency, for the next level
    bool hasToCollect = false;

    std::string title() const;
    std::string desc() const;                         // with the next level's number
    std::string GetCurrProgress() const { return AsText(currProgress); }
    std::string GetTargetProgress() const { return AsText(targetProgress); }
    bool IsCompleted() const { return status == LevelStatus::LEVEL_3; }
    int GetCollectableCount() const { return Reached(m_progress) - int(status); }
    void UnlockNextLevel();                           // collected: the server is told by PlayerUtilsAPI::UnlockAchievement
    bool Update(int progress);                        // true when this reaches another level
    void Patch(std::shared_ptr<AchievementData> data) { m_data = std::move(data), Update(m_progress); }

private:
    int NextLevel() const { return std::min(int(status), 2); }
    int Reached(int progress) const;
    std::string AsText(int value) const;              // hours, or a short number
    std::shared_ptr<AchievementData> m_data;
    int m_progress = 0, m_reached = 0;
};

}  // namespace game
