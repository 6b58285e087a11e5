#pragma once
#include "backend/client/game_initializer.h"
#include "foundation/jobs/timer.h"
#include "foundation/singleton.h"
#include "model/skill_tree.h"

namespace game {

ENUM(SkillState, Locked, Inactive, Active, InProgress, Completed)        // active: some of its levels are learnt

// What the player can learn beside flying: one level at a time, for tokens and some hours. What it brings is up to Rules::BonusOf.
class SkillTreeManager : public Singleton<SkillTreeManager>, public IInitialDataRequester {
public:
    Event<> RefreshSkills;                            // the tree, or what he has learnt, may have changed

    // ---- The tree ----
    using Skill = SkillTreeSkillData;
    static bool IsActive();
    static const Skill* GetSkill(const std::string& skillId);            // null: there is none
    static std::vector<const Skill*> GetSkills();                        // of the first category: no other is shown
    static int GetTiersCount();
    static const char* GetSkillIcon(SkillType type);

    // ---- What he has learnt: levels count from 0 ----
    static const SkillTreeSkillPlayerData* GetPlayerSkillData(const std::string& skillId);           // null: never begun
    static int GetSkillLevel(const std::string& skillId);                // the last that is finished; -1: none
    static const SkillLevelData* GetNextLevel(const Skill& skill);       // null: he knows all of it
    static SkillState GetSkillState(const Skill& skill);
    static int GetSkillsUnlocked();                   // levels
    static int GetSkillsRequiredForTier(int tier);    // that are still missing; 0: it is open
    static const Skill* GetSkillInProgress();
    static int GetSecondsToSkip();                    // until that is learnt
    static int GetSkipCost();                         // hard currency, for now instead
    static int GetAllSkillsAmount();                  // levels of the whole tree
    static int GetAvailableSkillsAmount();            // levels still to be learnt, up to the first tier that has any
    static const Skill* GetNextToBegin();             // the cheapest that is open now, and he has what it takes; null: none
    static bool CanBeginOne() { return GetNextToBegin(); }

    // ---- Learning: asks for what is missing first ----
    void TryStartResearchSkill(const Skill& skill);
    void TrySkipResearchSkill(Callback<> onSuccess = {});
    void SkipAndActivateSkill(const Skill& skill);    // the one in progress first, then this

    bool TryProcessResponse(const std::string& response) override;

private:
    static bool CanPay(const Skill& skill);
    void Learned();
    void Refused(const BackendError&);
    void Refresh();
    Timer m_untilLearnt;                              // the one in progress
};

}  // namespace game
