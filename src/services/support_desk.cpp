#include "services/support_desk.h"
#include "engine/ui/blocks.h"
#include "services/readable_page.h"
#include "model/localized.h"

namespace game {

namespace {
struct SupportLetter {
    double time = 0;                                  // Unix seconds
    std::string text;
    Json about;
    FIELDS(time, text, about)
};

class SupportWindow : public Component {
public:
    void Open(Json about, bool toWrite) {
        m_about = std::move(about);
        m_title->SetText(Localized("support_title", "Help"));
        m_send->node->Get<Caption>()->SetText(Localized("support_send", "Send"));
        m_hint->SetText(Localized("support_hint", "Write to us: what happened, and what did you expect?"));
        m_answers->Open("file://" + Files::Content() + "/Support.html");
        m_field->changed.Add(this, &SupportWindow::Changed);
        Changed(m_field->Text());
        if (toWrite) m_field->Focus();
    }
private:
    void Changed(const std::string& text) { m_send->SetInteractable(text.find_first_not_of(" \n") != text.npos); }
    void Send() {
        SupportLetter letter{DateTime::UtcNow().Unix(), m_field->Text(), m_about};
        bool kept = Files::Write("support/" + std::to_string(int64_t(letter.time * 1000)) + ".json", ToJson(letter));
        if (kept) m_field->SetText({});
        m_hint->SetText(kept ? Localized("support_thanks", "Thank you! We have your letter.")
                            : Localized("support_failed", "Your letter could not be sent. Please try again later."));
    }
    void Close() { node->Destroy(); }

    Json m_about;
    Ref<Label> m_title, m_hint;
    Ref<ReadablePage> m_answers;
    Ref<InputField> m_field;
    Ref<Button> m_send;
    FIELDS(m_title, m_hint, m_answers, m_field, m_send)
    METHODS(Send, Close)
};
COMPONENT(SupportWindow)

class LocalDesk : public SupportDesk {
    void Install(const std::string&, const std::string&, const Options&) override {}
    void ShowConversation(const Options& options) override { Show(options, true); }
    void ShowFaqs(const Options& options) override { Show(options, false); }
    void Show(const Options& options, bool toWrite) {
        if (m_window) m_window->node->Destroy();
        m_window = &Instantiate<SupportWindow>("UI/Services/SupportDesk");
        auto about = options.find("customIssueFields");
        m_window->Open(about == options.end() ? Json() : about->second, toWrite);
    }
    Ref<SupportWindow> m_window;
};
}  // namespace

std::unique_ptr<SupportDesk> SupportDesk::Make() { return std::make_unique<LocalDesk>(); }

}  // namespace game
