#pragma once
#include "features/charter/charter_fleet_manager.h"
#include "pages/debrief/mission_end_content_activity.h"

namespace game {

// After a flight of the charter fleet: money by how well it was flown, and whatever else it pays.
class CharterFleetMissionEndContent : public MissionEndContentActivity {
protected:
    bool MayFlyAgain() const override;                 // while there is fuel and time for it
    void OnRestartClick() override;
    int MostReward() const override;
    std::string EarnedIcon() const override { return "coin"; }
    void SendEndFlightRequest() override;

private:
    int Money() const;                                 // for one without any help
    void TakePay(float pay);
    void ShowAdditionalRewards(const std::vector<Reward>& rewards);
    std::vector<Ref<Caption>> m_additionalRewardDisplays;
    FIELDS(m_additionalRewardDisplays)
};

}  // namespace game
