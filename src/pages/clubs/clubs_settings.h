#pragma once
#include "layouts/adapters/list_adapters.h"
#include "layouts/dynamic_layout.h"
#include "pages/clubs/club_forms.h"
#include "pages/clubs/club_people.h"
#include "pages/clubs/clubs_view.h"

namespace game {

// The same one, whatever has become of him: his row stays his.
inline bool operator==(const ClubApplication& a, const ClubApplication& b) { return a.applicationId == b.applicationId; }

// Somebody who wants to join.
class ClubsSettingsRequestRow : public Component, public ISetupable<ClubApplication> {
public:
    void Setup(const ClubApplication& request) override;
protected:
    void OnCreate() override;
private:
    void OnClickAccept();
    void OnClickReject();
    Ref<PilotFace> m_face;
    Ref<Label> m_nameText, m_powerText;
    Ref<RankLevelView> m_rankLevelView;
    Ref<UIBaseButton> m_acceptButton, m_rejectButton;
    FIELDS(m_face, m_nameText, m_powerText, m_rankLevelView, m_acceptButton, m_rejectButton)
    ClubApplication m_request;
};

// For officers and the leader: who waits at the door, and what the club says of itself.
class ClubsSettings : public ClubsView {
public:
    void Refresh(const ClubPtr& club) override;

protected:
    void OnSetup() override;
    void OnEnable() override { MarkSeen(); }
    void OnDestroy() override { Listen(false); }

private:
    void Listen(bool on);
    void AddRequests(const std::vector<ClubApplication>& requests);
    void OnRequest(const ClubApplication&) { AddRequests(ClubsManager::Requests()); }
    void MarkSeen();
    void RefreshButton();
    void OnAvatarChange(const std::string& avatar);
    void OnClickSave();

    Ref<Image> m_avatarImage;
    Ref<UIBaseButton> m_avatarChangeButton, m_saveButton;
    Ref<CountedInput> m_descriptionInput;
    Ref<ClubStatusChoice> m_statusChoice;
    Ref<ClubsSettingsRequestRow> m_requestTemplate;
    Ref<DynamicLayout> m_requestsContent;
    Ref<Node> m_requestsFallbackObject;
    FIELDS(m_avatarImage, m_avatarChangeButton, m_saveButton, m_descriptionInput, m_statusChoice, m_requestTemplate, m_requestsContent,
        m_requestsFallbackObject)
    std::shared_ptr<UniformListAdapter<ClubApplication>> m_requests;
    std::string m_avatar;
    Club m_loaded;                                     // as it was when the form was filled
};

}  // namespace game
