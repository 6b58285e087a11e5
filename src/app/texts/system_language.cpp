/*
 * Matches the language tag that the device reports against a table of codes, and reads the same
 * table backwards to give a language its tag. DeviceLanguage takes the first row that fits and
 * LanguageTag the first row of a language, so the order of the rows matters in both directions.
 */
#include "app/texts/system_language.h"

namespace game {

// "zh-Hans" and "zh-Hant" must stand before "zh", which would otherwise catch "zh-Hans-CN" as
// plain Chinese. "nb" stands before "no": both are read as Norwegian, but LanguageTag gives "nb".
static constexpr std::pair<std::string_view, SystemLanguage> codes[] = { {"en", SystemLanguage::English}, {"it", SystemLanguage::Italian},
    {"fr", SystemLanguage::French}, {"de", SystemLanguage::German}, {"es", SystemLanguage::Spanish}, {"pt", SystemLanguage::Portuguese},
    {"ru", SystemLanguage::Russian}, {"tr", SystemLanguage::Turkish}, {"pl", SystemLanguage::Polish}, {"ja", SystemLanguage::Japanese},
    {"ko", SystemLanguage::Korean}, {"zh-Hans", SystemLanguage::ChineseSimplified}, {"zh-Hant", SystemLanguage::ChineseTraditional}, {"zh",
    SystemLanguage::Chinese}, {"af", SystemLanguage::Afrikaans}, {"ar", SystemLanguage::Arabic}, {"be", SystemLanguage::Belarusian}, {"bg",
    SystemLanguage::Bulgarian}, {"ca", SystemLanguage::Catalan}, {"cs", SystemLanguage::Czech}, {"da", SystemLanguage::Danish}, {"nl",
    SystemLanguage::Dutch}, {"et", SystemLanguage::Estonian}, {"fi", SystemLanguage::Finnish}, {"el", SystemLanguage::Greek}, {"he",
    SystemLanguage::Hebrew}, {"hi", SystemLanguage::Hindi}, {"hu", SystemLanguage::Hungarian}, {"is", SystemLanguage::Icelandic}, {"id",
    SystemLanguage::Indonesian}, {"lv", SystemLanguage::Latvian}, {"lt", SystemLanguage::Lithuanian}, {"nb", SystemLanguage::Norwegian},
    {"no", SystemLanguage::Norwegian}, {"ro", SystemLanguage::Romanian}, {"sk", SystemLanguage::Slovak}, {"sl", SystemLanguage::Slovenian},
    {"sv", SystemLanguage::Swedish}, {"th", SystemLanguage::Thai}, {"uk", SystemLanguage::Ukrainian}, {"vi", SystemLanguage::Vietnamese}};

SystemLanguage DeviceLanguage() {
    std::string device = App::Language();
    // A code must fill the whole tag or end at a hyphen: "it-IT" is Italian, while "fil" doesn't
    // pass for "fi" and ends as Unknown.
    for (auto& [code, language] : codes)
        if (device.starts_with(code) && (device.size() == code.size() || device[code.size()] == '-')) return language;
    return SystemLanguage::Unknown;
}

std::string LowerName(SystemLanguage language) { return Lower(Name(language)); }
std::string LanguageTag(SystemLanguage language) {
    // Unknown has no row and so gets "en".
    auto known = std::ranges::find(codes, language, [](auto& code) { return code.second; });
    return std::string(known == std::end(codes) ? "en" : known->first);
}

}  // namespace game
