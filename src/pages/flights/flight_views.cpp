#include "pages/flights/flight_views.h"

#include "aircraft/aircraft.h"
#include "career/player_statistics.h"
#include "features/economy/shop_manager.h"
#include "features/skins/airplane_portrait.h"
#include "layouts/fill.h"
#include "model/airline.h"
#include "pages/flight_words.h"
#include "pages/flights/flights_content.h"

namespace game {

COMPONENT(FlightRow)
COMPONENT(FlightLine)
COMPONENT(FlightPanel)

static void Show(Label& label, const std::string& text) {
    label.node->SetActive(!text.empty());
    label.SetText(text);
}

void FlightRow::Setup(const std::shared_ptr<FlightOffer>& offer) {
    m_offer = offer;
    const OfferRow row = offer->Row();
    ShowPicture(row);
    Show(*m_title, row.title);
    Show(*m_airplane, row.type);
    Show(*m_note, row.note);
    Show(*m_reward, row.reward);
    Show(*m_cost, row.cost);

    m_cost->SetColor(Color("soft"));
    if (row.hurry && *row.hurry <= 300) TimerText::Tint(*m_cost, *row.hurry);

    m_difficulty->node->SetActive(row.difficulty.has_value());
    m_difficulty->SetLit(FlightWords::Windows(row.difficulty.value_or(0)));
    m_weather->node->SetActive(!row.weather.empty());
    m_weather->SetName(row.weather);
}
void FlightRow::ShowPicture(const OfferRow& row) {
    const std::string paint = row.airline ? row.airline->IATA : PlayerStatistics::Current()->GetCurrentSkinForAirplane(row.airplane);
    const std::string wears = row.face + row.airplane + paint;
    if (std::exchange(m_wears, wears) == wears) return;                  // a row is filled anew each second

    m_face->node->SetActive(!row.face.empty());
    m_picture->node->SetActive(row.face.empty());
    if (!row.face.empty()) return m_face->SetSprite(Resources::Load<Sprite>(row.face));
    if (row.airline) return m_picture->SetSprite(Aircraft::Drawing(row.airplane, *row.airline));
    m_picture->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(row.airplane)));
    AirplanePortrait::ShowWorn(m_picture, row.airplane);
}
void FlightRow::SetChosen(bool chosen) { node->Get<Box>()->SetLook(chosen ? "cell.chosen" : "cell"); }
void FlightRow::OnTap() { if (auto page = node->GetAbove<FlightsContent>()) page->Choose(m_offer); }

void FlightLine::Setup(const OfferPanel::Line& line) {
    m_number->node->Parent()->SetActive(!line.number.empty());
    m_number->SetText(line.number);
    m_text->SetText(line.text);
    m_what->SetText(line.what);
    m_icon->SetName(line.icon);
    m_airline->node->SetActive(bool(line.airline));
    if (line.airline) m_airline->SetData(*line.airline);
}

void FlightPanel::Setup(const OfferPanel& panel) {
    m_title->SetText(panel.title);
    m_note->SetText(panel.note);
    Fill<OfferPanel::Line>(*m_lines, *m_line, panel.lines);
    m_premium->node->Parent()->SetActive(!panel.premium.pay.empty());
    m_premium->SetText(panel.premium.pay);
    if (!panel.premium.word.empty()) m_premiumWord->SetKey(panel.premium.word);
    SetKey(*m_main, panel.main, "key.yellow");
    SetKey(*m_second, panel.second, "key.blue");
    m_ticket->node->SetActive(!panel.ticket.LocalizedButtonModel.Text.empty());
    m_ticket->InitContent(panel.ticket);
}
void FlightPanel::GetPremium() { ShopManager::Instance().ShowShop(ShopCategoryType::ShopPacc); }
void FlightPanel::SetKey(UIBaseButton& button, const PanelKey& key, const std::string& look) {
    button.node->Get<Box>()->SetLook(key.look.empty() ? look : key.look);
    button.node->SetActive(!key.text.empty());
    button.node->Get<Caption>()->SetText(key.text);
    button.node->Get<Caption>()->SetIcon(key.icon);
    auto icon = button.node->Find("Icon");
    if (key.icon == "arrow-right") icon->SetLast();
    else icon->SetFirst();
    button.SetInteractable(key.enabled);
    button.Init(key.action);
}

}  // namespace game
