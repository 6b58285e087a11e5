/*
 * Reads clubs and rankings with plain GET requests and makes typed answers of their JSON. Search()
 * and GetRanking() each wrap the caller's request in an HttpRequest that knows its path and
 * fields, and Reading() turns the body into the result or an error. The wrappers hold only a
 * reference, so the caller's request must live as long as they are read.
 */
#include "features/clubs/clubs_http.h"

#include "foundation/playfab_server_config.h"
#include "services/service_settings.h"

namespace game {

COMPONENT(ClubsHttp, SceneHttp)

std::string ClubsHttp::Url() {
    // Chosen anew at each call, so a request goes to the service that belongs to the server in use
    // at that moment.
    return PlayFabServerConfig::IsDebugServer() ? ServiceSettings::Get().clubsDebug : ServiceSettings::Get().clubs;
}

namespace {
struct ClubsSearchRequest : HttpRequest {
    const SearchRequest& search;
    explicit ClubsSearchRequest(const SearchRequest& s) : search(s) {}
    std::string Url() const override { return ClubsHttp::Url() + "/public/api/v1/club"; }
    OrderedMap<std::string, Arg> GetFields() const override {
        // One switch becomes two fields: onlyCanJoin sets both notClosed and notFull. Numbers left
        // at 0 are sent, too, not left out.
        return {{"name", search.name}, {"countryCode", search.countryCode}, {"minPoints", search.minPoints},
            {"maxPoints", search.maxPoints}, {"minRank", search.minRank}, {"notClosed", search.onlyCanJoin},
            {"notFull", search.onlyCanJoin}};
    }
};
struct ClubsRankingRequest : HttpRequest {
    const RankingRequest& ranking;
    explicit ClubsRankingRequest(const RankingRequest& r) : ranking(r) {}
    std::string Url() const override { return ClubsHttp::Url() + "/public/api/v1/season/points"; }
    OrderedMap<std::string, Arg> GetFields() const override {
        return {{"playfabId", ranking.playfabId}, {"page", ranking.page}, {"season", ranking.season}};
    }
};

// An answer that nobody can read is an error, too: whoever asked hears one of the two.
template<class T> SceneHttp::Answer Reading(Callback<const T&> onSuccess, ClubsHttp::Error onError) {
    // Everything is captured by value, because the body arrives after Search() or GetRanking() has
    // returned.
    return {nullptr, [=](const std::string& body) {
        ClubsHttpResponse<T> answer;
        try {
            answer = ParseJson<ClubsHttpResponse<T>>(body);
        } catch (const std::exception& wrong) {
            // The return matters: without it onSuccess would follow with an empty answer, and the
            // caller would hear both.
            return onError(wrong.what());
        }
        // Stands outside the try, so that an exception from the caller's own code isn't taken for
        // an unreadable answer.
        onSuccess(answer.results);
    }};
}
}  // namespace

// onError is given twice: inside Reading() for a body that can't be read, and directly for a
// request that fails.
void ClubsHttp::Search(const SearchRequest& request, Callback<const SearchResponse&> onSuccess, Error onError) {
    SendGetRequest(ClubsSearchRequest(request), Reading(onSuccess, onError), onError);
}
void ClubsHttp::GetRanking(const RankingRequest& request, Callback<const RankingResponse&> onSuccess, Error onError) {
    SendGetRequest(ClubsRankingRequest(request), Reading(onSuccess, onError), onError);
}

}  // namespace game
