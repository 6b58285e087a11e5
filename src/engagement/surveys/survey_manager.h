#pragma once
#include "backend/titledata/shop_data.h"
#include "foundation/singleton.h"

namespace game {

// Questions that players of some groups are asked, on a page of the web. Whoever has gone there isn't asked again.
class SurveyManager : public Singleton<SurveyManager> {
public:
    bool HasSurveyAvailable() const { return !m_eligible.empty(); }
    Event<> OnEligibilityUpdate;
    void ShowSurveyPopup();                           // the first of them; nothing without one
    Task<> FetchSurveyRecord();                       // with each login

private:
    void Refresh();
    void RecordSurveyResponded(const std::string& surveyId);
    std::vector<std::string> m_playerSegments, m_surveyRecord;           // his groups; surveys that he has answered
    std::vector<std::shared_ptr<SurveyData>> m_eligible;                 // one for each group at most
};

}  // namespace game
