/*
 * Keeps the clubs' connections to their members alive and answers their HTTP queries. A connection
 * is accepted by a token that was handed out before, then entered by account, and what a call has
 * to say to that account waits in a queue until the call has ended. The end of each call also sets
 * the timer for the club whose next deed is due first, and that timer starts a call that looks at
 * the club. Queries bypass this: they copy what they need and do the searching and ranking in the
 * background.
 */
#include "backend/clubs/clubs_lines.h"

#include "app/texts/localization.h"
#include "backend/clubs/clubs_host.h"
#include "backend/host/function.h"
#include "backend/host/local_backend.h"
#include "engine/core/background.h"

#include <random>

namespace game {

static constexpr int tokenAge = 48 * 3600, tokenRefused = 1002;

ClubsLines::ClubsLines() { HostHooks::ended.Add(this, &ClubsLines::CallEnded); }
LocalBackend* ClubsLines::Host() { return dynamic_cast<LocalBackend*>(&Backend::Get()); }

std::shared_ptr<const ClubsCatalogue> ClubsLines::Catalogue(const Titles& titles) {
    // The question mark marks a catalogue made before the texts were there: "en?" becomes "en"
    // once they are, which differs, so the catalogue is made anew.
    const std::string language = Localization::Instance().CurrentLanguage() + (Localization::Instance().IsInitialized() ? "" : "?");
    if (!m_catalogue || language != m_language) m_catalogue = std::make_shared<ClubsCatalogue>(titles);
    m_language = language;
    return m_catalogue;
}

// Catalogue() must have run before, as m_catalogue is used here unchecked. The places are worked
// out again only when the last count has moved on.
const std::vector<ClubsCatalogue::Place>& ClubsLines::MadeUpPlaces(int64_t now) {
    const Season season = m_catalogue->SeasonOf(m_catalogue->SeasonAt(now));
    const int64_t counted = m_catalogue->LastCount(season, now);
    if (m_places.empty() || counted != m_placesAt) m_places = m_catalogue->Places({}, season, counted);
    m_placesAt = counted;
    return m_places;
}

// ---- Connections ------------------------------------------------------------------------------------------------------------
std::string ClubsLines::MakeToken(const std::string& account, int64_t now) {
    // Outdated tokens are dropped only here, so Welcome has to check the time itself.
    std::erase_if(m_tokens, [=](auto& known) { return known.second.until < now; });
    std::random_device random;
    std::string token;
    for (int i = 0; i < 32; ++i) token += "0123456789abcdef"[random() & 15];
    m_tokens[token] = {account, now + tokenAge};
    return token;
}
void ClubsLines::Welcome(const std::shared_ptr<SocketGuest>& guest) {
    LocalBackend* host = Host();
    auto token = m_tokens.find(guest->bearer);
    if (!host || token == m_tokens.end() || token->second.until < host->Now()) return guest->Close(tokenRefused);
    const std::string account = token->second.account;
    // He is entered before the call below, because Tell drops whatever is for an account that
    // isn't connected. One account may have several connections.
    m_guests.emplace(account, guest);
    // The raw pointer only serves to compare: a shared one, held by the guest's own event, would
    // keep him alive forever.
    guest->closed.Add(this, [=, this, left = guest.get()] {
        std::erase_if(m_guests, [=](auto& one) { return one.second.get() == left; });
    });
    host->Work(account, [](HostPlayer& player) { ClubsHost(player).TellEverything(); });
}
void ClubsLines::CallEnded(bool isStored) {
    // The queue is emptied even if the call was undone, so its messages can't slip out with the
    // next one.
    for (auto& [account, frame] : std::exchange(m_unsaid, {})) {
        if (!isStored) continue;
        auto [from, to] = m_guests.equal_range(account);
        for (auto guest = from; guest != to; ++guest) guest->second->Send(frame);
    }
    WaitForNext();
}

// ---- Life goes on -----------------------------------------------------------------------------------------------------------
void ClubsLines::Expect(int64_t club, std::optional<int64_t> due, int64_t now) {
    m_now = now;
    m_nowAt = Time::real;
    if (due) m_due[club] = *due; else m_due.erase(club);
}
void ClubsLines::WaitForNext() {
    if (m_guests.empty()) return;                     // perhaps there isn't even a world
    World::Get().CancelCall(this, &ClubsLines::GoOn);
    if (m_due.empty()) return;
    const int64_t next = std::ranges::min_element(m_due, {}, [](auto& one) { return one.second; })->second;
    // Now() carries the last known service time on by the real clock: 990 noted 4 seconds ago is
    // 994, so a deed due at 1000 waits 6 seconds. Overdue ones wait 0.1.
    World::Get().After(std::max(0.1, double(next) - Now()), this, &ClubsLines::GoOn, Clock::Real);
}
void ClubsLines::GoOn() {
    LocalBackend* host = Host();
    if (!host) return;
    const int64_t now = host->Now();
    auto next = std::ranges::find_if(m_due, [=](auto& one) { return one.second <= now; });
    // The timer ran on an estimate and may be early by the host's clock. Expect takes over the
    // exact time here, with club 0 standing for none, and the wait starts again.
    if (next == m_due.end()) return Expect(0, {}, now), WaitForNext();
    const int64_t club = next->first;
    // Taken out first, so a club that plans nothing more isn't found again. One club is handled
    // each time.
    m_due.erase(next);
    host->Work("", [club](HostPlayer& nobody) { ClubsHost(nobody).FindAny(club); });
}

// ---- Queries: read by anybody, so they are answered beside the game ---------------------------------------------------------
static OrderedMap<std::string, std::string> FieldsOf(std::string_view url) {
    OrderedMap<std::string, std::string> fields;
    size_t at = url.find('?');
    while (at != url.npos) {
        // In "?a=1&b=2" the first round has at 1, equals 2 and end 4, which gives "a" and "1". A
        // part without an equals sign is skipped, since the next one found lies beyond its end.
        const size_t end = url.find('&', ++at), equals = url.find('=', at);
        if (equals < end)
            fields[UrlDecode(url.substr(at, equals - at))] = UrlDecode(url.substr(equals + 1, end == url.npos ? end : end - equals - 1));
        at = end;
    }
    return fields;
}
Task<WebRequest::Answer> ClubsLines::Answer(std::string url) {
    LocalBackend* host = Host();
    if (!host) co_return Refuse(503, "the backend is elsewhere");
    auto fields = FieldsOf(url);
    // A field that is absent reads as empty text and so gives 0.
    auto number = [&](const char* name) { return ToInt(std::strtod(fields[name].c_str(), nullptr)); };
    HostPlayer nobody = host->Player();
    auto clubs = ClubsHost::AllKept(nobody);
    auto catalogue = Catalogue(host->titles);
    const int64_t now = nobody.now;

    const std::string path = url.substr(0, url.find('?'));
    if (path.ends_with("/public/api/v1/club")) {
        const ClubsCatalogue::Wish wish{fields["name"], fields["countryCode"], number("minPoints"), number("maxPoints"), number("minRank"),
                                        fields["notClosed"] == "True", fields["notFull"] == "True"};
        // The lambda works on copies, and its share in the catalogue keeps that one alive if
        // another language replaces it meanwhile.
        co_return co_await InBackground([=] {
            return WebRequest::Answer{200, ToJson(ClubsHttpResponse<SearchResponse>{catalogue->Search(clubs, wish, now)})};
        });
    }
    if (path.ends_with("/public/api/v1/season/points")) {
        const int64_t own = ClubsHost::ClubOf(nobody, fields["playfabId"]);
        const int season = number("season"), page = number("page");
        co_return co_await InBackground([=] {
            return WebRequest::Answer{
                200, ToJson(ClubsHttpResponse<RankingResponse>{catalogue->GetRanking(clubs, season, page, own, now)})};
        });
    }
    co_return Refuse(404, "there is no such query");
}

ENGINE_AT_START(SocketGuest::Serve(
    "wss://clubs.localhost/ws", [](const std::shared_ptr<SocketGuest>& guest) { ClubsLines::Instance().Welcome(guest); }))
ENGINE_AT_START(WebRequest::Serve([](const WebRequest& request) -> std::optional<Task<WebRequest::Answer>> {
    if (!request.url.starts_with("https://clubs.localhost/")) return {};
    return ClubsLines::Instance().Answer(request.url);
}))

}  // namespace game
