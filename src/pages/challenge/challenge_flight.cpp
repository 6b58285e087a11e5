#include "pages/challenge/challenge_flight.h"

#include "app/master.h"
#include "app/texts/feature_texts.h"
#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/rules.h"
#include "career/player_data.h"
#include "features/economy/currency_manager.h"
#include "features/economy/resource_views.h"
#include "flight/challenges/challenge_configs.h"
#include "pages/flight_words.h"
#include "world/flights/mission_helper.h"
#include "world/flights/tutorial_configs.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"

namespace game {

static std::shared_ptr<ChallengeData> Current() {
    auto player = PlayerData::Current();
    return player ? player->GetCurrentChallengeData() : nullptr;
}

std::shared_ptr<RW_Weather> ChallengeFlight::Weather() {
    auto challenge = Current();
    if (!challenge) return {};
    const auto sky = challenge->GetChallengeWeather();
    auto type = Parse<RW_WeatherType>(sky.type).value_or(RW_WeatherType::Clear);
    if (type == RW_WeatherType::Fog && TutorialConfigs::IsJunior()) type = RW_WeatherType::Clear;        // he meets none yet
    auto weather = std::make_shared<RW_Weather>(challenge->GetChallengeTime(), type,
        Parse<RW_CloudType>(sky.clouds).value_or(RW_CloudType::None), sky.cloudBase, sky.wind, sky.windDirection);

    // Whether a sun or a moon stands beside it depends on where that is.
    if (auto airport = RW_Main::GetAirport(challenge->Hub)) {
        weather->Latitude = airport->Latitude;
        weather->Longitude = airport->Longitude;
    }
    return weather;
}

std::shared_ptr<RW_FlightActivity> ChallengeFlight::Create() {
    auto challenge = Current();
    if (!challenge) return {};
    const RW_ChallengeType type = challenge->ChallengeTypeEnum();
    const ChallengeConfig config = ChallengeConfigs::GetChallengeConfig(type);
    const bool lands = RW_FlightActivityEnum::IsLanding(config.activityType);
    auto flight = MissionHelper::CreateFlight(challenge->AirplaneID, challenge->Hub, challenge->GetChallengeTime(), lands);
    if (!flight) return {};
    flight->carrierFsCode = PlayerData::Current()->AirlineID();
    flight->landingRunwayIndex = flight->takeoffRunwayIndex = 0;
    auto activity = RW_FlightActivity::Create(flight, config.activityType);
    activity->ExpireDate = (lands ? flight->arrivalDate : flight->departureDate).AddSeconds(config.minuteOffset * 60);
    activity->ChallengeType = type;
    activity->LevelName = "Challenge";
    activity->LevelClass = ChallengeExt::GetSystemType(type);
    return activity;
}

std::string ChallengeFlight::Title() {
    auto challenge = Current();
    return challenge ? Localization::Get(LocalizationKeys::Challenge::GetKeyFromChallenge(challenge->ChallengeTypeEnum())) : "";
}
std::string ChallengeFlight::Place() {
    auto challenge = Current();
    auto airport = challenge ? RW_Main::GetAirport(challenge->Hub) : nullptr;
    return airport ? FlightWords::Airplane(challenge->AirplaneID) + ", " + airport->City : "";
}
std::string ChallengeFlight::Rank() {
    auto player = PlayerData::Current();
    return std::to_string(player ? player->ChallengeRank() : 1);
}
std::string ChallengeFlight::PrizeOf(int position) {
    auto player = PlayerData::Current();
    auto challenge = Current();
    if (!challenge || !player->lastPlayerChallengeLeaderboard) return {};
    auto prize = Rules::RewardOfPlace(*Datasets::current(), challenge->Rank, player->lastPlayerChallengeLeaderboard->Version, position);
    const std::string_view sign = prize ? DialogFormatting::GetCurrencyFromattedFromPlayfabKey(prize->Currency) : "";
    return sign.empty() ? "" : Format(Master::AppCulture, "{0:N0}\u00a0{1}", prize->Reward, sign);
}
std::string ChallengeFlight::OnKey(const char* text) {
    auto& mine = *PlayerData::Current()->userTournamentSubscriptionData;
    const int cost = mine.GetCurrentTryCost();
    return Localization::Get(text) + "\n<size=60%>" +
        (cost > 0 ? ResourceViewManager::Price(CurrencyType::HC, cost)
                  : Localization::Labelled(Localization::Get("skill_competitor_short"), std::to_string(mine.FreeTriesLeft())));
}
void ChallengeFlight::Buy(Callback<> fly) {
    auto player = PlayerData::Current();
    if (player && player->userTournamentSubscriptionData)
        SpendMoneyContent::CheckStatus(player->userTournamentSubscriptionData->GetCurrentTryCost(), fly);
}

}  // namespace game
