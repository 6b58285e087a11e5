#include "career/ga_events.h"

#include "backend/backend.h"
#include "career/player_profile.h"
#include "career/player_standing.h"
#include "career/player_work.h"
#include "services/analytics.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

std::string GAEvents::PlayerLevel() {
    auto player = PlayerStanding::Current();
    return std::to_string(player ? player->Level() : 1);
}
std::string GAEvents::HubCount() {
    auto player = PlayerStanding::Current();
    return std::to_string(player ? player->userAirports.size() : 1);
}
static UIManager::Contents Shown() {
    auto context = ApplicationContext::current();
    return context && context->ui() ? context->ui()->VisibleFromTop() : UIManager::Contents();
}
std::string GAEvents::GetCurrentMainView() {
    static constexpr std::pair<const char*, const char*> views[] = {{"FlightsContent", "Map"}, {"AircraftSelectionContent", "Map"},
        {"WorldMapContent", "Map"}, {"AirplanesContent", "Hangar"}, {"LicensesContent", "Hangar"}, {"HomeContent", "Home"}};
    for (auto& content : Shown()) for (auto& [page, view] : views) if (content->contentName() == page) return view;
    return "Other";
}
std::string GAEvents::GetRawCurrentMainView() {
    auto shown = Shown();
    return shown.empty() ? "Other" : shown[0]->contentName();
}

const char* GAEvents::GetEventFromStatus(LicenseStatus status) {
    return status == LicenseStatus::IN_PROGRESS ? "HangarTimer" : status == LicenseStatus::EXAM ? "HangarExam" : "HangarLicense";
}

std::string GAEvents::ActivityId(const RW_FlightActivity& activity) {
    return std::string(activity.isChallenge() ? Name(activity.ChallengeType) : Name(activity.Type));
}
std::string GAEvents::GrindType(const RW_FlightActivity& activity) {
    return !activity.isGrindActivity() ? "NONE" : activity.IsRewardInSoft() ? "Soft" : "FP";
}
std::string GAEvents::TournamentPos(const LeaderboardEntry& entry) {
    if (entry.PlayFabId == PlayerProfile::AccountId()) return "ME";
    return entry.Position < 3 ? std::to_string(entry.Position + 1) : "OTHER";
}
std::string GAEvents::DistanceStep(float metres) {
    if (metres < 0) return metres < -2000 ? "-2000" : metres < -1000 ? "-1000_2000" : "-0_1000";
    return metres > 2000 ? "2000" : metres > 1000 ? "1000_2000" : "0_1000";
}
std::string GAEvents::TemplateId(const RW_FlightActivity& activity) {
    auto player = PlayerWork::Current();
    if (player && activity.isContractActivity())
        for (auto& contract : player->userContracts) if (contract->ContractID == activity.UserSlot->ContractID) return contract->TemplateID;
    return "NONE";
}

// Sent with every event: how far he is, while there is still much to learn from that.
static void SetDimensions() {
    constexpr int most = 20;
    auto player = PlayerStanding::Current();
    if (!player) return;
    auto upTo = [](int value) { return value <= most ? std::optional(std::to_string(value)) : std::nullopt; };
    Analytics::Get().SetDimension(1, upTo(player->Level()));
    Analytics::Get().SetDimension(2, upTo(int(player->userAirports.size())));
}
ENGINE_AT_START(
    (IServer::InitializationSuccess.Add(nullptr, SetDimensions),
        PlayerStanding::LevelUpdated.Add(nullptr, [](int, int) { SetDimensions(); }),
        PlayerStanding::AirportsUpdated.Add(nullptr, [](auto&) { SetDimensions(); }), true))

void GAEvents::ReportFlight(const RW_FlightActivity& activity, const std::string& what) {
    if (activity.isContractActivity()) return Report("ContractFlight" + what, TemplateId(activity));
    Report("OtherFlight" + what, ActivityId(activity));
    RAnalytics::DesignEvents("MAPACTIVITIES", "TOtherFlight" + what, GrindType(activity), HubCount(), PlayerLevel());
}
void GAEvents::Report(const std::string& event, const std::string& item) {
    RAnalytics::DesignEvents("MAPACTIVITIES", event, HubCount(), PlayerLevel(), item);
}

}  // namespace game
