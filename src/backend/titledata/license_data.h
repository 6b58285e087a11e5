#pragma once
#include "backend/career_state.h"
#include "backend/titledata/airplane_data.h"
#include "backend/titledata/skill_data.h"

namespace game {

// An exam on one airplane: what it takes, and what flights pay once it is passed. Title data "Licenze". A "zero licence", named "-",
// stands for owning the airplane itself, and its price is the airplane's.
class LicenseData {
public:
    std::string LicenseID, LicenseName, SkillID;
    int TutorialID = -1;                              // its mission; -1: that of the skill
    std::string Required, AirplaneID;                 // the exam before it
    int Time = 0;                                     // seconds to wait for the exam, without the player's skills
    int VCS = 0, VCP = 0, VCPUnlock = 0, VCPSkipExam = 0;                // soft currency to begin; hard currency for all at once, the exam
    int Level = 0, NewRoute = 0;                      // from which level, and how many more air routes it allows
    int ContRewVCP = 0;                               // hard currency for each flight of a contract
    float ContRewVariation = 0, GrindRewVariation = 0;                   // up or down by this share
    int PPReward = 0, PPDifficulty = 0;
    int Reward_TO = 0, Reward_TOC = 0, Reward_LD = 0, Reward_LDC = 0, Reward_FC = 0, Reward_CLN = 0;     // by kind; the last: a challenge
    int MReward_F = 0;                                // for each minute of a whole flight
    int PlaneCost = 0;
    FIELDS(LicenseID, LicenseName, SkillID, TutorialID, Required, AirplaneID, Time, VCS, VCP, VCPUnlock, VCPSkipExam, Level, NewRoute,
           ContRewVCP, ContRewVariation, GrindRewVariation, PPReward, PPDifficulty, Reward_TO, Reward_TOC, Reward_LD, Reward_LDC, Reward_FC,
           Reward_CLN, MReward_F, PlaneCost)

    // Linked when the tables are loaded.
    std::shared_ptr<SkillData> Skill = std::make_shared<SkillData>();
    std::shared_ptr<AirplaneData> Airplane;
    bool IsZero() const { return LicenseName == "-"; }

    int MinReward() const;                            // of the six kinds
    int MaxReward() const;
    int MediumReward() const;
    int GetReward(RW_FlightActivityType type, bool isChallenge = false) const;
    int GetFlightTimeReward(float flightTime) const { return MReward_F * RoundToInt(flightTime / 60); }              // seconds
    int GetLicenseTutorialID() const { return TutorialID != -1 || !Skill ? TutorialID : Skill->TutorialID; }
    std::string CertificateNumber(const std::string& playfabId) const;   // ten characters, the same for ever

    // For this player; rules.h has the same for any. Before the login all is locked.
    LicenseStatus GetLicenseStatus() const;
    int SofCurrencyCost() const;
    int UnlockTime() const;                           // seconds
    bool IsLicenseUnlockedByLevel() const;
    bool IsLicenseUnlockedByLicense() const;
    bool IsLicenseCompleted() const;
};

}  // namespace game
