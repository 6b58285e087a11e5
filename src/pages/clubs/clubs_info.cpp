#include "pages/clubs/clubs_info.h"

#include "layouts/adapters/list_adapters.h"
#include "pages/clubs/club_words.h"
#include "pages/clubs/clubs_content.h"
#include "pages/clubs/clubs_popup.h"

namespace game {

COMPONENT(ClubsInfo, ClubsView)
COMPONENT(ClubsInfoMemberRow)

// ---- A member ---------------------------------------------------------------------------------------------------------------------------

void ClubsInfoMemberRow::OnCreate() { m_manageButton->Init({this, &ClubsInfoMemberRow::OnClickManage}); }
void ClubsInfoMemberRow::Setup(const Member& member) {
    m_member = member;
    m_face->Setup(member.userId, member.avatarUrl, member.role);
    m_nameText->SetText(ClubWords::Name(member.nickname));
    m_nameText->SetColor(Look::NamedColor(member.userId == ClubsManager::GetUser().id ? "cyan" : "text"));
    m_roleText->SetText(ClubsUtils::GetRoleText(member.role));
    m_roleText->SetColor(Look::NamedColor(member.role == ClubRole::MEMBER ? "soft" : "amber"));
    m_rankView->Setup(member.rank, member.level);
    m_scoreText->SetText(ClubWords::Hours(member.points));
    auto info = node->GetAbove<ClubsInfo>();
    m_manageButton->node->SetActive(info && info->CanManage(member));
}
void ClubsInfoMemberRow::OnClickManage() {
    node->GetAbove<ClubsContent>()->ShowPopup<ClubsActions>().Setup(m_member, *m_manageButton->node);
}

// ---- The club ---------------------------------------------------------------------------------------------------------------------------

void ClubsInfo::OnSetup() {
    m_joinButton->Init({this, &ClubsInfo::OnClickJoin});
    m_applyButton->Init({this, &ClubsInfo::OnClickApply});
    m_leaveButton->Init({this, &ClubsInfo::OnClickLeave});
    HearOfClubs<std::vector<UserApplication>>(true, this, &ClubsInfo::SetupButtons);
    node->Rectangle()->sizeChanged.Add(this, &ClubsInfo::FitCrew);
    FitCrew();
}
void ClubsInfo::OnDestroy() { HearOfClubs<std::vector<UserApplication>>(false, this, &ClubsInfo::SetupButtons); }

// On a tablet half of the panel would be empty without it.
void ClubsInfo::FitCrew() {
    constexpr float wideScreen = 900;                  // units: as high as the page is there, at most
    m_crew->SetActive(node->Rectangle()->Size().y > wideScreen);
}
bool ClubsInfo::IsOwn() const {
    const ClubPtr own = ClubsManager::GetClub();
    return own && m_club && own->id == m_club->id;
}
bool ClubsInfo::CanManage(const Member& member) const {
    const Member* player = ClubsManager::GetMember();
    return IsOwn() && player && member.role < player->role;
}
void ClubsInfo::Refresh(const ClubPtr& club) { if (IsOwn()) Setup(club, ClubsManager::GetRanking()); }

// Who flies most stands first; of two alike the one who leads.
static bool IsBefore(const Member& a, const Member& b) {
    const int hours = ClubsUtils::GetScore(a.points), others = ClubsUtils::GetScore(b.points);
    return hours != others ? hours > others : a.role > b.role;
}
void ClubsInfo::Setup(ClubPtr club, const Ranking& ranking, const char* season) {
    if (!club) return;
    const bool isAnother = !m_club || m_club->id != club->id;
    m_club = std::move(club);
    const std::string country = m_club->countryCode.empty() ? ClubsUtils::DEFAULT_COUNTRY() : m_club->countryCode;
    // by status
    constexpr const char *icons[] = {"account-check", "account-plus", "lock"}, *colors[] = {"green", "amber", "soft"};
    m_card->Setup(*m_club, ranking, season);
    m_descriptionText->SetText(m_club->description);
    m_countryImage->SetText(ClubWords::Flag(country));
    m_countryName->SetText(ClubsUtils::GetCountryText(country));
    m_statusText->SetText(ClubsUtils::GetStatusText(m_club->status));
    const size_t status = std::min(size_t(m_club->status), std::size(icons) - 1);
    m_statusImage->SetName(icons[status]);
    m_statusImage->SetColor(Look::NamedColor(colors[status]));

    auto members = m_club->members;
    std::ranges::stable_sort(members, IsBefore);
    m_membersContent->Setup(std::make_shared<UniformListAdapter<Member>>(*m_memberTemplate, std::move(members)));
    if (isAnother) m_membersContent->node->GetAbove<ScrollRect>()->SetNormalizedPosition({0, 1});            // its best pilots first
    SetupButtons(ClubsManager::Applications());
}

void ClubsInfo::SetupButtons(const std::vector<UserApplication>& applications) {
    if (!m_club) return;
    const bool pending = std::ranges::any_of(applications, [&](auto& each) { return each.club.id == m_club->id; });
    const bool free = !ClubsManager::GetClub() && !pending, hasRoom = ClubWords::HasRoom(*m_club);
    m_pendingObject->SetActive(pending);
    m_leaveButton->node->SetActive(IsOwn());
    m_joinButton->node->SetActive(free && m_club->status == ClubStatus::OPEN);
    m_applyButton->node->SetActive(free && m_club->status == ClubStatus::INVITE_ONLY);
    m_joinButton->SetInteractable(hasRoom);
    m_joinButton->SetLabelKey(hasRoom ? "clubs_button_join" : "clubs_info_full");
    m_applyButton->SetInteractable(hasRoom);
    m_applyButton->SetLabelKey(hasRoom ? "clubs_button_apply" : "clubs_info_full");
}

// ---- In -------------------------------------------------------------------------------------------------------------------------------

Callback<const BackendError&> ClubsInfo::Refused() {
    return Page().Failure([page = Ref(&Page()), id = m_club->id] {
        std::erase_if(ClubsManager::Searches(), [&](auto& found) { return found.club.id == id; });
        if (page) page->Recreate();
    });
}
void ClubsInfo::OnClickJoin() {
    Page().ShowThrobber();
    ClubsManager::API()->Join({m_club->id},
        Page().Answer<JoinResponse>([page = Ref(&Page()), refused = Refused()](const JoinResponse& answer) {
            if (!answer.club) return refused({});
            ClubsManager::UpdateClub(answer.club);
            ClubsManager::UpdateRanking(answer.clubRanking);
            if (page) page->ShowPopup<ClubsPopup>().AsJoined(answer.club->name);
        }),
        Refused());
}
void ClubsInfo::OnClickApply() {
    Page().ShowThrobber();
    ClubsManager::API()->Apply({m_club->id},
        Page().Answer<UserApplication>([page = Ref(&Page()), info = Ref(this)](const UserApplication& application) {
            ClubsManager::AppendApplication(application);
            if (info) info->SetupButtons(ClubsManager::Applications());
            if (page) page->ShowPopup<ClubsPopup>().AsApplicationSend(application.club.name);
        }),
        Refused());
}

// ---- Out ------------------------------------------------------------------------------------------------------------------------------

void ClubsInfo::OnClickLeave() {
    auto& popup = Page().ShowPopup<ClubsPopup>();
    const Callback<> leave(this, &ClubsInfo::OnLeaveAcknowledged);
    if (m_club->members.size() == 1) return popup.AsDelete(leave);
    const Member* player = ClubsManager::GetMember();
    auto others = m_club->members;
    std::erase_if(others, [&](auto& member) { return player && member.id == player->id; });
    const bool leads = player && player->role == ClubRole::LEADER && !others.empty();
    popup.AsLeave(leads ? ClubWords::Name(HeirOf(others).nickname) : "", leave);
}
// The player is out at once, and in again should the service refuse it. The last one takes the club with him.
void ClubsInfo::OnLeaveAcknowledged() {
    const ClubPtr club = ClubsManager::GetClub();
    if (!club) return;
    const auto refused = Page().Failure([club] { ClubsManager::UpdateClub(club); });
    if (club->members.size() == 1)                     // none are known yet: perhaps there are many
        ClubsManager::API()->Delete({nullptr, [refused](const ClubsResult& answer) { if (!answer.success) refused({}); }}, refused);
    else ClubsManager::API()->Leave({nullptr, [](const User&) {}}, refused);
    ClubsManager::UpdateClub(nullptr);
}

}  // namespace game
