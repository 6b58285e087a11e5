#include "pages/hub/rank_up_animation_content.h"

#include "app/audio_manager.h"
#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/titledata/datasets.h"
#include "pages/flight_words.h"
#include "ui/application_context.h"

namespace game {

COMPONENT(RankUpAnimationContent, UIContent)

void RankUpAnimationContent::AnimateForRank(int rank) {
    using Ranking = LocalizationKeys::Ranking;
    m_title->SetText(Localization::Get(Ranking::GetRankTitleKey(rank)));
    m_desc->SetText(Localization::Get(Ranking::GetRankDescKey(rank)));
    const int stripes = rank - 1;                      // a trainee has none
    for (Node* stripe : m_stripes->Children()) stripe->SetActive(stripe->SiblingIndex() < stripes);
    m_airplanes->Clear();
    auto tables = Datasets::current();
    if (tables && rank >= 1 && rank <= int(tables->airplanesByRank.size()))
        for (auto& airplane : tables->airplanesByRank[size_t(rank - 1)]) {
            Node& card = Instantiate(*m_airplane, m_airplanes.Get());
            card.Find("Picture")->Get<Image>()->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->AirplaneID)));
            card.Find("Name")->Get<Label>()->SetText(airplane->AirplaneName);
        }
    ShowImmediately();
    if (auto audio = appContext()->audioManager()) audio->PlayFXOneShot(audio->audioReferences().m_levelup);
    m_stars->Play();
    m_showAnimation->Play({this, [this] { StartRoutine(Unlock()); }});
}

Routine RankUpAnimationContent::Unlock() {
    for (Node* card : std::vector(m_airplanes->Children())) {
        card->Get<Box>()->SetLook("cell.chosen");
        card->Find("Lock")->SetActive(false);
        card->Find("Picture")->Get<Image>()->SetColor(Color());
        card->Get<Sequencer>()->Play();
        co_await RealSeconds(0.16);
    }
}
void RankUpAnimationContent::HideAnimated(Callback<> onHideCompleted) {
    OnHideCompletedOneShot.Once(std::move(onHideCompleted));
    HideAndUnload();
}

}  // namespace game
