#pragma once
#include "career/user_tournament_subscription_data.h"
#include "engine/ui/blocks.h"
#include "pages/pilot/profile_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// The challenge of the day, on the map. While the map is there it follows the challenge: to its end, its results and the next one.
class ChallengeButtonView : public Component {
public:
    static void AskForNext();                          // by whoever tells of it elsewhere: midnight may have passed since

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    using State = UserTournamentSubscriptionData::State;
    static UserTournamentSubscriptionData* Mine();
    static void LeaveExpired();
    void Refresh();
    void CheckChallengeState();
    void RefreshCurrentChallenge();
    void Listen();                                     // to the clocks of the present one
    void ChallengeEnded();
    Task<> ShowIfClassified();
    Ref<Node> m_shown;
    Ref<RankView> m_rank;                              // each has a challenge of its own
    Ref<Label> m_titleText, m_timerText;
    Ref<UIBaseButton> m_button;
    FIELDS(m_shown, m_rank, m_titleText, m_timerText, m_button)
    double m_lastChallengeFetchTs = -1e9;              // real time
    bool m_showingResults = false;
};

}  // namespace game
