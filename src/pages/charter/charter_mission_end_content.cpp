#include "pages/charter/charter_mission_end_content.h"

#include "app/master.h"
#include "features/economy/resource_views.h"
#include "model/server_time.h"
#include "ui/ui_manager.h"
#include "world/flights/player_career.h"

namespace game {

COMPONENT(CharterFleetMissionEndContent, MissionEndContentActivity)

static const std::optional<CharterActivityData>& Flown() { return CharterFleetManager::Instance().CurrentActivity; }

bool CharterFleetMissionEndContent::MayFlyAgain() const {
    auto airplane = Flown() ? CharterFleetManager::Instance().GetCharterAirplane(Flown()->airplaneId) : nullptr;
    if (!airplane || airplane->Tank->CurrentEnergy() < Flown()->fuelCost) return false;

    const int64_t ends = Flown()->refreshTimestamp;    // below 0: never
    return ends < 0 || ends > ServerNow();
}

int CharterFleetMissionEndContent::Money() const {
    for (auto& reward : Flown() ? Flown()->rewards : std::vector<Reward>())
        if (reward.clientRewardType == RewardType::SC) return ToInt(reward.value);
    return 1;
}
int CharterFleetMissionEndContent::MostReward() const {
    auto tables = Datasets::current();
    auto player = PlayerCareer::Current();
    const float malus = Master::SimulationMode || !tables || !player ? 0 : tables->GetArcadeMalusByLevel(player->Level());
    return ToInt(std::ceil(float(Money()) * (1 - malus)));
}

void CharterFleetMissionEndContent::SendEndFlightRequest() {
    for (auto& card : m_additionalRewardDisplays) card->node->SetActive(false);
    if (!Flown()) return;
    TellPriceOfAnotherTry(Flown()->fuelCost, "gas-station");
    LogInfo(Format("[CHF] Calculating flight grade. achieved: {0}, max: {1}", m_achieved, Money()));
    constexpr float least = 0.01f;                     // whoever has arrived did not crash
    const float grade = m_missionSuccess ? std::clamp(float(m_achieved) / float(Money()), least, 1.f) : 0;
    const bool isPerfect = m_missionSuccess && m_achieved >= MostReward();
    CharterFleetManager::Instance().EndFlight(*Flown(), {m_flightActivity->FlightDuration(), grade, isPerfect},
        {this, &CharterFleetMissionEndContent::ShowAdditionalRewards});
}
// What the server pays is true: each mark gets its share of that.
void CharterFleetMissionEndContent::TakePay(float pay) {
    LogInfo(Format("[CHF] Final SC score {0}", pay));
    if (m_achieved > 0) for (int& share : m_rewards) share = int(float(share) * pay / float(m_achieved));
    m_achieved = RoundToInt(pay);
}
void CharterFleetMissionEndContent::ShowAdditionalRewards(const std::vector<Reward>& rewards) {
    size_t shown = 0;
    for (auto& reward : rewards) {
        if (reward.clientRewardType == RewardType::SC) TakePay(reward.value);
        auto view = reward.clientRewardType == RewardType::SC ? std::nullopt : ResourceViewManager::GetRewardViewData(reward);
        if (!view || shown == m_additionalRewardDisplays.size()) continue;
        auto& card = m_additionalRewardDisplays[shown++];
        card->node->SetActive(true);
        card->SetIcon(view->Icon);
        card->SetText("+" + view->VisibleRewardAmount);
        card->node->Find("Word")->Get<Label>()->SetText(view->Name);
    }
}

void CharterFleetMissionEndContent::OnRestartClick() {
    if (HasRunOut()) return;
    CharterFleetManager::Instance().StartFlight(*Flown(), {this, [this] { MissionEndContentBase::OnRestartClick(); }}, {});
}

}  // namespace game
