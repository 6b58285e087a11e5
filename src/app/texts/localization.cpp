#include "app/texts/localization.h"

#include "app/master.h"
#include "app/remote_config_helper.h"
#include "app/static_conf.h"
#include "app/texts/localization_keys.h"
#include "engine/core/background.h"
#include "engine/text/format.h"
#include "foundation/logger.h"
#include "model/localized.h"
#include "ui/application_context.h"

namespace game {

LOG_SETTINGS(Localization, "Localization")

const std::vector<SystemLanguage> LocalizationConfig::SupportedLanguages{SystemLanguage::Italian, SystemLanguage::English,
    SystemLanguage::French, SystemLanguage::German, SystemLanguage::Japanese, SystemLanguage::Korean, SystemLanguage::Portuguese,
    SystemLanguage::Russian, SystemLanguage::Spanish, SystemLanguage::Turkish, SystemLanguage::Polish, SystemLanguage::Chinese};

static constexpr const char* chosenKey = "language";                     // only when the player has chosen one
static constexpr size_t largestFile = 4u << 20, longestVersion = 200;    // bytes; a language has far less

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n\v\f") == text.npos; }

SystemLanguage LocalizationConfig::GetDefaultFallbackLanguage(SystemLanguage language) {
    bool chinese = language == SystemLanguage::Chinese || language == SystemLanguage::ChineseSimplified ||
                   language == SystemLanguage::ChineseTraditional;
    return chinese ? SystemLanguage::Chinese : SystemLanguage::English;
}
std::string LocalizationConfig::GetCurrentVersionURL() {
    return StaticConf::CloudflareBaseURL() + "/file/Torvane/localizations/phrase/current-version.txt";
}
std::string LocalizationConfig::GetVersionedURL(const std::string& version, const std::string& name) {
    return StaticConf::CloudflareBaseURL() + "/file/Torvane/localizations/phrase/" + UrlEncode(version) + "/" + name + ".txt";
}
std::string LocalizationConfig::GetDefaultURL(const std::string& name) {
    return StaticConf::CloudflareBaseURL() + "/file/Torvane/localizations/" + name + ".txt";
}
std::string LocalizationConfig::GetLocalizationURL(const std::string& name) {
    std::string version = RemoteConfigHelper::TranslationsVersion();
    return IsBlank(version) ? GetDefaultURL(name) : GetVersionedURL(version, name);
}

[[maybe_unused]] static const bool serves = (Texts::find = [](const std::string& key) { return Localization::Get(key); }, true);
ENGINE_AT_START((ApplicationContext::OnMakingFallback.Add(nullptr, [](auto&) { Localization::Instance().Initialize(); }), true))

SystemLanguage Localization::FirstLanguage() {
    return engine::Parse<SystemLanguage>(Preferences::GetString(chosenKey)).value_or(DeviceLanguage());
}
void Localization::Initialize() {
    if (m_initState == InitState::INITIALIZED) return InitializationSuccess();
    if (m_initState == InitState::INITIALIZING) return;
    if (!m_isLanguageSetManually) m_currSystemLanguage = FirstLanguage();
    auto& supported = LocalizationConfig::SupportedLanguages;
    if (std::find(supported.begin(), supported.end(), m_currSystemLanguage) == supported.end())
        m_currSystemLanguage = LocalizationConfig::GetDefaultFallbackLanguage(m_currSystemLanguage);
    Master::CurrentLanguage = CurrentLanguage();

    // Numbers, times, letter cases and line breaks follow the language, too. The player's country counts only where it is spoken by him:
    // German in the United States still has its 19:35.
    const std::string tag = LanguageTag(m_currSystemLanguage);
    Culture::SetDevice(tag == App::Language() ? tag + '-' + App::Region() : tag);

    m_initState = InitState::INITIALIZING;
    Load();
}
void Localization::ChangeToLanguage(SystemLanguage newLanguage) {
    Choose(newLanguage);
    Initialize();
}
void Localization::ChangeToNextSupportedLanguage() {
    auto& supported = LocalizationConfig::SupportedLanguages;
    auto now = std::find(supported.begin(), supported.end(), m_currSystemLanguage);
    bool last = now == supported.end() || now + 1 == supported.end();
    Choose(last ? supported.front() : now[1]);
}
void Localization::Choose(SystemLanguage language) {
    m_isLanguageSetManually = true;
    m_currSystemLanguage = language;
    m_initState = InitState::NOT_INITIALIZED;
    Preferences::SetString(chosenKey, Name(language));                   // for the next start
}

// ---- Download ---------------------------------------------------------------------------------------------------------
static std::string TextOf(const WebRequest& request, const std::string& what) {
    if (!IsWebPage(request.Text())) return request.Text();
    LogWarning<Localization>("A web page came in place of the " + what);       // the login of a hotel's network: it must not be stored
    return "";
}
static Task<std::string> Download(std::string url, std::string what, float patience, size_t most = largestFile) {
    auto request = WebRequest::Get(url);
    request.most = most;
    request.timeout = patience;
    co_await request.Send();
    if (request.Result() == WebResult::Success) co_return TextOf(request, what);
    LogWarning<Localization>("Error downloading " + what + (request.Status() ? ": " + std::to_string(request.Status()) : ""));
    if (request.Status() != 302) co_return "";
    // The host hands big files on to another one. Only one step, and only on the web.
    std::string next = request.Header("Location");
    if (!IsWebAddress(next)) { LogWarning<Localization>("Error downloading redirect localization"); co_return ""; }
    auto redirected = WebRequest::Get(next);
    redirected.most = most;
    redirected.timeout = patience;
    co_await redirected.Send();
    if (redirected.Result() == WebResult::Success) co_return TextOf(redirected, what);
    LogWarning<Localization>(
        "Error downloading redirect localization" + (redirected.Status() ? ": " + std::to_string(redirected.Status()) : ""));
    co_return "";
}

// What came takes the place of the stored texts, also at all later starts. So it has to look like them: unbroken letters, the word that
// the first page shows, and no mere half of what there was.
static bool IsLanguageFile(const std::string& text, const std::string& stored) {
    if (Decode(text).find(U'\uFFFD') != std::u32string::npos) return false;
    const auto texts = Localization::Parse(text), before = Localization::Parse(stored);
    const bool wasOne = before.contains(LocalizationKeys::Loading);
    return texts.contains(LocalizationKeys::Loading) && (!wasOne || texts.size() * 2 >= before.size());
}
static Task<std::string> DownloadTexts(std::string url, float patience, std::string stored) {
    std::string text = co_await Download(url, "localization", patience);
    if (IsBlank(text)) co_return "";
    if (co_await InBackground([text, stored = std::move(stored)] { return IsLanguageFile(text, stored); })) co_return text;
    LogWarning<Localization>("Something else came in place of the localization, or a part of it: " + url);
    co_return "";
}

// The version is stored only together with its text: a first download that fails must not stand in the way of the next start.
Task<std::string> Localization::GetLocalizationText() {
    std::string language = GetLanguage(), cache = RemoteConfigHelper::TranslationsCache();
    bool cached = !IsBlank(cache) && RemoteConfigHelper::TranslationsLanguage() == language;
    float patience = cached ? 5 : 30;                                    // seconds: whoever has texts doesn't wait long for better ones
    std::string version = co_await Download(LocalizationConfig::GetCurrentVersionURL(), "localization version", patience, longestVersion);
    // What lies beside the game is read anew each time: that costs nothing, and there texts change without a new version.
    bool beside = StaticConf::CloudflareBaseURL().starts_with("file:");
    if (cached && !beside && version == RemoteConfigHelper::TranslationsVersion()) co_return cache;

    std::string text;
    if (!IsBlank(version)) text = co_await DownloadTexts(LocalizationConfig::GetVersionedURL(version, language), patience, cache);
    if (IsBlank(text)) text = co_await DownloadTexts(LocalizationConfig::GetDefaultURL(language), patience, cache);
    if (IsBlank(text)) co_return cache;                                  // another language's texts still beat bare keys
    RemoteConfigHelper::SetTranslations(version, language, text);
    co_return text;
}

Task<> Localization::Load() {
    SystemLanguage language = m_currSystemLanguage;
    std::string text = co_await GetLocalizationText();
    if (language != m_currSystemLanguage) co_return;                      // the player has chosen another one meanwhile
    LogInfo<Localization>(
        "Localization downloaded finished. In game translation for " + GetLanguage() + " is fetched " + (IsBlank(text) ? "False" : "True"));
    auto texts = co_await InBackground([text = std::move(text)] { return Parse(text); });
    if (language != m_currSystemLanguage) co_return;
    m_localizationCollection = std::move(texts);
    OnInitializationEnd();
}

Task<> Localization::Settled() const { while (m_initState == InitState::INITIALIZING) co_await NextFrame(); }

void Localization::OnInitializationEnd() {
    if (IsValid()) {
        m_initState = InitState::INITIALIZED;
        ++Texts::edition;
        Texts::changed();
        return InitializationSuccess();
    }
    m_localizationCollection = {{"popup_init_failed_localization", "I can not download localization files, please try again."},
                               {"popup_init_failed_title", "Error"}, {"popup_init_failed_retry", "Try again"}};
    m_initState = InitState::NOT_INITIALIZED;
    InitializationFailed();
}

std::unordered_map<std::string, std::string> Localization::Parse(std::string_view file) {
    auto trim = [](std::string_view s) {
        size_t first = s.find_first_not_of(" \t\v\f");
        return first == s.npos ? std::string_view() : s.substr(first, s.find_last_not_of(" \t\v\f") - first + 1);
    };
    std::unordered_map<std::string, std::string> texts;
    for (size_t at = 0; at < file.size();) {
        if (static_cast<unsigned char>(file[at]) < ' ') { ++at; continue; }
        std::string_view line = file.substr(at, std::min(file.find_first_of("\r\n", at), file.size()) - at);
        at += line.size();
        size_t equals = line.find('=');
        if (line.starts_with("//") || equals == 0 || equals == line.npos || equals + 1 == line.size()) continue;
        std::string text;
        for (std::string_view rest = trim(line.substr(equals + 1));;) {
            const size_t newLine = rest.find("\\n");
            text += rest.substr(0, newLine);
            if (newLine == rest.npos) break;
            text += '\n';
            rest.remove_prefix(newLine + 2);
        }
        texts[Lower(trim(line.substr(0, equals)))] = std::move(text);
    }
    return texts;
}

// ---- Look-up ----------------------------------------------------------------------------------------------------------
const std::string* Localization::Find(std::string_view key) const {
    bool plain = std::all_of(key.begin(), key.end(), [](unsigned char c) { return c < 128 && !(c >= 'A' && c <= 'Z'); });
    auto it = m_localizationCollection.find(plain ? std::string(key) : Lower(key));
    return it == m_localizationCollection.end() ? nullptr : &it->second;
}
// Whether all that code asks for has a row can be looked up beforehand only where the key is not put together.
static bool IsKey(std::string_view text) {
    return text.find('_') != text.npos &&
        std::ranges::all_of(text, [](unsigned char c) { return std::islower(c) || std::isdigit(c) || c == '_'; });
}
std::string Localization::GetText(std::string_view key) const {
    auto* text = Find(key);
    if (!text && App::Development() && !m_localizationCollection.empty() && IsKey(key))
        LogError<Localization>("There is no text \"" + std::string(key) + "\"");
    return text ? *text : std::string(key);
}
std::string Localization::GetTextOrDefault(std::string_view key, std::string_view fallback) const {
    if (auto* text = key.empty() ? nullptr : Find(key)) return *text;
    return std::string(fallback.empty() ? key : fallback);
}
std::string Localization::Labelled(const std::string& label, const std::string& value) {
    return Format(GetOrDefault("label_value", "{0}: {1}"), label, value);
}
std::optional<std::string> Localization::GetTextWithRegex(std::string_view key) const {
    auto* found = Find(key);
    if (!found) return {};
    std::string text, translated;
    size_t done = 0;
    for (size_t open; (open = found->find('{', done)) != found->npos;) {
        size_t close = found->find('}', open);
        if (close == found->npos) break;
        // One inner key serves all braces, as the texts are written for.
        if (!done) translated = GetTextOrDefault(found->substr(open + 1, close - open - 1), "");
        text.append(*found, done, open - done) += translated;
        done = close + 1;
    }
    return text.append(*found, done);
}
std::string Localization::TryGetKey(std::string_view text) const {
    for (auto& [key, value] : m_localizationCollection) if (value == text) return key;
    return {};
}
std::string Localization::GetLanguage() const {
    std::string name = CurrentLanguage();
    if (!name.empty()) name[0] = char(name[0] - 'a' + 'A');
    return name;
}

}  // namespace game
