#pragma once
#include "engine/engine.h"

namespace game {

// The languages that a device may report. Their names in lower case are sent to services and name the language files.
ENUM(SystemLanguage, English, Italian, French, German, Spanish, Portuguese, Russian, Turkish, Polish, Japanese, Korean, Chinese,
    ChineseSimplified, ChineseTraditional, Afrikaans, Arabic, Belarusian, Bulgarian, Catalan, Czech, Danish, Dutch, Estonian, Finnish,
    Greek, Hebrew, Hindi, Hungarian, Icelandic, Indonesian, Latvian, Lithuanian, Norwegian, Romanian, Slovak, Slovenian, Swedish, Thai,
    Ukrainian, Vietnamese, Unknown)

SystemLanguage DeviceLanguage();
std::string LowerName(SystemLanguage language);                          // "italian"
std::string LanguageTag(SystemLanguage language);                        // "it"

}  // namespace game
