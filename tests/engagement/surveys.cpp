#include "../backend/client_test.h"
#include "engagement/surveys/survey_manager.h"
using namespace game;

struct Surveys : ClientTest {
    struct Grouped : LocalBackend {
        Task<std::vector<std::string>> GetPlayerSegments() override { co_return std::vector<std::string>{"B", "C"}; }
    };
    SurveyManager& surveys = SurveyManager::Instance();
    Surveys() {
        Answered();                                    // the login asks the first one
        Backend::Set(std::unique_ptr<Backend>(backend = new Grouped));
    }
    void Ask(std::vector<std::pair<const char*, const char*>> rows) {    // id and groups
        LogIn();
        auto& table = Datasets::current()->surveyData;
        table.clear();
        for (auto& [id, groups] : rows) {
            auto survey = std::make_shared<SurveyData>();
            survey->SurveyId = id;
            survey->TargetSegments = groups;
            survey->Init(0);
            table.push_back(survey);
        }
        surveys.FetchSurveyRecord();
        Frames(10);
    }
};
TEST_F(Surveys, AreForSomeGroupsAndForThoseWhoHaveNotAnswered) {
    Ask({});
    EXPECT_FALSE(surveys.HasSurveyAvailable());
    Ask({{"for others", "A"}, {"a space is part of it", "A, B"}, {"for nobody", ""}, {"", "B"}});
    EXPECT_FALSE(surveys.HasSurveyAvailable());
    Ask({{"first", "A,B"}});
    EXPECT_TRUE(surveys.HasSurveyAvailable());
    Backend::Get().UpdateUserData({{"SurveyRecord", R"(["first"])"}});
    Frames(5);
    Ask({{"first", "A,B"}});
    EXPECT_FALSE(surveys.HasSurveyAvailable());
}
