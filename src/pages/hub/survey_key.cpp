#include "career/player_profile.h"
#include "engagement/surveys/survey_manager.h"
#include "engine/ui/blocks.h"
#include "ui/application_context.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// On the home page while there is a survey for the player, who has learned the game by then. The dot goes with the first press.
class SurveyKey : public Component {
    void OnStart() override {
        auto& surveys = SurveyManager::Instance();
        surveys.OnEligibilityUpdate.Add(this, &SurveyKey::Show);
        ApplicationContext::OnTutorialUpdate.Add(this, &SurveyKey::Show);
        m_key->Init({this, [this] {
            m_badge->SetCount(0);
            SurveyManager::Instance().ShowSurveyPopup();
        }});
        Show();
    }
    void Show() {
        auto player = PlayerProfile::Current();
        const bool has = player && player->IsTutorialCompleted() && SurveyManager::Instance().HasSurveyAvailable();
        m_key->node->SetActive(has);
        m_badge->SetCount(has);
    }
    Ref<UIBaseButton> m_key;
    Ref<CountBadge> m_badge;
    FIELDS(m_key, m_badge)
};
COMPONENT(SurveyKey)

}  // namespace game
