#include "pages/flights/flight_offer.h"

#include "app/texts/localization.h"
#include "career/ga_events.h"
#include "career/player_wallet.h"
#include "career/premium_account_manager.h"
#include "engagement/ads/ad_controller.h"
#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "foundation/date_time_extensions.h"
#include "pages/flight_words.h"
#include "pages/flights/flights_content.h"
#include "pages/menu/top_menu_content.h"
#include "services/r_analytics.h"
#include "services/rating_prompt.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

#include <algorithm>

namespace game {

std::vector<FlightOffer::Data> FlightOffer::All(const Asked& asked) {
    auto kinds = Kinds();
    std::ranges::sort(kinds, {}, &Kind::place);

    std::vector<Data> all;
    for (auto& kind : kinds) kind.gather(asked, all);
    return all;
}
std::shared_ptr<FlightOffer> FlightOffer::Of(const Data& data) {
    for (auto& kind : Kinds())
        if (auto offer = kind.make(data)) return offer;
    return nullptr;
}

int FlightOffer::Left(int64_t end) { return int(std::max<int64_t>(0, end - ToTimeStamp(RW_Main::TimeUtc))); }

static std::string Code(const std::string& ident) {
    auto airport = RW_Main::GetAirport(ident);
    return airport ? airport->IataCode : ident;
}
std::string FlightOffer::Way(const std::string& from, const std::string& to) { return FlightWords::Route(Code(from), Code(to)); }
std::string FlightOffer::Way(const std::vector<FromTo>& flights) {
    if (flights.empty()) return "";
    const auto& [from, to] = flights[0];
    const bool comesBack = std::ranges::find(flights, FromTo(to, from)) != flights.end();
    return comesBack ? Code(from) + " <color=amber><sprite name=swap-horizontal></color> " + Code(to) : Way(from, to);
}
std::string FlightOffer::Money(int amount, bool hard) {
    return FlightWords::Money(amount) + (hard ? " <sprite name=\"diamond\">" : " <sprite name=\"coin\">");
}
OfferPanel::OtherPay FlightOffer::Premium(int pay, int without, int64_t paid) {
    if (pay <= without) return {};
    if (!PremiumAccountManager::HasPacc()) return {Money(pay), "page_with_premium"};
    return PlayerWallet::Current()->PaccEnd() < paid ? OfferPanel::OtherPay{Money(without), "page_premium_over"} : OfferPanel::OtherPay{};
}
std::string FlightOffer::Cabin(const std::string& airplane) {
    const std::string more = PremiumAirplaneBadgeView::BonusOf(airplane);
    return more.empty() ? "" : "<color=amber>" + Sign("seat-recline-extra", more) + "</color>";
}
OfferPanel::Line FlightOffer::Times(const DateTime& leaves, const DateTime& arrives, int seconds) {
    return {"", ToTimeZoneString(leaves) + " – " + ToTimeZoneString(arrives, leaves), FlightWords::Duration(seconds), "clock"};
}
OfferPanel::Line FlightOffer::Times(const std::string& from, const std::string& to, int64_t leaves, int seconds) {
    // In whole minutes, so that the clocks are as far apart as he reads beside them.
    constexpr int minute = 60;
    leaves -= leaves % minute;
    seconds = (seconds + minute / 2) / minute * minute;

    auto clock = [](const std::string& ident, int64_t time) {
        const DateTime utc = ToSystemDateTime(double(time));
        auto airport = RW_Main::GetAirport(ident);
        return airport ? airport->GetLocalDateTime(utc) : utc;
    };
    return Times(clock(from, leaves), clock(to, leaves + seconds), seconds);
}
OfferPanel::Line FlightOffer::Weather(RW_Airport& airport, const DateTime& at) {
    const auto weather = FlightWords::WeatherAt(airport);
    return {"", FlightWords::Weather(*weather), FlightWords::Wind(*weather), FlightWords::WeatherIcon(*weather, at)};
}
std::string FlightOffer::Instead(const char* key, int price) {
    return Localization::Get(key) + "\n" + (price ? ResourceViewManager::Price(CurrencyType::HC, price) : Localization::Get("shop_free"));
}

PanelKey FlightOffer::CollectWithFilm(const char* placement, const char* event, const std::string& item, Callback<> watched) {
    if (!AdController::Instance().CanOffer(placement)) return {};
    return {Format(Localization::Get("flightlist_collect_adbonus"), Datasets::current()->configData.AdsRewardBonusContract), "filmstrip",
        {nullptr, [=] {
            GAEvents::Report(event, item);
            AdController::Instance().Watch(placement, {nullptr, [=] {
                GAEvents::Report(std::string(event) + "Complete", item);
                watched();
            }});
        }}};
}

void FlightOffer::AskForRating() {
    auto& top = TopMenuContent::Of(*ApplicationContext::current()->ui());
    if (top.isAnimationInProgress()) return top.AllAnimationsCompleted.Once(&top, &FlightOffer::AskForRating);
    if (!RatingPrompt::Get().ConditionsMet()) return;
    RAnalytics::DesignEvents("POPUPRATE", "View");
    RatingPrompt::Get().Show();
}

}  // namespace game
