#include "pages/charter/charter_fleet_tile.h"

#include "app/texts/localization.h"
#include "pages/charter/charter_airplanes_content.h"
#include "pages/charter/charter_map_content.h"
#include "pages/hub/home_content.h"
#include "pages/hub/home_news.h"

namespace game {

COMPONENT(CharterFleetTile, BaseHomeTile)

// Who may have a charter fleet hears of it at home until he has an airplane in it.
ENGINE_AT_START((HomeNews::Gathering.Add(nullptr, [](std::vector<HomeNews>& all) {
    if (CharterFleetTile::IsUnlocked() && !CharterFleetManager::Instance().GetFirstAirplaneBought())
        all.push_back({"briefcase", Localization::Get("news_charter_fleet"),
            [](HomeContent& home) { CharterFleetAirplanesContent::Open(home); }, true});
}), true))

bool CharterFleetTile::IsUnlocked() {
    auto& fleet = CharterFleetManager::Instance();
    auto player = PlayerData::Current();
    return fleet.IsFeatureActive() && fleet.IsInitialized() && player && player->Level() >= UNLOCK_LEVEL;
}

void CharterFleetTile::OnCreate() {
    CharterFleetManager::Instance().Changed.Add(this, &CharterFleetTile::UpdateButtonValues);
    PlayerData::LevelUpdated.Add(this, [this](int, int) { UpdateButtonValues(); });
}
// Its badge: exams that can be begun or taken; until he has looked, airplanes that he can get.
void CharterFleetTile::UpdateButtonValues() {
    auto& fleet = CharterFleetManager::Instance();
    node->SetActive(IsUnlocked());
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
