#pragma once
#include "flight/challenges/challenge_steps.h"
#include "flight/guidance/flight_path_ribbon.h"
#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"

namespace game {

class GUI_Challenger;
class RW_Weather;

// A short flight against the clock in which one number counts. Each kind has its measuring step; when it is done, the flight is won or
// lost.
class Level_ChallengeBase : public Level_LiveBase {
public:
    static constexpr float REMAINING_TIME_COUNTDOWN = 16, END_CHALLENGE_DELAY = 4;               // seconds

    static inline std::shared_ptr<RW_Weather> wantedWeather;             // in place of the challenge's own

    Ref<GUI_Challenger> guiChallenger;
    float ChallengeTimeLimit = 180;                                      // seconds; then the flight is lost

    bool IsChallengeCompleted() const { return challengeStep && challengeStep->IsCompleted; }
    float GetChallengeResult() const { return challengeStep ? challengeStep->Result : LevelStep_Challenge::INVALID_RESULT; }
    float GetChallengeBestResult() const { return m_challengeBestResult; }
    std::string GetChallengeResultFormatted() const { return FormatValue(Rounded(GetChallengeResult())); }
    std::string GetChallengeBestResultFormatted() const { return FormatValue(m_challengeBestResult); }
    std::string GetChallengeResultDiffFormatted() const { return FormatValue(std::abs(GetChallengeResult() - m_challengeBestResult)); }

    virtual RW_ChallengeType GetChallengeType() const;
    virtual std::string FormatValue(float value) const { return {}; }    // a result as the player reads it
    virtual std::string FormatTime(float time, float timeLimit) const;   // what is left
    void LoadWeatherSet() override;
    void InitMission() override;
    void StartMission() override;                                        // tells what counts
    void ShowWinSummary() override;
    void ShowGameOverSummary() override;
    void createLevelSteps() override;                                    // who overrides it makes challengeStep and calls this last
    void InitTimeTravel(const ObjectFrame& frame) override;
    bool CanDoBetterFrom(float index) const override;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    virtual void InitChallenge();
    virtual void SetCurrentValue();
    virtual bool HasMeasured() const;                                    // only the end is still to come: no time is lost any more
    virtual const char* CurrentLabel() const { return nullptr; }         // what is measured: a key
    // Adds the measuring step, and some seconds behind it.
    template<class Step, class... A> std::shared_ptr<Step> Measure(float wait, A&&... a) {
        auto step = std::make_shared<Step>(std::forward<A>(a)...);
        script.Steps.push_back(challengeStep = step);
        Wait(wait);
        return step;
    }
    void Wait(float seconds);
    std::shared_ptr<LevelStep_Challenge> challengeStep;
    float challengeTime = 0;                                             // seconds that he has needed, also while the game shows something

private:
    float Rounded(float result) const;
    Routine ConfirmResultAnimation();
    bool m_timeOutTriggered = false;
    float m_challengeBestResult = LevelStep_Challenge::INVALID_RESULT, m_challengeFactor = 0;
};

}  // namespace game
