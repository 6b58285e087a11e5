#pragma once
#include "app/texts/system_language.h"

namespace game {

// What the first scenes say before any language file is there, in the player's language or else in English.
struct BootTexts {
    const char *loading;
    const char *clockTitle, *clockMessage, *clockButton;                 // the device's clock may be wrong
    const char *timeTitle, *timeMessage, *timeButton;                    // the last start never came to its end

    static const BootTexts& Get();
    static const BootTexts& For(SystemLanguage language);
};

}  // namespace game
