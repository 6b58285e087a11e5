#include "pages/welcome_content.h"

#include "app/audio_manager.h"
#include "app/texts/localization.h"
#include "career/player_data.h"
#include "app/player_settings.h"
#include "app/quality.h"
#include "foundation/boot_timer.h"
#include "engine/ui/blocks.h"
#include "foundation/app_utils.h"
#include "ui/application_context.h"
#include "app/background_music_manager.h"
#include "ui/ui_manager.h"
#include "ui/try_quit.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(WelcomeContent, UIContent)

static constexpr std::pair<SystemLanguage, const char*> languages[] = { // each as its speakers write it
    {SystemLanguage::English, "English"}, {SystemLanguage::German, "Deutsch"}, {SystemLanguage::Spanish, "Español"},
    {SystemLanguage::French, "Français"}, {SystemLanguage::Italian, "Italiano"}, {SystemLanguage::Polish, "Polski"},
    {SystemLanguage::Portuguese, "Português"}, {SystemLanguage::Turkish, "Türkçe"}, {SystemLanguage::Russian, "Русский"},
    {SystemLanguage::Chinese, "中文"}, {SystemLanguage::Japanese, "日本語"}, {SystemLanguage::Korean, "한국어"}};

static constexpr const char* chosenLook = "key.chosen";

void WelcomeContent::ContentDidLoad() {
    for (int i = 0; i < int(std::size(languages)); ++i) {
        Node& row = Instantiate(*m_languageRow, m_languages.Get());
        row.Get<Caption>()->SetText(languages[i].second);
        row.Get<Button>()->clicked.Add(this, [this, i] { ChooseLanguage(i); });
    }
    m_music->SetOnSilently(BackgroundMusicManager::MusicEnabled());
    m_music->changed.Add(this, &WelcomeContent::SetMusic);
    m_volume->SetValueSilently(BackgroundMusicManager::MusicVolume() * 100);
    m_volume->changed.Add(this, &WelcomeContent::SetVolume);
    m_effects->SetOnSilently(RPlayerSettings::Sfx);
    m_effects->changed.Add(this, &WelcomeContent::SetEffects);
    m_quality->changed.Add(this, &WelcomeContent::SetQuality);
    Localization::Instance().InitializationSuccess.Add(this, &WelcomeContent::ShowTexts);
    Currencies::OnCurrencyUpdate.Add(this, &WelcomeContent::ShowMoney);
    ShowTexts();
}
void WelcomeContent::ContentDidAppear() {
    BootTimer::ReportMainMenuReady();
    for (Node* row : m_languages->Children())
        if (row->Get<Box>()->Look() == chosenLook) m_languages->GetAbove<ScrollRect>()->ScrollTo(*row->Rectangle());
}
void WelcomeContent::ContentWillBeUnloaded() { Localization::Instance().InitializationSuccess.Remove(this, &WelcomeContent::ShowTexts); }

void WelcomeContent::ShowPlayer() {
    auto player = PlayerData::Current();
    for (auto& part : {m_pilot, m_purse}) part->SetActive(bool(player));
    if (!player) return;
    auto airplane = RW_Main::GetFlightAirplane(RW_Main::ProgressionType::Main);
    m_pilot->Find("Level")->Get<Caption>()->SetText(std::to_string(player->Level()));
    m_pilot->Find("Name")->Get<Caption>()->SetText(player->userAirlineData->DisplayName());
    m_pilot->Find("Name/Airplane")->Get<Label>()->SetText(airplane ? airplane->AirplaneName : "");
    for (auto type : {CurrencyType::SC, CurrencyType::HC, CurrencyType::PP}) ShowMoney({type, 0, player->Balance(type), false});
}
void WelcomeContent::ShowMoney(const CurrencyUpdateData& update) {
    static constexpr const char* names[] = {"Soft", "Hard", "Points"};
    if (update.Type == CurrencyType::GQ) return;
    m_purse->Find(names[int(update.Type)])->Get<Caption>()->SetText(Format(Culture::Device(), "{0:N0}", update.TargetValue));
}

void WelcomeContent::ShowTexts() {
    ShowPlayer();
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

void WelcomeContent::ChooseLanguage(int index) { Localization::Instance().ChangeToLanguage(languages[index].first); }
void WelcomeContent::SetMusic(bool on) { BackgroundMusicManager::SetMusicEnabled(on); }
void WelcomeContent::SetVolume(float percent) { BackgroundMusicManager::SetMusicVolume(percent / 100); }
void WelcomeContent::SetEffects(bool on) { if (auto audio = appContext()->audioManager()) audio->SetFxActive(on); }
void WelcomeContent::SetQuality(int level) {
    auto* quality = QualityController::Instance().Quality();
    if (quality && level < int(quality->QualityLevels().size())) quality->SetQualityLevel(quality->QualityLevels()[level], Quality::ChosenBy::Player);
}
void WelcomeContent::LookAround() {
    Tweens::Fade(m_all, 0, 0.16f);
    m_all->SetBlocksRaycasts(false);
    m_comeBack->SetActive(true);
}
void WelcomeContent::ComeBack() {
    Tweens::Fade(m_all, 1, 0.24f);
    m_all->SetBlocksRaycasts(true);
    m_comeBack->SetActive(false);
}
void WelcomeContent::Leave() { TryQuit(); }
bool WelcomeContent::ContentBackNavigation() {
    if (m_comeBack->ActiveSelf()) ComeBack(); else Leave();
    return true;
}

}  // namespace game
