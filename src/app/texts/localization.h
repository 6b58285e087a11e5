#pragma once
#include "app/texts/system_language.h"
#include "foundation/singleton.h"
#include "model/localization_data.h"

namespace game {

// Where the language files lie on the content host, and which there are.
struct LocalizationConfig {
    static const std::vector<SystemLanguage> SupportedLanguages;         // in the order in which the player steps through them
    static SystemLanguage GetDefaultFallbackLanguage(SystemLanguage languageToCheck);
    static std::string GetCurrentVersionURL();
    static std::string GetVersionedURL(const std::string& phraseTranslationVersion, const std::string& localizationAssetName);
    static std::string GetDefaultURL(const std::string& localizationAssetName);
    static std::string GetLocalizationURL(const std::string& localizationAssetName);
};

// The texts of one language, by key. They are downloaded at start-up; a key without a text shows itself.
//     label.SetText(Localization::Get("home_welcome"));
class Localization : public Singleton<Localization> {
public:
    static std::string Get(std::string_view key) { return Instance().GetText(key); }
    static std::string Get(const LocalizationData& data) { return Instance().GetText(data); }
    static std::string GetOrDefault(std::string_view key, std::string_view defaultValue) {
        return Instance().GetTextOrDefault(key, defaultValue);
    }

    // What the player has chosen, or his device speaks: known before there are any texts.
    static SystemLanguage FirstLanguage();

    // "New: First snow", with the colon of the language.
    static std::string Labelled(const std::string& label, const std::string& value);

    Event<> InitializationSuccess, InitializationFailed;                 // a load has ended: with texts, without

    void Initialize();                                                   // loads the texts, or reports those that are there
    void ChangeToLanguage(SystemLanguage newLanguage);
    void ChangeToNextSupportedLanguage();                                // the caller then calls Initialize

    std::string GetText(std::string_view key) const;
    std::string GetText(const LocalizationData& data) const { return GetTextOrDefault(data.Key, data.Fallback); }
    std::string GetTextOrDefault(std::string_view key, std::string_view fallback) const;     // text, else fallback, else key
    std::optional<std::string> GetTextWithRegex(std::string_view key) const;                 // with the key in its braces translated
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }
    std::string TryGetKey(std::string_view text) const;                  // a key that has this text, or empty

    std::string CurrentLanguage() const { return LowerName(m_currSystemLanguage); }           // "italian"
    std::string GetLanguage() const;                                     // "Italian", as its file is called
    bool IsValid() const { return !m_localizationCollection.empty(); }
    size_t Count() const { return m_localizationCollection.size(); }
    Task<> Settled() const;                           // the texts are there, or none will come: what is shown earlier shows bare keys
    bool IsInitialized() const { return m_initState == InitState::INITIALIZED; }

    // Lines of "key = text"; "//" begins a comment and "\n" in a text is a new line. Bad lines are skipped.
    static std::unordered_map<std::string, std::string> Parse(std::string_view file);

private:
    enum class InitState { NOT_INITIALIZED, INITIALIZING, INITIALIZED };
    void Choose(SystemLanguage language);
    const std::string* Find(std::string_view key) const;
    Task<> Load();
    Task<std::string> GetLocalizationText();
    void OnInitializationEnd();

    SystemLanguage m_currSystemLanguage = SystemLanguage::English;
    bool m_isLanguageSetManually = false;
    InitState m_initState = InitState::NOT_INITIALIZED;
    std::unordered_map<std::string, std::string> m_localizationCollection;
};

}  // namespace game
