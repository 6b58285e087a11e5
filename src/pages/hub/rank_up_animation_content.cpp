#include "pages/hub/rank_up_animation_content.h"

#include "app/audio_manager.h"
#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/titledata/datasets.h"
#include "pages/flight_words.h"
#include "ui/application_context.h"
#include "world/flights/player_career.h"

namespace game {

COMPONENT(RankUpAnimationContent, UIContent)

void RankUpAnimationContent::AnimateForRank(int rank) {
    using Ranking = LocalizationKeys::Ranking;
    m_title->SetText(LocalizationKeys::Profile::GetRankupToastMessageString(rank));
    m_desc->SetText(Localization::Get(Ranking::GetRankDescKey(rank)));
    int marks = rank - 1;                              // a trainee has none
    for (auto& row : {m_stripes, m_rankStars}) for (Node* mark : row->Children()) mark->SetActive(marks-- > 0);
    m_airplanes->Clear();
    auto tables = Datasets::current();
    if (tables && rank >= 1 && rank <= int(tables->airplanesByRank.size()))
        for (auto& airplane : tables->airplanesByRank[size_t(rank - 1)]) {
            Node& card = Instantiate(*m_airplane, m_airplanes.Get());
            card.Find("Picture")->Get<Image>()->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->AirplaneID)));
            card.Find("Name")->Get<Label>()->SetText(airplane->AirplaneName);
            const int level = tables->GetLicenseZeroOfAirplane(airplane->AirplaneID)->Level;
            card.Find("From")->SetActive(level > PlayerCareer::Current()->Level());
            card.Find("From")->Get<Label>()->SetText(Format(Localization::Get("hangar_level_required"), level));
        }
    ShowImmediately();
    if (auto audio = appContext()->audioManager()) audio->PlayFXOneShot(audio->audioReferences().m_levelup);
    m_stars->Play();
    m_showAnimation->Play({this, [this] { StartRoutine(Unlock()); }});
}

void RankUpAnimationContent::Celebrate(int rank, Callback<> onContinue) {
    m_stage->SetLocalScale(Vec3(1.25f));
    m_stage->Rectangle()->sizeChanged.Add(this, &RankUpAnimationContent::Center);
    Center();
    m_alone->SetActive(true);
    canvasGroup()->SetBlocksRaycasts(true);
    m_continue->Init({this, [=, this] { HideAnimated(onContinue); }});
    AnimateForRank(rank);
}
// In the middle of high screens, too.
void RankUpAnimationContent::Center() {
    RectTransform& stage = *m_stage->Rectangle();
    stage.SetAnchoredPosition({0, (1080 - stage.Size().y) / 2 - 100});
}
bool RankUpAnimationContent::ContentBackNavigation() {
    if (m_alone->ActiveSelf()) m_continue->Click();
    return m_alone->ActiveSelf();
}

Routine RankUpAnimationContent::Unlock() {
    const auto& shown = m_airplanes->Children();
    for (auto& card : std::vector<Ref<Node>>(shown.begin(), shown.end())) {
        if (!card) co_return;                          // the next rank has others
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
