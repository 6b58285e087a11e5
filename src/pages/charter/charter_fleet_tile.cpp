#include "pages/charter/charter_fleet_tile.h"

#include "app/texts/localization.h"
#include "career/player_standing.h"
#include "pages/charter/charter_airplanes_content.h"
#include "pages/charter/charter_map_content.h"
#include "pages/flight_words.h"
#include "pages/hub/home_content.h"
#include "pages/hub/home_news.h"

namespace game {

COMPONENT(CharterFleetTile, BaseHomeTile)
COMPONENT(CharterFleetButtonStatusView)

// Who may have a charter fleet hears of it at home until he has an airplane in it.
ENGINE_AT_START((HomeNews::Gathering.Add(nullptr, [](std::vector<HomeNews>& all) {
    if (CharterFleetTile::IsUnlocked() && !CharterFleetManager::Instance().GetFirstAirplaneBought())
        all.push_back({"briefcase", Localization::Get("news_charter_fleet"),
            [](HomeContent& home) { CharterFleetAirplanesContent::Open(home); }, true});
}), true))

bool CharterFleetTile::IsUnlocked() {
    auto& fleet = CharterFleetManager::Instance();
    auto player = PlayerStanding::Current();
    return fleet.IsFeatureActive() && fleet.IsInitialized() && player && player->Level() >= UNLOCK_LEVEL;
}

void CharterFleetTile::OnCreate() {
    CharterFleetManager::Instance().Changed.Add(this, &CharterFleetTile::UpdateButtonValues);
    PlayerStanding::LevelUpdated.Add(this, [this](int, int) { UpdateButtonValues(); });
    Every(1, 1, &CharterFleetTile::UpdateButtonValues, Clock::Real);
}
// Its badge: exams that can be begun or taken; until he has looked, airplanes that he can get.
void CharterFleetTile::UpdateButtonValues() {
    auto& fleet = CharterFleetManager::Instance();
    const bool open = IsUnlocked();
    ShowState(!fleet.IsFeatureActive() || !fleet.IsInitialized() ? State::Invisible : open ? State::Available : State::Locked);
    SetCount(open ? Count() : Format(Localization::Get("skilltree_next_level"), UNLOCK_LEVEL));
    const int exams = fleet.AvailableLicensesNumber();
    SetBadge(!open ? 0 : exams || fleet.WasMainScreenAirplanesNotificationShown() ? exams : fleet.GetAvailableAirplanesToBuy());
}
void CharterFleetTile::ShowState(State state) {
    if (std::exchange(m_state, state) == state) return;
    node->SetActive(state != State::Invisible);
    node->Get<Button>()->SetInteractable(state == State::Available);
    m_statusView->InitView(state);
}
// How long he still studies; else his airplanes and his licences, in turn.
std::string CharterFleetTile::Count() {
    auto& fleet = CharterFleetManager::Instance();
    auto exam = fleet.GetInProgressLicense("");
    const int left = exam ? fleet.GetRemainingTime(*exam) : 0;
    if (left > 0) return "<sprite name=clock> " + FlightWords::Duration(std::max(left, 60));       // seconds have no room

    constexpr int each = 4;                            // seconds
    if (int(Time::real) / each % 2 == 0) return Format("{0} / {1}", fleet.GetUnlockedPlanesNumber(), fleet.GetTotalUnlockedPlanesNumber());
    return Format("<sprite name=certificate> {0} / {1}", fleet.UnlockedLicensesNumber(), fleet.TotalLicensesNumber());
}
void CharterFleetTile::Open() { if (m_parentContent) CharterFleetWorldMapContent::Open(*m_parentContent); }

}  // namespace game
