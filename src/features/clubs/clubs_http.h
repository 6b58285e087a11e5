#pragma once
#include "backend/requests/clubs.h"
#include "foundation/net/scene_http.h"

namespace game {

struct SearchRequest {
    std::string name, countryCode;
    int minPoints = 0, maxPoints = 0;
    bool onlyCanJoin = false;                         // neither closed nor full
    int minRank = 0;
    TrackSearchRequest AsTrackRequest() const { return {name, countryCode, minPoints, maxPoints, onlyCanJoin}; }
};
struct RankingRequest {
    std::string playfabId;                            // of the player's account
    int page = 0, season = 0;                         // from 0; the season's number
};

// Clubs by name or place, and the ranking of a season: read from the clubs' service without a login.
//     ClubsManager::HTTP()->Search(request, {this, &ClubSearch::Show}, {this, &ClubSearch::Failed});
class ClubsHttp : public SceneHttp {
public:
    using Error = Callback<const std::string&>;
    static std::string Url();                         // "https://clubs.example"
    void Search(const SearchRequest& request, Callback<const SearchResponse&> onSuccess, Error onError);
    void GetRanking(const RankingRequest& request, Callback<const RankingResponse&> onSuccess, Error onError);
};

}  // namespace game
