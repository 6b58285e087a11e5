#pragma once
#include "foundation/app_utils.h"
#include "pages/clubs/club_forms.h"
#include "pages/clubs/club_words.h"
#include "pages/clubs/clubs_view.h"
#include "ui/ui_content.h"

namespace game {

// Asks, tells or takes a line of text. Each form shows the pieces that it needs; its keys close the popup before they do anything.
class ClubsPopup : public ClubsWindow {
public:
    using Text = Callback<const std::string&>;
    void AsTransfer(const std::string& nickname, Callback<> onTransfer);             // he has to say yes twice
    void AsPromoteMember(const std::string& nickname, Callback<> onPromote);
    void AsDegradeMember(const std::string& nickname, Callback<> onDegrade);
    void AsRemoveMember(const std::string& nickname, Callback<> onRemove);
    void AsAnnouncement(const std::string& announcement, Text onSend);
    void AsLowLevelWarning(int level);
    void AsFounded(const std::string& clubName) { Tell("clubs_create_done", AppUtils::AsWritten(clubName)); }
    void AsJoined(const std::string& clubName) { Tell("clubs_popup_joined", AppUtils::AsWritten(clubName)); }
    void AsApplicationSend(const std::string& clubName) { Tell("clubs_popup_applied", AppUtils::AsWritten(clubName)); }
    void AsApplicationNotFoundWarning() { Tell("clubs_popup_application_not_found_warning"); }
    void AsDelete(Callback<> onDelete);
    void AsLeave(const std::string& heir, Callback<> onLeave);         // who leads the club then; empty: it has its leader

protected:
    void OnCreate() override;

private:
    struct Answer { std::string key, look; Callback<> action; };         // look: of its key
    struct Form {
        std::string title, top, highlight, warning, bottom;              // what is empty is not there
        Answer answer;
        bool canCancel = true;
    };
    void Show(const Form& form);
    void Tell(const std::string& top, const std::string& highlight = {});            // there is nothing to decide
    void Confirm();

    struct Piece { Ref<Node> shown; Ref<Label> text; FIELDS(shown, text) };
    Ref<Label> m_titleText;
    Piece m_top, m_highlight, m_warning, m_bottom;
    Ref<Node> m_inputObject;
    Ref<CountedInput> m_inputField;
    Ref<UIBaseToggle> m_bottomToggle;
    Ref<UIBaseButton> m_cancelButton, m_confirmButton;
    FIELDS(
        m_titleText, m_top, m_highlight, m_warning, m_bottom, m_inputObject, m_inputField, m_bottomToggle, m_cancelButton, m_confirmButton)
    Callback<> m_confirmed;
};

// The same outside the clubs page: a club has taken the player.
class ClubsPopupContent : public UIContent {
public:
    void ShowJoinedPopup(const std::string& clubName);
    bool ContentBackNavigation() override { return HideAndUnload(), true; }
private:
    Ref<ClubsPopup> m_popup;
    FIELDS(m_popup)
};

// What can be done with a member, beside his row.
class ClubsActions : public ClubsWindow {
public:
    void Setup(const Member& member, Node& socket);                      // the bubble points there
protected:
    void OnCreate() override;
private:
    void OnClickPromote();
    void OnClickDemote();
    void OnClickMute();
    void OnClickRemove();
    void ChangeRole(int by);
    void Place();
    Ref<UIBaseButton> m_promoteButton, m_demoteButton, m_muteButton, m_removeButton;
    Ref<RectTransform> m_bubble, m_tip;
    FIELDS(m_promoteButton, m_demoteButton, m_muteButton, m_removeButton, m_bubble, m_tip)
    Member m_member;
    Ref<Node> m_socket;
};

}  // namespace game
