#pragma once
#include "engine/engine.h"
#include "model/activity.h"

namespace game {

// Each day's competition, a different one for each stage of the career.

struct ChallengeData {                                // title data "Challenge"
    int TournamentID = 0, Rank = 0;
    std::string ChallengeType;                        // "short_landing"
    std::string AirplaneID, Hub, Weather;             // "Rain", "Storm", "Fog", "Clear"
    int Time = 0;                                     // hour of the day there
    FIELDS(TournamentID, Rank, ChallengeType, AirplaneID, Hub, Weather, Time)

    RW_ChallengeType ChallengeTypeEnum() const;
    DateTime GetChallengeTime() const;                // UTC, on a day in June
    // As RW_Weather calls it: type and clouds by name, heights in metres above the sea, wind in m/s and degrees.
    struct WeatherAtHub { std::string type, clouds; float cloudBase, wind, windDirection; };
    WeatherAtHub GetChallengeWeather() const;
};

struct ChallengeInfoData {                            // title data "ChallengeInfo"
    int Rank = 0;                                     // from which on
    std::string LeaderboardKey;
    int NumberT = 0, DurationMM = 0;                  // challenges in turn, minutes of each
    int Cost = 0, FreeStart = 0;                      // hard currency for the first paid try, after so many free ones
    float Increment = 0;                              // more for each further one
    FIELDS(Rank, LeaderboardKey, NumberT, DurationMM, Cost, FreeStart, Increment)
};

struct ChallengeRewardData {                          // title data "ChallengeReward"
    int Rank = 0, From = 0, To = 0;                   // places from 0, both included
    std::string Currency;                             // "SF", "PM", "PP"
    int Reward = 0, Index = 0;                        // two sets of prizes take turns: 0 and 1
    FIELDS(Rank, From, To, Currency, Reward, Index)
};

struct ChallengeConfigData {                          // title data "ChallengeConfig"
    std::string ChallengeType;
    int Min = 0, Max = 0, Factor = 0;                 // score = result x factor, and the highest leads
    FIELDS(ChallengeType, Min, Max, Factor)

    std::string ConvertLeaderboardScore(int score) const;                // as the player reads it: "12.450 m"
    static std::string ConvertSecondToTime(float seconds);
};

// Limits of a challenge's result by airplane. Title data "ChallengeLimit"; nothing asks for them yet.
class ChallengeLimitData {
public:
    std::string Challenge;                            // "SHORT_LANDING"
    std::string S340, E140, AT42, CRJ9, AT72, E170, DHC8, B146, E190, B717, BM80, A310, BM90, B737, A320, B757, A300, B767, A330, B777,
        A340, B787, A350, B747, A380;  // low and high: "1.5:3"
    FIELDS(Challenge, S340, E140, AT42, CRJ9, AT72, E170, DHC8, B146, E190, B717, BM80, A310, BM90, B737, A320, B757, A300, B767, A330,
        B777, A340, B787, A350, B747, A380)

    RW_ChallengeType ChallengeEnum = RW_ChallengeType::INVALID;
    void Init();
    std::pair<float, float> GetAirplaneChallengeLimit(const std::string& airplaneID) const;              // 0, 0 without one
private:
    std::map<std::string, std::pair<float, float>> m_airplaneChallengeMapping;
};

}  // namespace game
