#pragma once
#include "model/activity.h"
#include "model/career.h"

#include <string>

namespace game {

ENUM(SkillActivityType, NONE, TO, LD, ALL)

// Something that an exam teaches, and that may happen on a flight from then on. Title data "Skills".
struct SkillData {
    std::string SkillID;                              // lower case
    std::string Class = "Control", ActivityType;      // names of the enums
    int Level = 0;                                    // how hard it is, 1 to 3
    int TutorialID = -1;                              // the training mission that goes with it
    std::string TaughtBy;                             // the skill whose exam it has; empty: its own

    SkillData() = default;
    explicit SkillData(std::string skillId);          // an emergency that somebody names, without its level
    static const std::vector<SkillData>& All();       // the rows that the game comes with

    game::SkillClass ClassEnum() const { return Parse<game::SkillClass>(Class).value_or(game::SkillClass::Control); }
    bool CheckType(RW_FlightActivityType activity) const;                // may it happen on such a flight?
    const std::string& Exam() const { return TaughtBy.empty() ? SkillID : TaughtBy; }
    FIELDS(SkillID, Class, Level, ActivityType, TutorialID, TaughtBy)
    friend bool operator==(const SkillData& a, const SkillData& b) { return a.SkillID == b.SkillID; }
};

}  // namespace game
