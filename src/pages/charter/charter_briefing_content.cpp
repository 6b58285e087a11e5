#include "pages/charter/charter_briefing_content.h"

#include "app/texts/localization.h"
#include "career/session_menu_value.h"
#include "features/economy/resource_views.h"
#include "foundation/date_time_extensions.h"
#include "model/server_time.h"
#include "pages/flight_words.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(CharterFleetBriefingContent, BriefingContentActivity)

void CharterFleetBriefingContent::InitWith(const CharterActivityData& flight) {
    auto& fleet = CharterFleetManager::Instance();
    m_charter = flight;
    fleet.CurrentActivity = flight;
    if (auto activity = fleet.ToFlightActivity(flight)) Init(activity);
}

static std::string Words(const std::vector<Reward>& rewards) {
    std::string words;
    for (auto& reward : rewards)
        if (auto view = ResourceViewManager::GetRewardViewData(reward)) words += (words.empty() ? "" : "   +") + view->AmountWithIcon();
    return FlightWords::UpTo(words);
}
void CharterFleetBriefingContent::SetUpRewards() {
    ShowRewards(Words(CharterFleetManager::PayWithHelp(m_charter)), Words(m_charter.rewards));
}
// One whose time has passed ends at once: the server would refuse it.
void CharterFleetBriefingContent::SetExpirationTimer() {
    ExpireIn(m_charter.refreshTimestamp < 0 ? 0 : std::max(1, ToInt(m_charter.refreshTimestamp - ServerNow())));
}
std::string CharterFleetBriefingContent::FlightTitle() const {
    return Format(Localization::Get("charter_fleet_briefing_flight_id"), "<b>" + m_flightActivity->Flight->CarrierAndNumber() + "</b>");
}

void CharterFleetBriefingContent::SetDateTimeTexts() {
    const CharterActivityData flight = CharterFleetManager::AsFlownNow(m_charter);
    const DateTime leaves = DateTime::FromUnix(flight.departureTimestamp), lands = leaves.AddSeconds(flight.flightDuration);
    ShowTimes(ToUtcString(leaves), ToUtcString(lands), FlightWords::BetweenClocks(leaves, lands));
}

void CharterFleetBriefingContent::OnAirplaneLoaded(const AirplaneAssetResult&) {
    CharterFleetManager::Instance().StartFlight(m_charter, {this, [this] {
        SessionMenuValue::LastComingFromScene = ComingFromScene::FLIGHT;
        GoToGameScene();
    }}, {this, &CharterFleetBriefingContent::Stay});
}

}  // namespace game
