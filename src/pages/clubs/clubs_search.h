#pragma once
#include "features/clubs/clubs_http.h"
#include "layouts/dynamic_layout.h"
#include "pages/clubs/clubs_view.h"
#include "ui/widgets/ui_base_toggle.h"

namespace game {

// A club of a list. A tap opens it.
class ClubsRow : public Component, public ISetupable<RankingClub> {
public:
    void Setup(const RankingClub& found) override;
protected:
    void OnCreate() override;
    const RankingClub& Shown() const { return m_shown; }
    virtual bool IsOfLastSeason() const { return false; }                // its place and its hours
    Ref<Image> m_avatarImage;
    Ref<Label> m_nameText, m_countryImage, m_membersText, m_powerText;   // the country as its flag
    FIELDS(m_avatarImage, m_nameText, m_countryImage, m_membersText, m_powerText)
private:
    RankingClub m_shown;
};
class ClubsSearchRow : public ClubsRow {
public:
    void Setup(const RankingClub& found) override;
private:
    std::vector<Ref<Node>> m_statusObjects;            // by status
    Ref<Node> m_full;                                  // instead of them
    FIELDS(m_statusObjects, m_full)
};

// Clubs to find by name and filters. What was found is there again when the player comes back.
class ClubsSearch : public ClubsView {
protected:
    void OnSetup() override;

private:
    void Setup(const std::vector<RankingClub>& searches);
    void OnClickSearch();
    void OnClubsFound(const SearchResponse& answer);
    void OnAdvancedSearch(const SearchRequest& filters);

    Ref<UIBaseButton> m_perksButton, m_rulesButton, m_searchAdvancedButton, m_searchButton;
    Ref<InputField> m_searchInput;
    Ref<ClubsSearchRow> m_searchRowTemplate;
    Ref<DynamicLayout> m_searchRowsContent;
    Ref<Node> m_nothing;
    FIELDS(m_perksButton, m_rulesButton, m_searchAdvancedButton, m_searchButton, m_searchInput, m_searchRowTemplate, m_searchRowsContent,
        m_nothing)
    SearchRequest m_request;
};

// Which clubs to search for.
class ClubsAdvancedSearch : public ClubsWindow {
public:
    void Setup(const SearchRequest& request, Callback<const SearchRequest&> callback);
protected:
    void OnCreate() override;
private:
    void OnPointsMinChanged(const std::string& text);
    void OnPointsMaxChanged(const std::string& text);
    void OnCountryChange(const std::string& country);
    void OnClickSearch();
    Ref<InputField> m_pointsMinInput, m_pointsMaxInput;
    Ref<UIBaseButton> m_countryButton, m_searchButton;
    Ref<UIBaseToggle> m_joinableToggle;
    FIELDS(m_pointsMinInput, m_pointsMaxInput, m_countryButton, m_searchButton, m_joinableToggle)
    SearchRequest m_override;
    Callback<const SearchRequest&> m_callback;
};

}  // namespace game
