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
        _about = std::move(about);
        _title->SetText(Localized("support_title", "Help"));
        _send->node->Get<Caption>()->SetText(Localized("support_send", "Send"));
        _hint->SetText(Localized("support_hint", "Write to us: what happened, and what did you expect?"));
        _answers->Open("file://" + Files::Content() + "/Support.html");
        _field->changed.Add(this, &SupportWindow::Changed);
        Changed(_field->Text());
        if (toWrite) _field->Focus();
    }
private:
    void Changed(const std::string& text) { _send->SetInteractable(text.find_first_not_of(" \n") != text.npos); }
    void Send() {
        SupportLetter letter{DateTime::UtcNow().Unix(), _field->Text(), _about};
        bool kept = Files::Write("support/" + std::to_string(int64_t(letter.time * 1000)) + ".json", ToJson(letter));
        if (kept) _field->SetText({});
        _hint->SetText(kept ? Localized("support_thanks", "Thank you! We have your letter.")
                            : Localized("support_failed", "Your letter could not be sent. Please try again later."));
    }
    void Close() { node->Destroy(); }

    Json _about;
    Ref<Label> _title, _hint;
    Ref<ReadablePage> _answers;
    Ref<InputField> _field;
    Ref<Button> _send;
    FIELDS(_title, _hint, _answers, _field, _send)
    METHODS(Send, Close)
};
COMPONENT(SupportWindow)

class LocalDesk : public SupportDesk {
    void Install(const std::string&, const std::string&, const Options&) override {}
    void ShowConversation(const Options& options) override { Show(options, true); }
    void ShowFaqs(const Options& options) override { Show(options, false); }
    void Show(const Options& options, bool toWrite) {
        if (_window) _window->node->Destroy();
        _window = &Instantiate<SupportWindow>("UI/Services/SupportDesk");
        auto about = options.find("customIssueFields");
        _window->Open(about == options.end() ? Json() : about->second, toWrite);
    }
    Ref<SupportWindow> _window;
};
}  // namespace

std::unique_ptr<SupportDesk> SupportDesk::Make() { return std::make_unique<LocalDesk>(); }

}  // namespace game
