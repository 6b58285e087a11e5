#pragma once
#include "model/activity.h"
#include "world/flights/rw_flight.h"

namespace game {

class EventTaskModel;
class LicenseData;
struct SkillData;
class UserSlotData;

struct RW_FlightActivityEnum {
    using Type = RW_FlightActivityType;
    static constexpr Type standardActvitiesType[] = {Type::TAKEOFF, Type::TAKEOFF_COMPLETE, Type::LANDING, Type::LANDING_COMPLETE};
    static constexpr bool IsTakeoff(Type type) { return int(type) < 3; }             // a whole flight begins with one, too
    static constexpr bool IsLanding(Type type) { return type == Type::LANDING || type == Type::LANDING_COMPLETE; }
    static constexpr bool HasLanding(Type type) { return IsLanding(type) || type == Type::FLIGHT_COMPLETE; }
    static constexpr bool IsSimple(Type type) { return type == Type::TAKEOFF || type == Type::LANDING; }
    static constexpr bool IsComplete(Type type) { return type != Type::UNKNOWN && !IsSimple(type); }     // from or to the gate
    static constexpr bool IsRefreshable(RW_FlightActivityState state) {
        return state < RW_FlightActivityState::OBTAIN_LICENSE || state > RW_FlightActivityState::NO_ACTIVITY;
    }
    static Type GetRandomStdType();
};

// What a challenge asks of its flight. The challenges register themselves here.
struct ChallengeKind {
    RW_FlightActivityType activityType{};
    float minuteOffset = 0;                            // from touchdown to the challenge's date
    std::string levelClass;
    static inline std::function<ChallengeKind(RW_ChallengeType)> find;
};

// A row of a flight list: an activity, a contract or a hired pilot's route. Rows are told apart by their class.
class RW_FlightlistData {
public:
    virtual ~RW_FlightlistData() = default;
};

// What the player can fly: a part of a flight, with its date, its emergency and what it pays. The same flight always draws the same ones.
class RW_FlightActivity : public RW_FlightlistData, public std::enable_shared_from_this<RW_FlightActivity> {
    struct Private {};

public:
    static constexpr int LandingPlayableDelayMinutes = 4;                // a landing begins so long before touchdown
    static constexpr float TaxiStandardDurationMins = 10;                // between gate and runway
    static constexpr int TaxiStandardDurationSecs = 600;
    static constexpr int LandingInFlightPlaySec = 60, TakeoffInFlightPlaySec = 40;
    static constexpr float KMaxWarning = 9;            // the player's greatest difficulty
    enum class WarningLevel { NONE, LOW, MEDIUM, HIGH };

    // A row in that state and nothing more: no slot, no rewards.
    static std::shared_ptr<RW_FlightActivity> Create(std::shared_ptr<RW_Flight> flight, RW_FlightActivityState state);
    // Links flight, activity and slot. The kind is the slot's unless it is given.
    static std::shared_ptr<RW_FlightActivity> Create(std::shared_ptr<RW_Flight> flight, RW_FlightActivityType type,
        std::shared_ptr<UserSlotData> slot = {}, GrindRewardType rewardType = GrindRewardType::SOFT,
        std::shared_ptr<EventTaskModel> taskModel = {});
    static std::shared_ptr<RW_FlightActivity> Create(std::shared_ptr<RW_Flight> flight, std::shared_ptr<UserSlotData> slot,
        GrindRewardType rewardType = GrindRewardType::SOFT);
    explicit RW_FlightActivity(Private) {}

    std::shared_ptr<RW_Flight> Flight;
    RW_FlightActivityType Type = RW_FlightActivityType::TAKEOFF;
    RW_FlightActivityState State = RW_FlightActivityState::UNUSABLE;
    DateTime ExpireDate;                               // UTC: until then it can be played
    int AddictiveTimeSec = 0;                          // on top of the usual time
    std::shared_ptr<game::EventTaskModel> EventTaskModel;                // of a live event
    int SimulationPPMaxReward = 0, SimulationSoftMaxReward = 0, SimulationFlightTimeSoftReward = 0;  // the last for the time in the air
    int CurrSoftMaxReward = 0, CurrPPMaxReward = 0, CurrFlightTimeSoftReward = 0;                    // as chosen in the briefing
    int64_t ActivityGameStartTS = 0;                  // when the player started it, seconds since 1970
    bool IsFreeFlightActivity = false, IsLiveOpsEventFlightActivity = false, IsCharterActivity = false, IsCargoActivity = false;
    DateTime PlannedArrival;                                             // of a charter flight, UTC
    int FlightPassXPRewardAmount = 0;
    GrindRewardType m_grindRewardType = GrindRewardType::SOFT;
    float NormalizedDifficulty = 0;                    // of its emergency, 0 to 1
    std::string LevelName = "Live";                    // template: "Live", "Challenge" or "Mission"
    std::string LevelClass = "Level_Live";             // component that runs it
    std::shared_ptr<game::LicenseData> ExamLicense;    // the exam that it is
    RW_ChallengeType ChallengeType = RW_ChallengeType::INVALID;
    std::shared_ptr<UserSlotData> UserSlot;
    std::shared_ptr<game::LicenseData> LicenseData;    // whose rewards count: the last one passed on this airplane

    bool isExam() const { return bool(ExamLicense); }
    bool isContractActivity() const;
    bool LosesWhatIsSkipped() const { return !isContractActivity() && !IsFreeFlightActivity; }           // of its marks
    void SetDifficulty(float drawn);                   // no harder than what he has learnt
    bool isGrindActivity() const;                      // for another airline
    bool isChallenge() const { return ChallengeType > RW_ChallengeType::INVALID; }
    bool isOnTwoHub() const;
    bool isRefreshable() const;                        // recharged by now
    bool isSelectable() const;
    bool IsRewardInSoft() const { return m_grindRewardType == GrindRewardType::SOFT; }
    bool IsFlightPassXPReward() const { return m_grindRewardType == GrindRewardType::FlightPassXP; }
    const std::shared_ptr<RW_Airport>& ActivtyAirport() const;
    DateTime ActivityDateLocal() const;                // when it begins, by the clocks of its airport
    int FlightDuration() const;                        // seconds since it was started
    int SoftCurrencyMaxReward() const;                 // with the player's skills
    int PilotPointsMaxReward() const { return SimulationPPMaxReward; }
    // all that a perfect flight brings, with time and skills; a part goes for help in the air
    int MostReward(float malus = 0) const;
    int ChosenSoftReward() const;                      // the same in the way that he flies it; 0: it pays no coins
    void ChooseReward(float malus);                    // it is flown with as much help
    float ActivityScaledBonus() const;
    int ActivityFlatBonus() const;
    int GetSlotID() const;                             // -1 without a slot

    // Its emergency, drawn when somebody first asks after the login. None when nothing will happen.
    const std::shared_ptr<SkillData>& EmergencySkill();
    void SetEmergencySkill(std::shared_ptr<SkillData> skill) { m_emergencySkill = std::move(skill), m_isEmergencyGenerated = true; }
    void GenerateEmergencyFromDifficulty();
    void GenerateCharterEmergency(const std::string& id);
    void CreateManualEmergencySkill(const std::string& emergency);

    void SetAsExam(std::shared_ptr<game::LicenseData> licenseData) { ExamLicense = std::move(licenseData); }
    void RefreshState();
    void SetReward();
    void SetAddictiveTime(const std::string& templateID);

    uint32_t GetHashCode() const { return Flight ? Flight->GetHashCode() : 0; }
    bool Equals(const RW_FlightActivity& other) const { return GetHashCode() == other.GetHashCode(); }
    bool Equals(const UserSlotData& slot) const;
    int CompareTo(const RW_FlightActivity* other) const;                 // the earlier one first
    // For sorting; nulls first.
    static bool DateAscending(const std::shared_ptr<RW_FlightActivity>& a, const std::shared_ptr<RW_FlightActivity>& b);
    static bool RewardDescending(const std::shared_ptr<RW_FlightActivity>& a, const std::shared_ptr<RW_FlightActivity>& b);

    static int PlayableSeconds();                      // before its date; 0 before the login

private:
    void FillSlot();
    std::shared_ptr<SkillData> m_emergencySkill;
    bool m_isEmergencyGenerated = false;
    Random m_rndForRewardAndDifficulty{0};
};

}  // namespace game
