#pragma once
#include "model/career.h"
#include "model/localization_data.h"
#include "model/reward.h"

namespace game {

// What there is to learn beside flying, and what it takes: the server's answer to "SkillTree.GetSkills".
struct SkillLevelData {
    int Level = 0;                                    // from 0
    float Value = 0;                                  // 1.05: 5 % better, or 0.05 more
    int UnlockTime = 0;                               // seconds
    std::string DisplayedBonus;
    std::vector<Reward> Cost;
    game::BonusType BonusType = game::BonusType::Scaled;
    FIELDS(Level, Value, UnlockTime, DisplayedBonus, Cost, BonusType)
};
struct SkillTreeSkillData {
    std::string SkillId, SkillCategory;
    int Tier = 1;
    game::SkillType SkillType{};
    LocalizationData SkillName, SkillDescription, SkillShortDescription;
    std::vector<SkillLevelData> Levels;
    FIELDS(SkillId, SkillCategory, Tier, SkillType, SkillName, SkillDescription, SkillShortDescription, Levels)
};
struct SkillTreeProgressionData {
    std::string SkillCategory;
    int Tier = 1, SkillsRequired = 0;                 // finished levels of the category before it opens
    float SkipResearchCostPerSecond = 0;              // hard currency
    FIELDS(SkillCategory, Tier, SkillsRequired, SkipResearchCostPerSecond)
};
struct SkillTreeData {
    std::vector<SkillTreeProgressionData> Progression;
    std::vector<SkillTreeSkillData> Skills;
    const SkillTreeProgressionData* FindTier(const SkillTreeSkillData& skill) const {                // null: it is always open
        for (auto& tier : Progression) if (tier.SkillCategory == skill.SkillCategory && tier.Tier == skill.Tier) return &tier;
        return nullptr;
    }
    FIELDS(Progression, Skills)
};

}  // namespace game
