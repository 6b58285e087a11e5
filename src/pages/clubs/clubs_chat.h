#pragma once
#include "layouts/dynamic_layout.h"
#include "pages/clubs/club_forms.h"
#include "pages/clubs/club_people.h"
#include "pages/clubs/clubs_view.h"

namespace game {

// A line of the chat, ready to be read.
struct ClubsChatLine {
    enum class Kind { Other, Own, News };              // of another member, of the player, of the club itself
    Kind kind = Kind::News;
    int64_t id = 0;                                    // of its message
    std::string text, icon, color;                     // news have an icon in its colour
    PlayerMessage written;
};

class ClubsChatMessage : public Component, public ISetupable<ClubsChatLine> {
public:
    void Setup(const ClubsChatLine& line) override;
private:
    Ref<Label> m_nameText, m_roleText, m_timeText, m_messageText;
    Ref<PilotFace> m_face;                             // the player's own lines come without
    FIELDS(m_nameText, m_roleText, m_timeText, m_messageText, m_face)
};
class ClubsChatNotification : public Component, public ISetupable<ClubsChatLine> {
public:
    void Setup(const ClubsChatLine& line) override;
private:
    Ref<Label> m_text;
    Ref<Icon> m_icon;
    FIELDS(m_text, m_icon)
};

// The club's chat, new lines at the bottom; beside it the club, and what its leader wants everybody to know.
class ClubsChat : public ClubsView {
public:
    void Refresh(const ClubPtr& club) override;

protected:
    void OnSetup() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDestroy() override { Listen(false); }

private:
    class Lines;
    void Listen(bool on);
    void AddMessages(const std::vector<Message>& messages);
    void OnMessage(const Message& message);
    void Add(std::vector<ClubsChatLine> lines);
    std::optional<ClubsChatLine> Read(const Message& message);           // none: nobody could read it
    void MarkSeen();

    bool CanSend(const std::string& text) const;
    void OnMessageChanged();
    void OnClickSend();
    void OnSendSuccess(const Message& message);
    void OnSendFailed(const std::string& text);
    void OnClickChangeAnnouncement();
    void OnSendAnnouncement(const std::string& announcement);

    Ref<ClubCard> m_card;
    Ref<Label> m_announcementText;
    Ref<UIBaseButton> m_announcementButton, m_messageSendButton;
    Ref<DynamicLayout> m_messagesContent;
    Ref<Node> m_nothing;                               // said while nobody has written
    Ref<ClubsChatMessage> m_messageTemplate, m_messagePersonalTemplate;
    Ref<ClubsChatNotification> m_notificationTemplate;
    Ref<CountedInput> m_messageInput;
    FIELDS(m_card, m_announcementText, m_announcementButton, m_messageSendButton, m_messagesContent, m_nothing, m_messageTemplate,
           m_messagePersonalTemplate, m_notificationTemplate, m_messageInput)

    std::shared_ptr<Lines> m_lines;
    std::vector<Message> m_arrived;                    // in this frame: there may be many
    bool m_missed = false;                             // some came while another view was there
    int m_edition = 0;                                 // of the texts in which the lines are written
    int64_t m_sending = 0;                             // the player's own line that is on its way; 0: none
    bool m_complained = false;                         // of messages that can't be read: once is enough
};

}  // namespace game
