#pragma once
#include "backend/titledata/datasets.h"
#include "foundation/singleton.h"
#include "model/upgrades.h"

namespace game {

// The road of the hangar: whoever makes his airplanes better gets on, and finds a reward at each level.
class HangarUpgradesManager : public Singleton<HangarUpgradesManager> {
public:
    Event<> OnLevelUp, OnRefreshLevelRoadModel;       // by an upgrade; he has got on, or collected

    using Level = PlayerProgressionLevelDto;
    HangarUpgradesManager();
    static bool IsActive();
    void ReadTables(const TitleData& tables);
    const std::vector<Level>& Levels() const { return m_levels; }        // from level 1 on
    int CurrentLevel() const;                         // 0 at first
    const Level* NextLevel() const;                   // null: he has reached all
    int XpInLevel() const;                            // points since the current level
    int XpToNextLevel() const;                        // from there to the next; 0: there is none
    void TryClaimReward();                            // of all levels that he has reached
    void LevelUp();                                   // by an upgrade, just now
    bool TakeNewLevel() { return std::exchange(m_isNewLevel, false); }   // one that nobody has celebrated yet

private:
    void ReadRecord();
    std::vector<Level> m_levels;
    HangarUpgradesDto m_progress;
    bool m_claiming = false, m_isNewLevel = false;
};

}  // namespace game
