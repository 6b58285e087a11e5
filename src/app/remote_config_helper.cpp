#include "app/remote_config_helper.h"

namespace game {

void RemoteConfigHelper::SetTranslations(const std::string& version, const std::string& language, const std::string& text) {
    Preferences::SetString("phraseTranslationVersion", version);
    Preferences::SetString("translations_language", language);
    Preferences::SetString("translations_fallback", text);
}

void RemoteConfigHelper::Apply(std::string_view file) {
    static constexpr std::string_view theirOwn[] = {
        "PRIVACY_VER", "LastLoginInfo", "DeviceClaimedAccount", "Deleted", "EditorLoginToken.token"};
    for (size_t start = 0; start <= file.size();) {
        size_t end = std::min(file.find('\n', start), file.size());
        std::string_view line = file.substr(start, end - start);
        start = end + 1;
        size_t equals = line.find('=');
        if (equals == line.npos) continue;
        std::string_view key = line.substr(0, equals);
        bool consent = key.starts_with("IABTCF_");                       // to advertising
        if (consent || std::find(std::begin(theirOwn), std::end(theirOwn), key) != std::end(theirOwn))
            LogWarning("the remote configuration may not set " + std::string(key));
        else Preferences::SetString(key, line.substr(equals + 1));
    }
}

std::string RemoteConfigHelper::PrivacyLanguageCode(std::string_view language) {
    static constexpr std::pair<std::string_view, const char*> codes[] = {{"russian", "RU"}, {"chinese", "ZH"}, {"french", "FR"},
        {"portuguese", "PT"}, {"japanese", "JP"}, {"italian", "IT"}, {"korean", "KR"}, {"german", "DE"}, {"spanish", "ES"}};
    for (auto& [name, code] : codes) if (language.starts_with(name)) return code;            // "chinesesimplified", too
    return "EN";
}

}  // namespace game
