#pragma once
#include "engine/core/type.h"

namespace game {

ENUM(LicenseStatus, LOCKED, AVAILABLE, EXAM, IN_PROGRESS, COMPLETED)
ENUM(LicenseExamStatus, NotCompleted, Payed, Completed)                 // Payed: with the hard currency, instead of flying it
ENUM(SkillClass, Control, Failure, Communications, Weather)
ENUM(BonusType, Fixed = 1, Scaled)               // added, or multiplied

// What the skill tree makes better.
ENUM(SkillType, ActivityRewardBonus = 100, ActivitySimpleRewardBonus, LicensesReduceTime = 200, LicensesReducePlaneCost,
     ContractReduceCost = 300, WorkerRewardBonus = 400, WorkerReduceActivityTime, MissionXPBonus = 500, PlaneDurability = 600,
     ChallengeFreeAttempts = 700, PremiumAccount = 800)

}  // namespace game
