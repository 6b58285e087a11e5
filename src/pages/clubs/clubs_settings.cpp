#include "pages/clubs/clubs_settings.h"

#include "pages/clubs/club_words.h"
#include "pages/clubs/clubs_content.h"
#include "pages/clubs/clubs_pickers.h"
#include "pages/clubs/clubs_popup.h"

namespace game {

COMPONENT(ClubsSettings, ClubsView)
COMPONENT(ClubsSettingsRequestRow)

// ---- Who wants to join ------------------------------------------------------------------------------------------------------------------

void ClubsSettingsRequestRow::OnCreate() {
    m_acceptButton->Init({this, &ClubsSettingsRequestRow::OnClickAccept});
    m_rejectButton->Init({this, &ClubsSettingsRequestRow::OnClickReject});
}
void ClubsSettingsRequestRow::Setup(const ClubApplication& request) {
    m_request = request;
    m_face->Setup(request.user.id, request.user.avatarUrl);
    m_nameText->SetText(ClubWords::Name(request.user.nickname));
    m_rankLevelView->Setup(request.user.rank, request.user.level);
    m_powerText->SetText(ClubWords::Hours(request.user.points));
    const bool decides = ClubsManager::GetRoleModel().canResolveRequests;
    m_acceptButton->SetInteractable(decides);
    m_rejectButton->SetInteractable(decides);
}

// He is out of the list at once. Who could not be answered waits on.
static Callback<const BackendError&> WaitsOn(ClubsContent& page, const ClubApplication& request) {
    return page.Failure([request] { ClubsManager::AppendRequest(request); });
}
void ClubsSettingsRequestRow::OnClickAccept() {
    auto& page = *node->GetAbove<ClubsContent>();
    const ClubApplication request = m_request;         // the row shows another one from here on
    ClubsManager::API()->AcceptApplication({request.applicationId}, {nullptr, [page = Ref(&page)](const AcceptResponse& answer) {
        if (answer.club) ClubsManager::RefreshClub(*answer.club);
        else if (page) page->ShowPopup<ClubsPopup>().AsApplicationNotFoundWarning();
    }}, WaitsOn(page, request));
    ClubsManager::RemoveRequest(request);
}
void ClubsSettingsRequestRow::OnClickReject() {
    const ClubApplication request = m_request;
    ClubsManager::API()->RejectApplication({request.applicationId}, {}, WaitsOn(*node->GetAbove<ClubsContent>(), request));
    ClubsManager::RemoveRequest(request);
}

void ClubsSettings::Listen(bool on) {
    HearOfClubs<ClubApplication>(on, this, &ClubsSettings::OnRequest);
    HearOfClubs<std::vector<ClubApplication>>(on, this, &ClubsSettings::AddRequests);
}
void ClubsSettings::AddRequests(const std::vector<ClubApplication>& requests) {
    if (Running() && m_requests && m_requests->Models() != requests) m_requests->Reorder(requests);      // who was answered makes room
    else m_requestsContent->Setup(m_requests = std::make_shared<UniformListAdapter<ClubApplication>>(*m_requestTemplate, requests));
    m_requestsFallbackObject->SetActive(requests.empty());
    if (Running()) MarkSeen();
}
void ClubsSettings::MarkSeen() {
    ClubsManager::MarkSeenRequests();
    ClubsManager::MarkSeen();
}

// ---- What the club says of itself -------------------------------------------------------------------------------------------------------

void ClubsSettings::OnSetup() {
    m_avatarChangeButton->Init({this, [this] { Page().ShowPopup<ClubsAvatarPick>().Setup({this, &ClubsSettings::OnAvatarChange}); }});
    m_saveButton->Init({this, &ClubsSettings::OnClickSave});
    m_descriptionInput->SetLimit(ClubsManager::Settings().limits.descriptionLimit);
    m_descriptionInput->changed.Add(this, [this](auto&) { RefreshButton(); });
    m_statusChoice->chosen.Add(this, [this](ClubStatus) { RefreshButton(); });
    Refresh(ClubsManager::GetClub());
    AddRequests(ClubsManager::Requests());
    Listen(true);
}
// The club changes with every landing of a member: what the player is just writing stays.
void ClubsSettings::Refresh(const ClubPtr& club) {
    const bool edits = ClubsManager::GetRoleModel().canEditClub;
    if (!edits || m_avatar == m_loaded.logo) OnAvatarChange(club->logo);
    if (!edits || m_descriptionInput->Text() == m_loaded.description) m_descriptionInput->Load(club->description);
    if (!edits || m_statusChoice->Status() == m_loaded.status) m_statusChoice->Load(club->status, edits);
    m_loaded = *club;
    m_avatarChangeButton->SetInteractable(edits);
    m_descriptionInput->SetInteractable(edits);
    RefreshButton();
}
void ClubsSettings::OnAvatarChange(const std::string& avatar) {
    m_avatar = avatar;
    m_avatarImage->SetSprite(ClubWords::Badge(avatar));
    RefreshButton();
}

template<class T> static std::optional<T> Changed(const T& now, const T& before) {
    return now == before ? std::nullopt : std::optional(now);
}
void ClubsSettings::RefreshButton() {
    const ClubPtr club = ClubsManager::GetClub();
    m_saveButton->SetInteractable(
        club && (m_avatar != club->logo || m_descriptionInput->Text() != club->description || m_statusChoice->Status() != club->status));
}
void ClubsSettings::OnClickSave() {
    const ClubPtr club = ClubsManager::GetClub();
    const UpdateRequest changes{.logo = Changed(m_avatar, club->logo),
        .description = Changed(m_descriptionInput->Text(), club->description),
        .status = Changed(m_statusChoice->Status(), club->status)};
    Page().ShowThrobber();
    ClubsManager::API()->Update(changes, Page().Answer<Club>(ClubsManager::RefreshClub), Page().Failure());
}

}  // namespace game
