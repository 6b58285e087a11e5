#include "career/player_licenses.h"
#include "career/player_profile.h"
#include "engagement/ads/ad_controller.h"

namespace game {

// There is a film to watch, and it brings something behind this key: less time until an exam, or on the map a gift. Some keys have a film of
// their own.
class FilmBadge : public Component {
    void OnStart() override {
        Every(1, 1, &FilmBadge::Show, Clock::Real);
        Show();
    }
    void Show() {
        auto player = PlayerProfile::Current();
        auto& ads = AdController::Instance();
        if (!player || !player->IsTutorialCompleted()) return m_shown->SetActive(false);
        if (!m_placement.empty()) return m_shown->SetActive(ads.CanOffer(m_placement));
        // An exam that is ready needs no film.
        const auto licences = PlayerLicenses::Current();
        const auto exam = licences->GetInProgressLicense("");
        const bool isLearning = exam && licences->GetRemainingTime(*exam) > 0;
        const bool studies = isLearning && Datasets::current()->HasAnyLicenceInProgress(licences->Rank());
        m_shown->SetActive((studies && ads.CanOffer(AdPlacements::LICENSE_TIME)) || (m_map && ads.CanOffer(AdPlacements::MAP_AD)));
    }
    Ref<Node> m_shown;
    bool m_map = false;
    std::string m_placement;                           // in AdPlacements; empty: none of its own
    FIELDS(m_shown, m_map, m_placement)
};
COMPONENT(FilmBadge)

}  // namespace game
