#include "pages/charter/charter_fleet_tile.h"

#include "pages/charter/charter_map_content.h"

namespace game {

COMPONENT(CharterFleetTile, BaseHomeTile)

void CharterFleetTile::OnCreate() {
    CharterFleetManager::Instance().Changed.Add(this, &CharterFleetTile::UpdateButtonValues);
    PlayerData::LevelUpdated.Add(this, [this](int, int) { UpdateButtonValues(); });
}
// Its badge: exams that can be begun or taken; until he has looked, airplanes that he can get.
void CharterFleetTile::UpdateButtonValues() {
    auto& fleet = CharterFleetManager::Instance();
    auto player = PlayerData::Current();
    node->SetActive(fleet.IsFeatureActive() && fleet.IsInitialized() && player && player->Level() >= UNLOCK_LEVEL);
    int exams = 0;
    for (auto& airplane : fleet.GetAllCharterAirplanes())
        for (auto& license : airplane->IsBought() ? airplane->Licenses : std::vector<std::shared_ptr<LicenseData>>()) {
            const auto status = fleet.GetLicenseStatus(*license);
            exams += status == LicenseStatus::AVAILABLE || status == LicenseStatus::EXAM;
        }
    SetBadge(exams || fleet.WasMainScreenAirplanesNotificationShown() ? exams : fleet.GetAvailableAirplanesToBuy());
}
void CharterFleetTile::Open() { if (m_parentContent) CharterFleetWorldMapContent::Open(*m_parentContent); }

}  // namespace game
