#pragma once
#include "layouts/dynamic_layout.h"
#include "pages/clubs/club_people.h"
#include "pages/clubs/clubs_view.h"

namespace game {

// Somebody who flies for a club. Those who may manage him have a key for it.
class ClubsInfoMemberRow : public Component, public ISetupable<Member> {
public:
    void Setup(const Member& member) override;
    const Member& Shown() const { return m_member; }
protected:
    void OnCreate() override;
private:
    void OnClickManage();
    Ref<PilotFace> m_face;
    Ref<Label> m_nameText, m_roleText, m_scoreText;
    Ref<RankLevelView> m_rankView;
    Ref<UIBaseButton> m_manageButton;
    FIELDS(m_face, m_nameText, m_roleText, m_scoreText, m_rankView, m_manageButton)
    Member m_member;
};

// A club, the player's or another one: who flies for it, what it says of itself, and the way in or out.
class ClubsInfo : public ClubsView {
public:
    // what its place and its hours are of
    void Setup(ClubPtr club, const Ranking& ranking, const char* season = "clubs_info_season");
    void Refresh(const ClubPtr& club) override;
    bool CanManage(const Member& member) const;

protected:
    void OnSetup() override;
    void OnDestroy() override;

private:
    bool IsOwn() const;
    void FitCrew();
    void SetupButtons(const std::vector<UserApplication>& applications);
    void OnClickJoin();
    void OnClickApply();
    void OnClickLeave();
    void OnLeaveAcknowledged();
    Callback<const BackendError&> Refused();           // the search may have found a club that is full or gone

    Ref<ClubCard> m_card;
    Ref<Label> m_descriptionText, m_countryImage, m_countryName, m_statusText;
    Ref<Icon> m_statusImage;
    Ref<UIBaseButton> m_joinButton, m_applyButton, m_leaveButton;
    Ref<Node> m_pendingObject, m_crew;
    Ref<ClubsInfoMemberRow> m_memberTemplate;
    Ref<DynamicLayout> m_membersContent;
    FIELDS(m_card, m_descriptionText, m_countryImage, m_countryName, m_statusText, m_statusImage, m_joinButton, m_applyButton,
        m_leaveButton, m_pendingObject, m_crew, m_memberTemplate, m_membersContent)
    ClubPtr m_club;
};

}  // namespace game
