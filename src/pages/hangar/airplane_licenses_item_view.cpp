#include "pages/hangar/airplane_licenses_item_view.h"

#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "features/skins/airplane_portrait.h"
#include "pages/flight_words.h"
#include "ui/effects/switchers.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(AirplaneLicensesItemView)

void AirplaneLicensesItemView::Init(std::shared_ptr<AirplaneData> airplane, Callback<> onClick) {
    m_airplane = std::move(airplane);
    node->name = "Selection_AirplaneLicensesItemView_" + m_airplane->AirplaneID;         // so a tutorial can point at it
    m_worn.reset();
    if (auto key = node->Get<UIBaseButton>()) key->Init(onClick);
    if (m_statusButton) InitStatus(onClick);
    Refresh();
}
void AirplaneLicensesItemView::InitStatus(Callback<> onClick) { m_statusButton->Init(std::move(onClick)); }
void AirplaneLicensesItemView::SetGraphicSelection(bool active) { node->Get<Box>()->SetLook(active ? "cell.chosen" : "cell"); }

// He may have painted it since his last look.
void AirplaneLicensesItemView::ShowPicture() {
    const std::string& id = m_airplane->AirplaneID;
    const std::string worn = PlayerData::Current()->GetCurrentSkinForAirplane(id);
    if (m_worn == worn) return;
    m_worn = worn;
    m_picture->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(id)));
    AirplanePortrait::ShowWorn(m_picture, id);
}

static void ShowAsMany(Node& windows, int exams) {
    while (int(windows.Children().size()) < exams) Instantiate(*windows.Children()[0], &windows);
    for (Node* window : windows.Children()) window->SetActive(window->SiblingIndex() < exams);
}

void AirplaneLicensesItemView::Refresh() {
    auto player = PlayerData::Current();
    auto tables = Datasets::current();
    if (!player || !tables || !m_airplane) return;
    ShowPicture();
    const std::string& id = m_airplane->AirplaneID;
    auto exams = tables->GetLicensesOfAirplane(id);
    const auto passed = std::ranges::count_if(exams, [](auto& exam) { return exam->IsLicenseCompleted(); });
    const bool mine = player->IsAirplaneAvailable(id), sale = !mine && m_airplane->IsPurchasable();
    m_picture->node->Get<ColorSwitcher>()->SetSwitched(!mine && !sale);
    const bool hasCabin = !PremiumAirplaneBadgeView::BonusOf(id).empty();
    m_name->SetText((hasCabin ? "<color=amber><sprite name=seat-recline-extra></color> " : "") + m_airplane->AirplaneName);
    if (!m_exams) return;
    m_exams->node->SetActive(mine);
    ShowAsMany(*m_exams->node, int(exams.size()));
    m_exams->SetLit(int(passed));
    if (!m_statusButton) return;
    SetGraphicSelection(RW_Main::Chosen() == m_airplane);
    m_priceTag->SetActive(sale);
    m_coupon->SetActive(sale && player->CanObtainAirplaneWithConsumable(id));
    const auto studied = player->GetInProgressLicense("");
    m_film->SetActive(studied && studied->AirplaneID == id && player->GetRemainingTime(*studied) > 0);
    m_statusButton->node->SetActive(!sale);
    if (!sale) m_status->SetText(FlightWords::Status(*m_airplane));
    else if (auto zero = tables->GetLicenseZeroOfAirplane(id))
        m_price->SetText(ResourceViewManager::Price(CurrencyType::SC, zero->SofCurrencyCost()));
}

}  // namespace game
