#include "pages/clubs/clubs_search.h"

#include "layouts/adapters/list_adapters.h"
#include "pages/clubs/club_words.h"
#include "pages/clubs/clubs_content.h"
#include "pages/clubs/clubs_info.h"
#include "pages/clubs/clubs_pickers.h"

#include <charconv>
#include <climits>

namespace game {

COMPONENT(ClubsRow)
COMPONENT(ClubsSearchRow, ClubsRow)
COMPONENT(ClubsSearch, ClubsView)
COMPONENT(ClubsAdvancedSearch, ClubsWindow)

// ---- A club ---------------------------------------------------------------------------------------------------------------------------

void ClubsRow::OnCreate() {
    if (auto key = node->Get<Button>()) key->clicked.Add(this, [this] {
        const char* season = IsOfLastSeason() ? "clubs_info_last_season" : "clubs_info_season";
        auto& info = node->GetAbove<ClubsContent>()->SetView<ClubsInfo>();

        // His own is told as it is now: that is all the game knows of it.
        const ClubPtr own = ClubsManager::GetClub();
        if (own && own->id == m_shown.club.id) info.Setup(own, ClubsManager::GetRanking());
        else info.Setup(std::make_shared<Club>(m_shown.club), m_shown.position, season);
    });
}
void ClubsRow::Setup(const RankingClub& found) {
    m_shown = found;
    m_avatarImage->SetSprite(ClubWords::Badge(found.club.logo));
    m_nameText->SetText(found.club.name);
    if (m_countryImage) m_countryImage->SetText(ClubWords::Flag(found.club.countryCode));
    if (m_membersText) m_membersText->SetText(ClubWords::Members(found.club));
    m_powerText->SetText(ClubWords::Hours(found.position.points));
}
void ClubsSearchRow::Setup(const RankingClub& found) {
    ClubsRow::Setup(found);
    m_powerText->SetText(ClubWords::Hours(found.club.points));

    const bool isFull = found.club.status != ClubStatus::CLOSED && !ClubWords::HasRoom(found.club);
    for (size_t i = 0; i < m_statusObjects.size(); ++i) m_statusObjects[i]->SetActive(!isFull && found.club.status == ClubStatus(i));
    m_full->SetActive(isFull);
}

// ---- Searching ------------------------------------------------------------------------------------------------------------------------

void ClubsSearch::OnSetup() {
    m_request.countryCode = ClubsUtils::DEFAULT_COUNTRY();
    m_request.maxPoints = INT_MAX;
    m_perksButton->Init({this, [this] { Page().ShowPopup<ClubsPerks>(); }});
    m_rulesButton->Init({this, [this] { Page().ShowPopup<ClubsRules>(); }});
    m_searchAdvancedButton->Init({this, [this] {
                                      Page().ShowPopup<ClubsAdvancedSearch>().Setup(m_request, {this, &ClubsSearch::OnAdvancedSearch});
                                  }});
    m_searchButton->Init({this, &ClubsSearch::OnClickSearch});
    m_searchInput->submitted.Add(this, [this](auto&) { OnClickSearch(); });
    Setup(ClubsManager::Searches());
    m_nothing->SetActive(false);
    if (ClubsManager::Searches().empty()) OnClickSearch();
}
void ClubsSearch::Setup(const std::vector<RankingClub>& searches) {
    m_nothing->SetActive(searches.empty());
    m_searchRowsContent->Setup(std::make_shared<UniformListAdapter<RankingClub>>(*m_searchRowTemplate, searches));
    m_searchRowsContent->node->GetAbove<ScrollRect>()->SetNormalizedPosition({0, 1});
}

void ClubsSearch::OnClickSearch() {
    m_request.name = m_searchInput->Text();
    Page().ShowThrobber();
    ClubsManager::HTTP()->Search(m_request, {this, &ClubsSearch::OnClubsFound}, {this, [this](const std::string&) {
        Page().HideThrobber();
        Page().TellFailure();
    }});
    ClubsManager::API()->TrackSearch(m_request.AsTrackRequest());
}
static bool IsPlayer(const Member& member) { return member.userId == ClubsManager::GetUser().id; }
void ClubsSearch::OnClubsFound(const SearchResponse& answer) {
    Page().HideThrobber();
    auto clubs = answer.clubs;

    // Who has just left one is searching already, while the service still counts him there. The last one has taken it with him.
    if (!ClubsManager::GetClub())
        for (auto& found : clubs) std::erase_if(found.club.members, IsPlayer);
    std::erase_if(clubs, [](auto& found) { return !found.club.HasMembers(); });

    if (!clubs.empty()) ClubsManager::Searches() = clubs;
    Setup(clubs);
}
void ClubsSearch::OnAdvancedSearch(const SearchRequest& filters) {
    m_request = filters;
    const bool hides = filters.onlyCanJoin || filters.minPoints > 0 || filters.maxPoints < INT_MAX;
    m_searchAdvancedButton->OwnBox()->SetLook(hides ? "key.chosen" : "key.quiet");
    OnClickSearch();
}

// ---- Filters --------------------------------------------------------------------------------------------------------------------------

void ClubsAdvancedSearch::OnCreate() {
    ClubsWindow::OnCreate();
    m_pointsMinInput->changed.Add(this, &ClubsAdvancedSearch::OnPointsMinChanged);
    m_pointsMaxInput->changed.Add(this, &ClubsAdvancedSearch::OnPointsMaxChanged);
    m_countryButton->Init({this, [this] { Page().ShowPopup<ClubsCountryPick>().Setup({this, &ClubsAdvancedSearch::OnCountryChange}); }});
    m_joinableToggle->changed.Add(this, [this](bool on) { m_override.onlyCanJoin = on; });
    m_searchButton->Init({this, &ClubsAdvancedSearch::OnClickSearch});
}
void ClubsAdvancedSearch::Setup(const SearchRequest& request, Callback<const SearchRequest&> callback) {
    m_override = request;
    m_callback = std::move(callback);
    m_pointsMinInput->SetTextSilently(request.minPoints > 0 ? std::to_string(request.minPoints) : "");
    m_pointsMaxInput->SetTextSilently(request.maxPoints < INT_MAX ? std::to_string(request.maxPoints) : "");
    m_joinableToggle->SetIsOnWithoutNotify(request.onlyCanJoin);
    OnCountryChange(request.countryCode);
}
void ClubsAdvancedSearch::OnCountryChange(const std::string& country) {
    m_override.countryCode = country;
    m_countryButton->SetLabelString(country.empty() ? "-" : ClubsUtils::GetCountryText(country));
}

// The two never cross: the other one follows.
static std::optional<int> Number(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}
void ClubsAdvancedSearch::OnPointsMinChanged(const std::string& text) {
    const auto hours = Number(text);
    m_override.minPoints = hours.value_or(0);
    if (hours && m_override.maxPoints < *hours) m_pointsMaxInput->SetText(text);
}
void ClubsAdvancedSearch::OnPointsMaxChanged(const std::string& text) {
    const auto hours = Number(text);
    m_override.maxPoints = hours.value_or(INT_MAX);
    if (hours && *hours < m_override.minPoints) m_pointsMinInput->SetText(text);
}
void ClubsAdvancedSearch::OnClickSearch() {
    Hide();
    m_callback(m_override);
}

}  // namespace game
