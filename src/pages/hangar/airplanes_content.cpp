#include "pages/hangar/airplanes_content.h"

#include "app/texts/localization.h"
#include "backend/client/license_api.h"
#include "career/ga_events.h"
#include "features/economy/resource_views.h"
#include "pages/flight_words.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hangar_stand.h"
#include "career/session_menu_value.h"
#include "pages/menu/top_menu_content.h"
#include "services/r_analytics.h"
#include "ui/ui_manager.h"
#include "ui/widgets/scroll_rect_focus.h"
#include "ui/widgets/ui_base_button.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(AirplanesContent, UIContent)

void AirplanesContent::ContentDidLoad() {
    auto tables = Datasets::current();
    for (size_t rank = 0; tables && rank < tables->airplanesByRank.size(); ++rank) {
        auto& airplanes = tables->airplanesByRank[rank];
        if (airplanes.empty()) continue;
        Node& group = Instantiate(*m_rank, m_row.Get());
        group.Find("Title")->Get<Caption>()->SetText(Localization::Get("rank_" + std::to_string(rank + 1) + "_title"));
        while (m_ranks.size() <= rank) m_ranks.push_back(group.Get<RectTransform>());
        for (auto& airplane : airplanes) {
            Node& view = Instantiate(*m_card, group.Find("Cards").Get());
            view.Get<UIBaseButton>()->Init({this, [this, id = airplane->AirplaneID] { HandleAirplaneClick(id); }});
            view.Find("Picture")->Get<Image>()->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->AirplaneID)));
            view.Find("Name")->Get<Label>()->SetText(airplane->AirplaneName);
            m_cards.push_back({airplane, &view});
        }
    }
    if (!SessionMenuValue::AirplanesContentPreviousPage.empty())
        m_previousPage = uiManager()->GetOrLoadContentForCurrentPageFromTemplate(SessionMenuValue::AirplanesContentPreviousPage);
    LicenseAPI::LicenseCompleted.Add(this, &AirplanesContent::RefreshAirplanes);
    Every(1, 1, &AirplanesContent::RefreshAirplanes, Clock::Real);         // waits go on
}
void AirplanesContent::ContentWillBeUnloaded() {
    LicenseAPI::LicenseCompleted.Remove(this, &AirplanesContent::RefreshAirplanes);
    if (auto scroll = m_row->Parent()->Get<ScrollRect>()) MenuExitScrollPos = scroll->NormalizedPosition().x;
}

void AirplanesContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    RAnalytics::DesignEvents("HANGAR", "View", GAEvents::PlayerLevel());
    auto& top = TopMenuContent::Of(*uiManager());
    top.SetPageInfoKey("hangar_title_airplane");
    top.SetBackButton({this, [this] { ContentBackNavigation(); }});
    top.Show();
    for (auto& card : m_cards) FillCard(card);
}
void AirplanesContent::ContentDidAppear() {
    if (MenuExitScrollPos < 0) CenterOnCurrentRank();
    MenuExitScrollPos = 0;
}
void AirplanesContent::ContentWillDisappear() { if (auto scroll = m_row->Parent()->Get<ScrollRect>()) scroll->Stop(); }

void AirplanesContent::CenterOnCurrentRank() {
    auto player = PlayerData::Current();
    auto focus = m_row->Parent()->Get<ScrollRectFocus>();
    if (!player || !focus || m_ranks.empty()) return;
    focus->CenterOnItem(*m_ranks[size_t(std::clamp(player->Rank() - 1, 0, int(m_ranks.size()) - 1))]);
}

bool AirplanesContent::ContentBackNavigation() {
    RAnalytics::DesignEvents("HANGAR", "Exit", GAEvents::PlayerLevel());
    Hide();
    auto back = m_previousPage ? m_previousPage : uiManager()->GetOrLoadContentForCurrentPageFromTemplate("HomeContent");
    if (back) back->Show();
    return true;
}
void AirplanesContent::HandleAirplaneClick(const std::string& airplaneID) {
    RAnalytics::DesignEvents("HANGAR", "PlaneChoose", airplaneID, GAEvents::PlayerLevel());
    auto licenses = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<LicensesContent>("LicensesContent");
    licenses->SetPreviousPage(this);
    licenses->SetData(airplaneID);
    Hide();
    licenses->Show();
}

// ---- The cards ---------------------------------------------------------------------------------------------------------------------------

void AirplanesContent::RefreshAirplanes() {
    if (currentTargetState() == TargetState::VISIBLE) for (auto& card : m_cards) FillCard(card);
}
void AirplanesContent::FillCard(const Card& card) {
    auto player = PlayerData::Current();
    auto tables = Datasets::current();
    if (!player || !tables) return;
    const std::string& id = card.airplane->AirplaneID;
    auto exams = tables->GetLicensesOfAirplane(id);
    const auto passed = std::ranges::count_if(exams, [](auto& exam) { return exam->IsLicenseCompleted(); });
    const bool mine = player->IsAirplaneAvailable(id), sale = !mine && card.airplane->IsPurchasable();
    auto zero = tables->GetLicenseZeroOfAirplane(id);
    auto chosen = RW_Main::GetFlightAirplane(RW_Main::ProgressionType::Main);
    card.view->Get<Box>()->SetLook(chosen == card.airplane ? "cell.chosen" : "cell");
    card.view->Find("Exams")->SetActive(mine);
    card.view->Find("Exams")->Get<CabinWindows>()->SetLit(exams.empty() ? 0 : int(5 * passed / int(exams.size())));
    card.view->Find("Price")->SetActive(sale);
    if (sale) card.view->Find("Price/Label")->Get<Label>()->SetText(ResourceViewManager::Price(CurrencyType::SC, zero->SofCurrencyCost()));
    card.view->Find("Status")->SetActive(!sale);
    if (!sale) card.view->Find("Status")->Get<Label>()->SetText(FlightWords::Status(*card.airplane));
    card.view->Find("Picture")->Get<Image>()->SetColor(mine || sale ? Color() : Color(0.55f, 0.6f, 0.75f));
}

}  // namespace game
