#include "engagement/surveys/survey_manager.h"

#include "app/helpshift_manager.h"
#include "app/texts/localization.h"
#include "backend/backend.h"
#include "backend/titledata/datasets.h"
#include "model/server.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

static constexpr const char* RecordKey = "SurveyRecord";                 // of the player's data
ENGINE_AT_START((IServer::InitializationSuccess.Add(nullptr, [] { SurveyManager::Instance().FetchSurveyRecord(); }), true))

Task<> SurveyManager::FetchSurveyRecord() {
    const Ref<SurveyManager> self(this);
    try {
        auto segments = co_await Backend::Get().GetPlayerSegments();
        auto data = co_await Backend::Get().GetUserData({RecordKey});
        if (!self) co_return;
        for (auto& segment : segments) LogInfo("Player is in Segment : " + segment);
        m_playerSegments = std::move(segments);
        m_surveyRecord.clear();
        if (auto record = data.find(RecordKey); record != data.end()) FromJson(record->second, m_surveyRecord);
        else LogInfo("No Survey Record");              // he has answered none yet
        Refresh();
    } catch (const BackendError& error) {
        LogWarning("Error retrieving Survey Record: " + error.Report());
    }
}
void SurveyManager::Refresh() {
    auto contains = [](auto& list, const std::string& id) { return std::ranges::find(list, id) != list.end(); };
    std::vector<std::string> taken;                   // groups that have theirs
    m_eligible.clear();
    if (auto tables = Datasets::current())
        for (auto& survey : tables->surveyData) {
            if (survey->SurveyId.empty() || contains(m_surveyRecord, survey->SurveyId)) continue;
            auto his = std::ranges::find_if(survey->TargetSegmentList, [&](auto& segment) { return contains(m_playerSegments, segment); });
            if (his == survey->TargetSegmentList.end() || contains(taken, *his)) continue;
            taken.push_back(*his);
            m_eligible.push_back(survey);
        }
    OnEligibilityUpdate();
}

void SurveyManager::ShowSurveyPopup() {
    if (m_eligible.empty()) return;
    ApplicationContext::current()->ui()->ShowPopupContentStrings({.title = m_eligible[0]->Title(), .message = m_eligible[0]->Message(),
        .positive = Localization::Get("popup_playfab_init_failed_button_ok"), .negative = Localization::Get("rate_popup_reject_button"),
        .positiveCallback = {this, [this, survey = m_eligible[0]] {
            const std::string link = survey->URL();
            if (IsWebAddress(link)) App::OpenLink(link);
            else HelpshiftManager::Instance().ShowChat();         // he answers by a letter
            RecordSurveyResponded(survey->SurveyId);
            Refresh();
        }}});
}
void SurveyManager::RecordSurveyResponded(const std::string& surveyId) {
    if (std::ranges::find(m_surveyRecord, surveyId) == m_surveyRecord.end()) m_surveyRecord.push_back(surveyId);
    [](std::string record) -> Task<> {
        try {
            co_await Backend::Get().UpdateUserData({{RecordKey, record}});
            LogInfo("Successfully updated survey respond record");
        } catch (const BackendError& error) {
            LogWarning("Error updating survey respond record: " + error.Report());
        }
    }(ToJson(m_surveyRecord));
}

}  // namespace game
