#pragma once
#include "features/charter/charter_fleet_manager.h"
#include "pages/briefing/briefing_content_activity.h"

namespace game {

// Before a flight of the charter fleet: it costs fuel, and pays several things.
class CharterFleetBriefingContent : public BriefingContentActivity {
public:
    void InitWith(const CharterActivityData& flight);

protected:
    void SetUpRewards() override;
    void SetExpirationTimer() override;
    std::string FlightTitle() const override;
    void SetDateTimeTexts() override;                  // as the map has told them
    void OnAirplaneLoaded(const AirplaneAssetResult& result) override;

private:
    CharterActivityData m_charter;
};

}  // namespace game
