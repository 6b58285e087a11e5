#include "app/texts/feature_texts.h"

#include "app/texts/localization.h"
#include "model/localized.h"

namespace game {

std::string DialogFormatting::GetCurrencyFormattedTranslatedText(std::string_view key) {
    std::string text = Localization::Get(key);
    for (auto [tag, sign] : {std::pair(std::string_view("<<vcs>>"), Soft), {"<<fps>>", PilotPoints}, {"<<vcp>>", Premium}})
        for (size_t at = 0; (at = text.find(tag, at)) != text.npos; at += sign.size()) text.replace(at, tag.size(), sign);
    return text;
}
ENGINE_AT_START((Texts::findSpoken = [](auto& key) { return DialogFormatting::GetCurrencyFormattedTranslatedText(key); }, true))

std::string_view DialogFormatting::GetCurrencyFromattedFromPlayfabKey(std::string_view code) {
    return code == "SF" ? Soft : code == "PP" ? PilotPoints : code == "PM" ? Premium : std::string_view();
}

std::string LocalizationManager::GetLocText(const LocalizationData& data) { return Localization::Get(data); }
std::string LocalizationManager::GetLocTextWithParameter(const LocalizationData& data) {
    return Localization::Instance().GetTextWithRegex(data.Key).value_or(data.Fallback);
}
std::string LocalizationManager::GetRewardLabel(RewardType type) {
    using enum RewardType;
    return type == AirplaneSkin ? Localization::Get("reward_label_skin_text") :
           type == GetAirplane || type == GetAirplaneCharterFleet ? Localization::Get("reward_label_airplane_text") : "";
}

}  // namespace game
