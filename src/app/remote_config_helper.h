#pragma once
#include "engine/engine.h"

namespace game {

// The content host's small file of "key=value" lines. It lands in the preferences, so the last one that arrived stays in force
// when the next start has no network.
struct RemoteConfigHelper {
    static bool PrivacyShow() { return Preferences::GetString("PRIVACY_SHOW", "NO") == "YES"; }
    static std::string PrivacyRemoteVersion() { return Preferences::GetString("PRIVACY_REMOTE_VER"); }
    static std::string GetPrivacyTitle(const std::string& langCode) { return Preferences::GetString("PRIVACY_TITLE_" + langCode); }
    static std::string GetPrivacyText(const std::string& langCode) { return Preferences::GetString("PRIVACY_TEXT_" + langCode); }
    static std::string GetPrivacyLinkLabel(const std::string& langCode) { return Preferences::GetString("PRIVACY_LINK_LABEL_" + langCode); }
    static std::string GetPrivacyAcceptLabel(const std::string& langCode) {
        return Preferences::GetString("PRIVACY_ACCEPT_LABEL_" + langCode);
    }
    static std::string GetPrivacyLink(const std::string& defUrl) { return Preferences::GetString("PRIVACY_LINK", defUrl); }
    static std::string ActiveAppleSignIn() { return Preferences::GetString("ActiveAppleSignIn", "NO"); }
    static std::string InterstitialAdMaxWaitingTime() { return Preferences::GetString("InterstitialAdMaxWaitingTime", "0"); }   // seconds
    static std::string SupportButtonDelay() { return Preferences::GetString("SupportButtonDelay", "60"); }                      // seconds
    static std::string ApplicationQuitEnabled() { return Preferences::GetString("ApplicationQuitEnabled", "NO"); }
    static bool IsApplicationQuitEnabled() { return EqualAnyCase(ApplicationQuitEnabled(), "YES"); }

    // The language texts that were downloaded last, for a start without network.
    static std::string TranslationsVersion() { return Preferences::GetString("phraseTranslationVersion"); }
    static std::string TranslationsCache() { return Preferences::GetString("translations_fallback"); }
    static std::string TranslationsLanguage() { return Preferences::GetString("translations_language"); }
    static void SetTranslations(const std::string& version, const std::string& language, const std::string& text);
    static void SaveCache() { Preferences::Save(); }

    // Stores every line. Whoever writes the file may set any value but the player's identity and what they agreed to.
    static void Apply(std::string_view file);
    static std::string PrivacyLanguageCode(std::string_view language);   // "italian" -> "IT"; English for what has no text of its own
};

}  // namespace game
