#pragma once
#include "app/texts/text_localized.h"
#include "engine/ui/blocks.h"
#include "foundation/i_setupable.h"
#include "pages/airline_icon.h"
#include "pages/flights/flight_offer.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// A row of the flight list. A tap chooses it.
class FlightRow : public Component, public ISetupable<std::shared_ptr<FlightOffer>> {
public:
    void Setup(const std::shared_ptr<FlightOffer>& offer) override;
    void SetChosen(bool chosen);
    const std::shared_ptr<FlightOffer>& Offer() const { return m_offer; }

private:
    void OnTap();
    void ShowPicture(const OfferRow& row);
    std::shared_ptr<FlightOffer> m_offer;
    std::string m_wears;                               // what its picture shows
    Ref<Image> m_picture, m_face;                      // one of them is seen
    Ref<Label> m_title, m_airplane, m_note, m_reward, m_cost;
    Ref<CabinWindows> m_difficulty;
    Ref<Icon> m_weather;
    FIELDS(m_picture, m_face, m_title, m_airplane, m_note, m_reward, m_cost, m_difficulty, m_weather)
    METHODS(OnTap)
};

// A line of the panel: a flight of a contract, or a fact about one.
class FlightLine : public Component, public ISetupable<OfferPanel::Line> {
public:
    void Setup(const OfferPanel::Line& line) override;
private:
    Ref<Label> m_number, m_text, m_what;
    Ref<Icon> m_icon;
    Ref<AirlineIcon> m_airline;
    FIELDS(m_number, m_text, m_what, m_icon, m_airline)
};

// All about the chosen one, and what can be done with it.
class FlightPanel : public Component, public ISetupable<OfferPanel> {
public:
    void Setup(const OfferPanel& panel) override;
    const Ref<UIBaseButton>& Main() const { return m_main; }
private:
    static void SetKey(UIBaseButton& button, const PanelKey& key, const std::string& look);
    void GetPremium();
    Ref<Label> m_title, m_note, m_premium;
    Ref<TextLocalized> m_premiumWord;
    Ref<Node> m_lines;
    Ref<FlightLine> m_line;                            // a template
    Ref<UIBaseButton> m_main, m_second;
    Ref<UIPopupIconedButtonView> m_ticket;
    FIELDS(m_title, m_note, m_premium, m_premiumWord, m_lines, m_line, m_main, m_second, m_ticket)
    METHODS(GetPremium)
};

}  // namespace game
