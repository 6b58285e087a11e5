#pragma once
#include "engine/core/event.h"
#include "engine/text/format.h"
#include "ui/widgets/localized_buttons.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace game {

class FlightsContent;
class RW_FlightlistData;
class RW_Airport;
struct AirlineData;

// A row of the flight list, as it reads at this moment.
struct OfferRow {
    std::string airplane;                              // whose picture it shows
    std::shared_ptr<AirlineData> airline;              // whose colours that wears; null: the player's
    std::string face{};                                // a picture of who flies it, in place of the airplane's; empty: the player
    std::string title, type;                           // "LIS -> OSL", and beside it "Airbus A320"
    std::string note, reward, cost;
    std::string weather;                               // an icon; empty: none
    std::optional<float> difficulty;                   // 0 to 1
    std::optional<int> hurry;                          // seconds that are left: the cost takes their colour
};

// A key of the panel: what it says and does.
struct PanelKey {
    std::string text, icon;
    Callback<> action;
    bool enabled = true;
    std::string look{};                                // "key.quiet": nothing that he is led to; "key.red": something is lost
};

// What the panel beside the list tells of the chosen one, at this moment.
struct OfferPanel {
    struct Line {
        std::string number, text, what, icon;
        std::shared_ptr<AirlineData> airline{};        // whose emblem stands before it
    };
    struct OtherPay { std::string pay, word; };        // and the key of the text that says when
    std::string title, note;
    std::vector<Line> lines;
    OtherPay premium;                                  // what comes or goes with a premium account; empty: nothing
    PanelKey main, second;
    IconedButtonModel ticket{};                        // somebody else flies it, for one; without words: he has none
};

// One thing that there is to fly at an airport. Each kind shows itself: what its row says, what the panel tells of it, what the keys do. A
// new kind is a file in offers/:
//     class CharterOffer : public OfferOf<RW_CharterContract> { ... };
//     FLIGHT_OFFER(CharterOffer)
class FlightOffer {
public:
    using Data = std::shared_ptr<RW_FlightlistData>;
    struct Asked {                                     // what the list is about
        std::string airport, airplane;                 // idents
        bool free;                                     // the airplane has nothing to do yet
    };

    virtual ~FlightOffer() = default;
    virtual Data What() const = 0;
    virtual OfferRow Row() const = 0;
    virtual OfferPanel Panel(FlightsContent& page) const = 0;
    virtual void ShowOnMap(FlightsContent& page) const = 0;
    virtual int64_t EndsAt() const { return 0; }      // seconds since 1970: then the list changes. 0: never by itself
    virtual bool NeedsPlayer() const { return true; }
    virtual void ReportChoice() const {}               // the player has tapped it

    static std::vector<Data> All(const Asked& asked);
    static std::shared_ptr<FlightOffer> Of(const Data& data);            // null: nobody shows that

    static inline Event<> done;                        // the server has done what a key asked for
    static void RemindOfPilots();                      // the device tells him, once he has left, when the next one lands

protected:
    struct Kind {
        int place;                                     // in the list: lower ones stand above
        std::shared_ptr<FlightOffer> (*make)(const Data& data);          // null: another kind shows that
        void (*gather)(const Asked& asked, std::vector<Data>& all);
    };
    static std::vector<Kind>& Kinds() { static auto* all = new std::vector<Kind>; return *all; }
    template<class Offer> friend bool JoinOffers();

    static int Left(int64_t end);                     // seconds from now; never below 0
    using FromTo = std::pair<std::string, std::string>;                  // idents of airports
    static std::string Way(const std::string& from, const std::string& to);          // "LIS -> OSL", from their idents
    static std::string Way(const std::vector<FromTo>& flights);          // of the first; "LIS <-> OSL" if others come back
    static std::string Sign(const std::string& icon, const std::string& text) { return "<sprite name=" + icon + "> " + text; }
    static std::string Money(int amount, bool hard = false);             // with its coin or diamond
    // What such an account would make of it. Who has one is told what is left of it if that ends before `paid`, in Unix seconds.
    static OfferPanel::OtherPay Premium(int pay, int without, int64_t paid = 0);
    static std::string Cabin(const std::string& airplane);               // what its VIP cabin adds; empty: it has none
    // "07:35 - 09:10", by the clocks of both airports
    static OfferPanel::Line Times(const DateTime& leaves, const DateTime& arrives, int seconds);
    static OfferPanel::Line Times(const std::string& from, const std::string& to, int64_t leaves, int seconds);
    static OfferPanel::Line Weather(RW_Airport& airport, const DateTime& at);        // and its wind
    static std::string Instead(const char* key, int price);              // "Land now", and below it the diamonds
    // For more of it; empty: there is no film. What was collected so is reported by this name, and with "Complete" once it was seen.
    static PanelKey CollectWithFilm(const char* placement, const char* event, const std::string& item, Callback<> watched);
    static void AskForRating();                        // after something went well: once the top bar has celebrated it
};

template<class T> class OfferOf : public FlightOffer {
public:
    using Type = T;
    static constexpr int Place = 0;
    explicit OfferOf(std::shared_ptr<T> data) : m_data(std::move(data)) {}
    Data What() const override { return m_data; }
    static void Gather(const Asked&, std::vector<Data>&) {}
protected:
    std::shared_ptr<T> m_data;
};

template<class Offer> bool JoinOffers() {
    FlightOffer::Kinds().push_back({Offer::Place, [](const FlightOffer::Data& data) -> std::shared_ptr<FlightOffer> {
        auto own = std::dynamic_pointer_cast<typename Offer::Type>(data);
        return own ? std::make_shared<Offer>(std::move(own)) : nullptr;
    }, &Offer::Gather});
    return true;
}
#define FLIGHT_OFFER(Offer) ENGINE_AT_START(JoinOffers<Offer>())

}  // namespace game
