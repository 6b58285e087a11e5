#include "pages/clubs/clubs_popup.h"

#include "app/texts/localization.h"
#include "pages/clubs/clubs_content.h"

namespace game {

COMPONENT(ClubsPopup, ClubsWindow)
COMPONENT(ClubsPopupContent, UIContent)
COMPONENT(ClubsActions, ClubsWindow)

// ---- The popup --------------------------------------------------------------------------------------------------------------------------

void ClubsPopup::OnCreate() {
    ClubsWindow::OnCreate();
    m_cancelButton->Init({this, &ClubsPopup::Hide});
    m_confirmButton->Init({this, &ClubsPopup::Confirm});
    m_bottomToggle->changed.Add(this, [this](bool agrees) { m_confirmButton->SetInteractable(agrees); });
}
void ClubsPopup::Confirm() {
    const Callback<> confirmed = m_confirmed;          // the next question may come with it
    Hide();
    confirmed();
}

void ClubsPopup::Show(const Form& form) {
    auto show = [](Piece& piece, const std::string& text) {
        piece.shown->SetActive(!text.empty());
        piece.text->SetText(Localization::Get(text));
    };
    m_titleText->SetText(Localization::Get(form.title));
    show(m_top, form.top);
    show(m_highlight, form.highlight);
    show(m_warning, form.warning);
    show(m_bottom, form.bottom);
    m_inputObject->SetActive(false);
    m_bottomToggle->node->SetActive(false);

    m_cancelButton->node->SetActive(form.canCancel);
    m_confirmButton->SetLabelKey(form.answer.key);
    m_confirmButton->node->Get<Box>()->SetLook(form.answer.look);
    m_confirmButton->SetInteractable(true);
    m_confirmed = form.answer.action;
}
void ClubsPopup::Tell(const std::string& top, const std::string& highlight) {
    Show({.title = "clubs_popup_title_information",
        .top = top,
        .highlight = highlight,
        .answer = {"clubs_button_ok", "key.blue", {}},
        .canCancel = false});
}

// ---- Its forms --------------------------------------------------------------------------------------------------------------------------

static std::string Bold(const std::string& name) { return "<b>" + AppUtils::AsWritten(name) + "</b>"; }
static std::string About(const char* key, const std::string& nickname) {
    return ClubWords::Fill(Localization::Get(key), {{"{nickname}", Bold(nickname)}});
}

void ClubsPopup::AsTransfer(const std::string& nickname, Callback<> onTransfer) {
    Show({.title = "clubs_popup_confirmation", .highlight = About("clubs_popup_transfer", nickname), .warning = "clubs_popup_transfer_info",
          .bottom = "clubs_popup_transfer_accept", .answer = {"clubs_button_transfer", "key.green", onTransfer}});
    m_bottomToggle->node->SetActive(true);
    m_bottomToggle->SetOnSilently(false);
    m_confirmButton->SetInteractable(false);
}
void ClubsPopup::AsPromoteMember(const std::string& nickname, Callback<> onPromote) {
    Show({.title = "clubs_popup_confirmation", .highlight = About("clubs_popup_promote", nickname), .bottom = "clubs_popup_promote_info",
          .answer = {"clubs_button_promote", "key.green", onPromote}});  // good news need no warning
}
void ClubsPopup::AsDegradeMember(const std::string& nickname, Callback<> onDegrade) {
    Show({.title = "clubs_popup_confirmation", .highlight = About("clubs_popup_degrade", nickname), .bottom = "clubs_popup_degrade_info",
          .answer = {"clubs_button_demote", "key.red", onDegrade}});
}
void ClubsPopup::AsRemoveMember(const std::string& nickname, Callback<> onRemove) {
    Show({.title = "clubs_popup_confirmation", .highlight = About("clubs_popup_kick", nickname), .bottom = "clubs_popup_warning",
          .answer = {"clubs_button_remove", "key.red", onRemove}});
}
void ClubsPopup::AsAnnouncement(const std::string& announcement, Text onSend) {
    Show({.title = "clubs_popup_title_announcement", .top = "clubs_popup_announcement",
          .answer = {"clubs_button_send", "key.green", {this, [this, onSend] { onSend(m_inputField->Text()); }}}, .canCancel = false});
    m_inputObject->SetActive(true);
    m_inputField->SetLimit(ClubsManager::Settings().limits.announcementLimit);
    m_inputField->Load(announcement);
}
void ClubsPopup::AsLowLevelWarning(int level) {
    Tell("clubs_popup_lowlevel_warning",
        ClubWords::Fill(Localization::Get("clubs_popup_lowlevel_info"), {{"{level}", Bold(std::to_string(level))}}));
}
// Only who is still in the club when its season ends gets a share of the diamonds.
static std::string WhatLeavingCosts() {
    const Member* player = ClubsManager::GetMember();
    return player && player->points > 0 ? "clubs_popup_share" : "";
}
void ClubsPopup::AsDelete(Callback<> onDelete) {
    Show({.title = "clubs_popup_title_delete_club", .highlight = "clubs_popup_delete", .warning = WhatLeavingCosts(),
          .bottom = "clubs_popup_warning", .answer = {"clubs_button_delete", "key.red", onDelete}});
}
void ClubsPopup::AsLeave(const std::string& heir, Callback<> onLeave) {
    Show({.title = "clubs_popup_title_leave_club",
        .top = heir.empty() ? "" : About("clubs_popup_heir", heir),
        .highlight = "clubs_popup_leaving",
        .warning = WhatLeavingCosts(),
        .bottom = "clubs_popup_warning",
        .answer = {"clubs_button_leave", "key.red", onLeave}});
}

void ClubsPopupContent::ShowJoinedPopup(const std::string& clubName) {
    m_popup->AsJoined(clubName);
    m_popup->closed.Add(this, &ClubsPopupContent::HideAndUnload);
    Show();
}

// ---- A member ---------------------------------------------------------------------------------------------------------------------------

void ClubsActions::OnCreate() {
    ClubsWindow::OnCreate();
    m_promoteButton->Init({this, &ClubsActions::OnClickPromote});
    m_demoteButton->Init({this, &ClubsActions::OnClickDemote});
    m_muteButton->Init({this, &ClubsActions::OnClickMute});
    m_removeButton->Init({this, &ClubsActions::OnClickRemove});
    Screen::changed.Add(this, &ClubsActions::Place);
}

// A leader gives the club to an officer; a member becomes one first.
void ClubsActions::Setup(const Member& member, Node& socket) {
    m_member = member;
    m_socket = &socket;
    const RoleModel &own = ClubsManager::GetRoleModel(), &his = ClubsUtils::GetRoleModel(member.role);
    const bool leads = own.Role() == ClubRole::LEADER, isBelow = leads || his.rank + 1 < own.rank;
    m_promoteButton->SetLabelKey(member.role == ClubRole::OFFICER ? "clubs_button_transfer" : "clubs_info_promote");
    m_promoteButton->SetInteractable(own.canChangeRoles && isBelow);
    m_demoteButton->SetInteractable(own.canChangeRoles && his.rank > 0 && isBelow);
    m_muteButton->SetLabelKey(member.muted ? "clubs_button_unmute" : "clubs_button_mute");
    for (auto& button : {m_muteButton, m_removeButton}) button->SetInteractable(own.canRemoveMembers && (leads || his.rank < own.rank));
    Place();
}
void ClubsActions::Place() {
    if (!m_socket) return;
    constexpr float margin = 24, gap = 64;             // to the screen's edge; from the key's middle to the bubble
    Canvas::UpdateAll();                               // the window may just have changed
    Layout::RebuildNow(*m_bubble);
    const RectTransform& page = *node->Rectangle();
    Vec3 corners[4];
    m_socket->Rectangle()->WorldCorners(corners);
    Vec2 at;
    page.ScreenToLocal(Vec2(corners[0] + corners[2]) / 2.f, at);
    const float most = std::max(0.f, (page.Size().y - m_bubble->Size().y) / 2 - margin), y = std::clamp(at.y, -most, most);
    m_bubble->SetAnchoredPosition({at.x + gap, y});
    m_tip->SetAnchoredPosition({m_tip->AnchoredPosition().x, at.y - y});
}

void ClubsActions::OnClickPromote() {
    Hide();
    auto& popup = Page().ShowPopup<ClubsPopup>();
    const std::string name = ClubWords::Name(m_member.nickname);
    const Callback<> change(this, [this] { ChangeRole(1); });
    if (m_member.role == ClubRole::OFFICER) popup.AsTransfer(name, change); else popup.AsPromoteMember(name, change);
}
void ClubsActions::OnClickDemote() {
    Hide();
    Page().ShowPopup<ClubsPopup>().AsDegradeMember(ClubWords::Name(m_member.nickname), {this, [this] { ChangeRole(-1); }});
}
// Without a question: the same key takes it back.
void ClubsActions::OnClickMute() {
    Hide();
    Page().ShowThrobber();
    const auto done = Page().Answer<ClubsResult>([id = m_member.id, muted = !m_member.muted](auto&) {
        if (!ClubsManager::GetClub()) return;
        Club club = *ClubsManager::GetClub();
        for (auto& member : club.members) if (member.id == id) member.muted = muted;
        ClubsManager::RefreshClub(club);
    });
    if (m_member.muted) ClubsManager::API()->Unmute({m_member.id}, done, Page().Failure());
    else ClubsManager::API()->Mute({m_member.id}, done, Page().Failure());
}
void ClubsActions::OnClickRemove() {
    Hide();
    Page().ShowPopup<ClubsPopup>().AsRemoveMember(ClubWords::Name(m_member.nickname), {this, [this] {
        Page().ShowThrobber();
        ClubsManager::API()->Remove({m_member.id}, Page().Answer<Club>(ClubsManager::RefreshClub), Page().Failure());
    }});
}
void ClubsActions::ChangeRole(int by) {
    Page().ShowThrobber();
    ClubsManager::API()->ChangeRole({m_member.id, ClubRole(int(m_member.role) + by)},
                                    Page().Answer<Club>(ClubsManager::RefreshClub), Page().Failure());
}

}  // namespace game
