#include "pages/menu/settings_content.h"

#include "app/audio_manager.h"
#include "app/background_music_manager.h"
#include "app/player_settings.h"
#include "app/quality.h"
#include "app/texts/localization.h"
#include "backend/client/gift_codes.h"
#include "career/popup_helper.h"
#include "engine/ui/blocks.h"
#include "features/economy/gifts.h"
#include "foundation/feature_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(SettingsContent, UIContent)

static constexpr std::pair<SystemLanguage, const char*> languages[] = { // each as its speakers write it
    {SystemLanguage::English, "English"}, {SystemLanguage::German, "Deutsch"}, {SystemLanguage::Spanish, "Español"},
    {SystemLanguage::French, "Français"}, {SystemLanguage::Italian, "Italiano"}, {SystemLanguage::Polish, "Polski"},
    {SystemLanguage::Portuguese, "Português"}, {SystemLanguage::Turkish, "Türkçe"}, {SystemLanguage::Russian, "Русский"},
    {SystemLanguage::Chinese, "中文"}, {SystemLanguage::Japanese, "日本語"}, {SystemLanguage::Korean, "한국어"}};

static constexpr const char* chosenLook = "key.chosen";

void SettingsContent::ContentDidLoad() {
    for (int i = 0; i < int(std::size(languages)); ++i) {
        Node& row = Instantiate(*m_languageRow, m_languages.Get());
        row.Get<Caption>()->SetText(languages[i].second);
        row.Get<Button>()->clicked.Add(this, [this, i] { ChooseLanguage(i); });
    }
    m_music->SetOnSilently(BackgroundMusicManager::MusicEnabled());
    m_music->changed.Add(this, &SettingsContent::SetMusic);
    m_volume->SetValueSilently(BackgroundMusicManager::MusicVolume() * 100);
    m_volume->changed.Add(this, &SettingsContent::SetVolume);
    m_effects->SetOnSilently(RPlayerSettings::Sfx);
    m_effects->changed.Add(this, &SettingsContent::SetEffects);
    m_quality->changed.Add(this, &SettingsContent::SetQuality);
    m_giftCode->submitted.Add(this, [this](auto&) { ClaimGift(); });
    m_giftPanel->SetActive(FeatureManager::IsGiftCodesEnabled);
    m_delete->SetActive(FeatureManager::IsRemoveUserEnabled);
    Localization::Instance().InitializationSuccess.Add(this, &SettingsContent::ShowTexts);
    ShowTexts();
}
void SettingsContent::ContentDidAppear() {
    for (Node* row : m_languages->Children())
        if (row->Get<Box>()->Look() == chosenLook) m_languages->GetAbove<ScrollRect>()->ScrollTo(*row->Rectangle());
}
void SettingsContent::ContentWillDisappear() { Preferences::Save(); }
void SettingsContent::ContentWillBeUnloaded() { Localization::Instance().InitializationSuccess.Remove(this, &SettingsContent::ShowTexts); }
bool SettingsContent::ContentBackNavigation() { return Close(), true; }

// ---- Language, sound and graphics --------------------------------------------------------------------------------------------------------------

void SettingsContent::ShowTexts() {
    for (int i = 0; i < int(std::size(languages)); ++i) {
        bool chosen = LowerName(languages[i].first) == Localization::Instance().CurrentLanguage();
        m_languages->Children()[i]->Get<Box>()->SetLook(chosen ? chosenLook : "key.quiet");
    }
    std::vector<std::string> levels;
    int current = 0;
    if (auto* quality = QualityController::Instance().Quality())
        for (auto& level : quality->QualityLevels()) {
            if (level->qualitySettingsIndex <= QualityController::Current().qualitySettingsIndex) current = int(levels.size());
            levels.push_back(Localization::Get("settings_level" + std::to_string(level->qualitySettingsIndex)));
        }
    m_quality->SetOptions(levels);
    m_quality->SetValueSilently(current);
}
void SettingsContent::ChooseLanguage(int index) { Localization::Instance().ChangeToLanguage(languages[index].first); }
void SettingsContent::SetMusic(bool on) { BackgroundMusicManager::SetMusicEnabled(on); }
void SettingsContent::SetVolume(float percent) { BackgroundMusicManager::SetMusicVolume(percent / 100); }
void SettingsContent::SetEffects(bool on) { if (auto audio = appContext()->audioManager()) audio->SetFxActive(on); }
void SettingsContent::SetQuality(int level) {
    auto* quality = QualityController::Instance().Quality();
    if (quality && level < int(quality->QualityLevels().size())) quality->SetQualityLevel(quality->QualityLevels()[level], Quality::ChosenBy::Player);
}

// ---- Gifts and the account ---------------------------------------------------------------------------------------------------------------------

void SettingsContent::OpenGiftCodePanel() { m_giftCode->SetText(GiftCodeManager::CodeFromDeeplink); }
void SettingsContent::ClaimGift() {
    std::string code = m_giftCode->Text();
    std::erase(code, ' ');
    uiManager()->ShowFullScreenActivityIndicator();
    GiftCodeManager::ClaimGiftCode(code, {this, &SettingsContent::ShowGifts}, {this, &SettingsContent::RefuseGift});
    m_giftCode->SetText({});
}
void SettingsContent::ShowGifts(const std::string& reply) {
    const auto gifts = ParseJson<std::vector<GiftCodeServiceResponse>>(reply);
    if (gifts.empty()) return RefuseGift("gift_code_wrong");
    uiManager()->HideFullScreenActivityIndicator();
    for (Node* old : std::vector(m_gifts->Children())) old->Destroy();
    m_gifts->SetActive(true);
    for (auto& gift : gifts) GiftClaimFactoryCreator::ClaimGift(gift, *m_gifts);
}
void SettingsContent::RefuseGift(const std::string& key) {
    uiManager()->HideFullScreenActivityIndicator();
    uiManager()->ShowPopupContentKey({.title = "gift_code_error_header", .message = key, .positive = "popup_playfab_init_failed_button_ok", .layout = PopupMessage::Layout::ERROR});
}
void SettingsContent::DeleteAccount() {
    Hide();
    PopupHelper::ShowDeleteUserPopup();
}

}  // namespace game
