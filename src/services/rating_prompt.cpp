#include "foundation/date_time_extensions.h"
#include "services/rating_prompt.h"
#include "services/event_log.h"
#include "services/service_settings.h"
#include "ui/application_context.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/ui_manager.h"

namespace game {

namespace {
class RatingPopup : public RatingPrompt, public Object {
    static constexpr auto Starts = "rating.starts", Answer = "rating.answer", Later = "rating.later";       // preferences
    static constexpr int EnoughStarts = 5;
    static constexpr int Pause = 3 * 86400;           // seconds after a "later"

public:
    RatingPopup() { Preferences::SetInt(Starts, Preferences::GetInt(Starts) + 1); }
private:
    void SetTexts(Texts texts) override { m_texts = std::move(texts); }
    bool ConditionsMet() const override {
        return !ServiceSettings::Get().storePage.empty() && !Preferences::Has(Answer) && Preferences::GetInt(Starts) >= EnoughStarts &&
               ToTimeStamp(DateTime::UtcNow()) >= StoredTimeStamp(Later);
    }
    void Show() override {
        auto context = ApplicationContext::current();
        if (!ConditionsMet() || !context || !context->ui()) return;
        auto popup = std::make_shared<GenericPopupContext>();
        popup->Title.SetValue(m_texts.title);
        popup->TopText.SetValue(m_texts.message);
        AddButton(*popup, m_texts.rate, "yellow", &RatingPopup::Rate);
        AddButton(*popup, m_texts.postpone, "blue", &RatingPopup::Postpone);
        AddButton(*popup, m_texts.reject, "", &RatingPopup::Reject);
        Postpone();                                   // whoever closes it without an answer is asked again, but not today
        context->ui()->ShowGenericPopup(popup);
    }
    void AddButton(GenericPopupContext& popup, const std::string& title, const std::string& style, void (RatingPopup::*answer)()) {
        auto button = std::make_shared<ButtonFullModel>();
        button->ButtonTitle.SetValue(title);
        button->ButtonStyle.SetValue(style);
        button->OnClick.Add(this, answer);
        popup.PopupButtons.push_back(std::move(button));
    }
    void Rate() {
        Decide("rated");
        App::OpenLink(ServiceSettings::Get().storePage);
    }
    void Reject() { Decide("rejected"); }
    void Postpone() { StoreTimeStamp(Later, ToTimeStamp(DateTime::UtcNow()) + Pause); }
    void Decide(const std::string& answer) {
        Preferences::SetString(Answer, answer);
        EventLog::Write("rating", answer);
    }
    Texts m_texts;
};
}  // namespace

std::unique_ptr<RatingPrompt> RatingPrompt::Make() { return std::make_unique<RatingPopup>(); }

}  // namespace game
