#pragma once
#include "../ui/arrow_walk.h"
#include "../ui/faults.h"
#include "app/settings.h"
#include "app/texts/system_language.h"
#include "stranger.h"
#include "ui/widgets/ui_base_button.h"

#include <cstring>

namespace game {

// Each page of the menu as its player sees it, in each language and on each shape of screen.
struct EveryPage : Stranger {
    struct Shape { const char* name; int width, height, cutOut; };       // pixels; a phone's camera takes some of its left side
    static constexpr Shape Shapes[] = {
        {"16:9", 1920, 1080, 0}, {"21:9", 2520, 1080, 0}, {"a phone", 2400, 1080, 90}, {"4:3", 1600, 1200, 0}};
    ~EveryPage() override { Localization::Instance().ChangeToLanguage(SystemLanguage::English), Frames(1); }

    static void SetScreen(const Shape& shape) {
        Screen::width = shape.width;
        Screen::height = shape.height;
        Screen::safeArea = {{shape.cutOut, 0}, {shape.width, shape.height}};
        Screen::changed();
    }
    void Settle() { Frames(8, 0.25f); }                 // also what pops up last
    bool Speak(SystemLanguage language) {
        Localization::Instance().ChangeToLanguage(language);
        return Until([] { return Localization::Instance().IsInitialized(); });
    }
    template<class T = UIContent> Ref<T> Open(const std::string& name) {
        auto page = ui()->GetOrLoadContentForCurrentPageFromTemplate<T>(name);
        page->ShowImmediately();
        return page;
    }
    // Words that have stayed as they were when the language changed.
    static std::string Foreign(SystemLanguage language, const std::vector<Ref<Node>>& shown) {
        static const auto texts = [] {
            std::map<SystemLanguage, std::set<std::string>> all;
            const std::string folder = AppSettings::Get().contentHost.substr(strlen("file://")) + "/file/Torvane/localizations/phrase/";
            const std::string version = Files::ReadText(folder + "current-version.txt").value();
            for (auto each : LocalizationConfig::SupportedLanguages) {
                const std::string served = Files::ReadText(folder + version + '/' + Name(each) + ".txt").value();
                for (auto& [key, text] : Localization::Parse(served)) all[each].insert(text);
            }
            return all;
        }();
        // Salvador is a town in Brazil, and a country in French.
        auto isTown = [](const std::string& text) {
            return std::ranges::any_of(RW_Main::AirportStaticData->Airports, [&](auto& airport) { return airport->City == text; });
        };
        std::string found;
        for (auto& part : shown)
            for (auto& label : part->GetAllBelow<Label>(Node::ActiveOnly)) {
                const std::string& text = label->Text();
                const bool known = std::ranges::any_of(texts, [&](auto& each) { return each.second.contains(text); });
                const bool isLetter = text.size() == 1;              // a key's
                if (known && !text.empty() && !isLetter && !texts.at(language).contains(text) && !isTown(text))
                    found += "\n  \"" + text + "\" is in another language";
            }
        return found;
    }
    // Keys that nobody hears, in code or in their template. Classes that hear their touch themselves know what they do, and a scrim only
    // keeps touches from what lies behind.
    static std::string Deaf(const std::vector<Ref<Node>>& shown) {
        std::string found;
        for (auto& part : shown)
            for (auto& key : part->GetAllBelow<Button>(Node::ActiveOnly)) {
                const Button& that = *key;
                const bool isPlain = typeid(that) == typeid(Button) || typeid(that) == typeid(UIBaseButton);
                if (!isPlain || key->node->name == "Scrim" || !key->IsInteractable()) continue;
                if (!key->clicked.Empty() || ToJson(*key).find("\"method\"") != std::string::npos) continue;
                found += "\n  the key " + key->node->Parent()->name + '/' + key->node->name + " leads nowhere";
            }
        return found;
    }
    // Numbers and times that are written as in another language: "300,000" and "12:40 AM" in German.
    static std::string Unusual(const std::vector<Ref<Node>>& shown) {
        const std::string thousand = Format(Culture::Device(), "{0:N0}", 1000), half = Format(Culture::Device(), "{0:0.0}", 0.5);
        const std::string evening = Format(Culture::Device(), "{0:t}", DateTime::Of(2026, 1, 1, 19, 35));
        static const std::regex number("(^|[^0-9.,:])[0-9]{1,3}([.,])([0-9]+)(?![0-9.,])"), half_day("[0-9]\\s?(AM|PM)\\b");
        std::string found;
        for (auto& part : shown)
            for (auto& label : part->GetAllBelow<Label>(Node::ActiveOnly)) {
                const std::string& text = label->Text();
                std::smatch match;
                if (std::regex_search(text, match, number)) {
                    const std::string& usual = match.length(3) == 3 ? thousand : half;
                    if (usual.find(match.str(2)) == usual.npos)
                        found += "\n  \"" + text + "\" has a number of another language, not " + usual;
                }
                if (std::regex_search(text, half_day) && evening.find("PM") == evening.npos)
                    found += "\n  \"" + text + "\" has a time of another language, not " + evening;
            }
        return found;
    }
    static std::vector<Ref<Node>> OnTop() {                              // a page with its bar, or a popup
        std::vector<Ref<Node>> shown;
        bool popup = false;
        for (auto& content : ui()->GetVisibleContents()) {
            const bool over = content->category() == UIContent::Category::POPUP;
            if (over && !std::exchange(popup, true)) shown.clear();
            if (over == popup) shown.push_back(content->node);
        }
        return shown;
    }
    static std::string Faulty(SystemLanguage language) {
        const auto shown = OnTop();
        return shown.empty() ? "nothing is shown" : Faults::In(shown) + Foreign(language, shown) + Unusual(shown) + Deaf(shown);
    }
    void Press(const char* key) {
        for (bool down : {true, false}) {
            Input::Events::NewFrame();
            if (key) Input::Events::Key(key, down);
            Frames(1, 0.15f);
        }
    }
    // With PICTURES only one language: each page is kept as it looks there.
    std::vector<SystemLanguage> Languages() const {
        if (!window) return {LocalizationConfig::SupportedLanguages.begin(), LocalizationConfig::SupportedLanguages.end()};
        const char* one = std::getenv("LANGUAGE");
        return {Parse<SystemLanguage>(one ? one : "English").value_or(SystemLanguage::English)};
    }
    // Each page opens on the last shape, and bears another window from then on. PAGE=debrief: only those whose name has that word.
    void Check(SystemLanguage language, const char* name, const std::function<void()>& open) {
        if (const char* only = std::getenv("PAGE"); only && !std::strstr(name, only)) return;
        ui()->HideAllContents();
        Settle();
        open();
        Settle();
        if (window) return Picture(name);
        if (language == SystemLanguage::English) {
            const std::string unseen = ArrowWalk::Faults(OnTop(), [this](const char* key) { Press(key); });
            if (!unseen.empty()) ADD_FAILURE() << name << " with the arrow keys:" << unseen;
            ui()->HideAllContents();
            Settle();
            open();
            Settle();
        }
        for (auto& shape : Shapes) {
            SetScreen(shape);
            Frames(2);
            if (const std::string found = Faulty(language); !found.empty())
                ADD_FAILURE() << name << " in " << Name(language) << " on " << shape.name << ':' << found;
        }
    }
};

}  // namespace game
