#include "career/player_data.h"
#include "engagement/ads/ad_controller.h"

namespace game {

// There is a film to watch, and it brings something behind this key: less time until an exam, or on the map a gift.
class FilmBadge : public Component {
    void OnStart() override {
        Every(1, 1, &FilmBadge::Show, Clock::Real);
        Show();
    }
    void Show() {
        auto player = PlayerData::Current();
        auto& ads = AdController::Instance();
        if (!player || !player->IsTutorialCompleted()) return m_shown->SetActive(false);
        const bool studies = Datasets::current()->HasAnyLicenceInProgress(player->Rank());
        m_shown->SetActive(ads.HasNotification() && (studies || (m_map && ads.CanOffer(AdPlacements::MAP_AD))));
    }
    Ref<Node> m_shown;
    bool m_map = false;
    FIELDS(m_shown, m_map)
};
COMPONENT(FilmBadge)

}  // namespace game
