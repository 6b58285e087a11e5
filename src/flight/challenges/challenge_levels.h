#pragma once
#include "flight/challenges/level_challenge_base.h"

namespace game {

// ---- Landings ---------------------------------------------------------------------------------------------------------------------------
// Begins half a minute before the runway, ready to land but for the wheels. The co-pilot touches nothing, and says what has to be done.
class Level_ChallengeLanding : public Level_ChallengeBase {
public:
    void StartMission() override;
};
class Level_ChallengeHitPoint : public Level_ChallengeLanding {          // touch down on the stripe
public:
    static constexpr float ObjectiveDistance = 175, ObjectiveRotation = 0;           // metres from the runway's start, degrees
    void createLevelSteps() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_distance"; }
};
class Level_ChallengeShortLanding : public Level_ChallengeLanding {
public:
    void createLevelSteps() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_distance"; }
};
class Level_ChallengeFastLanding : public Level_ChallengeLanding {
public:
    void createLevelSteps() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_time"; }
};
class Level_ChallengeSoftLanding : public Level_ChallengeLanding {
public:
    void createLevelSteps() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_softness"; }
};
class Level_ChallengeStopHere : public Level_ChallengeFastLanding {      // stop in the zone
public:
    static constexpr float ZoneDistance = 1500;                          // metres from the runway's start
    void createLevelSteps() override;
    float RoomToStop() const override;
    std::optional<float> AutomaticBrake() const override;
private:
    Ref<Node> m_zone;
};

// ---- In the air -------------------------------------------------------------------------------------------------------------------------
class Level_ChallengeFastTakeoff : public Level_ChallengeBase {
public:
    static constexpr float TARGET_ALTITUDE = 2000;                       // metres
    void createLevelSteps() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_time"; }
};
class Level_ChallengeHighPoint : public Level_ChallengeBase {
public:
    static constexpr float TIME_LIMIT = 60;                              // seconds
    void createLevelSteps() override;
    void setInitialPosition() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_altitude"; }
};
class Level_ChallengeHighSpeed : public Level_ChallengeBase {
public:
    static constexpr float TIME_LIMIT = 120;
    void createLevelSteps() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_speed"; }
};
class Level_ChallengePlaning : public Level_ChallengeBase {              // without engines
public:
    static constexpr float TIME_LIMIT = 120;
    void createLevelSteps() override;
    void setInitialPosition() override;
    void StartMission() override;
    std::string FormatValue(float value) const override;
protected:
    const char* CurrentLabel() const override { return "challenge_distance"; }
};

}  // namespace game
