#pragma once
#include "model/localization_data.h"
#include "model/reward.h"

namespace game {

// Signs of the currencies, in their colours, as text for a label with tags.
struct DialogFormatting {
    static constexpr std::string_view Soft = "<color=#33ccff>Ʋ</color>", PilotPoints = "<color=#ff7f00>Ʊ</color>",
                                      Premium = "<color=#3fbb32>Ƴ</color>";
    // with the sign in place of "<<vcs>>", "<<fps>>", "<<vcp>>"
    static std::string GetCurrencyFormattedTranslatedText(std::string_view key);
    static std::string_view GetCurrencyFromattedFromPlayfabKey(std::string_view code);       // "SF", "PP", "PM"; empty for others
};

// The texts of features: a key and what shows while it has no translation.
struct LocalizationManager {
    static std::string GetLocText(const LocalizationData& data);
    static std::string GetLocTextWithParameter(const LocalizationData& data);                // the key in its braces is translated, too
    static std::string GetRewardLabel(RewardType type);                  // "New paint"; empty for what needs no word
};

}  // namespace game
