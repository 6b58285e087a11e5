#include "app/texts/localization_keys.h"

#include "app/master.h"
#include "app/texts/feature_texts.h"
#include "app/texts/localization.h"
#include "foundation/maths/randomizer.h"

namespace game {

std::string LocalizationKeys::Tips::GetRandomTipKey() {
    static int last = -1;
    int tip;
    do tip = Randomizer::Range(1, LoadingTipsCount + 1); while (tip == last);
    last = tip;
    return GetTipKey(tip);
}
std::string LocalizationKeys::Tips::GetTipKey(int index) {
    return Format("{0}{1:000}", LoadingTipPrefix, std::clamp(index, 1, LoadingTipsCount));
}

Word LocalizationKeys::FlightList::GetKeyFromState(RW_FlightActivityState state, RW_FlightActivityType type, bool shortVersion) {
    switch (state) {
    case RW_FlightActivityState::PLAYABLE: return shortVersion ? GetFlightActivityTypeShortTitle(type) : GetFlightActivityTypeTitle(type);
    case RW_FlightActivityState::EXPIRED: return Expired;
    case RW_FlightActivityState::LOCKED: return Locked;
    case RW_FlightActivityState::OBTAIN_LICENSE: return ObtainLicense;
    case RW_FlightActivityState::RECHARGING: return Recharging;
    case RW_FlightActivityState::UNUSABLE: case RW_FlightActivityState::NO_ACTIVITY: break;
    }
    return Unusable;
}
Word LocalizationKeys::FlightList::GetFlightActivityTypeTitle(RW_FlightActivityType type) {
    switch (type) {
    case RW_FlightActivityType::TAKEOFF: return TakeOff;
    case RW_FlightActivityType::TAKEOFF_COMPLETE: return TakeOffComplete;
    case RW_FlightActivityType::FLIGHT_COMPLETE: return FlightComplete;
    case RW_FlightActivityType::LANDING: return Landing;
    case RW_FlightActivityType::LANDING_COMPLETE: return LandingComplete;
    case RW_FlightActivityType::UNKNOWN: break;
    }
    return Unusable;
}
Word LocalizationKeys::FlightList::GetFlightActivityTypeShortTitle(RW_FlightActivityType type) {
    switch (type) {
    case RW_FlightActivityType::TAKEOFF: case RW_FlightActivityType::TAKEOFF_COMPLETE: return TakeOffNow;
    case RW_FlightActivityType::FLIGHT_COMPLETE: return FlyNow;
    case RW_FlightActivityType::LANDING: case RW_FlightActivityType::LANDING_COMPLETE: return LandingNow;
    case RW_FlightActivityType::UNKNOWN: break;
    }
    return Unusable;
}

std::string LocalizationKeys::Settings::GetQualityStringByLevelIdx(int levelIdx) {
    return Localization::Get("settings_level" + std::to_string(levelIdx));
}
const Word LocalizationKeys::Briefing::FakeFlightDesc[] = {PrivateFlight, BusinessFlight, CharterFlight, MedicalFlight};
std::string LocalizationKeys::Briefing::GetLocalizedMessageForActivityType(RW_FlightActivityType type) {
    return Localization::Get("briefing_" + Name(type));
}
std::string LocalizationKeys::MissionEnd::GetRatingFromNormalizedScore(float normScore) {
    return Localization::Get("mission_end_rating" + std::to_string(int(Clamp01(normScore) * 8)));
}
std::string LocalizationKeys::Profile::GetLevelupToastMessageString(int level) {
    return Format(Localization::Get(LevelupToastNotification), level);
}
std::string LocalizationKeys::Profile::GetRankupToastMessageString(int rank) {
    return Format(Localization::Get(RankupToastNotification), Localization::Get(Ranking::GetRankTitleKey(rank)));
}
std::string LocalizationKeys::Leaderboards::GetChallengeTitleByRank(int rank) {
    return Format(Localization::Get(ChallengeTitleFormat), Localization::Get(Ranking::GetRankTitleKey(rank)));
}
std::string LocalizationKeys::ChallengeEnded::GetRewardToCollectTMString(int vcs, int fps, int vcp) {
    std::string text;
    for (auto [amount, sign] :
        {std::pair(vcs, DialogFormatting::Soft), {fps, DialogFormatting::PilotPoints}, {vcp, DialogFormatting::Premium}})
        if (amount > 0) text += Format(Master::AppCulture, "{0:N0} {1}", amount, sign);
    return text;
}
Word LocalizationKeys::Challenge::GetKeyFromChallenge(RW_ChallengeType challenge) {
    static constexpr Word keys[] = {
        "", HitPoint, ShortLanding, FastLanding, SoftLanding, FastTakeoff, HighPoint, HighSpeed, Planing, StopHere, StopHere};
    return size_t(challenge) < std::size(keys) ? keys[size_t(challenge)] : "";
}
std::string LocalizationKeys::Achievements::GetUnlockToastMessageString(const std::string& achievementTitle, int level) {
    return Format(Localization::Get("toast_achievement_unlocked"), achievementTitle, level);
}
std::vector<std::string> LocalizationKeys::FirstTimeInSection::GetMessagesForGrind() { return {Localization::Get(GrindKey)}; }

std::vector<std::string> LocalizationKeys::Tutorial::GetDialoguesForKey(const std::string& dialogueKey) {
    static constexpr std::string_view spoken[] = {"welcome", "debrief_succ", "debrief_fail", "home_licenses", "licenses_aircrafts",
        "play_A1L1", "A1L1debrief_succ", "debrief_license_fail", "licenses_expl", "gotoworldmap", "worldmap_expl", "activitydetails",
        "buy_A1L2", "play_A1L2", "activityobtainlicense", "A1L2debrief_succ", "gotoworldmap2", "worldmap_expl2", "worldmap_expl3",
        "activitydetails2", "easy_or_sim", "debrief_activity_succ", "debrief_activity_fail", "select_expl", "canbuyat42", "at42bought",
        "airports_expl", "req_lic_click", "A2_L1_expl", "skip_waiting1", "skip_waiting2", "A2L1debrief_succ", "activating_user",
        "airports_buy_expl", "earn_hint", "airroutesbarprogress", "routesavailable"};
    bool known = std::find(std::begin(spoken), std::end(spoken), dialogueKey) != std::end(spoken);
    return {known ? "tut_dialog_" + dialogueKey : dialogueKey};
}

}  // namespace game
